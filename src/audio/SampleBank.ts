/**
 * Fetches the recorded sounds when the page has nothing better to do, and holds those that are ready to play.
 *
 * Files may arrive before the player's first press, which is what an audio graph waits for: they are kept as bytes
 * until there is a graph that can decode them.
 */
import { audioSampleTags } from './audioSampleTags';
import { findOnset, peakLevel } from './samplePlay';
import { type AudioSampleId, audioSampleIds } from './soundGroups';

export type AudioFormat = 'ogg' | 'm4a';
type BankState = 'idle' | 'skipped' | 'loading' | 'loaded' | 'failed';

export interface SampleEntry {
  buffer: AudioBuffer;
  offset: number; // s, where the sound begins
  peak: number; // largest absolute value
}

const SAMPLE_FETCH_LANES = 6;
const FIRST_PAINT_WAIT_MS = 3000;
const SAMPLE_IDLE_TIMEOUT_MS = 3000;

function chooseAudioFormat(canPlay: (mediaType: string) => string): AudioFormat | null {
  if (canPlay('audio/ogg; codecs="opus"')) return 'ogg';
  if (canPlay('audio/mp4; codecs="mp4a.40.2"')) return 'm4a';
  return null;
}

export function audioSampleUrl(id: AudioSampleId, format: AudioFormat): string {
  return `/assets/audio/${id}.${format}?v=${audioSampleTags[id]}`;
}

/** What browsers tell of the line, where they do. */
interface ConnectionInfo {
  saveData?: boolean;
  effectiveType?: string;
}

export function audioAllowedOnConnection(info: ConnectionInfo | null | undefined): boolean {
  if (!info) return true;
  return !info.saveData && info.effectiveType !== 'slow-2g' && info.effectiveType !== '2g';
}

export class SampleBank {
  state: BankState = 'idle';
  format: AudioFormat | null = null;
  readonly counts = { fetched: 0, decoded: 0, failed: 0 };
  private ctx: BaseAudioContext | null = null;
  private readonly pending = new Map<AudioSampleId, ArrayBuffer>();
  private readonly ready = new Map<AudioSampleId, SampleEntry>();
  private scheduled = false;

  get(id: AudioSampleId): SampleEntry | null {
    return this.ready.get(id) ?? null;
  }

  attach(ctx: BaseAudioContext): void {
    if (this.ctx) return;
    this.ctx = ctx;
    for (const [id, bytes] of this.pending) void this.decode(id, bytes);
    this.pending.clear();
  }

  /** Loads once the first picture stands and the page is idle. */
  scheduleLoad(): void {
    if (this.scheduled) return;
    this.scheduled = true;
    afterFirstPaint(() => {
      const load = () => void this.load();
      if (typeof requestIdleCallback === 'function') {
        requestIdleCallback(load, { timeout: SAMPLE_IDLE_TIMEOUT_MS });
      } else {
        setTimeout(load, 200);
      }
    });
  }

  async load(): Promise<void> {
    if (this.state !== 'idle') return;
    const format = playableFormat();
    if (!format || !audioAllowedOnConnection(connection())) {
      this.state = 'skipped';
      return;
    }
    this.format = format;
    this.state = 'loading';
    const [first, ...others] = audioSampleIds;
    if (!(await this.fetchOne(first, format))) {
      this.state = 'failed'; // a site without sounds is asked only once
      return;
    }
    const lane = async () => {
      for (let id = others.shift(); id; id = others.shift()) await this.fetchOne(id, format);
    };
    await Promise.all(Array.from({ length: SAMPLE_FETCH_LANES }, lane));
    this.state = 'loaded';
  }

  private async fetchOne(id: AudioSampleId, format: AudioFormat): Promise<boolean> {
    try {
      const response = await fetch(audioSampleUrl(id, format));
      const isPage = response.headers.get('content-type')?.startsWith('text/'); // the site's answer to a wrong address
      if (!response.ok || isPage) throw new Error(`bad response for ${id}`);
      const bytes = await response.arrayBuffer();
      this.counts.fetched++;
      if (this.ctx) void this.decode(id, bytes);
      else this.pending.set(id, bytes);
      return true;
    } catch {
      this.counts.failed++; // the game synthesises what it has no sample of
      return false;
    }
  }

  private async decode(id: AudioSampleId, bytes: ArrayBuffer): Promise<void> {
    if (!this.ctx) return;
    try {
      const buffer = await this.ctx.decodeAudioData(bytes);
      const samples = buffer.getChannelData(0);
      const offset = findOnset(samples, buffer.sampleRate);
      this.ready.set(id, { buffer, offset, peak: peakLevel(samples) });
      this.counts.decoded++;
    } catch {
      this.counts.failed++;
    }
  }
}

function playableFormat(): AudioFormat | null {
  try {
    const player = document.createElement('audio');
    return chooseAudioFormat((mediaType) => player.canPlayType(mediaType));
  } catch {
    return null;
  }
}

function connection(): ConnectionInfo | undefined {
  const device: Navigator & { connection?: ConnectionInfo } = navigator;
  return device.connection;
}

function hasPainted(): boolean {
  try {
    return performance.getEntriesByName('first-contentful-paint').length > 0;
  } catch {
    return true;
  }
}

function afterFirstPaint(then: () => void): void {
  const askedAt = performance.now();
  let frames = 0;
  const onFrame = () => {
    frames++;
    const isOverdue = performance.now() - askedAt > FIRST_PAINT_WAIT_MS;
    if (frames >= 2 && (isOverdue || hasPainted())) then();
    else requestAnimationFrame(onFrame);
  };
  if (document.readyState === 'complete') requestAnimationFrame(onFrame);
  else addEventListener('load', () => requestAnimationFrame(onFrame), { once: true });
}
