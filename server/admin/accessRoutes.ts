import { readEmail, readNewPassword } from '../accounts/accountFields';
import { opensByMail } from '../accounts/accountsOf';
import { confirmEmail } from '../accounts/confirmEmail';
import { isTaken } from '../accounts/createAccount';
import { requireMail, writeLink } from '../accounts/mailLinks';
import { writeEmailNotice, writeNotice } from '../accounts/notices';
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

  desk.change('POST', '/players/:id/email/confirm', { need: 'admin' }, async ({ tx, player, fields }) => {
    if (player.pendingEmail === null) throw noPending();
    if (player.pendingEmail !== readEmail(fields)) {
      throw conflict('Another address is waiting by now. Look at it first.');
    }
    return giveEmail(tx, player, player.pendingEmail, 'user.email-confirm');
  });

  /** An operator may mistype an address: it lets nobody in by another sign-in until its owner has proved it. */
  async function giveEmail(
    tx: Queries,
    player: Account,
    email: string,
    action: 'user.email' | 'user.email-confirm',
  ): Promise<Done> {
    const isOwn = player.email === email;
    if (!isOwn && (await isTaken(tx, email))) {
      throw new Refusal(409, 'email-taken', 'Another account has that email.');
    }
    await confirmEmail(tx, player.id, email, isOwn ? player.emailProven : 0);
    const before = { email: player.email, pendingEmail: player.pendingEmail };
    const notice = await writeEmailNotice(services, tx, 'email', player, email);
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
    if (!(await opensByMail(tx, player, player.email))) {
      throw conflict('This operator never confirmed the address. Set a password instead.');
    }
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

async function endSession(tx: Queries, accountId: string, id: string): Promise<number> {
  const ended = await tx
    .deleteFrom('sessions')
    .where('accountId', '=', accountId)
    .where('id', '=', id)
    .returning('id')
    .execute();
  return ended.length;
}
