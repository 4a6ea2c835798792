/** The player's words for what the ball does: its spin in flight, and what that spin makes of a bounce. */

import { clientConfig } from '#clientConfig';
import type { ShotLabel } from '#core/match/matchState';
import type { Vec3 } from '#core/maths/vec3';

export type SpinKind = 'top' | 'back' | 'side' | 'cork';

/** Spin about the axes of the flight, rad/s. */
interface SpinClass {
  kind: SpinKind | 'none';
  amount: number; // of the strongest part
  top: number; // backspin below 0
  side: number; // about the vertical
  cork: number; // about the direction of flight
}

export const spinLabels: Readonly<Record<SpinKind, string>> = {
  top: 'Topspin',
  back: 'Backspin',
  side: 'Sidespin',
  cork: 'Corkscrew',
};

const leastSpin = 60; // rad/s that earn a name
const emptySpin = 10; // rad/s that nobody feels

export function classifySpin(
  spin: Readonly<Vec3>,
  vel: Readonly<Vec3>,
  threshold: number = leastSpin,
): SpinClass {
  const speed = Math.sqrt(vel.x * vel.x + vel.z * vel.z);
  const isFlying = speed > 1e-6;
  const top = isFlying ? (spin.x * vel.z - spin.z * vel.x) / speed : 0;
  const cork = isFlying ? (spin.x * vel.x + spin.z * vel.z) / speed : 0;
  const side = spin.y;
  const amount = Math.max(Math.abs(top), Math.abs(side), Math.abs(cork));
  return { kind: amount < threshold ? 'none' : strongest(top, side, cork), amount, top, side, cork };
}

function strongest(top: number, side: number, cork: number): SpinKind {
  if (Math.abs(cork) > Math.abs(top) && Math.abs(cork) > Math.abs(side)) return 'cork';
  if (Math.abs(side) > Math.abs(top)) return 'side';
  return top > 0 ? 'top' : 'back';
}

/** A stroke played as a corkscrew is called one, even when another part of its spin is stronger. */
export function classifySpinShot(
  spin: Readonly<Vec3>,
  vel: Readonly<Vec3>,
  shot: ShotLabel | undefined,
  threshold: number = leastSpin,
  corkThreshold: number = threshold,
): SpinClass {
  const found = classifySpin(spin, vel, threshold);
  const corkscrew = Math.abs(found.cork);
  if (shot === 'cork' && corkscrew >= corkThreshold) return { ...found, kind: 'cork', amount: corkscrew };
  return found;
}

/** What a computer's stroke is, which only its spin tells. */
export function shotBySpin(spin: Readonly<Vec3>, vel: Readonly<Vec3>): ShotLabel | undefined {
  const { kind, top, amount } = classifySpin(spin, vel);
  if (kind === 'cork') return 'cork';
  return top <= 0 && amount <= emptySpin ? 'float' : undefined;
}

/** `kick`: the ball leaves the table faster than it came. `grip`: it nearly stops. */
export type BounceKind = 'kick' | 'grip';

type BounceKnobs = Readonly<Record<'kickGain' | 'gripMinIn' | 'gripRollout', number>>;

/** `speedFactor` turns the simulation's speeds into real ones. */
export function bounceKind(
  vIn: Readonly<Vec3>,
  vOut: Readonly<Vec3>,
  speedFactor: number,
  knobs: BounceKnobs = clientConfig.visuals.fx.bounce,
): BounceKind | null {
  const speed = Math.sqrt(vIn.x * vIn.x + vIn.z * vIn.z);
  if (speed < 1e-6) return null;
  const incoming = speed * speedFactor;
  const along = ((vOut.x * vIn.x + vOut.z * vIn.z) / speed) * speedFactor;
  if (along - incoming >= knobs.kickGain) return 'kick';
  return incoming >= knobs.gripMinIn && along <= knobs.gripRollout ? 'grip' : null;
}
