/*
 * Answers a page's request for its flags out of the memory of one `Flags`, which is read from the
 * database through `published` and not on each request. The asker becomes a player or guest
 * subject, and that subject decides the values.
 */
import type { FastifyInstance } from 'fastify';
import type { FlagsAnswer } from '#wire/flagsAnswer';
import type { Services } from '../services';
import { Flags } from './Flags';
import { guestSubject, playerSubject, readPlatform, textOrNull } from './flagSubject';

/** The flags as they are for whoever asks. */
export function flagRoutes(app: FastifyInstance, services: Services): void {
  const { database, errands, published, sessions, world } = services;
  const flags = new Flags(database.db);
  app.addHook('onReady', () => published.follow('flags', () => flags.read()));

  app.get<{ Querystring: Record<string, unknown> }>('/api/flags', async (request): Promise<FlagsAnswer> => {
    const { sid, platform, v } = request.query;
    const signedIn = await sessions.find(request);
    const device = { platform: readPlatform(platform), clientVersion: textOrNull(v) };
    // An account outweighs the page's `sid`: whoever is signed in keeps the same lots on every
    // device.
    const subject = signedIn
      ? playerSubject(signedIn.account, device)
      : guestSubject(textOrNull(sid), device);
    const now = world.now();
    // Handed over without being awaited, so the answer doesn't wait for these writes.
    errands.begin(() => flags.noteServed(now));
    return { revision: published.revisionOf('flags'), values: flags.valuesFor(subject, now) };
  });
}
