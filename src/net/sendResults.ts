import type { ResultReply } from './ApiClient';
import { ApiError } from './ApiError';

/** Finished matches that wait for the server's word, by the account that played them. */
export interface WaitingResults<Entry> {
  userId(): string | null; // who is signed in
  first(userId: string): Entry | undefined;
  send(entry: Entry): Promise<ResultReply>; // raises unless the game's own server answered
  /** Each of the two takes the match out, or it would be sent again. */
  answered(userId: string, entry: Entry, reply: ResultReply): void | Promise<void>;
  refused(userId: string, entry: Entry): void; // for good
  failing(entry: Entry): void; // the server has a fault, which may hold up all results behind this one
}

/** One after the other, until one has to wait on. The account may change at every await. */
export async function sendResults<Entry>(waiting: WaitingResults<Entry>): Promise<void> {
  const userId = waiting.userId();
  while (userId !== null && waiting.userId() === userId) {
    const entry = waiting.first(userId);
    if (!entry) return;
    let reply: ResultReply;
    try {
      reply = await waiting.send(entry);
    } catch (error) {
      if (!isRefused(error)) {
        if (error instanceof ApiError && error.status === 500) waiting.failing(entry);
        return;
      }
      waiting.refused(userId, entry);
      continue;
    }
    await waiting.answered(userId, entry, reply);
  }
}

/**
 * The server won't ever take this result, and says so in a word of its own, such as `bad-request`. What a proxy answers
 * in its place passes, and so do a sign-in that has ended and a server that is slow or busy.
 */
function isRefused(error: unknown): boolean {
  if (!(error instanceof ApiError)) return false;
  const { code, status } = error;
  const isLasting = status >= 400 && status < 500 && ![401, 408, 429].includes(status);
  return isLasting && code !== 'error' && /^[a-z-]+$/.test(code);
}
