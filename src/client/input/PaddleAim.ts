/**
 * Where the paddle stands for a place of the pointer.
 *
 * The pointer's ray is cut with a level plane at grip height. Toward the screen's edges the result is stretched, so
 * that every screen shape reaches the same room beside and behind the table. The swing is read without the sideways
 * stretch, or a stroke near an edge would be faster than the hand.
 *
 * Depth is the distance from the net into the player's own half.
 */

import { clientConfig } from '#clientConfig';
import { clamp } from '#core/maths/detMath';
import { type Vec3, vec } from '#core/maths/vec3';
import { basePhysicsConfig, derivedConstants, type Side, sideSign } from '#core/physics/physicsConfig';

/** What the paddle needs of the arena: the point of a level plane that lies under a place of the screen. */
export interface AimView {
  pointerToPlane(x: number, y: number, planeY: number, out: Vec3): Readonly<Vec3> | null;
}

/** A place on the player's own half, x to the player's right. */
export interface TablePoint {
  x: number;
  depth: number;
}

export type PadTable = (x: number, y: number) => TablePoint;

export interface PaddleSample {
  x: number;
  swingX: number;
  depth: number;
  swingDepth: number;
}

const { controls } = clientConfig;
const { sway, measuredRoam: roam, measuredWide: wide } = controls;
const { halfWidth, halfLength } = derivedConstants(basePhysicsConfig);
const farthest = halfLength + roam.maxZBehindEndLine;

export const aimPlaneY =
  basePhysicsConfig.table.height + controls.idleHeight - sway.pivot * clamp(sway.gripShare, 0, 1);

export class PaddleAim {
  arcade = false; // the paddle may roam up to the net and far behind the table
  padTable: PadTable | null = null; // the touch pad aims in place of the pointer
  private wideK = controls.wideStretch;
  private deepK = controls.deepStretch;
  private readonly half: number; // sign of the own half's z

  private readonly point = vec();
  private readonly roamed: PaddleSample = { x: 0, swingX: 0, depth: 0, swingDepth: 0 };
  private readonly placed: PaddleSample; // the last place that the pointer named

  constructor(side: Side, startDepth: number) {
    this.half = -sideSign(side);
    this.placed = { x: 0, swingX: 0, depth: startDepth, swingDepth: startDepth };
  }

  /** The answer is one record, valid until the next question. */
  locate(view: AimView, x: number, y: number): Readonly<PaddleSample> {
    if (this.padTable) {
      const { x: right, depth } = this.padTable(x, y);
      return place(this.placed, right * this.half, right * this.half, depth, depth);
    }
    if (this.arcade && (Math.abs(x) > 1 || y < -1)) return this.roam(view, x, y);
    return this.underPointer(view, x, y);
  }

  /** Fits the stretch to the screen: its right and lower edges shall reach the limits. */
  fitStretch(view: AimView, x: number, y: number): void {
    const right = this.planePoint(view, 1, y);
    const edgeX = right ? Math.abs(right.x) : Number.POSITIVE_INFINITY;
    this.wideK = stretchFor(edgeX, controls.wideFrom, controls.maxLateral, controls.wideStretch);
    const bottom = this.planePoint(view, x, -1);
    const edgeDepth = bottom ? bottom.z * this.half : Number.POSITIVE_INFINITY;
    this.deepK = stretchFor(edgeDepth, controls.deepFrom, controls.maxDepth, controls.deepStretch);
  }

  /** A pointer above the horizon names no place: the paddle keeps the one it has. */
  private underPointer(view: AimView, x: number, y: number): Readonly<PaddleSample> {
    const { placed } = this;
    const point = this.planePoint(view, x, y);
    if (!point) return placed;
    const depth = this.stretchDepth(point.z * this.half);
    const right = this.lateral(point.x);
    const inReach = clamp(depth, controls.minDepth, controls.maxDepth);
    if (!this.arcade) return place(placed, right, this.unstretchLateral(right), inReach, inReach);

    const roomy = depth < controls.minDepth ? Math.max(roam.minZFromNet, depth) : inReach;
    return place(placed, this.widened(view, right, roomy, y), this.unstretchLateral(right), roomy, roomy);
  }

  /** The locked cursor has left the screen: from its edge the paddle goes on to the limits of the room. */
  private roam(view: AimView, x: number, y: number): Readonly<PaddleSample> {
    const edge = this.underPointer(view, clamp(x, -1, 1), Math.max(-1, y));
    const beyondX = clamp((Math.abs(x) - 1) / roam.overshootX, 0, 1);
    const beyondY = clamp((-1 - y) / roam.overshootY, 0, 1);
    const edgeX = Math.abs(edge.x);
    const outward = Math.sign(x) * this.half; // along x, which the far side sees mirrored
    const right = beyondX > 0 ? outward * (edgeX + beyondX * Math.max(0, roam.maxX - edgeX)) : edge.x;
    const depth = edge.depth + beyondY * Math.max(0, farthest - edge.depth);

    const hand = this.planePoint(view, x, y);
    if (!hand) return place(this.roamed, right, edge.swingX, depth, edge.swingDepth);
    const swingDepth = this.stretchDepth(hand.z * this.half);
    return place(this.roamed, right, clamp(hand.x, -roam.maxX, roam.maxX), depth, swingDepth);
  }

  /**
   * Behind the end line the outer part of the screen reaches further to the side, up to the same place on every
   * screen. The stretch sets in over a stretch of depth, and only on screens that need it.
   */
  private widened(view: AimView, x: number, depth: number, y: number): number {
    const share = clamp((depth - halfLength) / wide.ramp, 0, 1);
    if (share === 0) return x;
    const middle = this.planePoint(view, 0, y);
    if (!middle) return x;
    const centre = this.lateral(middle.x);
    const toward = x >= centre ? 1 : -1;
    const border = this.planePoint(view, toward * this.half, y);
    if (!border) return x;
    const edge = toward * this.lateral(border.x);
    const inner = toward * centre;
    const knee = Math.min(halfWidth, inner + (edge - inner) * wide.share);
    const out = toward * x;
    if (edge >= wide.reach || edge <= knee || out <= knee) return x;
    const gain = Math.min(wide.maxGain, (wide.reach - knee) / (edge - knee) - 1);
    return toward * Math.min(Math.max(wide.reach, out), out + share * (out - knee) * gain);
  }

  private planePoint(view: AimView, x: number, y: number): Readonly<Vec3> | null {
    return view.pointerToPlane(x, y, aimPlaneY, this.point);
  }

  private lateral(x: number): number {
    const beyond = Math.max(0, Math.abs(x) - controls.wideFrom);
    return clamp(x + Math.sign(x) * beyond * this.wideK, -controls.maxLateral, controls.maxLateral);
  }

  private unstretchLateral(x: number): number {
    const beyond = Math.abs(x) - controls.wideFrom;
    return beyond <= 0 ? x : Math.sign(x) * (controls.wideFrom + beyond / (1 + this.wideK));
  }

  private stretchDepth(depth: number): number {
    return depth + Math.max(0, depth - controls.deepFrom) * this.deepK;
  }
}

/** How much what lies beyond `from` must grow for a screen that ends at `edge` to reach `limit`. */
function stretchFor(edge: number, from: number, limit: number, most: number): number {
  if (edge >= limit) return 0;
  if (edge <= from) return most;
  return Math.min(most, (limit - from) / (edge - from) - 1);
}

function place(
  out: PaddleSample,
  x: number,
  swingX: number,
  depth: number,
  swingDepth: number,
): PaddleSample {
  out.x = x;
  out.swingX = swingX;
  out.depth = depth;
  out.swingDepth = swingDepth;
  return out;
}
