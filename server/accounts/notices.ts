import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import type { Mail } from '../mail/Mailer';
import { sendsMail } from '../mail/sendsMail';
import { writeMail } from '../mail/writeMail';
import type { Services } from '../services';

const notices = {
  password: {
    subject: 'Your Kestrova password was changed',
    paragraphs: [
      'The people who run Kestrova have set a new password for your account. You are signed out everywhere.',
    ],
  },
  email: {
    subject: 'Your Kestrova email was changed',
    paragraphs: [
      'The people who run Kestrova have given your account another email address in place of this one.',
      'If you did not ask for this, tell them soon.',
    ],
  },
} as const;

/**
 * Tells the player that an operator changed how they get in; null where no mail goes. Without a link: nobody need press
 * one in a mail like this.
 */
export async function writeNotice(
  { settings, world }: Services,
  tx: Queries,
  notice: keyof typeof notices,
  account: Pick<Account, 'id' | 'username'>,
  to: string | null,
): Promise<Mail | null> {
  if (to === null || !sendsMail(settings)) return null;
  return writeMail(tx, account, { ...notices[notice], kind: 'notice', to }, world.now());
}
