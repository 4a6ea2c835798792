import { expect, it } from 'vitest';
import { restPose } from '#core/match/restPose';
import { addScaled, distance, vec } from '#core/maths/vec3';
import { DemoBall } from './DemoBall';

it('the ball on show is where its speed takes it, also where it turns', () => {
  const idle = { ball: vec(), ballVisible: false, rackets: [restPose(0), restPose(1)] } as const;
  const demo = new DemoBall();
  const dtS = 1 / 240;
  let expected = null;
  for (let timeS = 0; timeS < 12; timeS += dtS) {
    const { ball, ballVel = vec() } = demo.fly(idle, timeS, 0, () => {});
    if (expected) expect(distance(ball, expected)).toBeLessThan(0.02);
    expected = addScaled(ball, ballVel, dtS);
  }
});
