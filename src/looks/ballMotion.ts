/** How picture balls move by themselves: functions of time, in seconds. */
import { MathUtils, type Vector3 } from 'three';
import { clientConfig } from '#clientConfig';
import type { BallFx, BallSurfaceStyle } from '#core/catalogue/lookTypes';

const { wobble, heartbeat, flicker, tumble } = clientConfig.visuals.ball.surface.fx;
const turn = 2 * Math.PI;

/** How much the ball is drawn out after a contact, as a share: it swings twice and is round again. */
export function wobbleAfter(sinceS: number, strength: number): number {
  const age = (1000 * sinceS) / wobble.ms;
  if (!(age >= 0 && age < 1)) return 0;
  const most = wobble.maxK * MathUtils.clamp(strength, wobble.minShare, 1);
  return -most * (1 - age) ** 2 * Math.cos(turn * wobble.cycles * age);
}

/** A beat and a weaker one, 0 to 1. */
export function heartbeatAt(timeS: number): number {
  const { periodS, widthS, dub, dubAtS } = heartbeat;
  const firstAtS = 1.5 * widthS;
  const since = MathUtils.euclideanModulo(timeS, periodS) - firstAtS;
  const beat = (s: number) => Math.exp(-((s / widthS) ** 2));
  return Math.min(1, beat(since) + dub * beat(since - dubAtS));
}

export const beatSize = (level: number) => 1 + heartbeat.amount * level;
export const beatGlow = (level: number) => 1 - heartbeat.glowDepth * (1 - level);

const flames = [
  { share: 0.34, phase: 0 },
  { share: 0.26, phase: 1.7 },
  { share: 0.2, phase: 4.1 },
  { share: 0.2, phase: 2.6 },
];

/** Brightness of a candle, from the least to 1. */
export function flickerAt(timeS: number): number {
  const swing = flames.reduce(
    (sum, { share, phase }, i) => sum + share * Math.sin(turn * flicker.hz[i] * timeS + phase),
    0,
  );
  return flicker.min + (1 - flicker.min) * (0.5 + 0.5 * swing);
}

/** Degrees a second. */
export function turnRate({ rotate = 0 }: Pick<BallSurfaceStyle, 'rotate'>, fx: BallFx | null): number {
  return fx === 'tumble' && rotate <= 0 ? tumble.defaultRotate : rotate;
}

const widest = Math.cos((tumble.minTurnDeg * Math.PI) / 180);

/** Turns an axis to any other that the eye can tell from it. */
export function tumbleOn(axis: Vector3, random: () => number = Math.random): void {
  const { x, y, z } = axis;
  for (let tries = 0; tries < 8; tries++) {
    const height = 2 * random() - 1;
    const around = turn * random();
    const across = Math.sqrt(1 - height * height);
    axis.set(across * Math.cos(around), across * Math.sin(around), height);
    if (Math.abs(axis.x * x + axis.y * y + axis.z * z) <= widest) return;
  }
  if (Math.hypot(x, z) > 1e-6) axis.set(z, 0, -x).normalize();
  else axis.set(1, 0, 0);
}
