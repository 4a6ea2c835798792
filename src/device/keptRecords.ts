/**
 * Records that must not get lost, such as matches that the server hasn't heard of. While the device stores nothing, being
 * full say, the page itself keeps them.
 *
 * Other tabs write to the same storage: read a record right before you change it, and let nothing wait in between.
 */

import { readJson, removeKey, writeStore } from './store';

const unsaved = new Map<string, unknown>(); // by key

export const loadRecord = (key: string): unknown => (unsaved.has(key) ? unsaved.get(key) : readJson(key));

/** Whether the device has it now, or no longer has it, when it is null. */
export function saveRecord(key: string, record: unknown): boolean {
  if (record === null) removeKey(key);
  else writeStore(key, record);
  const isSaved = JSON.stringify(readJson(key)) === JSON.stringify(record);
  if (isSaved) unsaved.delete(key);
  else unsaved.set(key, record);
  return isSaved;
}

/** Some of them go with the page. */
export const hasUnsavedRecords = (): boolean => unsaved.size > 0;
