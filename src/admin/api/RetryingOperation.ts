/**
 * Changes that must happen once, though an answer may get lost.
 *
 * An operation keeps the id of a change whose answer never came. The same change, sent again, carries the same id, and
 * the server applies an id once.
 */

import { canonicalJson } from '#core/maths/canonicalJson';
import { ApiError } from '#net/ApiError';

type Send<Answer> = (opId: string, reason: string) => Promise<Answer>;

interface Attempt {
  readonly id: string;
  readonly key: string; // of what is sent; the reason may be worded anew
  readonly reason: string;
  readonly send: Send<unknown>;
}

export function newOpId(): string {
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID();
  return `op-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 12)}`;
}

/** Whether nobody knows if the change has happened: no answer, or a fault of the server. A refusal is an answer. */
function isRetryable(error: unknown): boolean {
  return !(error instanceof ApiError) || error.status === 0 || error.status >= 500;
}

export class RetryingOperation {
  private pending: Attempt | null = null;

  constructor(private readonly fresh: () => string = newOpId) {}

  get retryPending(): boolean {
    return this.pending !== null;
  }

  send<Answer>(payload: unknown, reason: string, perform: Send<Answer>): Promise<Answer> {
    const key = canonicalJson(payload);
    const same = this.pending?.key === key ? this.pending : null;
    return this.attempt({
      id: same?.id ?? this.fresh(),
      key,
      reason: same?.reason ?? reason,
      send: perform,
    }) as Promise<Answer>;
  }

  async retry(): Promise<unknown> {
    if (!this.pending) throw new Error('Nothing to retry.');
    return this.attempt(this.pending);
  }

  private async attempt(attempt: Attempt): Promise<unknown> {
    this.pending = attempt;
    const settle = (): void => {
      if (this.pending === attempt) this.pending = null; // a newer one may have begun
    };
    try {
      const answer = await attempt.send(attempt.id, attempt.reason);
      settle();
      return answer;
    } catch (error) {
      if (!isRetryable(error)) settle();
      throw error;
    }
  }
}

type OperationKind = 'void' | 'looks-grant' | 'looks-revoke' | 'message' | 'progress' | 'tour' | 'wallet';

const operations = new Map<string, RetryingOperation>();

/** The operation for one kind of change on one match or player, for as long as the page lives. */
export function opFor(key: `${OperationKind}:${string}`): RetryingOperation {
  let operation = operations.get(key);
  if (!operation) {
    operation = new RetryingOperation();
    operations.set(key, operation);
  }
  return operation;
}

/** When the operator is gone. */
export function clearOps(): void {
  operations.clear();
}
