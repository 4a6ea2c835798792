import type { AiStyle } from './aiProfile';

/** A pair is the value at footwork skill 0 and at 1. Metres, seconds, m/s; `up` is height, `back` away from the net. */
export const footworkTuning = {
  amount: 1, // share of the offset applied
  size: 1.15, // scale of all stances and swaying around the body
  stiffness: 10, // spring rate per m/s of the profile's speed
  omega: [14, 60], // limits of the spring rate, 1/s
  accel: 14, // greatest acceleration per m/s of the profile's speed
  sprint: 1.3, // greatest speed, as a share of the profile's
  lateness: 0.3, // slowing of an unskilled opponent's spring
  holdXZ: 0.1, // the offset is gone this long before a contact
  holdY: 0.27,
  fade: 0.12,
  loadFade: 0.1,
  serveSettle: 0.1, // the server is still this long before the toss
  rise: 0.1, // a gate opens fully in this time
  fall: 0.05,
  ballClear: 0.42, // distance the offset leaves to the ball
  chopGuard: 0.2, // s of the ball's flight left on top of it in height
  estLead: 0.4, // lead in the estimate of the ball's arrival without a plan
  stay: [0.25, 0.05], // share of the strike's x kept in the recovery stance
  crossBias: 0.15, // pull of that stance toward the aim
  stanceMaxX: 0.3,
  drift: [0.08, 0.015], // spread of the stances
  recover: [0.14, 0.02], // pause after a follow-through
  waitDrop: 0.09, // the waiting stance is this much lower
  receive: { backhand: 0.08, depth: 0.05 },
  sway: 0.03,
  swayHz: 0.55,
  bob: 0.015,
  bobHz: 1.4,
  breathHz: [0.19, 0.31], // two waves that swell the bob
  split: { hop: 0.05, time: 0.22 },
  lean: { share: 0.35, max: 0.15, wrong: [0.22, 0.03], short: 0.12, fast: 0.1, fastShare: 0.8 },
  load: {
    drive: { up: -0.05, back: 0.06 },
    chop: { up: 0.07, back: 0.03 },
    smash: { up: 0.2, back: 0.08 },
  },
  arc: { back: 0.16, drop: 0.05 }, // per metre of reach
  confidence: {
    damping: 0.1,
    abort: 0.3,
    abortSpeed: 0.9,
    shuffle: 0.018,
    shuffleHz: 4,
    scramble: 1.25,
    stretch: 0.1,
    stretchDrop: 0.05,
  },
  follow: {
    time: 0.15,
    serve: 0.6,
    drive: { fwd: 0.22, up: 0.14, across: 0.08 },
    chop: { fwd: 0.14, up: -0.16, across: 0.04 },
    float: { fwd: 0.04, up: -0.03, across: 0 },
    smash: { fwd: 0.3, up: -0.2, across: 0.1 },
  },
  point: { beat: 0.45, sag: 0.12, drift: 0.08, flick: 0.1, wiggle: 0.025, reset: 0.08 },
  walk: { speed: 1.6, stride: 0.35, bob: 0.025, sway: 0.012 },
  fidget: { start: 0.12, min: 0.25, size: 0.045 },
} as const;

export interface FootworkStyle {
  readonly depth: number; // m further back
  readonly height: number;
  readonly quick: number;
  readonly damping: number;
  readonly follow: number;
  readonly sway: number;
  readonly load: number;
}

export const footworkStyles: Readonly<Record<AiStyle, FootworkStyle>> = {
  balanced: { depth: 0, height: 0, quick: 1, damping: 0.62, follow: 1, sway: 1, load: 1 },
  defensive: { depth: 0.35, height: -0.04, quick: 0.9, damping: 0.75, follow: 0.85, sway: 0.8, load: 0.8 },
  aggressive: { depth: -0.12, height: 0.03, quick: 1.15, damping: 0.5, follow: 1.3, sway: 1.25, load: 1.25 },
  spin: { depth: 0.1, height: -0.02, quick: 1, damping: 0.6, follow: 1.1, sway: 1, load: 1.1 },
};
