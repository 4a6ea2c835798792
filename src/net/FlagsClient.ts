/**
 * The operators' switches as the server sets them for this player.
 *
 * They only change in the menus: an answer that arrives during a match waits until it is over. Each answer belongs
 * to the account that it was asked for, so a new account makes older answers worthless.
 */

import { type FlagKey, flagRegistry } from '#wire/flagRegistry';
import type { FlagsAnswer, FlagValue } from '#wire/flagsAnswer';

export interface FlagsQuery {
  sid: string;
  platform: string;
  v: string;
}

interface FlagsOptions {
  fetch: (query: FlagsQuery) => Promise<FlagsAnswer>;
  sid: string;
  platform: 'touch' | 'pc';
  version: string;
  idle: () => boolean; // in the menus, with the page in sight
  expose: (use: { key: FlagKey; value: boolean; surface: string }) => void;
  now?: () => number; // ms
}

const freshForMs = 58_000;

export class FlagsClient {
  private readonly options: FlagsOptions;
  private readonly now: () => number;
  private readonly exposed = new Set<FlagKey>();
  private readonly listeners = new Set<() => void>();
  private values: Readonly<Record<string, FlagValue>> = {};
  private revision = -1;
  private askedAt = Number.NEGATIVE_INFINITY;
  private running: { request: Promise<void>; generation: number } | null = null;
  private wanted = false; // somebody asked while no request could start
  private subject: string | null = null;
  private generation = 0; // counts the subjects
  private parked: FlagsAnswer | null = null; // for the present subject, waiting for the menus

  constructor(options: FlagsOptions) {
    this.options = options;
    this.now = options.now ?? Date.now;
  }

  get(key: FlagKey): boolean {
    const value = this.served(key) ? this.values[key] : undefined;
    return typeof value === 'boolean' ? value : flagRegistry[key].fallback;
  }

  served(key: FlagKey): boolean {
    return Object.hasOwn(this.values, key);
  }

  /** Calls back after an answer that changed anything; returns how to stop that. */
  onFlags(listener: () => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  /** Records the first use of a flag that the server set. */
  expose(key: FlagKey, surface: string): void {
    if (!this.served(key) || this.exposed.has(key)) return;
    this.exposed.add(key);
    this.options.expose({ key, value: this.get(key), surface });
  }

  async load(): Promise<void> {
    if (!this.options.idle()) {
      this.wanted = true;
      return;
    }
    this.acceptParked();
    if (this.running) {
      const { request, generation } = this.running;
      if (generation === this.generation) this.wanted = true;
      await request;
      return generation === this.generation ? undefined : this.load();
    }
    this.wanted = false;
    this.askedAt = this.now();
    const request = this.ask(this.generation);
    this.running = { request, generation: this.generation };
    await request;
  }

  /** `subject` names all that the server may tell players apart by; empty when signed out. */
  subjectChanged(subject: string): void {
    if (subject === this.subject) return;
    this.subject = subject;
    this.generation += 1;
    this.parked = null;
    void this.load();
  }

  /** With the flags' revision of each answer about the game's settings. */
  check(revision: number | null | undefined): void {
    if (revision === null || revision === undefined || !this.options.idle()) return;
    this.acceptParked();
    const isStale = this.now() - this.askedAt >= freshForMs;
    if (this.wanted || revision !== this.revision || isStale) void this.load();
  }

  private async ask(generation: number): Promise<void> {
    const { fetch, sid, platform, version } = this.options;
    const answer = await fetch({ sid, platform, v: version }).catch(() => null); // the next check asks again
    this.running = null;
    if (!answer || generation !== this.generation) return;
    if (this.options.idle()) this.accept(answer);
    else this.parked = answer;
  }

  private acceptParked(): void {
    const answer = this.parked;
    this.parked = null;
    if (answer) this.accept(answer);
  }

  private accept({ revision, values }: FlagsAnswer): void {
    const before = this.values;
    this.values = values;
    this.revision = revision;
    const keys = new Set([...Object.keys(before), ...Object.keys(values)]);
    if ([...keys].every((key) => before[key] === values[key])) return;
    for (const listener of [...this.listeners]) listener();
  }
}

let client: FlagsClient | null = null;

export function createFlags(options: FlagsOptions): FlagsClient {
  client = new FlagsClient(options);
  return client;
}

export function flagValue(key: FlagKey): boolean {
  return client ? client.get(key) : flagRegistry[key].fallback;
}

export function exposeFlag(key: FlagKey, surface: string): void {
  client?.expose(key, surface);
}
