import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';

/** What was mailed to a player opens no operator's account: whoever reads that mail may be another operator. */
export async function setRole(
  tx: Queries,
  accountId: string,
  standing: Pick<Account, 'role'> & Partial<Pick<Account, 'isOwner'>>,
): Promise<void> {
  await tx.updateTable('accounts').set(standing).where('id', '=', accountId).execute();
  await tx.deleteFrom('mailTokens').where('accountId', '=', accountId).where('kind', '=', 'reset').execute();
}
