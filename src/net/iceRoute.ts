import { isRecord } from '#core/maths/canonicalJson';
import { type IceRoute, iceRoutes } from '#wire/signalling';

interface ChosenRoute {
  route: IceRoute | null;
  rttMs: number | null;
}

/** The way that two devices have settled on, out of a connection's statistics. */
export function findChosenRoute(stats: ReadonlyMap<string, unknown>): ChosenRoute | null {
  for (const pair of stats.values()) {
    if (!isRecord(pair) || pair.type !== 'candidate-pair') continue;
    if (pair.state !== 'succeeded' || pair.nominated !== true) continue;
    const local = stats.get(String(pair.localCandidateId));
    if (!isRecord(local)) continue;
    const { currentRoundTripTime: rtt } = pair; // seconds
    return {
      route: iceRoutes.find((route) => route === local.candidateType) ?? null,
      rttMs: typeof rtt === 'number' ? rtt * 1000 : null,
    };
  }
  return null;
}
