/** What the arena knows about its graphics: for the statistics panel, the settings and the events that report it. */

export const gpuClasses = ['software', 'integrated', 'mobile', 'discrete', 'unknown'] as const;
export type GpuClass = (typeof gpuClasses)[number];

/** The player's choice between sharpness and speed. */
export type ResolutionMode = 'auto' | 'sharp' | 'balanced' | 'fast';

export interface GraphicsDeviceInfo {
  gpu: string; // name of the renderer
  unmasked: boolean; // the name is the real one
  software: boolean | null; // draws without a graphics chip; null when the name is masked
  antialias: boolean | null;
  vendor: string;
  version: string;
}

/** With which hints the drawing context was asked for, and why. */
export interface ContextPolicy {
  antialias: boolean;
  aaReason: 'budget' | 'dpr';
  lowLatency: boolean;
  latencyReason: 'url' | 'gpu-class' | 'android' | 'default';
}

/** Scales are shares of the full resolution along each axis. */
export interface RenderScaleInfo {
  gpuClass: GpuClass;
  resolution: ResolutionMode;
  budget: number; // what the device can afford
  base: number; // before the dynamic steps
  factor: number; // of the dynamic step
  scale: number; // drawn: base times factor
  pixelRatio: number;
  dynamic: boolean; // steps are taken
  level: number; // 0 full to 4
  downs: number;
  downsUndone: number;
  ups: number;
  upsUndone: number;
  trialing: boolean; // a finer step is on trial
  waiting: boolean; // for the room to be settled
  meanMs: number | null; // frame time last judged
  policy: ContextPolicy;
}

export type RoomUpgradeState =
  | 'off'
  | 'waiting'
  | 'loading'
  | 'loaded'
  | 'preparing'
  | 'ready'
  | 'applied'
  | 'kept'
  | 'reverted'
  | 'failed';

export type RoomReason =
  | 'forced-low'
  | 'forced-high'
  | 'chosen-low'
  | 'data-saver'
  | 'reduced-data'
  | 'remembered-slow'
  | 'default'
  | 'load-failed'
  | 'prepare-failed'
  | 'slow-frames'
  | 'guard-passed';

/** How the detailed room fares. */
export interface RoomVerdict {
  readonly state: RoomUpgradeState;
  readonly reason: RoomReason;
  readonly guard: { readonly beforeMs: number; readonly afterMs: number } | null; // frame times it was judged by
}

export interface GraphicsDiagnostics {
  device: GraphicsDeviceInfo;
  room: RoomVerdict;
  drawCpuMs: number | null; // main-thread time of the last frame
  contextLost: boolean;
  contextLosses: number; // in this page
  textureLowCost: boolean;
  effectsReduced: boolean;
  scale: RenderScaleInfo;
  counters: {
    calls: number; // of the last frame, as the triangles
    triangles: number;
    textures: number; // held on the GPU, as the geometries
    geometries: number;
    programs: number;
  };
}

/** Sent once a page as the event `graphics_profile`. */
export interface GraphicsProfile {
  gpuClass: GpuClass;
  resolution: ResolutionMode;
  renderScale: number;
  budgetScale: number;
  aa: boolean;
  lowLatency: boolean;
  room: 'high' | 'low';
  roomReason: RoomReason;
  frameMsBucket: string;
  mpBucket: string;
  steps: number;
}

/** For the phone app's own performance report, which names the fields. */
export interface FrameStats {
  frames: number;
  avg_ms: number;
  p95_ms: number;
  dropped: number;
  render_scale: number;
  canvas_mp: string;
}
