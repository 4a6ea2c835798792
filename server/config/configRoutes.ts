import type { FastifyInstance } from 'fastify';
import { buildSettings } from '#buildSettings';
import type { PublicConfig } from '#wire/publicConfig';
import { homeUrl } from '../homeUrl';
import { sendsMail } from '../mail/sendsMail';
import type { Services } from '../services';

/** What operators change while the game runs, as every page asks for it. */
export function configRoutes(
  app: FastifyInstance,
  { gameSettings, published, settings, world }: Services,
): void {
  app.get('/api/config', async (): Promise<PublicConfig> => {
    const { disabled, maintenance, banner } = gameSettings.current;
    return {
      disabled,
      maintenance,
      banner,
      emailAuth: sendsMail(settings),
      googleClientId: settings.googleClientId,
      homeUrl: homeUrl(settings),
      serverVersion: buildSettings.appVersion,
      debugPanel: false,
      flagsRevision: published.revisionOf('flags'),
      now: world.now(),
    };
  });
}
