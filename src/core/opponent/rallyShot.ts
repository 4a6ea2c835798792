/** What an opponent plays in a rally: where to, how fast, with which spin, and which mistake, if one is due. */

import { clamp } from '#core/maths/detMath';
import { normalize, type Vec3, vec } from '#core/maths/vec3';
import { derivedConstants, type RacketPose, rubberTable, sideSign } from '#core/physics/physicsConfig';
import { composeSpin, type ShotIntent, type ShotMiss, type ShotShape } from '#core/strokes/shotShapes';
import {
  type ChosenShot,
  floatSpin,
  isKnownForShortGame,
  isShortBall,
  type OpponentMind,
  placementTuning,
} from './opponentMind';
import { type Miss, missDirection } from './spinReading';
import type { Motion } from './swing';

const farFromNet = 2; // m; a player this deep is open to a drop shot
const slowPushFrom = 0.9; // m from the net; further back a push needs more speed to stay low
const misses: readonly ShotMiss[] = ['long', 'wide', 'net'];

/** What the opponent sees when it decides on a return. */
interface ReturnContext {
  contact: Vec3; // where it will meet the ball
  incomingSpin: Vec3;
  facesPowerShot: boolean;
  lob: boolean; // it has decided to lob
  bounce: number | null; // m from the net, of the ball's bounce on this half, if it was foreseen
  other: RacketPose;
  plannedMiss: boolean;
}

/** A shot in the making, as seen by the side that plays it. */
interface Draft {
  aimX: number;
  depth: number; // m from the net on the other half
  speed: number;
  topspin: number;
  sidespin: number;
  cork: number;
}

interface ShapedShot {
  shape: ShotShape;
  depth: number;
  speed: number;
  topspin: number;
  sidespin?: number; // as drawn when absent
  apex?: number;
}

export function chooseRallyShot(mind: OpponentMind, context: ReturnContext): ChosenShot {
  const { cfg, profile } = mind;
  const sign = sideSign(mind.side);
  const { halfLength } = derivedConstants(cfg);
  const maxDepth = halfLength - cfg.assist.edgeMargin;

  const { draft, floatDraw } = draftShot(mind, context.other);
  const shaped = context.facesPowerShot ? null : shapeFor(mind, context);
  if (shaped) {
    draft.depth = clamp(shaped.depth, 0.25, maxDepth);
    draft.speed = shaped.speed;
    draft.topspin = shaped.topspin;
    draft.sidespin = shaped.sidespin ?? draft.sidespin;
    draft.cork = 0;
  }
  const target = vec(draft.aimX, 0, sign * draft.depth);

  if (rubberTable[mind.oppRubber].passive) {
    if (draft.topspin > 0) draft.topspin *= 1 - profile.rubberSense;
    draft.speed += (profile.maxShotSpeed - draft.speed) * profile.rubberSense * 0.15;
  }

  let motion: Motion = draft.topspin < 0 ? 'chop' : 'drive';
  if (motion === 'chop' && !shaped && floatDraw < profile.float) {
    motion = 'float';
    draft.topspin = floatSpin(draft.topspin);
    draft.sidespin = floatSpin(draft.sidespin);
  }

  const direction = normalize(vec(target.x - context.contact.x, 0, target.z - context.contact.z));
  const intent: ShotIntent = {
    target,
    speed: draft.speed,
    spin: composeSpin(direction, draft.topspin, draft.sidespin, draft.cork),
  };
  if (shaped) intent.shape = shaped.shape;
  if (shaped?.apex !== undefined) intent.apex = shaped.apex;
  if (context.plannedMiss) Object.assign(intent, plannedMiss(mind, context, target));
  return { intent, motion };
}

/** The mistake that fits the coming ball; a power shot is always sprayed wide. */
function plannedMiss(mind: OpponentMind, context: ReturnContext, target: Vec3): Miss {
  const fallback = mind.rng.pick(misses);
  if (context.facesPowerShot) return { miss: 'wide', wideSide: target.x >= 0 ? 1 : -1 };
  if (mind.cfg.assist.spinResponse <= 0) return { miss: fallback };
  return missDirection(mind, context.incomingSpin, fallback);
}

/** The plain shot of the opponent's style and aim, before any named shape. */
function draftShot(mind: OpponentMind, other: RacketPose): { draft: Draft; floatDraw: number } {
  const { cfg, profile, rng } = mind;
  const { halfLength, halfWidth } = derivedConstants(cfg);
  const usable = halfWidth - cfg.assist.edgeMargin;
  const reach = usable * profile.aimWidth;
  const midSpeed = (profile.minShotSpeed + profile.maxShotSpeed) / 2;

  let aimX = rng.range(-1, 1) * reach;
  let share = rng.range(0.45, 0.85); // of the half's depth
  let speed = rng.range(profile.minShotSpeed, profile.maxShotSpeed);
  let topspin = profile.spin * rng.range(0.6, 1.1);
  let sidespin = rng.gauss() * profile.spin * 0.15;
  let cork = 0;
  const corkDraw = rng.next();
  const corkSign = coin(rng.next());
  const floatDraw = rng.next();

  switch (profile.style) {
    case 'aggressive':
      aimX = coin(rng.next()) * reach * rng.range(0.75, 1);
      share = rng.range(0.75, 0.95);
      speed = rng.range(midSpeed, profile.maxShotSpeed);
      break;
    case 'defensive':
      share = rng.range(0.8, 0.95);
      speed = rng.range(profile.minShotSpeed, midSpeed);
      topspin = -profile.spin * rng.range(1, 1.6);
      break;
    case 'spin':
      topspin = profile.spin * rng.range(0.9, 1.3);
      if (rng.next() < 0.25) topspin = -topspin;
      sidespin = coin(rng.next()) * profile.spin * rng.range(0.3, 0.6);
      if (corkDraw < profile.corkShot) {
        cork = corkSign * profile.cork * rng.range(0.7, 1.1);
        sidespin *= 0.3;
      }
      break;
    case 'balanced':
      break;
  }

  if (profile.placement) {
    const first = rng.next();
    const second = rng.next();
    switch (profile.placement) {
      case 'safe':
        aimX =
          first < placementTuning.safeWide
            ? (first < placementTuning.safeWide / 2 ? -1 : 1) * reach * (0.7 + 0.3 * second)
            : sideSign(mind.side) * reach * placementTuning.safeForehand * second;
        break;
      case 'depth':
        share =
          first < placementTuning.shortShare
            ? between(placementTuning.short, second)
            : between(placementTuning.deep, second);
        break;
      case 'open':
        aimX = awayFrom(other, first) * reach * (0.6 + 0.4 * second);
        share = between(placementTuning.deep, first);
        break;
    }
  }

  aimX = clamp(aimX + rng.gauss() * profile.aimError, -usable, usable);
  const depth = share * (halfLength - 0.25) + 0.25 + rng.gauss() * profile.aimError;
  const maxDepth = halfLength - cfg.assist.edgeMargin;
  return {
    draft: { aimX, depth: clamp(depth, 0.3, maxDepth), speed, topspin, sidespin, cork },
    floatDraw,
  };
}

/** The side of x that the other player would have to turn back for, or has left open. */
function awayFrom(other: RacketPose, draw: number): -1 | 1 {
  if (Math.abs(other.vel.x) >= placementTuning.moving) return other.vel.x > 0 ? -1 : 1;
  if (other.pos.x === 0) return coin(draw);
  return other.pos.x > 0 ? -1 : 1;
}

/** The named shape that the coming ball invites, if the opponent takes the invitation. */
function shapeFor(mind: OpponentMind, context: ReturnContext): ShapedShot | null {
  const { cfg, profile, shapeRng } = mind;
  const { assist, net, shapes, table } = cfg;
  const sign = sideSign(mind.side);
  const longest = derivedConstants(cfg).halfLength - assist.edgeMargin;
  const { contact } = context;
  const height = contact.y - table.height;
  const netDistance = -sign * contact.z;
  const draw = shapeRng.next();
  const f = shapeRng.next();

  // Who is known for smashes goes for every ball above the net.
  const smashHeight = profile.signature === 'smash' ? net.height : shapes.smashHeight;
  if (height >= smashHeight && draw < profile.smash) {
    return {
      shape: 'smash',
      depth: longest - 0.1 - 0.35 * f,
      speed: assist.smashSpeed * (0.9 + 0.1 * f),
      topspin: profile.spin * 0.3,
      sidespin: 0,
    };
  }
  if (context.lob && netDistance >= shapes.lobDepth) {
    return {
      shape: 'lob',
      depth: longest - shapes.lobLong,
      speed: assist.minShotSpeed,
      topspin: shapes.lobTopspin * (1 + 0.5 * f),
      apex: shapes.lobApex * (0.9 + 0.2 * f),
    };
  }

  const backspin = -profile.spin * (0.9 + 0.4 * f);
  const short = {
    depth: shapes.dropNear + (shapes.dropFar - shapes.dropNear) * f,
    speed: shapes.dropSpeed,
    topspin: backspin,
    sidespin: 0,
  };
  const touchBall = isTouchBall(mind, context);
  if (touchBall && draw < profile.flick) {
    return {
      shape: 'flick',
      depth: longest * (shapes.flickDepth + 0.15 * f),
      speed: shapes.flickSpeed * (0.85 + 0.15 * f),
      topspin: Math.max(shapes.flickTopspin, profile.spin * (0.6 + 0.5 * f)),
    };
  }
  if (touchBall && draw < profile.flick + profile.push) {
    if (shapeRng.next() < profile.shortPush) return { shape: 'push', ...short };
    return {
      shape: 'push',
      depth: longest * (0.6 + 0.3 * f),
      speed: assist.minShotSpeed * (1 + 0.15 * f) * Math.max(1, netDistance / slowPushFrom),
      topspin: backspin,
      sidespin: 0,
    };
  }
  const mayDrop = profile.style === 'defensive' || profile.style === 'spin';
  if (mayDrop && sign * context.other.pos.z >= farFromNet && draw < profile.dropShot) {
    return { shape: 'drop', ...short };
  }
  return null;
}

/** Whether the ball belongs to the short game. Who is known for theirs counts every ball that lands near the net. */
function isTouchBall({ cfg, profile, side }: OpponentMind, { bounce, contact }: ReturnContext): boolean {
  const { touchDepth } = cfg.shapes;
  if (Math.abs(contact.x) > derivedConstants(cfg).halfWidth) return false;
  if (isKnownForShortGame(profile)) return bounce !== null && bounce <= touchDepth;
  return isShortBall(bounce) && -sideSign(side) * contact.z <= touchDepth;
}

function coin(draw: number): -1 | 1 {
  return draw < 0.5 ? -1 : 1;
}

function between([from, to]: readonly [number, number], share: number): number {
  return from + (to - from) * share;
}
