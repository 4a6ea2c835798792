/**
 * How the opponent's racket seems to move around a contact. The shot itself comes from its intent; this is the
 * motion that the other side sees, and reads its spin from.
 */
import type { Vec3 } from '#core/maths/vec3';

export type Motion = 'drive' | 'chop' | 'float';

// `from` and `to` are ticks before the contact. A float's chop stops before it.
const swings = {
  drive: { from: 10, to: -6, up: 0.8, forward: 3 },
  chop: { from: 12, to: -4, up: -3.8, forward: 0.6 },
  float: { from: 20, to: 7, up: -3.8, forward: 0.6 },
} as const;

const backswing = {
  speed: 1.6 * 1.15, // m/s away from the net
  length: 0.1, // s
  end: { drive: 0.12, chop: 0.12, float: 0.175 }, // s before the contact
} as const;

/** Adds the swing to a racket's velocity. `sign` is the direction of the side's shots. */
export function addSwing(vel: Vec3, motion: Motion, ticksToContact: number, dt: number, sign: number): void {
  const swing = swings[motion];
  if (ticksToContact <= swing.from && ticksToContact >= swing.to) {
    vel.y += swing.up;
    vel.z += swing.forward * sign;
  }
  const back = (ticksToContact * dt - backswing.end[motion]) / backswing.length;
  if (back > 0 && back < 1) vel.z -= sign * backswing.speed * 4 * back * (1 - back);
}
