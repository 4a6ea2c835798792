/**
 * The arcade rules: a meter that fills with good returns, the power shot it pays for, and each point's wind and
 * slow motion.
 */

import { Rng } from '#core/maths/Rng';
import { length, type Vec3, vec } from '#core/maths/vec3';
import type { BallState, Side } from '#core/physics/physicsConfig';
import { type ArcadeFlags, arcadeTuning, type MatchRules } from './matchRules';
import type { ArcadeState, MatchScore } from './matchState';
import { isMatchPoint } from './scoring';

const diagonal = Math.sqrt(0.5);

const compass: readonly (readonly [x: number, z: number])[] = [
  [1, 0],
  [diagonal, diagonal],
  [0, 1],
  [-diagonal, diagonal],
  [-1, 0],
  [-diagonal, -diagonal],
  [0, -1],
  [diagonal, -diagonal],
];

export function newArcade(seed: number): ArcadeState {
  return {
    meter: [0, 0],
    armed: [false, false],
    rallyHits: 0,
    tornado: null,
    tornados: [0, 0],
    pointNo: 0,
    game: 0,
    wind: vec(),
    slow: false,
    seed: seed >>> 0,
  };
}

/** The wind of a point, m/s: the same on both devices, because it follows from seed and number alone. */
function pointWind(seed: number, pointNo: number): Vec3 {
  const rng = new Rng(seed ^ Math.imul(pointNo + 1, 0x9e3779b9));
  const [x, z] = compass[Math.min(7, Math.floor(rng.next() * 8))];
  const { speed, minShare } = arcadeTuning.wind;
  const strength = speed * (minShare + 0.45 * rng.next());
  return vec(x * strength, 0, z * strength);
}

export function startArcadePoint(
  arcade: ArcadeState,
  flags: ArcadeFlags,
  score: MatchScore,
  rules: MatchRules,
  scoring: boolean,
): void {
  const games = score.games[0] + score.games[1];
  if (games !== arcade.game) {
    arcade.game = games;
    arcade.meter = [0, 0];
    arcade.armed = [false, false];
  }
  arcade.wind = flags.wind ? pointWind(arcade.seed, arcade.pointNo) : vec();
  arcade.pointNo += 1;
  arcade.slow = flags.slowMo && scoring && isMatchPoint(score, rules);
  arcade.tornado = null;
  arcade.rallyHits = 0;
}

function fillMeter(arcade: ArcadeState, side: Side, gain: number): void {
  arcade.meter[side] = Math.min(1, arcade.meter[side] + gain);
}

export function rewardPoint(arcade: ArcadeState, winner: Side): void {
  fillMeter(arcade, winner, arcadeTuning.meter.perPoint);
}

export function countPowerShot(arcade: ArcadeState, side: Side): void {
  arcade.meter[side] = 0;
  arcade.armed[side] = false;
  arcade.tornados[side] += 1;
  arcade.tornado = side;
}

/** A return fills the meter by the pace and spin it had to answer, and a little more late in a rally. */
export function rewardReturn(arcade: ArcadeState, side: Side, incoming: BallState, timeScale: number): void {
  arcade.rallyHits += 1;
  const { perReturn, perSpeed, fastFrom, perSpin, perRally, rallyMax } = arcadeTuning.meter;
  const speed = length(incoming.vel) / timeScale;
  const spin = length(incoming.spin) / timeScale;
  const gain =
    perReturn +
    perSpeed * Math.max(0, speed - fastFrom) +
    (perSpin * spin) / 100 +
    Math.min(rallyMax, perRally * Math.max(0, arcade.rallyHits - 2));
  fillMeter(arcade, side, gain);
}
