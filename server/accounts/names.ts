import type { Account } from '../database/tables';
import { dayMs } from '../utcDay';

const renameRestMs = 30 * dayMs;

/** The first change is free at any time, the next ones 30 days after the last. */
export const nextRenameAt = (account: Pick<Account, 'renamedAt'>): number | null =>
  account.renamedAt === null ? null : account.renamedAt + renameRestMs;

/** What other players read. One who must pick a new name has an alias until then. */
export function shownName(account: Pick<Account, 'id' | 'username' | 'mustRename' | 'deletedAt'>): string {
  if (account.deletedAt !== null) return 'Deleted player';
  return account.mustRename ? `Player_${account.id.slice(0, 6)}` : account.username;
}
