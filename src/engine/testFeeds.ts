/**
 * Balls for trying out rare moments: an edge ball, a post, a clipped cord, a lob to smash.
 *
 * A graze is a matter of a millimetre, so nobody aims it. A few hundred launches side by side are flown to their
 * first contact, and the middle one of those that hit it is taken.
 */

import { add, type Vec3, vec } from '#core/maths/vec3';
import type { FlightContact } from '#core/physics/classicBall';
import {
  type BallState,
  basePhysicsConfig,
  derivedConstants,
  type PhysicsConfig,
} from '#core/physics/physicsConfig';
import { landingPoint, predictFlight } from '#core/physics/prediction';
import { intentToBall } from '#core/strokes/computerStroke';
import { solveServe } from '#core/strokes/serveSolver';

const attempts = 400;

/** Tries launches from one end of a range, 0, to the other, 1. */
function searchTestBall(
  candidate: (share: number) => BallState,
  isWanted: (contact: FlightContact) => boolean,
  config: PhysicsConfig,
): BallState | null {
  const found: BallState[] = [];
  for (let i = 0; i <= attempts; i++) {
    const ball = candidate(i / attempts);
    const { contact } = predictFlight(ball, config, 3);
    if (contact && isWanted(contact)) found.push(ball);
    else if (found.length > 0) break;
  }
  return found[Math.floor(found.length / 2)] ?? null;
}

const launch = (pos: Vec3, vel: Vec3, spin = vec()): BallState => ({ pos, vel, spin });

function edgeBall(from: Vec3, vel: Vec3, toCorner: boolean, config: PhysicsConfig): BallState | null {
  const { halfLength, halfWidth } = derivedConstants(config);
  const landing = landingPoint(launch(from, vel), config);
  if (!landing) return null;
  const aside = toCorner ? halfWidth - landing.x : 0;
  const forward = -halfLength - landing.z;
  return searchTestBall(
    (share) => launch(add(from, vec(aside, 0, forward + 0.01 - 0.02 * share)), vel),
    (contact) => contact.type === 'table' && contact.side === 1 && contact.edge === true,
    config,
  );
}

/** `above` is the height of the ball's centre over the net as it touches, in ball radii. */
function cordBall(above: number, config: PhysicsConfig): BallState | null {
  const { netTop } = derivedConstants(config);
  const { radius } = config.ball;
  return searchTestBall(
    (share) => launch(vec(0.2, netTop - 0.03 + 0.08 * share, 0.5), vec(0, 0.45, -6)),
    (contact) =>
      contact.type === 'net' &&
      contact.cord &&
      Math.abs(contact.pos.y - (netTop + above * radius)) <= 0.05 * radius,
    config,
  );
}

/** A ball as if the player had just struck it; null for an unknown case. */
export function debugShotFeed(name: string, config: PhysicsConfig): BallState | null {
  const { halfWidth, netTop } = derivedConstants(config);
  const { height } = config.table;
  const pace = Math.sqrt(config.gravity / 9.81);
  const postX = halfWidth + config.net.overhang;
  switch (name) {
    case 'edge':
      return edgeBall(vec(0.25, height + 0.3, 1), vec(0, 0.6 * pace, -7 * pace), false, config);
    case 'corner':
      return edgeBall(vec(0.2, height + 0.3, 1), vec(1.1 * pace, 0.6 * pace, -7 * pace), true, config);
    case 'side':
      return launch(vec(halfWidth + 0.2, height - 0.012, -0.5), vec(-4, 0.22, -0.5));
    case 'post':
      return launch(vec(postX + 0.004, netTop - 0.04, 0.6), vec(0, 0.3, -6));
    case 'graze':
      return cordBall(0.85, config);
    case 'clip':
      return cordBall(-0.2, config);
    case 'around':
      return launch(vec(postX + 0.15, netTop - 0.03, 0.9), vec(0.8, 1, -5.5), vec(0, 300, 0));
    default:
      return null;
  }
}

interface StrokeFeed {
  ball: BallState;
  serve: boolean;
}

/** A ball as if the computer had just played it; null for an unknown case. */
export function debugStrokeFeed(name: string, config: PhysicsConfig): StrokeFeed | null {
  const { halfLength } = derivedConstants(config);
  const k = config.ball.maxSpin / basePhysicsConfig.ball.maxSpin;
  const from = vec(0, config.table.height + (name === 'smash' ? 0.55 : 0.25), -(halfLength + 0.25));
  const stroke = (x: number, z: number, speed: number, topspin: number, apex?: number): StrokeFeed => {
    const intent = { target: vec(x, 0, z), speed: speed * k, spin: vec(topspin * k) };
    return {
      ball: intentToBall(from, apex === undefined ? intent : { ...intent, apex }, 1, config),
      serve: false,
    };
  };
  switch (name) {
    case 'lob':
      return stroke(0.1, 1, 4, 130, config.shapes.lobApex);
    case 'short':
      return { ball: solveServe(from, vec(-20 * k), vec(0, 0, 0.45), 1, config), serve: true };
    case 'deep':
      return stroke(0, 1.2, 8, 140);
    case 'smash':
      return stroke(0.2, 1, 10, 40);
    default:
      return null;
  }
}
