/** The start of the page: what must stand before the game, then the 3D arena, then the game on it. */

import '#elements/base.css'; // before any screen's own sheet
import { buildSettings } from '#buildSettings';
import { isNative, platformName, webviewVersion } from '#device/platform';
import { deviceInfo, hideSplash } from '#device/shellEvents';
import { startNativeShell } from '#device/shellStart';
import { deferFlags } from '#elements/countryFlags';
import { ApiClient } from '#net/ApiClient';
import { loadConsent } from '#net/consent';
import { startErrorReports } from '#net/errorReports';
import { productEvent, setAnalyticsConsent, setPlatformProps } from '#net/productAnalytics';
import { loadCachedCatalog } from '#net/storedCatalogue';
import { reportLoadFailed, startUsageEvents } from '#net/usageEvents';
import type { Arena } from '#render/Arena';
import { showGraphicsFailure } from '#ui/graphicsFailure';
import type { GraphicsFailure } from '#view/arenaFrame';
import { App } from './App';
import { afterTwoFrames, bootMark } from './app/bootCover';
import { createArena } from './app/startArena';
import { prepareEngine } from './EngineWorkerClient';

/** A start that fails is told by the boot cover, which hears of every error while it stands. */
export async function bootPage(): Promise<void> {
  try {
    await startGame();
  } catch (error) {
    void hideSplash(); // the phone shell's picture would hide what the cover tells
    throw error;
  }
}

async function startGame(): Promise<void> {
  void startNativeShell();
  if (isNative) void describeDevice();
  startUsageEvents();
  const reports = new ApiClient(); // the game's own client may be what fails
  startErrorReports((report) => void reports.reportError(report), buildSettings.appVersion);
  loadCachedCatalog();
  bootMark('script');

  const start = await createArena();
  bootMark('arena');
  if (!start.arena) {
    showNoGraphics(start.failure, start.attempts);
    return;
  }
  const isDebugged = new URLSearchParams(location.search).has('debug');
  const debug = isDebugged ? await import('./app/debugApi') : null; // before the game, so that its tests find it
  const app = bootApp(start.arena, start.attempts);
  if (!debug) return;
  Object.assign(window, { __brim: debug.makeDebugApi(app) });
  app.ambience.ensure(); // plays any city from the console
}

function bootApp(arena: Arena, attempts: number): App {
  deferFlags();
  const app = new App(arena);
  bootMark('menu');
  app.start();
  afterTwoFrames(prepareEngine); // from now on a match can begin, with or without a connection
  if (attempts > 1) productEvent('graphics_retry', { attempts, recovered: true });
  return app;
}

function showNoGraphics(failure: GraphicsFailure, attempts: number): void {
  showGraphicsFailure(document.getElementById('ui') ?? document.body, failure);
  void hideSplash();
  if (failure === 'forced') return;
  reportLoadFailed('webgl-unavailable');
  if (attempts === 1) return;
  setAnalyticsConsent(loadConsent()?.analytics === true); // else the game does this
  productEvent('graphics_retry', { attempts, recovered: false });
}

async function describeDevice(): Promise<void> {
  setPlatformProps({
    platform: `native-${platformName}`,
    native_shell: true,
    webview_version: webviewVersion(),
  });
  const device = await deviceInfo();
  if (!device) return;
  setPlatformProps({ device_model: device.model.slice(0, 40), os_version: device.osVersion.slice(0, 20) });
}
