/*
 * Plays the network for a SignalingSocket on a fake clock. The factory given to the socket records
 * each line it asks for, so the length of `lines` counts the attempts to connect. Tests open,
 * break or speak on the latest line, then look at what was sent on it and whether another line
 * followed.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { SignalingSocket, type SocketIdentity } from './SignalingSocket';

/** A line that opens and breaks when the test says so. */
class TestLine extends EventTarget {
  readonly sent: string[] = [];
  isClosed = false;
  send(text: string): void {
    this.sent.push(text);
  }
  /**
   * Only notes the call. A browser's socket would report its close afterwards; a test that wants
   * this event calls breaks(), which in turn leaves `isClosed` alone.
   */
  close(): void {
    this.isClosed = true;
  }
  tell(data: unknown): void {
    this.dispatchEvent(new MessageEvent('message', { data }));
  }
  opens(): void {
    this.dispatchEvent(new Event('open'));
  }
  breaks(): void {
    this.dispatchEvent(new Event('close'));
  }
}

let lines: TestLine[] = [];
/**
 * Before any line exists this gives a loose one that no socket listens to.
 */
const lastLine = (): TestLine => lines.at(-1) ?? new TestLine();
const sentTypes = (): string[] => lastLine().sent.map((text) => JSON.parse(text).t);

function openSocket(identity: SocketIdentity = { token: 'ann' }): SignalingSocket {
  return new SignalingSocket(identity, () => {
    const line = new TestLine();
    lines.push(line);
    return line;
  });
}

beforeEach(() => {
  lines = [];
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

// A country goes along only in the form 'RO'; 'ro' and 'ROU' are left out, and the hello is still
// sent.
it.each([
  [{ token: 'ann' }, { t: 'hello', v: 29, token: 'ann' }],
  [{ guest: true, country: 'RO' } as const, { t: 'hello', v: 29, guest: true, country: 'RO' }],
  [{ guest: true, country: 'ro' } as const, { t: 'hello', v: 29, guest: true }],
  [{ guest: true, country: 'ROU' } as const, { t: 'hello', v: 29, guest: true }],
])('%j says hello', (identity, hello) => {
  openSocket(identity);
  lastLine().opens();
  expect(lastLine().sent.map((text) => JSON.parse(text))).toEqual([hello]);
});

it('tells on every line whether the player looks at the page', () => {
  const socket = openSocket();
  // Said before the line is open, this becomes `unseen` in the hello instead of a message of its
  // own. The new line repeats it in its first message, which is a resume because a token was set
  // meanwhile.
  socket.tellSeen(false);
  lastLine().opens();
  socket.tellSeen(true);
  socket.token = 'room-1';
  socket.tellSeen(false);
  lastLine().breaks();
  vi.advanceTimersByTime(250);
  lastLine().opens();
  expect(lines.map(({ sent }) => sent.map((text) => JSON.parse(text)))).toEqual([
    [
      { t: 'hello', v: 29, token: 'ann', unseen: true },
      { t: 'seen', seen: true },
      { t: 'seen', seen: false },
    ],
    [{ t: 'resume', token: 'room-1', unseen: true }],
  ]);
});

it('takes a new line when the old one was lost unnoticed', () => {
  const socket = openSocket();
  const says = (text: string) => lastLine().tell(text);
  lastLine().opens();
  says('{"t":"queued"}');
  // Ten quiet seconds make the client send 'seen' unasked, to draw an answer.
  vi.advanceTimersByTime(10_000);
  expect(sentTypes()).toEqual(['hello', 'seen']);
  says('{"t":"call","on":false}');
  // Silence counts from the last message: after 24 s the line is kept, by 25.25 s it has been
  // closed and replaced.
  vi.advanceTimersByTime(24_000);
  expect(lines).toHaveLength(1);
  vi.advanceTimersByTime(1250);
  expect([lines[0].isClosed, lines.length]).toEqual([true, 2]);

  lastLine().opens();
  says('{"t":"queued"}');
  socket.tellSeen(false);
  vi.advanceTimersByTime(10 * 60_000); // the phone sleeps
  expect(lines).toHaveLength(2);
  // Coming back to the page, the client gives the old line far less time to prove itself: the next
  // one is there within 5.25 s.
  socket.tellSeen(true);
  vi.advanceTimersByTime(5250);
  expect(lines).toHaveLength(3);
});

it('waits longer from try to try, and starts over once it was connected', () => {
  openSocket();
  const waits: number[] = [];
  const breakAndWait = () => {
    const { length } = lines;
    const brokenAt = Date.now();
    lastLine().breaks();
    // Moves the fake clock in steps of 10 ms, so waits are measured to that grain. Without a new
    // attempt this loop would not end.
    while (lines.length === length) vi.advanceTimersByTime(10);
    waits.push(Date.now() - brokenAt);
  };
  for (let tries = 0; tries < 4; tries++) breakAndWait();
  // Opening alone does not reset the wait, so the fifth is 2000 again. Once a message has been
  // received, the next is back to 250.
  lastLine().opens(); // for some networks only to cut it
  breakAndWait();
  lastLine().opens();
  lastLine().tell('{"t":"queued"}');
  breakAndWait();
  expect(waits).toEqual([250, 500, 1000, 2000, 2000, 250]);
});

it.each(['swallows the request', 'opens the line and lets nothing through'])(
  'tries anew where a network %s',
  (how) => {
    const socket = openSocket();
    const line = lastLine();
    if (how.startsWith('opens')) line.opens();
    vi.advanceTimersByTime(15_250);
    // In both cases nothing was received, so the line is given up even if it had opened.
    expect([line.isClosed, lines.length, socket.isHeard]).toEqual([true, 2, false]);
    lastLine().opens();
    lastLine().tell('{"t":"queued"}');
    // The late close of the abandoned line must not disturb its successor: no third line appears
    // and the socket still counts as heard.
    line.breaks(); // as the browser says only now
    vi.advanceTimersByTime(10_000);
    expect([lines.length, socket.isHeard]).toEqual([2, true]);
  },
);

it('takes its seat again first, then says what had to wait', () => {
  const socket = openSocket();
  // What the owner says on hearing of the connection comes last.
  socket.onStatus = (isConnected) => isConnected && socket.send({ t: 'unpause' });
  lastLine().opens();
  socket.token = 'room-1';
  lastLine().breaks();
  // Both messages find no open line and are kept in order. The resume must precede them, as they
  // concern the seat it takes back.
  socket.send({ t: 'pause', tick: 7 });
  socket.send({ t: 'leave' });
  vi.advanceTimersByTime(250);
  lastLine().opens();
  expect(sentTypes()).toEqual(['resume', 'pause', 'leave', 'unpause']);
});

it('after a long break tells only of the last try to reach the opponent', () => {
  const socket = openSocket();
  // The second offer displaces the first together with its candidate, and of the two equal reports
  // one remains, so six waiting messages shrink to three.
  for (const sdp of ['first', 'last']) {
    socket.send({ t: 'signal', data: { kind: 'offer', sdp } });
    socket.send({ t: 'signal', data: { kind: 'ice', candidate: sdp, sdpMid: '0', sdpMLineIndex: 0 } });
    socket.send({ t: 'report', score: [0, 0], route: null, rttMs: null, phase: 'rally' });
  }
  lastLine().opens();
  expect(sentTypes()).toEqual(['hello', 'signal', 'signal', 'report']);
  expect(lastLine().sent.join()).not.toContain('first');
});

it('hands on what it can read, and nothing after it was closed', () => {
  const socket = openSocket();
  const heard: unknown[] = [];
  socket.onMessage = (message) => heard.push(message.t);
  socket.onStatus = (isConnected) => heard.push(isConnected);
  const line = lastLine();
  line.opens();
  // An array, a type that is no string, broken JSON, an unknown type and binary data are each
  // dropped, and the line goes on working.
  for (const text of ['[]', '{"t":5}', 'no', '{"t":"unheard"}', new ArrayBuffer(4)]) line.tell(text);
  line.tell('{"t":"queued"}');
  socket.close();
  line.tell('{"t":"queued"}');
  // After close() neither this break nor the message before it reaches the owner, so `heard`
  // contains no false.
  line.breaks();
  vi.advanceTimersByTime(60_000);
  expect([heard, line.isClosed, lines.length]).toEqual([[true, 'queued'], true, 1]);
});

it('no attempt follows when it is closed between two', () => {
  const socket = openSocket();
  lastLine().breaks();
  socket.close();
  // Far beyond the longest wait between tries, 2000 ms, so a retry left pending would show.
  vi.advanceTimersByTime(60_000);
  expect(lines).toHaveLength(1);
});
