import type { StatsFrame } from '#ui/StatsPanel';
import type { GraphicsDiagnostics } from '#view/graphicsDiagnostics';

export const sampleGraphics: GraphicsDiagnostics = {
  device: {
    gpu: 'ANGLE (Vendor, Integrated Graphics 620 Direct3D11 vs_5_0 ps_5_0)',
    unmasked: true,
    software: false,
    antialias: true,
    vendor: 'WebKit',
    version: 'WebGL 2.0 (OpenGL ES 3.0)',
  },
  room: { state: 'kept', reason: 'guard-passed', guard: { beforeMs: 8.31, afterMs: 9.04 } },
  drawCpuMs: 2.34,
  contextLost: false,
  contextLosses: 0,
  textureLowCost: false,
  effectsReduced: false,
  scale: {
    gpuClass: 'integrated',
    resolution: 'auto',
    budget: 0.9,
    base: 0.9,
    factor: 0.85,
    scale: 0.765,
    pixelRatio: 1.15,
    dynamic: true,
    level: 1,
    downs: 1,
    downsUndone: 0,
    ups: 0,
    upsUndone: 1,
    trialing: true,
    waiting: false,
    meanMs: 16.7,
    policy: { antialias: true, aaReason: 'dpr', lowLatency: true, latencyReason: 'default' },
  },
  counters: { calls: 61, triangles: 48_210, textures: 34, geometries: 52, programs: 19 },
};

/** A frame of an online match, or with `menu` of the menus. */
export function sampleFrame(mode: string): StatsFrame {
  const isOnline = mode === 'online';
  return {
    frameMs: 16.7,
    inputLatencyMs: 9.4,
    stats: isOnline ? sampleEngine : null,
    rawInput: true,
    lowLatencyCanvas: true,
    graphics: () => sampleGraphics,
    render: { width: 1472, height: 828, pixelRatio: 1.15 },
    mode,
    physics: isOnline ? { engine: 'measured', profile: 'table-2', measured: null } : null,
    tick: isOnline ? 4210 : null,
    phase: isOnline ? 'rally' : null,
    online: isOnline
      ? {
          signalingUp: true,
          linkUp: true,
          route: 'srflx',
          iceRttMs: 31,
          drawnJump: { last: 0.004, max: 0.031 },
        }
      : null,
  };
}

const sampleEngine: StatsFrame['stats'] = {
  stepMs: 0.42,
  ticksPerSecond: 120,
  rttMs: 34.2,
  jitterMs: 6.1,
  rollbacks: 12,
  lastRollbackDepth: 5,
  mispredictions: 1,
  predictedHits: 38,
  lagTicks: 1,
  net: {
    clockOffsetMs: -12.4,
    loss: 0.004,
    remoteAgeMs: 41,
    interpDelayMs: 55,
    maxGapMs: 62,
    lastCorrectionM: 0.006,
    maxCorrectionM: 0.042,
    doubted: 0,
    host: true,
    packetsIn: 5000,
    packetsOut: 5100,
    bytesIn: 240_000,
    bytesOut: 251_000,
  },
};
