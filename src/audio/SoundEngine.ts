/**
 * Every sound of a match and of the menus.
 *
 * A recorded sample is tried first; while there is none, the sound is synthesised, so the game is never silent for want
 * of a file. Speeds are real ones in m/s; `near` is the player's own half of the table.
 */
import type { BounceKind } from '#view/spinKinds';
import { SampleBank, type SampleEntry } from './SampleBank';
import { clipSafeGain, pickVariant, soundJitter } from './samplePlay';
import { audioVariantGroups, type SoundGroup, soundGroupGains } from './soundGroups';
import { muffleAtRim, paddleSoundClass, paddleSoundGain } from './strokeSounds';
import {
  type Glide,
  makeNoise,
  playApplause,
  playNoise,
  playNotes,
  playTock,
  playTone,
  type SynthOutput,
  silence,
} from './synth';

interface SoundOutput {
  ctx: AudioContext;
  out: AudioNode;
}

interface StrokeSound {
  backspin?: number; // rad/s
  near?: boolean;
  rim?: number; // 0 the middle of the blade, 1 its edge
}

export type UiSound = 'ui-click' | 'ui-back' | 'ui-tab' | 'ui-confirm';

interface PlayCounts {
  sample: number;
  synth: number;
}

interface SoundDebugCounts extends PlayCounts {
  byId: Partial<Record<SoundGroup, PlayCounts>>;
}

const masterLevel = 0.8;
const FAR_SIDE_SOUND = { rate: 0.97, gain: 0.85, lowpassHz: 6000 } as const;
const BOUNCE_SOUND_KINDS = {
  plain: { gain: 1, rate: 1 },
  kick: { gain: 1.2, rate: 1.1 },
  grip: { gain: 0.7, rate: 0.85 },
} as const;
const ERROR_SOUND_GAP_MS = 400;

/**
 * The clock of a sleeping graph stands still, and all that was played meanwhile would sound at once when it wakes. The
 * press that wakes it may sound a moment before.
 */
const wakeUpMs = 1000;

export class SoundEngine {
  private ctx: AudioContext | null = null;
  private master: GainNode | null = null;
  private noise: AudioBuffer | null = null;
  private _muted = false;
  private _volume = 1;
  private readonly bank = new SampleBank();
  private readonly lastPick = new Map<SoundGroup, number>();
  private lastError = 0; // ms
  private wokenAt = 0; // ms
  private readonly listeners: (() => void)[] = [];
  private readonly debug: SoundDebugCounts = { sample: 0, synth: 0, byId: {} };

  constructor() {
    if (typeof location !== 'undefined' && new URLSearchParams(location.search).has('debug')) {
      this.exposeDebugHandle();
    }
  }

  get muted(): boolean {
    return this._muted;
  }

  set muted(muted: boolean) {
    const isNew = muted !== this._muted;
    this._muted = muted;
    this.applyMaster();
    if (isNew) this.tellListeners();
  }

  set volume(volume: number) {
    this._volume = Math.min(1, Math.max(0, volume));
    this.applyMaster();
  }

  get running(): boolean {
    return this.ctx?.state === 'running';
  }

  /** Where others may play their own sound; muting is up to them. */
  graph(): SoundOutput | null {
    return this.ctx && this.master ? { ctx: this.ctx, out: this.master } : null;
  }

  /** Calls back when there is a graph, and whenever the sound is muted or unmuted. */
  onChange(listener: () => void): void {
    this.listeners.push(listener);
  }

  loadSamplesAfterFirstFrame(): void {
    this.bank.scheduleLoad();
  }

  /** Makes the graph ahead of the first press. */
  prepare(): void {
    if (this.ctx) return;
    const ctx = makeGraph();
    if (!ctx) return;
    this.ctx = ctx;
    this.wokenAt = performance.now();
    this.master = ctx.createGain();
    this.applyMaster();
    this.master.connect(ctx.destination);
    this.noise = makeNoise(ctx);
    this.bank.attach(ctx);
    this.tellListeners();
  }

  /** To be called from a press or a key: browsers let no page sound before one. */
  unlock(): void {
    this.prepare();
    this.resumeIfStarted();
  }

  suspend(): void {
    if (this.running) this.ctx?.suspend().catch(ignoreRefusal);
  }

  resumeIfStarted(): void {
    if (!this.ctx || this.running || this.ctx.state === 'closed') return;
    this.wokenAt = performance.now();
    this.ctx.resume().catch(ignoreRefusal);
  }

  ready(): SoundOutput | null {
    if (this._muted) return null;
    const isAsleep = !this.running && performance.now() - this.wokenAt > wakeUpMs;
    return isAsleep ? null : this.graph();
  }

  paddle(speed: number, { backspin, near = true, rim = 0 }: StrokeSound = {}): void {
    const muffling = muffleAtRim(rim);
    const group = paddleSoundClass(speed, backspin);
    const gain = paddleSoundGain(speed) * muffling.gain;
    if (this.sample(group, gain, !near, muffling.rate, muffling.lowpassHz)) return;
    const power = Math.min(1, speed / 12);
    const { rate } = muffling;
    const toneGain = (0.35 + 0.4 * power) * muffling.gain;
    this.tock((1150 + 400 * power) * rate, 0.07, toneGain, 2800 * rate, 0.5 + 0.5 * power);
  }

  smash(speed: number, near: boolean): void {
    if (!this.sample('paddle-smash', paddleSoundGain(speed) * 1.15, !near)) {
      this.tock(1450, 0.08, 0.8, 3000, 1);
    }
    this.thump(190, 70, 0.12, near ? 0.55 : 0.4, 0.14);
  }

  tornado(near: boolean): void {
    this.paddle(14, { near });
    const level = near ? 1 : 0.65;
    this.thump(150, 52, 0.2, 0.55 * level, 0.24);
    const sweep: Glide = [
      [380, 0],
      [2600, 0.38],
    ];
    const loudness: Glide = [
      [silence, 0],
      [0.3 * level, 0.09],
      [silence, 0.48],
    ];
    this.rush(sweep, 2.2, loudness, 0.5);
  }

  whoosh(near: boolean): void {
    const sweep: Glide = [
      [500, 0],
      [1700, 0.35],
    ];
    const loudness: Glide = [
      [silence, 0],
      [near ? 0.22 : 0.15, 0.12],
      [silence, 0.45],
    ];
    this.rush(sweep, 1.2, loudness, 0.5);
  }

  touch(near: boolean): void {
    this.tock(near ? 1900 : 1750, 0.035, 0.22, 4200, 0.12);
  }

  armed(): void {
    this.notes([523, 784, 1047], 0.06, 0.09, 'square');
  }

  /** A boss announces the shot that it is known for. */
  signature(): void {
    this.notes([294, 440, 587], 0.045, 0.1, 'sawtooth');
  }

  table(near: boolean, kind: BounceKind | null = null): void {
    const { gain, rate } = BOUNCE_SOUND_KINDS[kind ?? 'plain'];
    if (this.sample('table', gain, !near, rate)) return;
    this.tock((near ? 820 : 760) * rate, 0.09, 0.45 * gain, 2200, 0.35);
  }

  net(): void {
    if (this.sample('net')) return;
    const synth = this.synth();
    if (!synth) return;
    const loudness: Glide = [
      [0.6, 0],
      [silence, 0.12],
    ];
    playNoise(synth, { type: 'lowpass', frequency: [[500, 0]] }, loudness, 0, 0.15);
  }

  edge(near: boolean): void {
    this.tock(near ? 2400 : 2200, 0.035, 0.5, 5200, 0.7);
  }

  post(): void {
    this.tock(3100, 0.06, 0.22, 6500, 0.3);
  }

  tableSide(): void {
    this.tock(520, 0.07, 0.4, 1500, 0.25);
  }

  floor(): void {
    if (!this.sample('floor')) this.tock(420, 0.12, 0.3, 1200, 0.2);
  }

  toss(): void {
    if (!this.sample('toss')) this.tock(1600, 0.03, 0.06, 4000, 0.05);
  }

  point(won: boolean): void {
    if (!this.sample(won ? 'point-won' : 'point-lost')) this.notes(won ? [660, 990] : [520, 390], 0.11, 0.18);
  }

  matchEnd(won: boolean): void {
    if (!this.sample(won ? 'match-win' : 'match-loss')) this.applause(won ? 1 : 0.6);
  }

  levelUp(): void {
    if (!this.sample('level-up')) this.notes([523, 659, 784, 1047], 0.08, 0.16);
  }

  ui(soundId: UiSound): void {
    if (this.sample(soundId)) return;
    if (soundId === 'ui-confirm') this.notes([784, 1175], 0.07, 0.12);
    else if (soundId === 'ui-back') this.tock(1300, 0.035, 0.12, 3000, 0.08);
    else if (soundId === 'ui-tab') this.tock(2100, 0.025, 0.1, 4500, 0.08);
    else this.tock(1700, 0.03, 0.12, 4000, 0.1);
  }

  /** A form may show many errors at once; they make one sound. */
  error(): void {
    const now = performance.now();
    if (now - this.lastError < ERROR_SOUND_GAP_MS) return;
    this.lastError = now;
    if (!this.sample('ui-error')) this.notes([220, 185], 0.09, 0.1, 'square');
  }

  applause(level = 1): void {
    const synth = this.synth();
    if (synth) playApplause(synth, level);
  }

  /** Plays a recorded take. False when there is none and the sound has to be synthesised. */
  sample(group: SoundGroup, gain = 1, far = false, rate = 1, lowpassHz = 0): boolean {
    const output = this.ready();
    if (!output) return true;
    const takes = audioVariantGroups[group].map((id) => this.bank.get(id)).filter((take) => take !== null);
    this.count(group, takes.length > 0 ? 'sample' : 'synth');
    if (takes.length === 0) return false;

    const pick = pickVariant(takes.length, this.lastPick.get(group) ?? -1, Math.random());
    this.lastPick.set(group, pick);
    const level = soundGroupGains[group];
    const jitter = soundJitter(Math.random(), Math.random(), level.cents, level.dB);
    const loudness = level.gain * gain * jitter.gain * (far ? FAR_SIDE_SOUND.gain : 1);
    const pitch = jitter.rate * rate * (far ? FAR_SIDE_SOUND.rate : 1);
    const cutOffs = [far ? FAR_SIDE_SOUND.lowpassHz : 0, lowpassHz].filter((hz) => hz > 0);
    playTake(output, takes[pick], loudness, pitch, cutOffs.length > 0 ? Math.min(...cutOffs) : 0);
    return true;
  }

  tock(toneHz: number, decayS: number, toneGain: number, noiseHz: number, noiseGain: number): void {
    const synth = this.synth();
    if (synth) playTock(synth, toneHz, decayS, toneGain, noiseHz, noiseGain);
  }

  notes(
    frequencies: readonly number[],
    stepS: number,
    gain: number,
    waveform: OscillatorType = 'triangle',
  ): void {
    const synth = this.synth();
    if (synth) playNotes(synth, frequencies, stepS, gain, waveform);
  }

  /** The weight behind a stroke: felt more than heard. */
  private thump(fromHz: number, toHz: number, glideS: number, gain: number, decayS: number): void {
    const synth = this.synth();
    if (!synth) return;
    const pitch: Glide = [
      [fromHz, 0],
      [toHz, glideS],
    ];
    const loudness: Glide = [
      [gain, 0],
      [silence, decayS],
    ];
    playTone(synth, 'sine', pitch, loudness, decayS + 0.02);
  }

  private rush(sweep: Glide, q: number, loudness: Glide, lengthS: number): void {
    const synth = this.synth();
    if (!synth) return;
    playNoise(synth, { type: 'bandpass', frequency: sweep, q }, loudness, 0.4 * Math.random(), lengthS);
  }

  private synth(): SynthOutput | null {
    const output = this.ready();
    return output && this.noise ? { ...output, noise: this.noise } : null;
  }

  private applyMaster(): void {
    if (this.master) this.master.gain.value = this._muted ? 0 : masterLevel * this._volume;
  }

  private tellListeners(): void {
    for (const listener of this.listeners) listener();
  }

  private count(group: SoundGroup, way: keyof PlayCounts): void {
    const counts = this.debug.byId[group] ?? { sample: 0, synth: 0 };
    this.debug.byId[group] = counts;
    counts[way]++;
    this.debug[way]++;
  }

  private exposeDebugHandle(): void {
    const { bank } = this;
    const __sfx = {
      played: () => structuredClone(this.debug),
      bank: () => ({ state: bank.state, format: bank.format, ...bank.counts }),
      context: () => this.ctx?.state ?? 'none',
    };
    Object.assign(globalThis, { __sfx });
  }
}

/** None where the device has no sound: the game goes on without. */
function makeGraph(): AudioContext | null {
  try {
    return new AudioContext();
  } catch {
    return null;
  }
}

function playTake(
  { ctx, out }: SoundOutput,
  take: SampleEntry,
  gain: number,
  rate: number,
  lowpassHz: number,
) {
  const source = ctx.createBufferSource();
  source.buffer = take.buffer;
  source.playbackRate.value = rate;
  const volume = ctx.createGain();
  volume.gain.value = clipSafeGain(gain, take.peak);
  if (lowpassHz > 0) {
    const lowpass = ctx.createBiquadFilter();
    lowpass.type = 'lowpass';
    lowpass.frequency.value = lowpassHz;
    source.connect(lowpass).connect(volume);
  } else {
    source.connect(volume);
  }
  volume.connect(out);
  source.start(ctx.currentTime, take.offset);
}

/** The next press or the app's return tries again. */
function ignoreRefusal(): void {}
