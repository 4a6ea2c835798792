/*
 * Runs the shell modules against a fake set of plugins whose methods mostly write their name and
 * arguments into one list, so a test can compare which native calls were made and in what order.
 * Before each test the globals and the bridge are stubbed and the module cache is emptied; the
 * test then changes what it needs and imports the modules itself. Importing them at the top would
 * keep their state, such as a held lock, from one test to the next.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { ShellPlugins } from './shellPlugins';

let calls: string[] = [];
/**
 * Makes a fake plugin method that logs its name and arguments as one text: hiding the splash with
 * 200 logs "splash 200".
 */
const done =
  (name: string) =>
  async (...values: unknown[]): Promise<void> =>
    void calls.push([name, ...values].join(' '));
const refused = async (): Promise<never> => {
  throw new Error('refused');
};

let plugins: ShellPlugins;
let wakeLock: { request: () => Promise<unknown> };

/** The modules find out where they run when they load, so each test loads them anew. */
beforeEach(() => {
  calls = [];
  plugins = {
    systemBars: { hide: done('hide bars'), show: done('show bars') },
    statusBar: { hide: done('hide status'), show: done('show status'), setDark: done('dark') },
    splash: { hide: done('splash') },
    splashGate: null,
    app: {
      onBackButton: async () => () => void calls.push('dropped'),
      onActiveChange: refused,
      onLink: refused,
      launchLink: async () => null,
      minimize: done('minimize'),
    },
    browser: { open: done('browser') },
    haptics: { vibrate: done('vibrate'), impact: done('impact') },
    keepAwake: { on: done('awake'), off: done('sleep'), isOn: async () => true },
  };
  wakeLock = { request: refused };
  vi.resetModules();
  vi.stubEnv('KESTROVA_NATIVE', 'true');
  vi.stubGlobal('navigator', {
    userAgent: 'Android KestrovaApp',
    wakeLock: { request: () => wakeLock.request() },
  });
  vi.stubGlobal('document', new EventTarget());
  // Hands over the plugins as they are when the bridge loads, so a test can still swap one before
  // that.
  vi.doMock('./shellBridge', () => ({ shellBridge: { loadPlugins: async () => plugins } }));
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.unstubAllEnvs();
  vi.doUnmock('./shellBridge');
});

it('without a wake lock the shell keeps the screen on, and the last wish wins', async () => {
  const { setKeepAwake, releaseKeepAwake, setKeepAwakeReporter } = await import('./shellAwake');
  const ways: string[] = [];
  setKeepAwakeReporter((way) => void ways.push(way));
  // The first two calls aren't awaited: the queue has to run all three in order, and the last
  // await covers them all.
  void setKeepAwake(true);
  void setKeepAwake(false);
  await setKeepAwake(true);
  expect(calls).toEqual(['awake', 'sleep', 'awake']);
  expect(ways).toEqual(['plugin', 'plugin']);
  // Null because a match still wants the screen on. After the wish is withdrawn nothing is held,
  // yet the fake shell still reports itself awake, and both facts are passed on.
  expect(await releaseKeepAwake()).toBeNull();
  await setKeepAwake(false);
  expect(await releaseKeepAwake()).toEqual({ held: false, keptAwake: true });
});

it('takes the wake lock again when the page comes back', async () => {
  const locks: EventTarget[] = [];
  wakeLock.request = async () => {
    const lock = Object.assign(new EventTarget(), { release: done('released') });
    locks.push(lock);
    return lock;
  };
  const { setKeepAwake } = await import('./shellAwake');
  await setKeepAwake(true);
  // Plays the system taking the lock away and the page coming back. The next call asks for what is
  // already wanted, so it adds no task and just waits for the lock being taken again.
  locks[0].dispatchEvent(new Event('release'));
  Object.assign(document, { visibilityState: 'visible' });
  document.dispatchEvent(new Event('visibilitychange'));
  await setKeepAwake(true);
  await setKeepAwake(false);
  expect(locks).toHaveLength(2);
  // Only the second lock is released by the code; the first was already gone.
  expect(calls).toEqual(['released']);
});

it('hides the status bar where the system bars can’t be', async () => {
  plugins.systemBars.hide = refused;
  const { setImmersive } = await import('./shellBars');
  await setImmersive(true);
  await setImmersive(false);
  expect(calls).toEqual(['hide status', 'show bars']);
});

it('falls back to the standard splash when the app’s own fails', async () => {
  plugins.splashGate = { hide: refused };
  const { hideSplash } = await import('./shellEvents');
  await hideSplash();
  expect(calls).toEqual(['splash 200']);
});

it('drops a subscription that was given up before the shell had made it', async () => {
  const { listenBackButton } = await import('./shellEvents');
  const { loadBridgePlugins } = await import('./shellPlugins');
  // Dropped before the plugins load, so it never connects. Had it connected, "dropped" would be
  // logged twice.
  const early = listenBackButton(() => {});
  early();
  const late = listenBackButton(() => {});
  await loadBridgePlugins();
  // Gives the second subscription a turn to receive its drop function before it is used.
  await Promise.resolve();
  late();
  expect(calls).toEqual(['dropped']);
});

it('buzzes by the speed of the hit, once the shell is there', async () => {
  const { buzzHit, setVibration } = await import('./haptics');
  const { loadBridgePlugins } = await import('./shellPlugins');
  setVibration(true);
  // No plugins are loaded yet, so this buzz is lost and not made up for later: no call for speed 9
  // is in the list.
  buzzHit(9);
  await loadBridgePlugins();
  for (const speed of [0, 3, 8.8]) buzzHit(speed);
  expect(calls).toEqual(['impact light', 'impact heavy']);
});

it('a missing bridge costs the native niceties only', async () => {
  // The empty flag makes loading the bridge fail. The wrappers swallow that or answer null; only
  // the direct call to loadBridgePlugins shows the error.
  vi.stubEnv('KESTROVA_NATIVE', '');
  const { setMatchMode } = await import('./shellBars');
  const { hideSplash, deviceInfo } = await import('./shellEvents');
  const { loadBridgePlugins } = await import('./shellPlugins');
  await setMatchMode(true);
  await hideSplash();
  expect(await deviceInfo()).toBeNull();
  await expect(loadBridgePlugins()).rejects.toMatchObject({ code: 'not-available' });
  expect(calls).toEqual([]);
});
