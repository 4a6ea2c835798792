/** What becomes of a match when the line is cut or a worker hangs. */
import type { Device, Line } from '#engine/online/TwoDevices';
import { twoHands } from './PointerHand';

const runs = 60;
const line: Line = { rttMs: 80, jitterMs: 15, loss: 0.01 };
const cutMs = 6000; // a browser takes longer to notice
const onTheWayMs = 300; // in which a point is still called whose rally ended before the cut
const hangMs = 2000;
const patienceMs = 60_000; // for the next point

const pointsOf = ({ events }: Device): number => events.filter(({ type }) => type === 'point').length;

function matchesUnderWay(): ReturnType<typeof twoHands>[] {
  return Array.from({ length: runs }, (_, run) => {
    const two = twoHands(line, run + 1);
    two.connect();
    two.run(8000 + 377 * run);
    return two;
  });
}

export function pointsInCuts(): number {
  let points = 0;
  for (const two of matchesUnderWay()) {
    const [host] = two.devices;
    two.isCut = true;
    two.run(onTheWayMs);
    const before = pointsOf(host);
    two.run(cutMs - onTheWayMs);
    points += pointsOf(host) - before;
  }
  return points;
}

export function standingStill(): number {
  const isStill = (two: ReturnType<typeof twoHands>, run: number): boolean => {
    const device = two.devices[run % 2];
    device.isAsleep = true;
    two.run(hangMs);
    device.isAsleep = false;
    const before = two.devices.map(pointsOf);
    return !two.run(patienceMs, () => two.devices.every((each) => pointsOf(each) > before[each.side]));
  };
  return matchesUnderWay().filter(isStill).length;
}
