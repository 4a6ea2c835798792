/**
 * Small JSON records in the browser's local storage. Nothing here throws: storage that is blocked, full or
 * damaged reads as empty and loses what is written, and the game goes on with what it holds in memory.
 */

import { isRecord } from '#core/maths/canonicalJson';

export function readJson(key: string): unknown {
  try {
    const text = localStorage.getItem(key);
    return text === null ? null : JSON.parse(text);
  } catch {
    return null;
  }
}

/** The stored record over the defaults. Its fields are as they were stored: the reader checks what it uses. */
export function readStore<T extends object>(key: string, defaults: T): T {
  const stored = readJson(key);
  return isRecord(stored) ? { ...defaults, ...stored } : { ...defaults };
}

export function writeStore(key: string, value: unknown): void {
  try {
    localStorage.setItem(key, JSON.stringify(value));
  } catch {
    // The game keeps the value for this page.
  }
}

export function removeKey(key: string): void {
  try {
    localStorage.removeItem(key);
  } catch {
    // What can't be reached can't be read either.
  }
}
