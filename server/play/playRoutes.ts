import type { FastifyInstance } from 'fastify';
import { aiLevels } from '#core/opponent/aiProfile';
import { readUser } from '../accounts/readUser';
import { HouseholdLimiter } from '../HouseholdLimiter';
import { Fields } from '../http/Fields';
import { Refusal } from '../http/Refusal';
import type { Services } from '../services';
import { dayMs } from '../utcDay';
import { recordResult, type ToldResult } from './recordResult';
import { tourResults } from './tourStages';

const mostPoints = 99;
const resultsADay = 5000; // of a household, which may be a whole school: each is kept for good
const longestS = 1e7; // a page may stay open for weeks

/** Matches against the computer. The socket records those between players. */
export function playRoutes(app: FastifyInstance, services: Services): void {
  const { database, sessions, world } = services;
  const allowed = new HouseholdLimiter(resultsADay, dayMs, world);

  app.post('/api/me/results', async (request) => {
    const { account } = await sessions.require(request);
    const result = readResult(new Fields(request.body));
    // Only those that are kept, or one pupil could use up what a whole school has.
    const answer = await recordResult(services, account.id, result, () => {
      if (!allowed.take(request.ip)) throw tooManyMatches();
    });
    return { user: await readUser(services, account.id), ...answer };
  });

  app.get('/api/me/tour', async (request) => {
    const { account } = await sessions.require(request);
    return { results: await tourResults(database.db, account.id) };
  });
}

/** The game keeps a World Tour result that is refused so, and sends it again. */
const tooManyMatches = () =>
  new Refusal(429, 'rate-limited', 'Your network has sent too many matches today. Try again later.');

/** Refuses only what no game sends: a refused World Tour result is gone for good. */
function readResult(fields: Fields): ToldResult {
  const isTour = fields.choice('mode', ['quick', 'tour']) === 'tour';
  const tour = isTour ? fields.record('tour') : null;
  return {
    difficulty: fields.choice('difficulty', aiLevels),
    won: fields.flag('won'),
    scoreFor: fields.wholeNumber('scoreFor', 0, mostPoints),
    scoreAgainst: fields.wholeNumber('scoreAgainst', 0, mostPoints),
    durationMs: fields.wholeNumber('durationS', 0, longestS) * 1000,
    tour: tour && { stageId: tour.text('opponent', 64), challenge: tour.flag('challenge') },
  };
}
