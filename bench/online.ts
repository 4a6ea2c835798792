/**
 * What an online match costs the worker and the line, and what the players feel of the way between them.
 *
 * Two devices play on one false clock over a line that loses 5 % of the packets. For the cost, the same match is played
 * several times, and of each tick the quickest time counts: what the machine does besides is in none of them. A tick
 * lasts 8.3 ms, and only one with a serve may take longer.
 */
import { TwoDevices } from '#engine/online/TwoDevices';
import type { EngineFrame } from '#wire/engineProtocol';
import { pointsInCuts, standingStill } from './online/breaks';
import { feel } from './online/feel';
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

function costFigures(rttMs: number): Figure[] {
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

function feelFigures(rttMs: number, mostUnforeseen: number, mostLeaps?: number): Figure[] {
  const { points, returns, unforeseen, leaps } = feel({ rttMs, jitterMs: 30, loss: 0.05 });
  return [
    {
      name: `${rttMs} ms away: returns not foreseen`,
      value: (100 * unforeseen) / returns,
      unit: '%',
      limit: mostUnforeseen,
    },
    { name: `${rttMs} ms away: leaps over 10 cm`, value: leaps / points, unit: '/point', limit: mostLeaps },
  ];
}

export async function run(): Promise<Figure[]> {
  return [
    ...[50, 120, 250].flatMap(costFigures),
    ...feelFigures(40, 3, 0.02),
    ...feelFigures(120, 3, 0.1),
    ...feelFigures(200, 15),
    { name: 'called in 60 cuts of 6 s', value: pointsInCuts(), unit: 'points', limit: 0 },
    { name: 'standing still after 60 hangs of 2 s', value: standingStill(), unit: 'matches', limit: 0 },
  ];
}
