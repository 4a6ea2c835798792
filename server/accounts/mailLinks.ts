/** Links in mails: each opens the game with a token that works once and for a while. */

import { holdAccounts, type Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { Refusal } from '../http/Refusal';
import type { Mail } from '../mail/Mailer';
import { sendsMail } from '../mail/sendsMail';
import { writeMail } from '../mail/writeMail';
import type { Services } from '../services';
import type { ServerSettings } from '../settings';
import { dayMs } from '../utcDay';
import { hashToken, newToken } from './secrets';

const minute = 60_000;

const links = {
  confirm: {
    lifeMs: 7 * dayMs,
    subject: 'Confirm your email for Kestrova',
    text: 'Open this link to confirm your email. It works for 7 days, or until you choose a new password.',
  },
  reset: {
    lifeMs: 60 * minute,
    subject: 'Choose a new password for Kestrova',
    text: 'Open this link to choose a new password. It works for one hour.',
  },
} as const;

type LinkKind = keyof typeof links;

const restMs = minute; // between two mails of a kind to the same address
const mostAnHour = 10; // to one account, whatever addresses it names

export function requireMail(settings: ServerSettings): void {
  if (!sendsMail(settings)) throw new Refusal(403, 'mail-off', 'This server sends no mail.');
}

/** Links that are on their way or have arrived, as far as the mail server says. */
const sentLinks = (db: Queries) =>
  db.selectFrom('mailTokens').where(({ exists, not, selectFrom }) => {
    const failed = selectFrom('mails')
      .whereRef('mails.accountId', '=', 'mailTokens.accountId')
      .whereRef('mails.kind', '=', 'mailTokens.kind')
      .whereRef('mails.createdAt', '=', 'mailTokens.createdAt')
      .where('status', '=', 'failed');
    return not(exists(failed.select('mails.id')));
  });

/** Whether one that confirms the address can still be opened. */
export async function isLinkOut(
  db: Queries,
  accountId: string,
  email: string,
  now: number,
): Promise<boolean> {
  const link = await sentLinks(db)
    .where('accountId', '=', accountId)
    .where('kind', '=', 'confirm')
    .where('email', '=', email)
    .where('expiresAt', '>', now)
    .select('tokenHash')
    .executeTakeFirst();
  return link !== undefined;
}

/** Makes the link, and the mail with it: to be sent once the transaction is over. Refuses to send too many. */
export async function writeLink(
  services: Services,
  tx: Queries,
  kind: LinkKind,
  account: Pick<Account, 'id' | 'username'>,
  email: string,
): Promise<Mail> {
  const now = services.world.now();
  const earlier = await sentLinks(tx)
    .where('accountId', '=', account.id)
    .where('createdAt', '>', now - 60 * minute)
    .select(['kind', 'email', 'createdAt'])
    .execute();
  const isTooSoon = earlier.some(
    (link) => link.kind === kind && link.email === email && link.createdAt > now - restMs,
  );
  if (isTooSoon) throw new Refusal(429, 'rate-limited', 'Wait a minute before the next mail.');
  if (earlier.length >= mostAnHour || !services.mailer.mayWriteTo(email, kind)) {
    throw new Refusal(429, 'rate-limited', 'That was a lot of mail. Try again in an hour.');
  }
  return makeLink(services, tx, kind, account, email);
}

async function makeLink(
  { settings, world }: Services,
  tx: Queries,
  kind: LinkKind,
  account: Pick<Account, 'id' | 'username'>,
  email: string,
): Promise<Mail> {
  const now = world.now();
  const token = newToken(world);
  const { lifeMs, subject, text } = links[kind];
  await tx
    .insertInto('mailTokens')
    .values({
      tokenHash: hashToken(token),
      kind,
      accountId: account.id,
      email,
      createdAt: now,
      expiresAt: now + lifeMs,
    })
    .execute();
  const link = `${settings.siteUrl}/?${kind}=${token}`;
  const paragraphs = [text, link, 'If you did not ask for this, ignore this mail.'];
  return writeMail(tx, account, { kind, to: email, subject, paragraphs }, now);
}

/** Whose link it is, and the address it went to. Refuses one that ran out, was used or never was. */
export async function readLink(
  { world }: Services,
  db: Queries,
  kind: LinkKind,
  token: string,
): Promise<{ accountId: string; email: string }> {
  const link = await db
    .selectFrom('mailTokens')
    .where('tokenHash', '=', hashToken(token))
    .where('kind', '=', kind)
    .where('expiresAt', '>', world.now())
    .select(['accountId', 'email'])
    .executeTakeFirst();
  if (!link) throw new Refusal(400, 'invalid-token', 'This link has expired. Request a new one.');
  return link;
}

/** Mails that were on their way when the server was cut off. What they said is gone, so they get new links. */
export async function sendLeftMails(services: Services): Promise<void> {
  const { database, mailer } = services;
  const left = await database.db.selectFrom('mails').where('status', '=', 'queued').selectAll().execute();
  for (const { id, accountId, kind, createdAt } of left) {
    const mail = await database.transaction(async (tx) => {
      const [held] = await holdAccounts(tx, accountId);
      await tx.updateTable('mails').set({ status: 'failed' }).where('id', '=', id).execute();
      if (kind === 'notice') return null; // has no link, and is no news any more
      const link = await tx
        .selectFrom('mailTokens')
        .where('accountId', '=', accountId)
        .where('kind', '=', kind)
        .where('createdAt', '=', createdAt)
        .select('email')
        .executeTakeFirst(); // none once it was used
      return link ? makeLink(services, tx, kind, held, link.email) : null;
    });
    if (mail) mailer.send(mail);
  }
}
