import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import type { Mail } from '../mail/Mailer';
import type { World } from '../World';

/** Tells the player that an operator set the password. Without a link: nobody need press one in a mail like this. */
export async function writePasswordNotice(
  tx: Queries,
  world: World,
  { id: accountId, username }: Pick<Account, 'id' | 'username'>,
  email: string,
): Promise<Mail> {
  const { id } = await tx
    .insertInto('mails')
    .values({ accountId, kind: 'notice', status: 'queued', createdAt: world.now() })
    .returning('id')
    .executeTakeFirstOrThrow();
  return {
    id,
    kind: 'notice',
    to: email,
    subject: 'Your Kestrova password was changed',
    text: [
      `Hello ${username},`,
      'The people who run Kestrova have set a new password for your account. You are signed out everywhere.',
    ].join('\n\n'),
  };
}
