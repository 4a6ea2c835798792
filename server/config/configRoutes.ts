import type { FastifyInstance } from 'fastify';
import { buildSettings } from '#buildSettings';
import type { FlagsAnswer } from '#wire/flagsAnswer';
import type { PublicConfig } from '#wire/publicConfig';
import { sendsMail } from '../mail/sendsMail';
import type { Services } from '../services';

/** While there are no flags every one keeps the game's own value. */
const flags: FlagsAnswer = { revision: 0, values: {} };

export function configRoutes(app: FastifyInstance, { gameSettings, settings }: Services): void {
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
      flagsRevision: flags.revision,
    };
  });

  app.get('/api/flags', async () => flags);
}
