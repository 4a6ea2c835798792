/**
 * Where along its flight the player can meet an incoming ball, and how high the paddle has to ride for it.
 *
 * Depth is the distance from the net into the player's own half.
 */

import { clientConfig } from '#clientConfig';
import { basePhysicsConfig, derivedConstants, sideSign } from '#core/physics/physicsConfig';
import { nearestPass, type TrajectorySample } from '#core/physics/prediction';
import type { BallForecast } from './BallForecast';

const { controls } = clientConfig;
const tableHeight = basePhysicsConfig.table.height;
const { halfWidth, halfLength } = derivedConstants(basePhysicsConfig);
const nearSlack = 0.05; // m

interface Meeting {
  depth: number;
  height: number;
  time: number; // s from now
}

/** The first place in front of the paddle, from a leading depth on, where the ball passes within reach. */
export function reachTarget(ball: BallForecast, x: number, leadDepth: number): Meeting | null {
  const { path, now, from, to, side } = ball;
  for (let i = Math.max(from, now + 1); i < to; i++) {
    const { t, pos } = path[i];
    const depth = -sideSign(side) * pos.z;
    if (depth < leadDepth - nearSlack) continue;
    if (depth > leadDepth + controls.reachDepth) return null;
    if (Math.abs(pos.x - x) <= controls.reachLateral) return { depth, height: pos.y, time: t - path[now].t };
  }
  return null;
}

/** How high and when the ball comes nearest to a place that it passes out of reach. */
export function passingBy(ball: BallForecast, x: number, depth: number): Meeting | null {
  const { path, now, from, to, side } = ball;
  const nearest = nearestPass(path, from, to, x, -sideSign(side) * depth);
  return nearest && { depth, height: nearest.pos.y, time: nearest.t - path[now].t };
}

/** A ball that would be met very low is better met earlier, as late as it is still high enough. */
export function swingAim(ball: BallForecast, x: number, target: Meeting): { depth: number; height: number } {
  const floor = tableHeight + controls.meetFloor;
  if (target.height >= floor) return target;
  const { path, now, from, to, side } = ball;
  let lastHigh: TrajectorySample | null = null;
  let highestLow: TrajectorySample | null = null;
  for (let i = Math.max(from, now + 1); i < to; i++) {
    const sample = path[i];
    const depth = -sideSign(side) * sample.pos.z;
    if (depth > target.depth) break;
    if (depth < controls.minDepth || Math.abs(sample.pos.x - x) > controls.reachLateral) continue;
    if (sample.pos.y >= floor) lastHigh = sample;
    else if (!highestLow || sample.pos.y > highestLow.pos.y) highestLow = sample;
  }
  const best = lastHigh ?? highestLow;
  if (!best || best.pos.y <= Math.max(tableHeight, target.height)) return target;
  return { depth: -sideSign(side) * best.pos.z, height: best.pos.y };
}

/** The lowest that the paddle may ride at this place: over the table it keeps clear of the top. */
export function lowestRide(x: number, depth: number): number {
  const { footprintMargin: margin } = controls;
  const isOverTable = Math.abs(x) <= halfWidth + margin && depth <= halfLength + margin;
  return isOverTable ? tableHeight + controls.tableClearance : controls.lowestHeight;
}

export const highestRide = tableHeight + controls.maxHeight;
