/**
 * From the plain room to the detailed one, if the device can take it.
 *
 * The game starts in the plain room. The detailed one is loaded and prepared beside the running game and swapped in on
 * a quiet frame. Frame times from before and after the swap decide whether it stays; a device that failed is spared the
 * attempt for some weeks. Each drawn frame moves this along by one step at most.
 */
import { loadGfxMemory, saveGfxMemory } from '#device/gfxMemory';
import { graphicsFlags } from '#device/graphicsFlags';
import type { RoomReason, RoomUpgradeState, RoomVerdict } from '#view/graphicsDiagnostics';
import { framesGotSlower, trimmedMean } from './frameTimes';
import type { PreparedRoom, RoomAssets, RoomTargets } from './pbrRoom/detailedRoom';
import { chooseRoomQuality, type RoomQualityInputs, readRoomQualityInputs } from './roomQuality';

/** What the module of the detailed room offers. */
interface DetailedRoomModule {
  loadRoomAssets(): Promise<RoomAssets>;
  prepareRoom(assets: RoomAssets, targets: RoomTargets): Promise<PreparedRoom>;
  disposeRoomAssets(assets: RoomAssets): void;
}

const timesBefore = { needed: 45, kept: 90 }; // frames
const timesAfter = { dropped: 15, needed: 105 }; // the first ones still settle

const finalStates: ReadonlySet<RoomUpgradeState> = new Set(['off', 'kept', 'reverted', 'failed']);

export class RoomUpgrade implements RoomVerdict {
  state: RoomUpgradeState;
  reason: RoomReason;
  appliedAt: number | null = null; // ms since the page started
  guard: RoomVerdict['guard'] = null;

  private readonly forced: boolean; // stays, however slow
  private readonly lowByChoice: boolean;
  private loaded: { module: DetailedRoomModule; assets: RoomAssets } | null = null;
  private room: PreparedRoom | null = null;
  private rebuildPending = false; // the context came back during the preparation
  private before: number[] = []; // frame times, ms
  private after: number[] = [];

  constructor(
    private readonly targets: RoomTargets,
    inputs: Readonly<RoomQualityInputs> = readRoomQualityInputs(),
    private readonly importModule: () => Promise<DetailedRoomModule> = () => import('./pbrRoom/detailedRoom'),
  ) {
    const { quality, reason } = chooseRoomQuality(inputs);
    this.state = quality === 'high' ? 'waiting' : 'off';
    this.reason = reason;
    this.forced = reason === 'forced-high';
    this.lowByChoice = quality === 'low' && inputs.graphics === 'low';
    if (reason === 'remembered-slow') graphicsFlags.roomRememberedSlow = true;
  }

  /** Effects and textures take their cheaper forms. */
  get lowCost(): boolean {
    return this.lowByChoice || this.state === 'reverted' || this.reason === 'remembered-slow';
  }

  /** The room may be shown: it keeps its looks for now. */
  get settled(): boolean {
    return this.final || this.state === 'applied';
  }

  /** Nothing will change any more. */
  get final(): boolean {
    return finalStates.has(this.state);
  }

  /** Once per drawn frame, after it was drawn. */
  frame(quiet: boolean, dtS: number): void {
    if (this.final) return;
    const ms = document.hidden ? 0 : dtS * 1000;
    if (this.state === 'waiting') {
      performance.mark('kestrova:room-upgrade-start');
      this.state = 'loading';
      setTimeout(() => void this.load(), 0);
      return;
    }
    if (this.state === 'applied') {
      if (ms > 0) this.after.push(ms);
      if (this.after.length >= timesAfter.needed) this.judge();
      return;
    }
    if (ms > 0) this.before.push(ms);
    if (this.before.length > timesBefore.kept) this.before.shift();
    if (!quiet) return;
    if (this.state === 'loaded') void this.prepare();
    else if (this.state === 'ready' && this.before.length >= timesBefore.needed) this.apply();
  }

  /** The drawing context was lost and is back, without what the room had drawn into it. */
  restore(): void {
    if (this.state === 'preparing') {
      this.rebuildPending = true;
      return;
    }
    if (this.room) rebuild(this.room);
    this.after = [];
  }

  private async load(): Promise<void> {
    try {
      const module = await this.importModule();
      this.loaded = { module, assets: await module.loadRoomAssets() };
      this.state = 'loaded';
    } catch {
      this.fail('load-failed');
    }
  }

  private async prepare(): Promise<void> {
    if (!this.loaded) return;
    const { module, assets } = this.loaded;
    this.loaded = null;
    this.state = 'preparing';
    try {
      this.room = await module.prepareRoom(assets, this.targets);
      this.state = 'ready';
      if (this.rebuildPending) rebuild(this.room);
    } catch {
      module.disposeRoomAssets(assets);
      this.fail('prepare-failed');
    }
    this.rebuildPending = false;
  }

  /** The plain room is as good a place to play in; the reason reaches the operators with the graphics profile. */
  private fail(reason: RoomReason): void {
    this.state = 'failed';
    this.reason = reason;
  }

  private apply(): void {
    this.room?.apply();
    this.state = 'applied';
    this.appliedAt = performance.now();
  }

  private judge(): void {
    const beforeMs = trimmedMean(Float64Array.from(this.before));
    const afterMs = trimmedMean(Float64Array.from(this.after.slice(timesAfter.dropped)));
    this.guard = { beforeMs, afterMs };
    this.before = [];
    this.after = [];
    if (!this.forced && framesGotSlower(beforeMs, afterMs)) this.revert();
    else this.keep();
  }

  private revert(): void {
    this.room?.revert();
    this.room = null;
    this.state = 'reverted';
    this.reason = 'slow-frames';
    graphicsFlags.roomRevertedThisSession = true;
    saveGfxMemory({ slowAt: Date.now() });
  }

  private keep(): void {
    this.room?.commit();
    this.state = 'kept';
    if (this.forced) return;
    this.reason = 'guard-passed';
    if (loadGfxMemory().slowAt !== null) saveGfxMemory({ slowAt: null });
  }
}

/** A room that can't be lit again is a little darker; that is no reason to stop the game. */
function rebuild(room: PreparedRoom): void {
  try {
    room.rebuild();
  } catch {}
}
