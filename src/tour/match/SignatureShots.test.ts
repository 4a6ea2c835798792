import { expect, it } from 'vitest';
import type { MatchEvent } from '#core/match/matchState';
import { vec } from '#core/maths/vec3';
import {
  type BallState,
  basePhysicsConfig,
  matchPhysicsConfig,
  type Side,
} from '#core/physics/physicsConfig';
import type { ShotShape } from '#core/strokes/shotShapes';
import type { ShapeTrait } from '#core/tour/tourTypes';
import { SignatureShotDetector } from './SignatureShots';

const unit = matchPhysicsConfig.ball.maxSpin / basePhysicsConfig.ball.maxSpin;

/** Flying toward the player, with spins as the classic physics have them. */
const ball = (topspin: number, corkscrew = 0): BallState => ({
  pos: vec(),
  vel: vec(0, 0, 5),
  spin: vec(topspin * unit, 0, corkscrew * unit),
});

const serveReady: MatchEvent = { type: 'serveReady', server: 1 };
const toss = (height: number, side: Side = 1): MatchEvent => ({ type: 'toss', side, height });
const hit = (shape?: ShotShape, side: Side = 1): MatchEvent => ({
  type: 'hit',
  side,
  speed: 5,
  spin: 0,
  pos: vec(),
  ...(shape && { shape }),
});
const bounce = (z: number, speedOut = 4): MatchEvent => ({
  type: 'bounce',
  side: z > 0 ? 0 : 1,
  pos: vec(0, 0.76, z),
  vIn: vec(0, -2, 5),
  vOut: vec(0, 2, speedOut),
});

it.each<[ShapeTrait, string, readonly MatchEvent[], BallState, number]>([
  [
    'smash',
    'twice in a rally, then in the next',
    [hit('smash'), hit('smash'), serveReady, hit('smash')],
    ball(50),
    2,
  ],
  ['smash', 'by the player', [hit('smash', 0)], ball(50), 0],
  ['smash', 'after the match', [{ type: 'match', winner: 1 }, hit('smash')], ball(50), 0],
  ['dropShot', 'as a drop', [hit('drop')], ball(0), 1],
  ['shortPush', 'that lands short', [hit('push'), bounce(0.6)], ball(-30), 1],
  ['shortPush', 'that lands deep', [hit('push'), bounce(0.7)], ball(-30), 0],
  ['shortPush', 'that the player returns', [hit('push'), hit(undefined, 0), bounce(0.5)], ball(-30), 0],
  ['highToss', 'high enough', [toss(0.25)], ball(0), 1],
  ['highToss', 'too low, and by the player', [toss(0.2), toss(1, 0)], ball(0), 0],
  ['corkServe', 'from the hand', [toss(0), hit()], ball(20, 60), 1],
  ['corkServe', 'in a rally', [hit()], ball(20, 90), 0],
  ['ghostServe', 'that grips', [toss(0), hit(), bounce(-0.9), bounce(0.3, 0.1)], ball(-60), 1],
  ['ghostServe', 'that runs on', [toss(0), hit(), bounce(-0.9), bounce(0.3)], ball(-60), 0],
  ['ghostServe', 'in a rally', [hit(), bounce(0.3, 0.1)], ball(-60), 0],
  ['float', 'empty', [hit()], ball(-10), 1],
  ['float', 'with a little topspin', [hit()], ball(1), 0],
  ['float', 'with backspin', [hit()], ball(-11), 0],
])('%s %s', (shape, _, events, state, calls) => {
  const detector = new SignatureShotDetector(shape);
  expect(events.filter((event) => detector.event(event, state))).toHaveLength(calls);
});
