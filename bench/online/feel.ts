/** What two good players feel of the line between them: strokes that come as a surprise, and a ball that leaps. */
import { ViewCorrectionBlend } from '#client/presenter/ViewCorrectionBlend';
import { clientConfig } from '#clientConfig';
import { add, addScaled, distance, vec } from '#core/maths/vec3';
import type { Device, Line } from '#engine/online/TwoDevices';
import type { EngineFrame } from '#wire/engineProtocol';
import { twoHands } from './PointerHand';

const matches = 4;
const longestMs = 600_000;
const leapM = 0.1;
const { correctionTauMs, correctionSnapM } = clientConfig.net;

interface Feel {
  points: number; // as both players saw them
  returns: number; // of the opponents
  unforeseen: number; // of these, the ones that were shown only when the word of them came
  leaps: number; // of the drawn ball
}

export function feel(line: Line): Feel {
  const sum: Feel = { points: 0, returns: 0, unforeseen: 0, leaps: 0 };
  for (let seed = 1; seed <= matches; seed++) {
    const two = twoHands(line, seed);
    for (const device of two.devices) watch(device, sum);
    two.connect();
    two.run(longestMs, () => two.devices.every(({ events }) => events.some(({ type }) => type === 'match')));
  }
  return sum;
}

function watch(device: Device, sum: Feel): void {
  const blend = new ViewCorrectionBlend(correctionTauMs, correctionSnapM);
  let drawn = vec();
  let last: EngineFrame | null = null;
  device.onFrame = (frame) => {
    const { view, stats, events } = frame;
    sum.points += events.filter(({ type }) => type === 'point').length;
    const passedS = last ? (view.time - last.view.time) / 1000 : 0;
    blend.decay(passedS);
    blend.see(view);
    const shouldBe = last ? addScaled(drawn, last.view.ball.vel, passedS) : drawn;
    drawn = add(view.ball.pos, blend.offset);

    const isRally = view.phase === 'rally' || last?.view.phase === 'rally';
    const isCorrected = last && view.corrections !== last.view.corrections;
    if (isRally && isCorrected && distance(shouldBe, drawn) > leapM) sum.leaps += 1;
    if (last?.view.phase === 'rally') {
      const returns = events.filter((event) => event.type === 'hit' && event.side !== device.side).length;
      sum.returns += returns;
      if (stats.predictedHits === last.stats.predictedHits) sum.unforeseen += returns;
    }
    last = frame;
  };
}
