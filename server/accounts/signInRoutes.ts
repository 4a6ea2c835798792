import type { FastifyInstance } from 'fastify';
import { accountLimits } from '#wire/accountRules';
import { holdAccounts, type Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { HouseholdLimiter } from '../HouseholdLimiter';
import { Fields } from '../http/Fields';
import { signIns } from '../http/guardRequests';
import { Refusal, tooMany } from '../http/Refusal';
import { Limiter } from '../Limiter';
import { own } from '../limits';
import { sendsMail } from '../mail/sendsMail';
import type { Services } from '../services';
import { readCountry, readEmail, readNewName, readNewPassword } from './accountFields';
import { accountsWith, mostOfAddress } from './accountsOf';
import { createAccount, refuseTakenEmail, signUpsOff } from './createAccount';
import { writeLink } from './mailLinks';
import { signIn } from './signIn';
import { signInCookieRoutes } from './signInCookie';

export function signInRoutes(app: FastifyInstance, services: Services): void {
  const { database, disk, gameSettings, mailer, passwords, sessions, settings, world } = services;

  app.post('/api/auth/register', signIns, async (request) => {
    const { disabled, bannedWords } = gameSettings.current;
    if (disabled.signUps) throw signUpsOff();
    const fields = new Fields(request.body);
    const username = readNewName(fields, bannedWords);
    const country = readCountry(fields);
    const pendingEmail = sendsMail(settings) && fields.has('email') ? readEmail(fields) : null;
    const newsOptIn = fields.has('newsOptIn') && fields.flag('newsOptIn');
    const passwordHash = await passwords.hash(readNewPassword(fields));

    const { mail, token, user } = await database.transaction(async (tx) => {
      if (pendingEmail !== null) await refuseTakenEmail(tx, pendingEmail);
      const wanted = { username, country, passwordHash, pendingEmail, newsOptIn };
      const account = await createAccount(tx, world, wanted);
      if (!disk.take(request.ip, 'account')) throw tooMany();
      const link =
        pendingEmail === null
          ? null
          : await writeLink(services, tx, 'confirm', account, pendingEmail).catch(refusedMail);
      return { mail: link, ...(await signIn(services, tx, account, request)) };
    });
    if (mail) mailer.send(mail);
    return { token, user };
  });

  const triesHere = new HouseholdLimiter(...own.triesOfHousehold, world);
  const triesAnywhere = new Limiter(...own.triesOfAll, world);

  app.post('/api/auth/login', signIns, async (request) => {
    const fields = new Fields(request.body);
    const key = nameKey(fields);
    const password = fields.text('password', 1000);
    if (!triesHere.take(request.ip, 1, key) || !triesAnywhere.take(key)) {
      throw new Refusal(429, 'rate-limited', 'Too many tries. Wait a while, or choose a new password.');
    }

    const account = await findAccount(key, password);
    if (!account) throw wrongCredentials();
    return database.transaction(async (tx) => {
      const [held] = await holdAccounts(tx, account.id);
      if (held.passwordHash !== account.passwordHash) throw wrongCredentials(); // changed meanwhile
      return signIn(services, tx, held, request);
    });
  });

  /** Families share an address: as many passwords are checked for each, or the time would tell. */
  async function findAccount(key: string, password: string): Promise<Account | undefined> {
    const isAddress = key.includes('@');
    const accounts = isAddress ? await accountsWith(database.db, key) : await named(database.db, key);
    let found: Account | undefined;
    for (let index = 0; index < (isAddress ? mostOfAddress : 1); index += 1) {
      const account = accounts.at(index);
      const isRight = await passwords.isRight(password, account?.passwordHash ?? null);
      // Of several with one password the owner is meant, else the newest: who signs up again has forgotten the first.
      if (isRight && (!found || account?.deletedAt === null)) found = account;
    }
    return found;
  }

  signInCookieRoutes(app, services);

  app.post('/api/auth/logout', async (request, reply) => {
    const { sessionId } = await sessions.require(request);
    await database.db.deleteFrom('sessions').where('id', '=', sessionId).execute();
    return reply.code(204).send();
  });
}

/** A username or an address, in any capitals. */
const nameKey = (fields: Fields): string => fields.text('username', accountLimits.email).trim().toLowerCase();

const named = (db: Queries, usernameKey: string): Promise<Account[]> =>
  db.selectFrom('accounts').where('usernameKey', '=', usernameKey).selectAll().execute();

/** Strangers may have named the address often. Its owner gets the account, and the mail when they ask again. */
function refusedMail(error: unknown): null {
  if (error instanceof Refusal) return null;
  throw error;
}

const wrongCredentials = () => new Refusal(401, 'bad-credentials', 'Wrong username or password.');
