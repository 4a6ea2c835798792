import type { FastifyRequest } from 'fastify';
import type { AccountUser } from '#wire/account';
import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { Refusal } from '../http/Refusal';
import type { Services } from '../services';
import { activeBan, untilDay } from './bans';
import { eraseTime } from './deletion';
import { readUser } from './readUser';
import { endSessions } from './Sessions';

const signUpMs = 60_000; // whoever signs up with Google is linked by then, and stays so

interface SignInAnswer {
  token: string;
  user: AccountUser;
  deletionCancelled: boolean;
}

/** For a player who has proved who they are; the account is held. Calls off a deletion of the player's own. */
export async function signIn(
  services: Services,
  tx: Queries,
  account: Account,
  request: FastifyRequest,
): Promise<SignInAnswer> {
  const now = services.world.now();
  const ban = await activeBan(tx, account.id, now);
  if (ban?.kind === 'full') throw banned(ban.endsAt, ban.reason);
  const deletionCancelled = account.deletedAt !== null;
  if (deletionCancelled) {
    if (account.deletedBy !== account.id || now >= eraseTime(account.deletedAt ?? 0)) {
      throw new Refusal(403, 'deleted', 'This account was deleted.');
    }
    const kept = { deletedAt: null, deletedBy: null };
    await tx.updateTable('accounts').set(kept).where('id', '=', account.id).execute();
  }
  const token = await services.sessions.start(tx, account.id, request);
  return { token, user: await readUser(services, account.id, tx), deletionCancelled };
}

/**
 * Ends every other way in that somebody who knew the old one may have made: sessions, links in mails, an address that was
 * given after the sign-up and never confirmed, and a sign-in with Google. Who has the account's address is let in by
 * Google again. For an account that is held.
 */
export async function setPassword(tx: Queries, accountId: string, passwordHash: string): Promise<void> {
  await tx.updateTable('accounts').set({ passwordHash }).where('id', '=', accountId).execute();
  await tx.deleteFrom('mailTokens').where('accountId', '=', accountId).execute();
  await tx
    .updateTable('accounts')
    .set({ emailProven: -1 })
    .where('id', '=', accountId)
    .where('email', 'is', null)
    .where('emailProven', '=', 0)
    .execute();
  const account = tx.selectFrom('accounts').where('id', '=', accountId);
  await tx
    .deleteFrom('identities')
    .where('accountId', '=', accountId)
    .where(
      'createdAt',
      '>',
      account.select((own) => own('createdAt', '+', signUpMs).as('signedUpAt')),
    )
    .execute();
  await endSessions(tx, accountId);
}

/** The new password signs the player in here and ends every other session. The account is held. */
export async function changePassword(
  services: Services,
  tx: Queries,
  account: Account,
  passwordHash: string,
  request: FastifyRequest,
): Promise<SignInAnswer> {
  await setPassword(tx, account.id, passwordHash);
  return signIn(services, tx, account, request);
}

function banned(endsAt: number | null, reason: string): Refusal {
  const message = `You are banned${untilDay(endsAt)}. Reason: ${reason}`;
  return new Refusal(403, 'banned', message, endsAt ?? undefined);
}
