import type { FastifyInstance, FastifyRequest } from 'fastify';
import { accountLimits, checkUsername } from '#wire/accountRules';
import { holdAccounts, type Queries } from '../database/openDatabase';
import { Fields } from '../http/Fields';
import { signIns } from '../http/guardRequests';
import { tooMany } from '../http/Refusal';
import type { Services } from '../services';
import { readCountry, readNewName } from './accountFields';
import { accountsOf, ownerOf } from './accountsOf';
import { createAccount, signUpsOff } from './createAccount';
import { type GooglePlayer, GoogleTokens, googleOff } from './GoogleTokens';
import { signIn } from './signIn';

const provider = 'google';

export function googleRoutes(app: FastifyInstance, services: Services): void {
  const { database, disk, gameSettings, settings, world } = services;
  const tokens = new GoogleTokens(settings, world);

  app.post('/api/auth/google', signIns, async (request) => {
    const { disabled, bannedWords } = gameSettings.current;
    if (disabled.google) throw googleOff();
    const fields = new Fields(request.body);
    const player = await tokens.read(fields.text('credential', 8000));

    const known = await enter(player, request);
    if (known) return known;

    const isNamed = fields.has('username');
    const suggested = isNamed ? '' : await suggestName(player.name);
    if (!isNamed) {
      const waiting = await waitingNames(database.db, player);
      if (waiting.length > 0) return { suggested, waiting, email: player.email };
    }
    if (disabled.signUps) throw signUpsOff();
    if (!isNamed && !fields.has('auto')) return { suggested };

    const username = isNamed ? readNewName(fields, bannedWords) : suggested;
    const country = readCountry(fields);
    const signUp = database.transaction(async (tx) => {
      const wanted = { username, country, passwordHash: null, email: player.email };
      const account = await createAccount(tx, world, wanted);
      if (!disk.take(request.ip, 'account')) throw tooMany();
      if (!(await link(tx, player, account.id))) throw new Error('This player has an account by now.');
      return signIn(services, tx, account, request);
    });
    return signUp.catch(async (error: unknown) => {
      const other = await enter(player, request); // the button was pressed twice
      if (!other) throw error;
      return other;
    });
  });

  /** Signs in to the account that the player has already. */
  function enter(player: GooglePlayer, request: FastifyRequest) {
    return database.transaction(async (tx) => {
      const accountId = (await findLinked(tx, player)) ?? (await linkByEmail(tx, player));
      if (accountId === null) return null;
      const [held] = await holdAccounts(tx, accountId);
      return signIn(services, tx, held, request);
    });
  }

  /** Players who signed up with the address and never confirmed it. One of them may be this one, who has forgotten. */
  async function waitingNames(db: Queries, { email }: GooglePlayer): Promise<string[]> {
    const accounts = email === null ? [] : await accountsOf(db, email);
    return accounts
      .filter((account) => account.email === null && account.deletedAt === null)
      .map((account) => account.username);
  }

  async function findLinked(tx: Queries, { subject }: GooglePlayer): Promise<string | null> {
    const identity = await tx
      .selectFrom('identities')
      .where('provider', '=', provider)
      .where('subject', '=', subject)
      .select('accountId')
      .executeTakeFirst();
    return identity?.accountId ?? null;
  }

  /** A player who signed up with a password before comes into the same account, if its address is proven. */
  async function linkByEmail(tx: Queries, player: GooglePlayer): Promise<string | null> {
    if (!player.ownsEmail || player.email === null) return null;
    const owner = await ownerOf(tx, player.email);
    if (owner?.emailProven !== 1) return null; // or whoever has the address that an operator mistyped gets the account
    const isLeft = owner.deletedAt !== null && (await waitingNames(tx, player)).length > 0;
    if (isLeft) return null; // for one that the player may have gone on with
    await link(tx, player, owner.id);
    return owner.id;
  }

  /** False when an account has this player already. */
  async function link(tx: Queries, { subject, email }: GooglePlayer, accountId: string): Promise<boolean> {
    const linked = await tx
      .insertInto('identities')
      .values({ provider, subject, accountId, email, createdAt: world.now() })
      .onConflict((conflict) => conflict.doNothing())
      .returning('subject')
      .executeTakeFirst();
    return linked !== undefined;
  }

  /** A free name that sounds like the player's own. */
  async function suggestName(ownName: string): Promise<string> {
    const plain = ownName
      .normalize('NFD')
      .replace(/\W/g, '')
      .slice(0, accountLimits.username - 5);
    const isFit = checkUsername(plain, gameSettings.current.bannedWords) === null;
    const base = isFit ? plain : 'Player';
    const numbered = Array.from(
      { length: 20 },
      () => base + (10_000 + (world.randomBytes(4).readUInt32BE() % 90_000)),
    );
    const candidates = isFit ? [base, ...numbered] : numbered;
    const keys = candidates.map((name) => name.toLowerCase());
    const taken = await database.db
      .selectFrom('accounts')
      .where('usernameKey', 'in', keys)
      .select('usernameKey')
      .execute();
    const takenKeys = new Set(taken.map((account) => account.usernameKey));
    return candidates.find((name) => !takenKeys.has(name.toLowerCase())) ?? base;
  }
}
