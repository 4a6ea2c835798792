/*
 * Runs PresencePinger on fake timers with a made-up page. Pings and goodbyes land in one list,
 * `sent`, so their order can be checked, and `status` is what the server answers to each ping.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PresencePinger } from './PresencePinger';

let sent: string[] = [];
let status = 204;
const newPage = () => Object.assign(new EventTarget(), { visibilityState: 'visible' });
let page = newPage();

beforeEach(() => {
  vi.useFakeTimers();
  sent = [];
  status = 204;
  page = newPage();
  vi.stubGlobal('document', page);
  // Having no requestIdleCallback, this window makes the pinger settle through setTimeout, which
  // the fake clock drives.
  vi.stubGlobal('window', {});
  vi.stubGlobal('addEventListener', () => {});
  vi.stubGlobal('location', { pathname: '/' });
  vi.stubGlobal('requestAnimationFrame', (act: () => void) => setTimeout(act));
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

async function startPinger(): Promise<PresencePinger> {
  const pinger = new PresencePinger({
    endpoint: '/p',
    sid: 's',
    signedIn: () => false,
    post: async (_, init) => {
      sent.push(JSON.parse(String(init?.body)).state);
      return new Response(null, { status });
    },
    // push() returns the new length, so this yields the true that a beacon gives when it is
    // queued.
    beacon: (_, body) => sent.push(JSON.parse(body).gone ? 'gone' : '?') > 0,
  });
  pinger.start();
  // Long enough for the frame and idle timers to run and the first ping to go out. The async form
  // also lets its answer be read, which the 404 test needs.
  await vi.advanceTimersByTimeAsync(10);
  return pinger;
}

function show(visibilityState: string): void {
  page.visibilityState = visibilityState;
  page.dispatchEvent(new Event('visibilitychange'));
}

it('pings every half minute in the menus and once in a match', async () => {
  const pinger = await startPinger();
  // Pings follow 30 and 60 seconds after the first, hence three times 'menu'. The ping for the
  // match sets no timer, so ten minutes add nothing.
  await vi.advanceTimersByTimeAsync(60_000);
  pinger.setInMatch(true);
  await vi.advanceTimersByTimeAsync(600_000);
  pinger.setInMatch(false);
  expect(sent).toEqual(['menu', 'menu', 'menu', 'match', 'menu']);
});

it('says goodbye once and is quiet while hidden', async () => {
  await startPinger();
  show('hidden');
  // A page can be reported hidden more than once; `gone` holds back the second goodbye until a
  // ping clears it.
  show('hidden');
  await vi.advanceTimersByTimeAsync(90_000);
  show('visible');
  expect(sent).toEqual(['menu', 'gone', 'menu']);
});

it('stops for good where the server keeps no presence, and never starts on the console', async () => {
  status = 404;
  const pinger = await startPinger();
  pinger.setInMatch(true);
  show('hidden');
  await vi.advanceTimersByTimeAsync(90_000);
  expect(sent).toEqual(['menu']);

  // The trailing slash is stripped before the comparison, so this path counts as /admin and
  // start() returns without listeners or timers.
  vi.stubGlobal('location', { pathname: '/admin/' });
  await startPinger();
  expect(sent).toEqual(['menu']);
});
