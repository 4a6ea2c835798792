/**
 * What an online match costs the worker and the line. A tick lasts 8.3 ms, and only one with a serve may take longer.
 *
 * Two devices play on one false clock over a line that loses 5 % of the packets. The same match is played several
 * times, and of each tick the quickest time counts: what the machine does besides is in none of them.
 */
import { TwoDevices } from '#engine/online/TwoDevices';
import type { EngineFrame } from '#wire/engineProtocol';
import type { Figure } from './run';

const seconds = 60;
const runs = 4;
const tickMs = 8.3;

interface Cost {
  tickMs: number[]; // of each frame
  hasServe: boolean[];
  ticksAgain: number;
  bytesOut: number;
}

function playHost(rttMs: number): Cost {
  const two = new TwoDevices({ rttMs, jitterMs: 30, loss: 0.05 }, 2);
  const cost: Cost = { tickMs: [], hasServe: [], ticksAgain: 0, bytesOut: 0 };
  let last: EngineFrame | null = null;
  two.devices[0].onFrame = (frame) => {
    const { stats, view } = frame;
    const wasServing = last?.view.phase === 'toss' || last?.view.phase === 'serveReady';
    cost.tickMs.push(stats.stepMs);
    cost.hasServe.push(wasServing && view.phase === 'rally');
    if (stats.rollbacks !== (last?.stats.rollbacks ?? 0)) cost.ticksAgain += stats.lastRollbackDepth;
    cost.bytesOut = stats.net?.bytesOut ?? 0;
    last = frame;
  };
  two.connect();
  two.run(seconds * 1000);
  return cost;
}

function figures(rttMs: number): Figure[] {
  const costs = Array.from({ length: runs }, () => playHost(rttMs));
  const [{ hasServe, ticksAgain, bytesOut }] = costs;
  const quickest = hasServe.map((_, frame) => Math.min(...costs.map((cost) => cost.tickMs[frame])));
  const worst = (serve: boolean): number =>
    Math.max(...quickest.filter((_, frame) => hasServe[frame] === serve));
  return [
    {
      name: `${rttMs} ms away: the worst tick without a serve`,
      value: worst(false),
      unit: 'ms',
      limit: tickMs,
    },
    { name: `${rttMs} ms away: the worst serve`, value: worst(true), unit: 'ms' },
    { name: `${rttMs} ms away: ticks played again`, value: ticksAgain / seconds, unit: '/s' },
    { name: `${rttMs} ms away: sent each way`, value: bytesOut / seconds / 1000, unit: 'kB/s' },
  ];
}

export async function run(): Promise<Figure[]> {
  return [50, 120, 250].flatMap(figures);
}
