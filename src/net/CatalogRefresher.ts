/**
 * Keeps the page on the server's current catalogue of looks, and never changes it during a match: a question waits
 * until the match is over, and so does an answer that comes in the middle.
 */

import { apiBase } from '#buildSettings';
import { getCatalogue } from '#core/catalogue/currentCatalogue';
import { requestTimeoutMs } from './ApiClient';
import { adoptCatalogue, saveCachedCatalog } from './storedCatalogue';

const listeners = new Set<() => void>();

/** Returns what ends it. */
export function onCatalogChange(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export class CatalogRefresher {
  private started = false;
  private isWanted = false; // asked for during a match
  private running: Promise<void> | null = null;
  private arrived: unknown = null; // during a match

  constructor(
    private readonly isBusy: () => boolean, // a match is running
    private readonly send: typeof fetch = (...request) => fetch(...request),
  ) {}

  start(): void {
    if (this.started) return;
    this.started = true;
    void this.refresh();
  }

  /** With the hash that another answer of the server has named. */
  checkHash(hash: string | null): void {
    if (this.started && hash !== null && hash !== getCatalogue().hash) void this.refresh();
  }

  /** A match has ended. */
  idle(): void {
    const { arrived, isWanted } = this;
    this.arrived = null;
    this.isWanted = false;
    if (arrived !== null) this.apply(arrived);
    if (isWanted) void this.refresh();
  }

  refresh(): Promise<void> {
    if (this.isBusy()) {
      this.isWanted = true;
      return Promise.resolve();
    }
    this.running ??= this.fetchCatalog().finally(() => {
      this.running = null;
    });
    return this.running;
  }

  private async fetchCatalog(): Promise<void> {
    const abort = new AbortController();
    const timer = setTimeout(() => abort.abort(), requestTimeoutMs);
    try {
      const response = await this.send(`${apiBase}/api/catalog`, { ...condition(), signal: abort.signal });
      if (response.status !== 200) return;
      const catalogue: unknown = await response.json();
      if (this.isBusy()) this.arrived = catalogue;
      else this.apply(catalogue);
    } catch {
      // The looks stay as they are until the next occasion.
    } finally {
      clearTimeout(timer);
    }
  }

  private apply(catalogue: unknown): void {
    if (!adoptCatalogue(catalogue)) return;
    saveCachedCatalog(catalogue);
    for (const listener of [...listeners]) listener();
  }
}

/** Another origin would have to allow the header first, so there the browser's own cache asks. */
function condition(): RequestInit {
  const isSameOrigin = new URL(apiBase, location.href).origin === location.origin;
  return isSameOrigin
    ? { cache: 'no-store', headers: { 'if-none-match': `"${getCatalogue().hash}"` } }
    : { cache: 'no-cache' };
}
