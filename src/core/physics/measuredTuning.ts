/**
 * How a racket plays in the measured engine, where the ball flies by calibrated data: reach, spin, the player's
 * assist, and the arcade spin that makes curves visible. Speeds are in game time as they stand: nothing scales them.
 */
import { isRecord } from '#core/maths/canonicalJson';

export type MeasuredTuning = ReturnType<typeof measuredTuningDefaults>;

export function measuredTuningDefaults() {
  return {
    hitRadius: 0.2,
    sweetRadius: 0.07,
    computer: { hitRadius: 0.29, sweetRadius: 0.09 },
    swept: { minSpeed: 3, reachY: 0.1 }, // the forgiving test for fast swings
    rimWobble: 0,
    minForwardSpeed: 0.1,
    chopBrush: 1.5,
    assistStrength: 0.85,
    netClearance: 0.07,
    forgiveLong: 1,
    forgiveWide: 0.3,
    // A mistimed stroke is helped less.
    honest: {
      rim: 0.8,
      timing: 0.8,
      pace: 0.6,
      earlyClean: 0.92,
      earlyFull: 1,
      lateClean: 0.5,
      lateFull: 0.95,
      lateDeep: { from: 0.3, to: 0.9, swingMin: 3, swingFull: 5, diagonal: { full: 50, none: 75 } },
    },
    drive: { clearance: 0.15, topspin: 160, swing: 2 },
    // Where the racket may meet a tossed ball.
    tossReach: 0.25,
    tossAbove: 0.4,
    tossBelow: 0.1,
    tossSwing: 1.5,
    // Spin beyond the calibrated model: a stronger curve in the air and a visible kick off the table.
    spin: {
      liftGain: 2.2,
      sideLiftGain: 2,
      bounceKick: 0.15,
      bounceLift: 0.05,
      bounceCorkTurn: 0.2,
      bounceSideTurn: 0.06,
      bounceTurnMax: 0.4,
      bounceSpinRef: 200,
      heavyKnee: 200,
      heavySpan: 150,
      heavyGain: 6,
      heavyMax: 1.5,
      heavyBounce: 0.12,
      sideHeavy: 0.3,
      sideCapG: 0.7,
      liftMaxG: 0.7,
      liftCapG: 2.5,
    },
    brushGain: 1.3,
    deadzoneScale: 0.85,
    brushKnee: 1.5, // brush speed from which spin grows faster
    brushTopGain: 0.4,
    spinRetain: 0.4,
    swipeBrushScale: 0.55, // brush along the face in arcade play
    swipeSideScale: 0.8, // brush across the face in arcade play
    steer: { gain: 0.5 },
    assist: { wideMargin: 0.25, wideLane: 0.75, swingCap: 7.5, swingOver: 0.15 }, // limits of a wild swing
  };
}

/** What playtests changed, by dotted key. */
const tuningOverrides: Readonly<Record<string, number>> = {
  'assist.swingCap': 10.4,
  'assist.wideMargin': 0.54,
  assistStrength: 0.45,
  brushGain: 1.775,
  brushTopGain: 0.45,
  deadzoneScale: 0.725,
  hitRadius: 0.14,
  minForwardSpeed: 0.24,
  netClearance: 0.08,
  'spin.bounceLift': 0.0625,
  'spin.heavyKnee': 180,
  'spin.liftGain': 2.45,
  'spin.sideLiftGain': 2.4,
  spinRetain: 0.5,
  'steer.gain': 0.6,
  'swept.reachY': 0.05,
  swipeBrushScale: 0.56,
  swipeSideScale: 1.02,
};

/** Writes numbers over numbers the target already holds; whatever doesn't fit is passed over. */
export function applyTuningOverrides<T extends object>(
  target: T,
  overrides: Readonly<Record<string, unknown>>,
): T {
  for (const [key, value] of Object.entries(overrides)) {
    if (typeof value !== 'number' || !Number.isFinite(value)) continue;
    const path = key.split('.');
    const member = path.pop() ?? '';
    let group: unknown = target;
    for (const name of path) group = isRecord(group) && Object.hasOwn(group, name) ? group[name] : null;
    if (isRecord(group) && Object.hasOwn(group, member) && typeof group[member] === 'number') {
      group[member] = value;
    }
  }
  return target;
}

export const measuredTuning: Readonly<MeasuredTuning> = applyTuningOverrides(
  measuredTuningDefaults(),
  tuningOverrides,
);

/** The blade as a physical paddle, and how a player's hit on it is helped. */
export const paddleContactTuning = {
  reach: 0.08,
  curlBrush: 0.12,
  maxCurlBrush: 2.5,
  maxOmega: 40,
  lateCatch: 0.06,
  lateCatchDepth: 0.08,
  brushGain: 1,
  maxBrushSpeed: 12,
  humanSpinShare: 0.4,
  tossStrikeBelow: 0.1,
  reachTarget: 0.5,
  assist: {
    level: 'full',
    full: { closeDeg: 65, openDeg: 25, maxBrush: 9, minPush: 0.2, forgiveWide: 1.2, maxPush: 5 },
    light: { closeDeg: 25, openDeg: 8, maxBrush: 3, minPush: 1, forgiveWide: 0.3, maxPush: 0 },
    // How finely a correction is searched.
    closeSteps: 8,
    openSteps: 4,
    brushSteps: 4,
    refineIters: 3,
    pushSteps: 4,
    pushScanSteps: 4,
    liftSteps: 5,
    ceilingIters: 10,
    sweepSteps: 4,
    // What a corrected shot must keep.
    netMargin: 0.03,
    lateralTolerance: 0.06,
    aimTolerance: 0.15,
    maxAimSlope: 0.6,
    deepAim: 0.3,
    sideMargin: 0.1,
  },
} as const;

/** Half axes of the blade's ellipse. */
export const bladeHalfSize = { halfWidth: 0.08, halfHeight: 0.0848 } as const;
