import { expect, it } from 'vitest';
import { MatchSim } from '#core/match/MatchSim';
import { type Vec3, vec } from '#core/maths/vec3';
import { matchPhysicsConfig, withSpinResponse } from '#core/physics/physicsConfig';
import { type AiProfile, aiPresets } from './aiProfile';
import { BotPlayer } from './BotPlayer';
import { misreadSpin, missDirection, spinFaultChance } from './spinReading';

const config = withSpinResponse(matchPhysicsConfig, 0.8);

function reader(profile: Partial<AiProfile>): BotPlayer {
  return new BotPlayer(1, { ...aiPresets.hard, misread: 0, disguiseMisread: 0, ...profile }, 1, config);
}

/** A ball struck by side 0 toward the reader, after a chop of this speed. */
function ballWith(spin: Vec3, hitChop: number) {
  const { state } = new MatchSim({}, config);
  state.ball.spin = spin;
  state.hitChop = hitChop;
  return state;
}

it('takes a racket stopped at contact for a real chop', () => {
  const float = ballWith(vec(5, 0, 0), 4);
  expect(misreadSpin(reader({}), float)).toEqual(vec());
  expect(misreadSpin(reader({ disguiseMisread: 1 }), float).x).toBeLessThan(-100);
});

it('reads an honest chop, or misjudges it by its usual chance', () => {
  const chop = ballWith(vec(200, 0, 0), 4);
  expect(misreadSpin(reader({ disguiseMisread: 1 }), chop)).toEqual(vec());
  expect(Math.abs(misreadSpin(reader({ misread: 1 }), chop).x)).toBeCloseTo(140);
});

it('spoils a return only by much misjudged spin, and only where spin counts', () => {
  expect(spinFaultChance(vec(40, 0, 0), config)).toBe(0);
  expect(spinFaultChance(vec(400, 0, 0), config)).toBe(0.8);
  expect(spinFaultChance(vec(400, 0, 0), matchPhysicsConfig)).toBe(0);
});

it.each([
  ['topspin flies long', vec(-200, 50, 0), { miss: 'long' }],
  ['backspin drops into the net', vec(200, 50, 0), { miss: 'net' }],
  ['sidespin pulls wide', vec(20, 200, 0), { miss: 'wide', wideSide: 1 }],
  ['sidespin the other way pulls to the other side', vec(20, -200, 0), { miss: 'wide', wideSide: -1 }],
  ['little spin leaves the mistake open', vec(50, 50, 50), { miss: 'long' }],
])('%s', (_, spin, miss) => {
  expect(missDirection(reader({}), spin, 'long')).toEqual(miss);
});
