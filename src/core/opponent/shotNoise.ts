import { type Vec3, vec } from '#core/maths/vec3';
import type { ShotNoise } from '#core/strokes/shotShapes';
import { type AiNoise, aiNoisePresets } from './aiProfile';
import type { OpponentMind } from './opponentMind';

/** How far eye and hand stray in one stroke. A server sees its own ball truly, and has a steadier hand. */
export function drawNoise(mind: OpponentMind, serve: boolean): ShotNoise {
  const spread: Readonly<AiNoise> = mind.profile.noise ?? aiNoisePresets.medium;
  const eye = serve ? 0 : 1;
  const hand = serve ? 0.5 : 1;
  const { noiseRng } = mind;
  const vel = gaussVec(mind, spread.observeVel * eye);
  const spin = gaussVec(mind, spread.observeSpin * eye);
  const noise: ShotNoise = {
    vel,
    spin,
    lateral: noiseRng.gauss() * spread.angle * hand,
    lift: noiseRng.gauss() * spread.angle * hand,
    push: noiseRng.gauss() * spread.push * hand,
    brush: noiseRng.gauss() * spread.brush * hand,
    sweep: noiseRng.gauss() * spread.brush * hand,
  };
  if (spread.spinWeight !== undefined) noise.spinWeight = spread.spinWeight;
  if (spread.spinShare !== undefined) noise.spinShare = spread.spinShare;
  return noise;
}

function gaussVec({ noiseRng }: OpponentMind, spread: number): Vec3 {
  const x = noiseRng.gauss() * spread;
  const y = noiseRng.gauss() * spread;
  const z = noiseRng.gauss() * spread;
  return vec(x, y, z);
}
