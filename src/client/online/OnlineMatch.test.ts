import { afterEach, assert, beforeEach, expect, it, vi } from 'vitest';
import { stats, TestPlace } from '#client/presenter/testPlace';
import { MatchSim } from '#core/match/MatchSim';
import { spinModeForKind } from '#core/match/matchRules';
import type { MatchEvent } from '#core/match/matchState';
import type { Side } from '#core/physics/physicsConfig';
import { buildPhysicsStamp, descriptorHash, type MatchPhysicsDescriptor } from '#core/physics/physicsStamp';
import { loadRejoin } from '#device/rejoinStore';
import { snapshotView } from '#engine/snapshotView';
import type { PlayerSummary } from '#wire/account';
import type { FromWorker, OnlineStatus } from '#wire/engineProtocol';
import { type OnlineHooks, OnlineMatch } from './OnlineMatch';
import type { OnlineIntent } from './onlineIntent';

/** The server's end of the socket. */
class Line extends EventTarget {
  static last = new Line();
  readonly sent: string[] = [];
  isClosed = false;
  constructor() {
    super();
    Line.last = this;
  }
  send(text: string): void {
    const { t } = JSON.parse(text);
    this.sent.push(t);
    if (t === 'seen') this.says({ t: 'call', on: false });
  }
  close(): void {
    this.isClosed = true;
  }
  opens(): void {
    this.dispatchEvent(new Event('open'));
  }
  breaks(): void {
    this.dispatchEvent(new Event('close'));
    vi.advanceTimersByTime(2000);
  }
  says(...messages: object[]): void {
    for (const message of messages) {
      this.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(message) }));
    }
  }
}

/** An engine that says what the test wants. */
class Engine {
  static last = new Engine();
  onmessage: ((event: { data: FromWorker }) => void) | null = null;
  constructor() {
    Engine.last = this;
  }
  postMessage(): void {}
  terminate(): void {}
  says(status: OnlineStatus): void {
    this.onmessage?.({ data: { k: 'online', status } });
  }
  shows(...events: MatchEvent[]): void {
    const { state } = new MatchSim();
    const view = snapshotView(state, 0, state.rackets, 0);
    this.onmessage?.({ data: { k: 'frame', view, events, stats } });
  }
  decides(winner: Side): void {
    this.shows({ type: 'match', winner });
  }
}

const player = (name: string): PlayerSummary => ({
  id: name,
  name,
  country: 'SE',
  rating: 1000,
  level: 3,
  resets: 0,
});

const physics: MatchPhysicsDescriptor = {
  v: 1,
  ...buildPhysicsStamp(),
  kind: 'friend',
  spin: spinModeForKind('friend'),
  equipment: ['inverted', 'inverted'],
  arcade: null,
};
const welcome = { t: 'welcome', iceServers: [] };
const room = { t: 'room', code: 'ABC234', token: 'ABC234.seat', side: 1 };
const terms = {
  kind: 'friend',
  side: 1,
  pauses: [2, 2],
  physics,
  physicsHash: descriptorHash(physics),
  opponent: player('Ben'),
};
const paired = { t: 'paired', token: room.token, code: room.code, ...terms };
const recorded = { t: 'recorded', rating: 1012, delta: 12, ranked: true };
const countdown: OnlineStatus = { s: 'countdown', startAt: 3000, at: 3000 };

let stored: Map<string, string>;
let netStatus = '';
let ping: number | 'down' | null = null;
let isPauseShown = false; // the button
let hooks: { [Name in keyof OnlineHooks]: ReturnType<typeof vi.fn<OnlineHooks[Name]>> };

beforeEach(() => {
  vi.useFakeTimers();
  stored = new Map();
  netStatus = '';
  vi.stubGlobal('WebSocket', Line);
  vi.stubGlobal('Worker', Engine);
  vi.stubGlobal(
    'RTCPeerConnection',
    class extends EventTarget {
      close(): void {}
    },
  );
  vi.stubGlobal('location', { href: 'http://localhost/' });
  vi.stubGlobal('document', { hidden: false, hasFocus: () => true, title: 'Kestrova' });
  vi.stubGlobal('sessionStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => stored.set(key, text),
    removeItem: (key: string) => stored.delete(key),
  });
  hooks = {
    onLobby: vi.fn(),
    onBegin: vi.fn(),
    onStart: vi.fn(),
    onCountdown: vi.fn(() => false),
    onPause: vi.fn(),
    onConnectFailed: vi.fn(),
    onPhysicsMismatch: vi.fn(),
    onEnd: vi.fn(),
    onRating: vi.fn(),
    onRatingMissed: vi.fn(),
    onRematch: vi.fn(),
    onAgain: vi.fn(),
  };
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/** Asks for a match, and hears the server's first words. */
function ask(intent: OnlineIntent, ...news: object[]): OnlineMatch {
  const stage = new TestPlace().place;
  const hud = {
    ...stage[3],
    clearMessage: vi.fn(),
    holdScoreTile: vi.fn(),
    setPauseShown: (isShown: boolean) => {
      isPauseShown = isShown;
    },
    setNetStatus: (text: string) => {
      netStatus = text;
    },
    setPing: (rttMs: typeof ping) => {
      ping = rttMs;
    },
  };
  const identity = { token: 'ann' };
  const options = { intent, me: player('Ann'), identity, touch: null, conditions: null };
  const match = new OnlineMatch(options, hooks, { stage, hud });
  match.open();
  Line.last.opens();
  Line.last.says(welcome, ...news);
  return match;
}

const join: OnlineIntent = { kind: 'join', code: 'ABC234' };

it('asks again for a search that died with its connection', () => {
  ask({ kind: 'quick' }, { t: 'queued' });
  Line.last.breaks();
  Line.last.opens();
  Line.last.says(welcome);
  expect(Line.last.sent).toEqual(['hello', 'quick']);
});

it('takes no opponent from others in a browser that can’t reach one', () => {
  vi.stubGlobal('RTCPeerConnection', undefined);
  const line = Line.last;
  ask({ kind: 'quick' });
  expect(Line.last).toBe(line);
  const message = 'This browser blocks direct connections between players.';
  expect(hooks.onLobby.mock.calls).toEqual([[{ s: 'error', code: 'no-peers', message }]]);
});

it('leaves it at a refusal', () => {
  ask(join, { t: 'error', code: 'no-room', message: 'There is no game with that code.' });
  const line = Line.last;
  vi.advanceTimersByTime(1000);
  line.breaks();
  expect(Line.last).toBe(line);
  expect(hooks.onLobby).toHaveBeenLastCalledWith(expect.objectContaining({ s: 'error', code: 'no-room' }));
});

it('calls no match lost when a room that nobody joined has closed', () => {
  ask({ kind: 'create' }, { ...room, side: 0 });
  Line.last.breaks();
  Line.last.opens();
  Line.last.says({ t: 'error', code: 'bad-token', message: '' });
  expect(Line.last.sent).toEqual(['resume']);
  expect(hooks.onLobby).toHaveBeenLastCalledWith({ s: 'error', message: 'The room closed.' });
  expect(hooks.onEnd).not.toHaveBeenCalled();
});

it('goes back to its room when the friend has gone before it really began, and from there to the next match', () => {
  const own = { ...room, side: 0 };
  const aside = [{ t: 'opponent-left', aborted: true, why: 'left' }, own];
  const begun = { ...paired, side: 0 };
  ask({ kind: 'create' }, own, begun, ...aside);
  expect(hooks.onLobby).toHaveBeenLastCalledWith({ s: 'waiting', code: 'ABC234', isAgain: true });
  Line.last.says(begun);
  expect(hooks.onAgain).toHaveBeenCalledOnce();
  expect(hooks.onEnd).not.toHaveBeenCalled();

  const message = 'Your game goes on in another window.';
  ask({ kind: 'create' }, own, begun, ...aside, { t: 'error', code: 'elsewhere', message });
  expect(hooks.onLobby).toHaveBeenLastCalledWith({ s: 'error', message });
  ask({ kind: 'create' }, own, begun, ...aside, { t: 'room-closed', reason: 'left' });
  expect(hooks.onLobby).toHaveBeenLastCalledWith({ s: 'error', message: 'The room closed.' });
});

it.each<[string, (match: OnlineMatch) => void]>([
  ['nobody waits any more', () => Line.last.says({ t: 'call', on: false })],
  ['the player looks', (match) => match.setHidden(false)],
  ['the line breaks', () => Line.last.breaks()],
  ['the player has left', (match) => match.dispose()],
])('calls a player who looks elsewhere, until %s', (_, end) => {
  const match = ask({ kind: 'create' }, { ...room, side: 0 });
  match.setHidden(true);
  Line.last.says({ t: 'call', on: true });
  expect(document.title).toBe('Your friend is here!');
  end(match);
  expect(document.title).toBe('Kestrova');
});

it.each([
  ['absent', true],
  ['left', undefined], // the opponent pressed "Cancel"
])('after an opponent who is %s the search goes on by itself: %s', (why, isAlone) => {
  ask(join, paired, { t: 'opponent-left', aborted: true, why });
  const state = hooks.onLobby.mock.lastCall?.[0];
  expect(state?.s === 'cancelled' && state.isAlone).toBe(isAlone);
});

it('goes on where the server says, on a page that knows nothing of the match', () => {
  const match = ask(join, room, { t: 'resumed', ...terms, soFar: { points: [7, 4], hits: 31 } });
  expect([match.isAtStake, match.presenter?.tally.hits]).toEqual([true, 31]);
  expect(loadRejoin()).toMatchObject({ points: [7, 4], hits: 31 });
});

it('can be taken up after a reload, also when the pairing itself was missed', () => {
  ask(join, room);
  Line.last.breaks();
  Line.last.opens();
  Line.last.says(welcome, { t: 'resumed', ...terms });
  expect(loadRejoin()).toMatchObject({
    token: room.token,
    side: 1,
    code: 'ABC234',
    opponent: { name: 'Ben' },
  });
});

it('stops counting for an opponent who came back while the own connection was down', () => {
  ask(join, paired, { t: 'opponent-disconnected', graceMs: 60_000 });
  expect(netStatus).toContain('Ben lost connection · 60 s');
  Line.last.breaks();
  Line.last.opens();
  Line.last.says(welcome, { t: 'resumed', ...terms });
  vi.advanceTimersByTime(1500);
  expect(netStatus).toBe('Connection lost — reconnecting…');
});

it('asks for no pause while the server is out of reach, nor afterwards', () => {
  const match = ask(join, paired);
  Engine.last.says({ s: 'playing' });
  Line.last.breaks();
  expect(match.pause()).toBe('menu');
  Line.last.opens();
  expect(Line.last.sent).not.toContain('pause');
  expect(match.pause()).toBe('send');
});

it('leaves a way out while the opponent can’t be reached, and says what it costs', () => {
  const match = ask(join, paired);
  Engine.last.says({ s: 'paused-link' });
  Engine.last.shows(); // where a host stands still for its silent guest
  expect(ping).toBe('down');
  expect(isPauseShown).toBe(true);
  Line.last.says({ t: 'leaving', free: true });
  expect(match.isFreeToGo).toBe(true);
  expect(netStatus).toMatch(/^Connection lost — reconnecting… · Leaving now/);
  Line.last.says({ t: 'resumed', ...terms }); // by a server that may have forgotten
  expect(match.isFreeToGo).toBe(false);
});

it('says so too on the way back to the match, after a reload', () => {
  ask(join, paired);
  const saved = loadRejoin();
  assert(saved);
  ask({ kind: 'resume', saved }, { t: 'resumed', ...terms }, { t: 'leaving', free: true });
  expect(hooks.onLobby).toHaveBeenLastCalledWith(
    expect.objectContaining({ s: 'connecting-peer', resumed: true, free: true }),
  );
});

it('keeps count of the strokes over a reload, or a defeat would be too short to count', () => {
  ask(join, paired);
  const saved = loadRejoin();
  assert(saved);
  const match = ask({ kind: 'resume', saved: { ...saved, hits: 25 } }, { t: 'resumed', ...terms });
  expect(match.presenter?.tally.hits).toBe(25);
});

it.each([
  ['on a page loaded anew', [room]],
  ['on the same page', [room, paired]],
])('takes up the pause that the opponent is in, %s', (_, news) => {
  ask(join, ...news);
  Line.last.breaks();
  Line.last.opens();
  Line.last.says(welcome, {
    t: 'resumed',
    ...terms,
    paused: { side: 0, left: [1, 2], ms: 30_000, tick: 50 },
  });
  Engine.last.says({ s: 'paused', side: 0, tick: 50, until: 0 });
  const until = performance.now() + 30_000;
  expect(hooks.onPause.mock.calls).toEqual([[{ s: 'theirs', until, left: 1 }]]);
});

it('shows no pause over a match that its host has taken up again, even while the server is out of reach', () => {
  ask(join, paired, { t: 'paused', side: 0, left: [1, 2], ms: 30_000, tick: 50 });
  Engine.last.says({ s: 'paused', side: 0, tick: 50, until: 0 });
  Line.last.breaks();
  Engine.last.says({ s: 'resuming', resumeAt: 3000, at: 3000, points: [2, 1], server: 0 });
  expect(hooks.onPause).toHaveBeenLastCalledWith({ s: 'off' });
});

it('is over for good: what the engine still says changes nothing', () => {
  ask(join, paired);
  Engine.last.says(countdown);
  Line.last.says({ t: 'opponent-left' });
  expect(hooks.onEnd).toHaveBeenCalledWith(expect.objectContaining({ won: true, reason: 'opponent-left' }));
  Engine.last.says({ s: 'paused-link' });
  Engine.last.says(countdown);
  expect(hooks.onStart).toHaveBeenCalledOnce();
  expect(netStatus).toBe('');
  expect(loadRejoin()).toBeNull();
});

it('tells once what it was worth, also when the player has left already', () => {
  const match = ask(join, paired);
  Engine.last.says(countdown);
  match.leave();
  match.dispose();
  Line.last.says(recorded, { t: 'rematch-offer' }, recorded);
  expect(hooks.onRating).toHaveBeenCalledOnce();
  expect(hooks.onRematch).not.toHaveBeenCalled();
});

it('tells so too when the winner leaves right after the last point, which the opponent never tells of', () => {
  const match = ask(join, paired);
  Engine.last.says(countdown);
  Engine.last.decides(1);
  match.leave();
  match.dispose();
  expect(hooks.onEnd).toHaveBeenCalledWith(expect.objectContaining({ won: true, reason: 'match' }));
  expect(Line.last.sent).toContain('result');
  Line.last.breaks(); // and has swallowed it
  Line.last.opens();
  Line.last.says(welcome, { t: 'resumed', ...terms });
  expect(Line.last.sent).toEqual(['resume', 'result']);
  vi.advanceTimersByTime(65_000);
  Line.last.says(recorded);
  expect(hooks.onRating).toHaveBeenCalledOnce();
  vi.runAllTimers();
  expect(hooks.onRatingMissed).not.toHaveBeenCalled();
});

it.each([
  ['friend', 120_000, 1],
  ['casual', 300, 0], // which is never written down
] as const)('waits for word of a %s match for %i ms', (kind, ms, missed) => {
  const played = { ...physics, kind };
  const match = ask(join, { ...paired, kind, physics: played, physicsHash: descriptorHash(played) });
  Engine.last.says(countdown);
  Engine.last.decides(1);
  match.leave();
  match.dispose();
  vi.advanceTimersByTime(ms - 1);
  expect(Line.last.isClosed).toBe(false);
  vi.advanceTimersByTime(1);
  expect(Line.last.isClosed).toBe(true);
  expect(hooks.onRatingMissed).toHaveBeenCalledTimes(missed);
});

it('hears what a match was worth that the player left, however long the opponent may come back', () => {
  const match = ask(join, paired);
  Engine.last.says(countdown);
  match.leave();
  match.dispose();
  vi.advanceTimersByTime(60_000);
  expect(Line.last.isClosed).toBe(false);
  Line.last.says(recorded);
  expect(hooks.onRating).toHaveBeenCalledOnce();
});

it('takes no seat again in a match that the player has left', () => {
  const match = ask(join, paired);
  Engine.last.says(countdown);
  match.leave();
  match.dispose();
  const line = Line.last;
  line.breaks();
  expect(Line.last).toBe(line);
});

it.each([
  ['before', () => Line.last.breaks(), () => Engine.last.decides(1)],
  ['right after', () => Engine.last.decides(1), () => Line.last.breaks()],
])(
  'tells a server that restarts %s the last point how it ended, though the player has left by then',
  (_, ...acts) => {
    const match = ask(join, paired);
    Engine.last.says(countdown);
    for (const act of acts) {
      act();
      vi.advanceTimersByTime(2000);
    }
    match.leave();
    match.dispose();
    vi.advanceTimersByTime(10_000);
    Line.last.opens();
    expect([...new Set(Line.last.sent)]).toEqual(['resume', 'result', 'cancel']); // else the player gives up
    Line.last.says(recorded);
    expect(hooks.onRating).toHaveBeenCalledOnce();
    expect(Line.last.isClosed).toBe(true);
  },
);

it.each([
  [
    { t: 'forfeit', winner: 0, played: [11, 7] },
    { won: false, score: [7, 11], reason: 'unseen' },
  ],
  [
    { t: 'forfeit', winner: 0 },
    { won: false, score: [0, 0], reason: 'forfeit' },
  ],
  [{ t: 'error', code: 'elsewhere', message: '' }, { reason: 'elsewhere' }],
  [{ t: 'error', code: 'bad-token', message: '' }, { reason: 'unavailable' }],
])('says how it ended when the server tells %j', (news, result) => {
  ask(join, paired, news);
  expect(hooks.onEnd).toHaveBeenCalledWith(expect.objectContaining(result));
});

it('offers no rematch once the seat is gone, as after a long sleep', () => {
  ask(join, paired, { t: 'forfeit', winner: 0, played: [11, 7] });
  expect(hooks.onRematch).not.toHaveBeenCalled();
  Line.last.says({ t: 'error', code: 'bad-token', message: '' });
  expect(hooks.onRematch).toHaveBeenCalledWith({ s: 'expired' });
  expect(hooks.onEnd).toHaveBeenCalledOnce();
});

it('says that no connection came about, not that the opponent left', () => {
  ask(join, paired, { t: 'opponent-left', aborted: true, why: 'unlinked' });
  const message = expect.stringContaining("The connection didn't come about");
  expect(hooks.onLobby).toHaveBeenLastCalledWith({ s: 'cancelled', message });
  expect(hooks.onEnd).not.toHaveBeenCalled();
});
