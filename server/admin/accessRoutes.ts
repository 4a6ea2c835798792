import { readEmail, readNewPassword } from '../accounts/accountFields';
import { confirmEmail } from '../accounts/confirmEmail';
import { requireMail, writeLink } from '../accounts/mailLinks';
import { writeNotice } from '../accounts/notices';
import { endSessions, unusedSessionMs } from '../accounts/Sessions';
import { setPassword } from '../accounts/signIn';
import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { conflict, Refusal } from '../http/Refusal';
import type { Services } from '../services';
import type { Lobby } from '../signalling/Lobby';
import type { Desk, Done } from './Desk';
import { findAccount } from './findAccount';

/** How a player gets in: the address, the password, and where they are signed in. */
export function accessRoutes(desk: Desk, services: Services, lobby: Lobby): void {
  const { mailer, passwords, settings } = services;

  desk.change('POST', '/players/:id/email', { need: 'admin' }, async ({ tx, player, fields }) =>
    giveEmail(tx, player, readEmail(fields), 'user.email'),
  );

  desk.change('POST', '/players/:id/email/confirm', { need: 'admin' }, async ({ tx, player }) => {
    if (player.pendingEmail === null) throw noPending();
    return giveEmail(tx, player, player.pendingEmail, 'user.email-confirm');
  });

  /** An operator may mistype an address: it lets nobody in by another sign-in until its owner has proved it. */
  async function giveEmail(
    tx: Queries,
    player: Account,
    email: string,
    action: 'user.email' | 'user.email-confirm',
  ): Promise<Done> {
    await refuseOthersEmail(tx, player.id, email);
    await confirmEmail(tx, player.id, email, player.email === email ? player.emailProven : 0);
    const before = { email: player.email, pendingEmail: player.pendingEmail };
    // An address that only waits may be the owner's one way back, as long as there is no other.
    const old = before.email ?? before.pendingEmail;
    const notice = old === email ? null : await writeNotice(services, tx, 'email', player, old);
    return {
      answer: {},
      log: { action, target: player.id, before, after: { email, pendingEmail: null } },
      after: () => notice && mailer.send(notice),
    };
  }

  desk.change('POST', '/players/:id/email/resend', { need: 'admin' }, async ({ tx, player }) => {
    requireMail(settings);
    if (player.pendingEmail === null) throw noPending();
    const mail = await writeLink(services, tx, 'confirm', player, player.pendingEmail);
    return {
      answer: null,
      log: { action: 'user.email-resend', target: player.id },
      after: () => mailer.send(mail),
    };
  });

  desk.change('POST', '/players/:id/reset-link', { need: 'admin' }, async ({ tx, player }) => {
    requireMail(settings);
    if (player.email === null) throw conflict('This account has no confirmed address.');
    if (player.passwordHash === null) throw noPassword();
    const mail = await writeLink(services, tx, 'reset', player, player.email);
    return {
      answer: null,
      log: { action: 'user.reset-link', target: player.id },
      after: () => mailer.send(mail),
    };
  });

  desk.change(
    'POST',
    '/players/:id/password',
    { need: 'admin', prepare: (fields) => passwords.hash(readNewPassword(fields)) },
    async ({ tx, player, ready: passwordHash }) => {
      if (player.passwordHash === null) throw noPassword();
      await setPassword(tx, player.id, passwordHash);
      const notice = await writeNotice(services, tx, 'password', player, player.email);
      return {
        answer: {},
        log: { action: 'user.password', target: player.id },
        after() {
          lobby.dismiss(player.id);
          if (notice) mailer.send(notice);
        },
      };
    },
  );

  desk.read('/players/:id/sessions', 'admin', async ({ db, params, now }) => {
    const { id } = await findAccount(db, params.id);
    const sessions = await db
      .selectFrom('sessions')
      .where('accountId', '=', id)
      .where('lastUsedAt', '>', now - unusedSessionMs)
      .orderBy('lastUsedAt', 'desc')
      .select(['id', 'userAgent', 'createdAt', 'lastUsedAt'])
      .execute();
    return { sessions };
  });

  desk.change('POST', '/players/:id/sessions/revoke', { need: 'admin' }, async ({ tx, player, fields }) => {
    const session = fields.has('id') ? fields.text('id', 64) : null;
    const revoked =
      session === null ? await endSessions(tx, player.id) : await endSession(tx, player.id, session);
    return {
      answer: { revoked },
      log: { action: 'user.sessions', target: player.id, after: { session: session ?? 'all', revoked } },
      after() {
        if (session === null) lobby.dismiss(player.id);
        else if (revoked > 0) lobby.endSession(session);
      },
    };
  });
}

const noPending = (): Refusal => conflict('No address is waiting to be confirmed.');

const noPassword = (): Refusal => conflict('This account has no password.');

async function refuseOthersEmail(tx: Queries, accountId: string, email: string): Promise<void> {
  const other = await tx
    .selectFrom('accounts')
    .where('email', '=', email)
    .where('id', '!=', accountId)
    .select('id')
    .executeTakeFirst();
  if (other) throw new Refusal(409, 'email-taken', 'Another account has that email.');
}

async function endSession(tx: Queries, accountId: string, id: string): Promise<number> {
  const ended = await tx
    .deleteFrom('sessions')
    .where('accountId', '=', accountId)
    .where('id', '=', id)
    .returning('id')
    .execute();
  return ended.length;
}
