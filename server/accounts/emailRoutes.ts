import type { FastifyInstance } from 'fastify';
import { holdAccounts, isDuplicate, type Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { Fields } from '../http/Fields';
import { fewTries, signIns } from '../http/guardRequests';
import { badRequest, Refusal } from '../http/Refusal';
import type { Services } from '../services';
import { readEmail, readNewPassword } from './accountFields';
import { accountsOf, opensByMail } from './accountsOf';
import { confirmEmail } from './confirmEmail';
import { emailTaken, isTaken, refuseTakenEmail } from './createAccount';
import { readLink, requireMail, writeLink } from './mailLinks';
import { writeEmailNotice } from './notices';
import { readUser } from './readUser';
import type { SignedIn } from './Sessions';
import { changePassword } from './signIn';

const freshMs = 15 * 60 * 1000; // a sign-in this recent stands for a password that the account hasn't

const longestToken = 512;

/** Addresses: given, confirmed by a link, changed, and the way back to an account whose password is lost. */
export function emailRoutes(app: FastifyInstance, services: Services): void {
  const { database, errands, mailer, passwords, sessions, settings, world } = services;

  app.post('/api/me/email', fewTries, async (request) => {
    const signedIn = await sessions.require(request);
    requireMail(settings);
    const fields = new Fields(request.body);
    const email = readEmail(fields);
    await requireProof(signedIn, fields);

    const { id } = signedIn.account;
    const { mails, user } = await database.transaction(async (tx) => {
      const [held] = await holdAccounts(tx, id);
      if (held.email === email) {
        await setPending(tx, held, null); // the player stays with the old address after all
        const isTyped = held.emailProven !== 1; // by an operator: the link proves it
        const link = isTyped && (await writeLink(services, tx, 'confirm', held, email));
        return { mails: [link], user: await readUser(services, id, tx) };
      }
      await refuseTakenEmail(tx, email);
      await setPending(tx, held, email);
      const link = await writeLink(services, tx, 'confirm', held, email);
      // A confirmed address is replaced only once the new one is confirmed.
      const notice = held.email === null && (await writeEmailNotice(services, tx, 'ownEmail', held, email));
      return { mails: [link, notice], user: await readUser(services, id, tx) };
    });
    for (const mail of mails) if (mail) mailer.send(mail);
    return { user };
  });

  const isNew = ({ createdAt }: Account): boolean => world.now() - createdAt <= freshMs;

  async function setPending(tx: Queries, account: Account, pendingEmail: string | null): Promise<void> {
    const isFirst = account.pendingEmail === pendingEmail ? account.emailProven === 1 : isNew(account);
    const ofWaiting = isFirst ? 1 : 0;
    const emailProven = account.email === null ? ofWaiting : account.emailProven;
    await tx
      .updateTable('accounts')
      .set({ pendingEmail, emailProven })
      .where('id', '=', account.id)
      .execute();
  }

  /**
   * Whoever finds a signed-in device may not take the account away by giving it an address of their own. So the password
   * is needed, but for a typo that is seen soon after the sign-up. Where there is none, a fresh sign-in will do.
   */
  async function requireProof(signedIn: SignedIn, fields: Fields): Promise<void> {
    const { email, passwordHash, pendingEmail } = signedIn.account;
    if (passwordHash !== null && (email !== null || fields.has('password'))) {
      await passwords.requireOwn(signedIn, fields.has('password') ? fields.text('password', 1000) : '');
    } else if (passwordHash === null ? world.now() - signedIn.since > freshMs : !isNew(signedIn.account)) {
      const change = (email ?? pendingEmail) === null ? 'add' : 'change';
      throw new Refusal(403, 'reauth-required', `For your safety, sign in again to ${change} your email.`);
    }
  }

  app.post('/api/me/email/resend', fewTries, async (request, reply) => {
    const { account } = await sessions.require(request);
    const mail = await database.transaction(async (tx) => {
      const [held] = await holdAccounts(tx, account.id);
      if (held.pendingEmail === null) throw badRequest();
      await refuseTakenEmail(tx, held.pendingEmail); // the link would confirm nothing
      await setPending(tx, held, held.pendingEmail); // whoever asks stands by it
      return writeLink(services, tx, 'confirm', held, held.pendingEmail);
    });
    mailer.send(mail);
    return reply.code(204).send();
  });

  app.post('/api/auth/confirm', signIns, async (request) => {
    const token = new Fields(request.body).text('token', longestToken);
    const signedIn = await sessions.find(request);
    const confirm = database.transaction(async (tx) => {
      const { accountId, email } = await readLink(services, tx, 'confirm', token);
      const [held] = await holdAccounts(tx, accountId);
      if (held.role !== 'player' && signedIn?.account.id !== accountId) throw confirmsSignedIn();
      if (held.deletedAt !== null) throw confirmsDeleted(held);
      if (held.email === email && held.pendingEmail === null) {
        await proveEmail(tx, accountId); // opened twice, or an operator was quicker
        return { email, notice: null };
      }
      if (held.pendingEmail !== email) {
        throw new Refusal(400, 'other-address', 'This link was for another address. Open the newest mail.');
      }
      await confirmEmail(tx, accountId, email, 1);
      return { email, notice: await writeEmailNotice(services, tx, 'ownEmail', held, email) };
    });
    const { email, notice } = await confirm.catch((error: unknown) => {
      throw isDuplicate(error) ? emailTaken() : error;
    });
    if (notice) mailer.send(notice);
    return { email };
  });

  app.put('/api/me/news', async (request) => {
    const { account } = await sessions.require(request);
    const newsOptIn = new Fields(request.body).flag('optIn') ? 1 : 0;
    await database.db.updateTable('accounts').set({ newsOptIn }).where('id', '=', account.id).execute();
    return { user: await readUser(services, account.id) };
  });

  // The answer is on its way before anybody looks for the account: it can't tell whether there is one.
  app.post('/api/auth/forgot', fewTries, async (request, reply) => {
    const email = readEmail(new Fields(request.body));
    errands.begin(async () => {
      for (const { id } of await accountsOf(database.db, email)) {
        try {
          const mail = await database.transaction(async (tx) => {
            const [held] = await holdAccounts(tx, id);
            const isOwn = await opensByMail(tx, held, email);
            return isOwn && writeLink(services, tx, 'reset', held, email);
          });
          if (mail) mailer.send(mail);
        } catch (error) {
          if (!(error instanceof Refusal)) throw error; // asked too often: the earlier mail will do
        }
      }
    });
    return reply.code(204).send();
  });

  /** Whose password it is: one mailbox may have links to several accounts. */
  app.post('/api/auth/reset/check', fewTries, async (request) => {
    const token = new Fields(request.body).text('token', longestToken);
    const { accountId } = await readLink(services, database.db, 'reset', token);
    const account = database.db.selectFrom('accounts').where('id', '=', accountId);
    return account.select('username').executeTakeFirstOrThrow();
  });

  app.post('/api/auth/reset', fewTries, async (request) => {
    const fields = new Fields(request.body);
    const token = fields.text('token', longestToken);
    const { accountId } = await readLink(services, database.db, 'reset', token);
    const passwordHash = await passwords.hash(readNewPassword(fields));
    const reset = () =>
      database.transaction(async (tx) => {
        const [held] = await holdAccounts(tx, accountId);
        const { email } = await readLink(services, tx, 'reset', token); // still unused
        if (!(await opensByMail(tx, held, email))) {
          throw new Refusal(400, 'invalid-token', 'This link was for another address.');
        }
        if (held.email === email) await proveEmail(tx, accountId);
        else if (!(await isTaken(tx, email))) await confirmEmail(tx, accountId, email, 1);
        return changePassword(services, tx, held, passwordHash, request);
      });
    return reset().catch((error: unknown) => {
      if (!isDuplicate(error)) throw error;
      return reset(); // another account has confirmed the address meanwhile
    });
  });
}

const confirmsDeleted = ({ username }: Account): Refusal =>
  new Refusal(400, 'deleted', `${username} was deleted. Sign in to that account to keep it.`);

/** Or an operator's mistyped address would open the console to whoever has it. */
const confirmsSignedIn = (): Refusal =>
  new Refusal(
    403,
    'sign-in-first',
    'This account helps to run the game. Sign in to it here, then open the link again.',
  );

/** Whoever typed it. */
async function proveEmail(tx: Queries, accountId: string): Promise<void> {
  await tx.updateTable('accounts').set({ emailProven: 1 }).where('id', '=', accountId).execute();
}
