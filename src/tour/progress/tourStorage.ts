import { loadRecord, saveRecord } from '#device/keptRecords';
import { readJson, removeKey } from '#device/store';
import { tourKeys } from '#device/tourTrace';
import {
  emptyTourProgress,
  parseLegacyTourProgress,
  parseTourProgress,
  type TourProgress,
} from './tourProgress';

const keyOf = (userId: string): string => tourKeys.account + userId;

/** Progress from before it was kept by account goes to the first account that opens the tour. */
export function loadTourProgress(userId: string): TourProgress {
  const own = parseTourProgress(loadRecord(keyOf(userId)));
  if (own) return own;
  const old =
    parseTourProgress(readJson(tourKeys.device)) ?? parseLegacyTourProgress(readJson(tourKeys.first));
  if (!old) return emptyTourProgress();
  if (saveTourProgress(userId, old)) {
    removeKey(tourKeys.device);
    removeKey(tourKeys.first);
  }
  return old;
}

/** Whether the device has it, or only this page. */
export const saveTourProgress = (userId: string, progress: TourProgress): boolean =>
  saveRecord(keyOf(userId), progress);
