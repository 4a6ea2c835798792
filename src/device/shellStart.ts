import { isNative, platformName } from './platform';
import { fixSafeArea, watchSystemBars } from './shellBars';
import { interceptLinks } from './shellLinks';
import { loadBridgePlugins } from './shellPlugins';

let starting: Promise<void> | null = null;

/** Before anything else on the page. Does nothing in a browser. */
export function startNativeShell(): Promise<void> {
  starting ??= isNative ? start() : Promise.resolve();
  return starting;
}

async function start(): Promise<void> {
  document.documentElement.classList.add('is-native', `platform-${platformName}`);
  interceptLinks({ document, window });
  try {
    const { statusBar } = await loadBridgePlugins();
    await statusBar.setDark().catch(() => {});
  } catch {
    return; // without plugins there are no bars to watch
  }
  watchSystemBars(document, window);
  fixSafeArea(document, window);
}
