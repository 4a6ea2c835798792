import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { memoryStorage } from '#device/memoryStorage';
import { ApiError } from '#net/ApiError';
import { Awards } from './Awards';
import { Court } from './Court';

let device: EventTarget;
beforeEach(() => {
  vi.useFakeTimers();
  device = new EventTarget();
  vi.stubGlobal('addEventListener', device.addEventListener.bind(device));
  vi.stubGlobal('localStorage', memoryStorage());
  vi.stubGlobal('navigator', { onLine: false });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const match = { difficulty: 'easy', won: true, scoreFor: 11, scoreAgainst: 3, durationS: 90 } as const;
const settled = Promise.resolve();

/** The game as one page shows it. What the device keeps outlives it. */
function openPage(busy: number[] = []) {
  const account = { me: { id: 'ann' }, token: 'token', sendResult };
  const court = new Court();
  court.moment = 'result';
  const menus = { showXp: vi.fn(), showBolts: () => {} };
  const counted: string[] = [];
  async function sendResult({ id }: { id: string }) {
    if (!navigator.onLine) throw ApiError.network();
    const status = busy.shift();
    if (status) throw ApiError.fromReply({ error: 'refused' }, status);
    counted.push(id);
    const xp = { gained: 10, xp: 10 * counted.length, level: 1, leveledUp: false, note: null };
    return { xp, bolts: { balance: 100 }, tour: null };
  }
  const visitor = { redrawMainMenu: () => {} };
  const parts = { account, court, menus, store: {}, visitor };
  const awards = new Awards(parts as unknown as ConstructorParameters<typeof Awards>[0]);
  return { account, awards, counted, court, menus };
}

function comeOnline(): void {
  vi.stubGlobal('navigator', { onLine: true });
  device.dispatchEvent(new Event('online'));
}

it.each([
  ['counts when its player comes out, though the server is busy', 'ann', [502, 429], 1],
  ['counts for nobody else who signs in meanwhile', 'ben', [], 0],
  ['is forgotten when the server refuses it', 'ann', [400], 0],
])('a match that ends in a tunnel %s', async (_, later, busy, times) => {
  const { account, awards, counted } = openPage(busy);
  void awards.report(match, settled);
  await vi.advanceTimersByTimeAsync(600_000);
  account.me.id = later;
  comeOnline();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(counted).toHaveLength(times);
});

it('matches that were won without network count once, though their page is closed', async () => {
  const first = openPage();
  void first.awards.report(match, settled);
  void first.awards.report(match, settled);
  await vi.advanceTimersByTimeAsync(1000);

  const later = openPage([503]);
  vi.stubGlobal('navigator', { onLine: true });
  await later.awards.sendUnsent();
  expect(later.counted).toEqual([]);
  await Promise.all([later.awards.sendUnsent(), later.awards.sendUnsent()]);
  expect(new Set(later.counted).size).toBe(2);
  await openPage().awards.sendUnsent();
  expect(later.counted).toHaveLength(2);
  expect(later.menus.showXp).not.toHaveBeenCalled(); // no result is theirs
});

it('a result shows the XP of its own match, though an older one comes with it, and neither in mid-match', async () => {
  const { awards, counted, court, menus } = openPage();
  void awards.report(match, settled);
  void awards.report(match, settled);
  await vi.advanceTimersByTimeAsync(1000);
  vi.stubGlobal('navigator', { onLine: true });
  court.moment = 'play';
  await awards.sendUnsent();
  expect(counted).toEqual([]);
  court.moment = 'result';
  await awards.sendUnsent();
  expect(counted).toHaveLength(2);
  expect(menus.showXp.mock.calls).toEqual([[expect.objectContaining({ xp: 20 }), 'ai', '']]);
});

it('a match is sent with its last point, and its XP wait for the result', async () => {
  const { awards, counted, court, menus } = openPage();
  vi.stubGlobal('navigator', { onLine: true });
  court.moment = 'play';
  let settle = (): void => {};
  const result = new Promise<void>((resolve) => {
    settle = resolve;
  });
  void awards.report(match, result);
  await vi.advanceTimersByTimeAsync(1000);
  expect([counted.length, menus.showXp.mock.calls.length]).toEqual([1, 0]);
  court.moment = 'result';
  settle();
  await vi.advanceTimersByTimeAsync(0);
  expect(menus.showXp).toHaveBeenCalledOnce();
});

it('where the device stores nothing, the page itself keeps a match', async () => {
  const { awards, counted } = openPage();
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  void awards.report(match, settled);
  await vi.advanceTimersByTimeAsync(1000);
  vi.stubGlobal('navigator', { onLine: true });
  await awards.sendUnsent();
  await awards.sendUnsent();
  expect(counted).toHaveLength(1);
});
