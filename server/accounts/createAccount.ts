import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { Refusal } from '../http/Refusal';
import type { World } from '../World';
import { ownerOf } from './accountsOf';
import { freeEmail } from './confirmEmail';
import { newId } from './secrets';

interface NewAccount {
  username: string;
  country: string;
  passwordHash: string | null;
  email?: string | null; // already confirmed
  pendingEmail?: string | null;
  newsOptIn?: boolean;
}

/** Refuses a name or an address that another account has. */
export async function createAccount(tx: Queries, world: World, wanted: NewAccount): Promise<Account> {
  const usernameKey = wanted.username.toLowerCase();
  if (wanted.email) await freeEmail(tx, wanted.email);
  const created = await tx
    .insertInto('accounts')
    .values({
      id: newId(world),
      username: wanted.username,
      usernameKey,
      country: wanted.country,
      passwordHash: wanted.passwordHash,
      email: wanted.email ?? null,
      pendingEmail: wanted.pendingEmail ?? null,
      newsOptIn: wanted.newsOptIn ? 1 : 0,
      createdAt: world.now(),
    })
    .onConflict((conflict) => conflict.doNothing())
    .returningAll()
    .executeTakeFirst();
  if (created) return created;
  const sameName = await tx
    .selectFrom('accounts')
    .where('usernameKey', '=', usernameKey)
    .select('id')
    .executeTakeFirst();
  throw sameName ? nameTaken() : emailTaken();
}

export const nameTaken = (): Refusal => new Refusal(409, 'username-taken', 'That name is taken.');

export const emailTaken = (): Refusal =>
  new Refusal(409, 'email-taken', 'Another account has that email. Sign in to it instead.');

export const isTaken = async (tx: Queries, email: string): Promise<boolean> =>
  (await ownerOf(tx, email))?.deletedAt === null;

export async function refuseTakenEmail(tx: Queries, email: string): Promise<void> {
  if (await isTaken(tx, email)) throw emailTaken();
}

export const signUpsOff = (): Refusal => new Refusal(403, 'sign-ups-off', 'Sign-ups are paused right now.');
