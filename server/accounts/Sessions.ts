import type { FastifyRequest } from 'fastify';
import type { DiskShares } from '../DiskShares';
import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import { Refusal } from '../http/Refusal';
import { dayMs } from '../utcDay';
import type { World } from '../World';
import { hashToken, newId, newToken } from './secrets';

const usedAgainMs = 60 * 60 * 1000; // how exactly `lastUsedAt` is kept
export const unusedSessionMs = 90 * dayMs; // then a sign-in ends

export interface SignedIn {
  account: Account;
  sessionId: string;
  since: number; // when the player showed a password or another proof
}

export const tokenOf = ({ headers }: FastifyRequest): string | undefined =>
  /^Bearer ([\w-]+)$/i.exec(headers.authorization ?? '')?.[1];

/** Who is behind a request: the account whose token it carries. */
export class Sessions {
  constructor(
    private readonly db: Queries,
    private readonly world: World,
    private readonly disk: DiskShares,
  ) {}

  /** Refuses the request when its token is unknown or ended: the client then signs out. */
  async require(request: FastifyRequest): Promise<SignedIn> {
    const signedIn = await this.find(request);
    if (!signedIn) throw signedOut();
    return signedIn;
  }

  /** For what guests may ask too. */
  async find(request: FastifyRequest): Promise<SignedIn | null> {
    const token = tokenOf(request);
    return token ? this.ofToken(token) : null;
  }

  async ofToken(token: string): Promise<SignedIn | null> {
    const now = this.world.now();
    const row = await this.db
      .selectFrom('sessions')
      .innerJoin('accounts', 'accounts.id', 'sessions.accountId')
      .where('tokenHash', '=', hashToken(token))
      .where('lastUsedAt', '>', now - unusedSessionMs)
      .selectAll('accounts')
      .select(['sessions.id as sessionId', 'sessions.createdAt as since', 'lastUsedAt'])
      .executeTakeFirst();
    if (!row) return null;
    const { sessionId, since, lastUsedAt, ...account } = row;
    if (now - lastUsedAt >= usedAgainMs) {
      await this.db.updateTable('sessions').set({ lastUsedAt: now }).where('id', '=', sessionId).execute();
    }
    return { account, sessionId, since };
  }

  /** Gives the token, which is nowhere else. */
  async start(tx: Queries, accountId: string, request: FastifyRequest): Promise<string> {
    if (!this.disk.take(request.ip, 'signIn')) await endOldest(tx, accountId);
    const token = newToken(this.world);
    const now = this.world.now();
    await tx
      .insertInto('sessions')
      .values({
        id: newId(this.world),
        tokenHash: hashToken(token),
        accountId,
        userAgent: (request.headers['user-agent'] ?? '').slice(0, 300),
        createdAt: now,
        lastUsedAt: now,
      })
      .execute();
    return token;
  }
}

export const signedOut = () => new Refusal(401, 'signed-out', 'You are signed out. Sign in again.');

/** Makes room for another. */
async function endOldest(tx: Queries, accountId: string): Promise<void> {
  const ofAccount = tx.selectFrom('sessions').where('accountId', '=', accountId);
  const oldest = ofAccount.orderBy('lastUsedAt').limit(1).select('id');
  await tx.deleteFrom('sessions').where('id', '=', oldest).execute();
}

/** Signs the account out everywhere. Gives how many sessions ended. */
export async function endSessions(tx: Queries, accountId: string): Promise<number> {
  const ended = await tx.deleteFrom('sessions').where('accountId', '=', accountId).returning('id').execute();
  return ended.length;
}
