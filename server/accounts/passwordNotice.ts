import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import type { Mail } from '../mail/Mailer';
import { writeMail } from '../mail/writeMail';
import type { World } from '../World';

const notice = {
  kind: 'notice',
  subject: 'Your Kestrova password was changed',
  paragraphs: [
    'The people who run Kestrova have set a new password for your account. You are signed out everywhere.',
  ],
} as const;

/** Tells the player that an operator set the password. Without a link: nobody need press one in a mail like this. */
export const writePasswordNotice = (
  tx: Queries,
  world: World,
  account: Pick<Account, 'id' | 'username'>,
  email: string,
): Promise<Mail> => writeMail(tx, account, { ...notice, to: email }, world.now());
