import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import type { Mail } from './Mailer';

type Letter = Pick<Mail, 'kind' | 'to' | 'subject'> & { paragraphs: readonly string[] };

/** A mail to a player, with the row that tells how it fares. To be sent once the transaction is over. */
export async function writeMail(
  tx: Queries,
  { id: accountId, username }: Pick<Account, 'id' | 'username'>,
  { kind, to, subject, paragraphs }: Letter,
  createdAt: number,
): Promise<Mail> {
  const { id } = await tx
    .insertInto('mails')
    .values({ accountId, kind, status: 'queued', createdAt })
    .returning('id')
    .executeTakeFirstOrThrow();
  return { id, kind, to, subject, text: [`Hello ${username},`, ...paragraphs].join('\n\n') };
}
