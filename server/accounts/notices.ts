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
  ownEmail: {
    subject: 'Your Kestrova email was changed',
    paragraphs: [
      'Your account has another email address now, in place of this one.',
      'If that was not you, sign in with your username at once, change the address back and open the link that we send you. Then choose a new password.',
      'If you can’t get in any more, tell the people who run Kestrova.',
    ],
  },
} as const;

/**
 * Tells the player that somebody changed how they get in; null where no mail goes. Without a link: nobody need press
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

/**
 * To the address that this one takes the place of. One that only waits may be the owner's one way back, as long as there
 * is no other; but anybody may name a stranger's, who is to get few mails.
 */
export async function writeEmailNotice(
  services: Services,
  tx: Queries,
  notice: 'email' | 'ownEmail',
  before: Account,
  email: string,
): Promise<Mail | null> {
  const old = before.email ?? before.pendingEmail;
  if (old === null || old === email) return null;
  if (before.email === null && !services.mailer.mayWriteTo(old, 'notice')) return null;
  return writeNotice(services, tx, notice, before, old);
}
