import type { FastifyInstance } from 'fastify';
import { buildSettings } from '#buildSettings';
import type { FlagsAnswer } from '#wire/flagsAnswer';
import type { PublicConfig } from '#wire/publicConfig';
import { sendsMail } from '../mail/sendsMail';
import type { Services } from '../services';

export function configRoutes(app: FastifyInstance, { gameSettings, published, settings }: Services): void {
  app.get('/api/config', async (): Promise<PublicConfig> => {
    const { disabled, maintenance, banner } = gameSettings.current;
    return {
      disabled,
      maintenance,
      banner,
      emailAuth: sendsMail(settings),
      googleClientId: settings.googleClientId,
      serverVersion: buildSettings.appVersion,
      debugPanel: false,
      flagsRevision: published.revisionOf('flags'),
    };
  });

  /** While there are no flags every one keeps the game's own value. */
  app.get(
    '/api/flags',
    async (): Promise<FlagsAnswer> => ({ revision: published.revisionOf('flags'), values: {} }),
  );
}
