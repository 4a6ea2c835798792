import type { FastifyInstance } from 'fastify';
import { aiLevels } from '#core/opponent/aiProfile';
import { readUser } from '../accounts/readUser';
import { Fields } from '../http/Fields';
import type { Services } from '../services';
import { recordResult, type ToldResult } from './recordResult';
import { tourResults } from './tourStages';

const mostPoints = 99;
const longestS = 1e7; // a page may stay open for weeks

/** Matches against the computer. The socket records those between players. */
export function playRoutes(app: FastifyInstance, services: Services): void {
  const { database, disk, sessions } = services;

  app.post('/api/me/results', async (request) => {
    const { account } = await sessions.require(request);
    const result = readResult(new Fields(request.body));
    const answer = await recordResult(services, account.id, result, (kind) => disk.take(request.ip, kind));
    return { user: await readUser(services, account.id), ...answer };
  });

  app.get('/api/me/tour', async (request) => {
    const { account } = await sessions.require(request);
    return { results: await tourResults(database.db, account.id) };
  });
}

/** Refuses only what no game sends: a refused World Tour result is gone for good. */
function readResult(fields: Fields): ToldResult {
  const isTour = fields.choice('mode', ['quick', 'tour']) === 'tour';
  const tour = isTour ? fields.record('tour') : null;
  return {
    ...(fields.has('id') && { id: fields.text('id', 64) }),
    difficulty: fields.choice('difficulty', aiLevels),
    won: fields.flag('won'),
    scoreFor: fields.wholeNumber('scoreFor', 0, mostPoints),
    scoreAgainst: fields.wholeNumber('scoreAgainst', 0, mostPoints),
    durationMs: fields.wholeNumber('durationS', 0, longestS) * 1000,
    tour: tour && { stageId: tour.text('opponent', 64), challenge: tour.flag('challenge') },
  };
}
