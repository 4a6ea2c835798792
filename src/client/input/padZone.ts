/**
 * The touch pad as a map of the player's half of the table.
 *
 * Pad places run from -1 at the left to +1 at the right and from +1 at the top, the net, to -1 at the bottom, the end
 * of the player's reach. The map is finely divided in the middle, where balls are played, and coarse at the edges.
 */

import { clientConfig } from '#clientConfig';
import { clamp } from '#core/maths/detMath';
import type { Vec3 } from '#core/maths/vec3';
import { basePhysicsConfig, derivedConstants, type Side } from '#core/physics/physicsConfig';
import type { TablePoint } from './PaddleAim';

export interface PadPoint {
  x: number;
  y: number;
}

/** Breakpoints of the map: shares of the pad across and down, and the places on the table that they stand for. */
export interface PadZone {
  readonly us: readonly number[];
  readonly xs: readonly number[];
  readonly vs: readonly number[];
  readonly depths: readonly number[];
}

const { controls, pad } = clientConfig;
const { halfLength } = derivedConstants(basePhysicsConfig);

/** `roam` for matches in which the paddle may leave the usual reach. */
export function padZone(roam: boolean): PadZone {
  const { zone } = pad;
  const { maxX, minZFromNet, maxZBehindEndLine } = controls.measuredRoam;
  const outer = Math.max(zone.coreX, roam ? maxX : zone.reachX);
  const near = Math.min(zone.coreNear, roam ? minZFromNet : controls.minDepth);
  const far = Math.max(zone.coreFar, roam ? halfLength + maxZBehindEndLine : controls.maxDepth);
  const edge = (1 - zone.coreShareX) / 2;
  return {
    us: [0, edge, 1 - edge, 1],
    xs: [-outer, -zone.coreX, zone.coreX, outer],
    vs: [0, zone.nearShare, 1 - zone.farShare, 1],
    depths: [near, zone.coreNear, zone.coreFar, far],
  };
}

/** Beyond its ends the map goes on as in its outermost segments. */
export function piecewiseLerp(value: number, from: readonly number[], to: readonly number[]): number {
  let i = 0;
  while (i < from.length - 2 && value > from[i + 1]) i++;
  const width = from[i + 1] - from[i];
  return to[i] + (width === 0 ? 0 : ((to[i + 1] - to[i]) * (value - from[i])) / width);
}

export function padDecode(x: number, y: number, zone: PadZone): TablePoint {
  return {
    x: piecewiseLerp(clamp((x + 1) / 2, 0, 1), zone.us, zone.xs),
    depth: piecewiseLerp(clamp((1 - y) / 2, 0, 1), zone.vs, zone.depths),
  };
}

export function padEncode({ x, depth }: Readonly<TablePoint>, zone: PadZone): PadPoint {
  return {
    x: 2 * clamp(piecewiseLerp(x, zone.xs, zone.us), 0, 1) - 1,
    y: 1 - 2 * clamp(piecewiseLerp(depth, zone.depths, zone.vs), 0, 1),
  };
}

/** A place in the world as the player on this side sees it. */
export function padPointOf(position: Readonly<Vec3>, side: Side): TablePoint {
  const half = side === 0 ? 1 : -1;
  return { x: position.x * half, depth: position.z * half };
}

export const padStart = (zone: PadZone): PadPoint => padEncode({ x: 0, depth: pad.startDepth }, zone);
