import { expect, it } from 'vitest';
import type { ChallengeId } from '#core/tour/tourTypes';
import { type ChallengeStatus, challengeStatus, type PointLogEntry } from './challenges';

/**
 * A match as a line: `S` a point won on the player's own serve, `s` one lost; `R` and `r` on the opponent's. A number
 * before a letter is the length of that rally. Each point takes ten seconds.
 */
function pointLog(line: string): PointLogEntry[] {
  return [...line.matchAll(/(\d*)([SsRr])/g)].map(([, hits, point], index) => ({
    won: point === point.toUpperCase(),
    served: point.toLowerCase() === 's',
    hits: Number(hits || 3),
    t: (index + 1) * 10,
  }));
}

type Case = [ChallengeId, string, live: `${ChallengeStatus['status']} ${string}`, ChallengeStatus['status']];

// The last word is the verdict, should the match end there and be won.
it.each<Case>([
  ['margin5', '', 'progress 0/5', 'met'],
  ['margin5', 'ssrrs', 'progress 5/5', 'met'],
  ['margin5', 'ssrrss', 'failed 6/5', 'failed'],
  ['noTrail3', 'ssSrs', 'failed ', 'failed'],
  ['noTrail3', 'ssRsRr', 'progress ', 'met'],
  ['comeback3', 'ssr', 'progress Come back!', 'met'],
  ['comeback3', 'ss', 'progress ', 'failed'],
  ['streak4', 'SSRrRR', 'progress 3/4', 'failed'],
  ['streak4', 'SSRRRs', 'met 4/4', 'met'],
  ['serveFirst3', 'SSrrS', 'met 3/3', 'met'],
  ['serveFirst3', 'SSRRs', 'failed 2/3', 'failed'],
  ['serveFirst3', 'SSrrSs', 'met 3/3', 'met'],
  ['serveFirst3', 'SS', 'progress 2/3', 'failed'],
  ['longRally8', '7S20r', 'progress ', 'failed'],
  ['longRally8', '8S', 'met ', 'met'],
  ['neverBehind', 'SsSs', 'progress ', 'met'],
  ['neverBehind', 's', 'failed ', 'failed'],
  ['receive5', 'SSSRRRR', 'progress 4/5', 'failed'],
  ['receive5', 'RRRRRR', 'met 5/5', 'met'],
])('%s after "%s": %s, in the end %s', (id, line, live, verdict) => {
  const log = pointLog(line);
  const { status, detail } = challengeStatus(id, log);
  expect(`${status} ${detail}`).toBe(live);
  expect(challengeStatus(id, log, { won: true, seconds: 200 }).status).toBe(verdict);
  expect(challengeStatus(id, log, { won: false, seconds: 200 }).status).toBe('failed');
});

it('four minutes are counted to the last point, and in the end to the match', () => {
  expect(challengeStatus('fast4', pointLog('S'.repeat(23))).status).toBe('progress');
  expect(challengeStatus('fast4', pointLog('S'.repeat(24))).status).toBe('failed');
  const verdicts = [239.9, 240].map((seconds) => challengeStatus('fast4', [], { won: true, seconds }).status);
  expect(verdicts).toEqual(['met', 'failed']);
});
