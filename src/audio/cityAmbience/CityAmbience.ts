/**
 * How a tour city sounds: a rig to play through, a bed of loops on it, and a crowd that follows the match.
 *
 * There is one road to every change. Whatever happens (another city, a muted page, a loop that has been rendered) asks
 * for a `refresh`, which compares what should sound with what does, and moves from one to the other by fades.
 */
import type { AmbienceHost, CityAmbienceOptions } from '#audio/ambienceHost';
import { audioConfig } from '#clientConfig';
import { AmbienceBufferStore, idleSchedule, type Schedule, toBuffer } from './AmbienceBufferStore';
import { type AmbienceBed, fadeBed, startAmbienceBed } from './ambienceBed';
import { installDebugHook } from './ambienceDebug';
import { type AmbienceRig, buildAmbienceRig, setHall } from './ambienceRig';
import { fadeToSilence } from './automation';
import { applauseJobs, bedJobs, bedKey, cityKey, crowdLevel, murmurKey } from './bedJobs';
import { CrowdReactions } from './CrowdReactions';
import { layersFor, recipeFor, rhythmFor, type ScatterKind, TEMPER_ENERGY } from './cityRecipe';
import { buildCrowdStage, type CrowdStage } from './crowdStage';
import { renderWhiteNoise } from './renderLoops';

const config = audioConfig.ambience;

interface DeviceInfo {
  hardwareConcurrency?: number;
  deviceMemory?: number; // GB
}

/**
 * A value the browser doesn't give counts as 0, which means unknown and never weak. So 2 cores
 * with 8 GB are weak, while 4 cores with no memory given are not.
 */
function isWeakDevice({ hardwareConcurrency: cores = 0, deviceMemory: memory = 0 }: DeviceInfo): boolean {
  return (cores > 0 && cores <= 2) || (memory > 0 && memory <= 1);
}

interface Surroundings {
  schedule?: Schedule;
  weakDevice?: boolean;
  visibility?: Pick<Document, 'hidden' | 'addEventListener'>;
}

/**
 * `city`, `opts` and the flags hold what is wanted, `rig` and `bed` what sounds. The public
 * setters change the wanted side and call `refresh`; `rig` and `bed` are replaced only within
 * `sync` and the methods it calls.
 */
export class CityAmbience {
  /**
   * The callback reads the fields when a reaction needs them, so it may be made before the
   * constructor has set them.
   */
  readonly crowd = new CrowdReactions(() => this.stage());
  private readonly store: AmbienceBufferStore;
  private readonly weak: boolean;
  /**
   * Shared by all node sets, so nodes that still fade are counted after `rig` and `bed` have been
   * let go.
   */
  private readonly live = { n: 0 };
  private city: string | null = null;
  private opts: CityAmbienceOptions = { crowd: 0.5, timeOfDay: 'night', boss: false };
  private _enabled = true;
  private _lowCost = false;
  private hidden = false;
  private white: { graph: AudioContext; buffer: AudioBuffer } | null = null;
  private rig: AmbienceRig | null = null;
  private bed: AmbienceBed | null = null;
  private stageCache: CrowdStage | null = null; // of the present rig and bed
  private refreshing = false;
  private again = false;

  constructor(
    private readonly host: AmbienceHost,
    { schedule = idleSchedule, weakDevice, visibility = globalThis.document }: Surroundings = {},
  ) {
    // The store reports when its queue is empty, and this refresh then starts the bed that had to
    // wait.
    this.store = new AmbienceBufferStore(schedule, () => this.refresh());
    // `navigator` is read only if the caller leaves `weakDevice` open.
    this.weak = weakDevice ?? isWeakDevice(navigator);
    // Without a document the page counts as visible.
    this.hidden = visibility?.hidden ?? false;
    visibility?.addEventListener('visibilitychange', () => {
      this.hidden = visibility.hidden;
      this.refresh();
    });
    host.onChange(() => this.refresh());
    if (typeof location !== 'undefined' && new URLSearchParams(location.search).has('debug')) {
      installDebugHook(this, () => host.unlock?.());
    }
  }

  get enabled(): boolean {
    return this._enabled;
  }

  set enabled(enabled: boolean) {
    this._enabled = enabled;
    this.refresh();
  }

  /** No bed and no room, only the crowd's reactions. */
  get lowCost(): boolean {
    // A weak device stays at low cost even after the setter was given false.
    return this._lowCost || this.weak;
  }

  set lowCost(lowCost: boolean) {
    this._lowCost = lowCost;
    this.refresh();
  }

  get boss(): boolean {
    return this.opts.boss;
  }

  setCity(id: string | null, options?: Readonly<CityAmbienceOptions>): void {
    // A copy, so later changes to the caller's object have no effect. Without options the last
    // ones stay in force.
    if (options) this.opts = { ...options };
    // Leaving with null evicts nothing, so a return to the same city finds its loops again.
    if (id !== null && id !== this.city) this.keepOnly(id);
    this.city = id;
    this.refresh();
  }

  prepare(id: string, options?: Readonly<CityAmbienceOptions>): void {
    if (!this._enabled || this.lowCost) return;
    if (id !== this.city) this.keepOnly(id);
    // Jobs are served in order, so the loops of the city come before the applause.
    this.store.ensure(bedJobs(id, options));
    this.store.ensure(applauseJobs);
  }

  debugState() {
    return {
      city: this.city,
      bed: this.bed !== null,
      rig: this.rig !== null,
      enabled: this._enabled,
      lowCost: this.lowCost,
      liveNodes: this.live.n,
      renders: this.store.renders,
      context: this.host.graph()?.ctx.state ?? 'none',
    };
  }

  private refresh(): void {
    // Set before the guard, so that a call made while `sync` runs isn't lost: the loop below takes
    // another turn instead of nesting a second `sync` in a half-finished one.
    this.again = true;
    if (this.refreshing) return;
    this.refreshing = true;
    while (this.again) {
      this.again = false;
      this.sync();
    }
    this.refreshing = false;
  }

  private sync(): void {
    // Rig, bed and options may all change below, so the stage has to be built anew from them.
    this.stageCache = null;
    const { city, host } = this;
    if (city === null) {
      this.dropRig(config.fadeOutS);
      return;
    }
    // The host is asked for its graph only if something may sound.
    const graph = this._enabled && !this.hidden && !host.muted ? host.graph() : null;
    if (!graph) {
      this.dropRig(config.quickFadeS);
      return;
    }
    // The rig comes first, since the hall is set on it and the bed plays through it.
    const rig = this.rigFor(graph.ctx, graph.out);
    setHall(rig, recipeFor(city).hall);
    this.syncBed(rig, city);
  }

  private rigFor(ctx: AudioContext, out: AudioNode): AmbienceRig {
    // A rig fits if it belongs to this graph and has a room exactly when the cost isn't low. When
    // `lowCost` is switched on, a rig with a room no longer fits and is replaced by one without.
    const isFit = this.rig?.ctx === ctx && (this.rig.room === null) === this.lowCost;
    // Does nothing if there is no rig; otherwise the old one fades while its successor is built.
    if (!isFit) this.dropRig(config.quickFadeS);
    this.rig ??= buildAmbienceRig(ctx, out, this.live, this.lowCost);
    return this.rig;
  }

  /** A bed plays on until the next one has all its loops. */
  private syncBed(rig: AmbienceRig, city: string): void {
    const wanted = this.lowCost ? null : bedKey(city, this.opts);
    const current = this.bed?.key ?? null;
    // The loops are asked for only if another bed is wanted, so a bed that plays on causes no
    // rendering even when its loops have left the store.
    const isReady = wanted === null || wanted === current || this.store.ensure(bedJobs(city, this.opts));
    // Asked for at low cost too, as the crowd claps there as well, and after the bed's jobs so
    // that those are rendered first.
    this.store.ensure(applauseJobs);
    if (wanted === current || !isReady) return;

    const now = rig.ctx.currentTime;
    // Old and new start from the same `now`, so they overlap while the old one fades.
    if (this.bed) fadeBed(this.bed, now, config.fadeOutS);
    this.bed = wanted === null ? null : this.startBed(rig, city, wanted, now);
  }

  /**
   * Called once `ensure` has found all jobs of this bed rendered.
   */
  private startBed(rig: AmbienceRig, city: string, key: string, now: number): AmbienceBed {
    const { store, opts } = this;
    const recipe = recipeFor(city);
    const spec = {
      key,
      recipe,
      crowd: crowdLevel(opts),
      layers: layersFor(recipe, opts.timeOfDay),
      rhythm: rhythmFor(recipe, opts.boss),
      white: this.whiteFor(rig.ctx),
      murmur: store.buffer(rig.ctx, murmurKey),
      rhythmBuf: store.buffer(rig.ctx, cityKey(city, 'rhythm')),
      // Looked up by kind when the bed asks for it, not here.
      scatter: (kind: ScatterKind) => store.buffer(rig.ctx, cityKey(city, kind)),
    };
    return startAmbienceBed(rig, spec, this.live, now);
  }

  /** The loops of one city at a time, and those that all share. */
  private keepOnly(city: string): void {
    // For `rio` this keeps `city:rio:rhythm` and every key without the `city:` prefix, and drops
    // `city:london:rain`. The closing colon keeps out a city whose id merely begins with the same
    // letters.
    this.store.evict((key) => !key.startsWith('city:') || key.startsWith(`city:${city}:`));
  }

  private whiteFor(ctx: AudioContext): AudioBuffer {
    // Rendered at once rather than through the store, and again only for another graph. Bed and
    // crowd share the buffer.
    if (this.white?.graph !== ctx) {
      const samples = renderWhiteNoise(config.textureRate, config.noiseSeconds, 7);
      this.white = { graph: ctx, buffer: toBuffer(ctx, samples, config.textureRate) };
    }
    return this.white.buffer;
  }

  private dropRig(durationS: number): void {
    const { rig, bed } = this;
    if (!rig) return;
    // Cleared before the fade, so that a new rig can be built while this one still sounds.
    this.rig = null;
    this.bed = null;
    const now = rig.ctx.currentTime;
    fadeToSilence(rig.bus.gain, now, durationS);
    // With a bed, the rig must outlast it, so it is stopped from the callback, which reads the
    // time afresh because `now` has passed by then. Without one it stops just after the fade: from
    // 10 s with a fade of 2 s, at 12.05 s.
    if (bed) fadeBed(bed, now, durationS, () => rig.set.stopAt(rig.ctx.currentTime));
    else rig.set.stopAt(now + durationS + 0.05);
  }

  private stage(): CrowdStage | null {
    const { rig, bed, city, store, live, opts } = this;
    // With null the crowd's reactions do nothing, so they may be called at any time.
    if (!rig || city === null) return null;
    if (!this.stageCache) {
      const { temper, whistles = false } = recipeFor(city);
      // An empty venue still has half the energy of its temper; a crowd level of 0.5 gives 0.75 of
      // it.
      const energy = TEMPER_ENERGY[temper] * (0.5 + 0.5 * crowdLevel(opts));
      const white = this.whiteFor(rig.ctx);
      // Built at the first reaction after a `sync`, then reused until the next one.
      this.stageCache = buildCrowdStage(
        { rig, bed, white, store, live },
        { energy, boss: opts.boss, whistles },
      );
    }
    return this.stageCache;
  }
}
