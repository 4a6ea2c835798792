import type { ZoomGestures } from '#client/input/ZoomGestures';
import { ZoomSaver } from '#client/input/ZoomSaver';
import { clientConfig } from '#clientConfig';
import { track } from '#net/usageEvents';
import type { PlayerPrefs } from './PlayerPrefs';

const { settleMs, reportQuietMs } = clientConfig.camera.zoom;

/** The player's zoom of one match is that of the next. */
export function rememberZoom(gestures: ZoomGestures, prefs: PlayerPrefs): ZoomSaver {
  const saver = new ZoomSaver(
    {
      save: (cameraZoom) => prefs.update({ cameraZoom }),
      report: (method, zoom) => track('camera_zoomed', { method, zoom }),
      settleMs,
      quietMs: reportQuietMs,
    },
    gestures.zoom,
  );
  gestures.onZoom = (method, zoom) => saver.zoomed(method, zoom);
  return saver;
}
