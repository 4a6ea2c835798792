import type { Rng } from '#core/maths/Rng';
import type { ShotShape } from '#core/strokes/shotShapes';

/** One ball of the machine on the far side, before it is turned into a launch. */
export interface DrillShot {
  x: number; // m, landing point from the centre line, positive to the receiver's right
  depth: number; // m, landing point from the net on the receiver's half
  speed: number; // m/s; 0 where the solver finds it: serves, and shots with an apex
  topspin: number; // rad/s; negative is backspin
  sidespin: number; // rad/s; positive curls to the receiver's right
  cork?: number; // rad/s; negative jumps to the receiver's left off the bounce
  serve?: true; // bounces on the machine's half first
  apex?: number; // m above the table top: the top of a lob
  height?: number; // m above the table top: launch height, if not the machine's own
}

/** Where the player's ball went wrong. */
export type MissKind =
  | 'net' // did not get past the net, or came down on the player's own half
  | 'long' // past the far end
  | 'wide' // past a side line
  | 'missed' // never touched
  | 'late' // never touched, and bounced twice
  | 'shape'; // landed, but from a stroke that the drill doesn't want

export interface Drill {
  id: string;
  name: string;
  tip: string; // advice for the drill's typical fault
  fault: MissKind; // the miss that `tip` answers
  hint: string; // the label shown at each feed
  level: 1 | 2 | 3;
  coach?: Partial<Record<MissKind, string>>; // advice for other misses, in place of the general line
  want?: readonly ShotShape[]; // the strokes that count
  hidden?: true; // not in the drill list
  shot: (rng: Rng) => DrillShot;
}
