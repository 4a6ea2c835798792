import type { ServerSettings } from '../settings';

/** Whether players can have an e-mail address at all. */
export const sendsMail = (settings: ServerSettings): boolean =>
  settings.smtpUrl !== null || settings.mailOutbox !== null;
