/** Bolts and the catalogue, as superadmins read them. Times are ms since the epoch. */

/** Why Bolts move. */
export const ledgerReasons = [
  'welcome',
  'level',
  'match',
  'first-win',
  'tour',
  'buy',
  'set',
  'admin',
] as const;
export type LedgerReason = (typeof ledgerReasons)[number];

export interface LedgerRow {
  createdAt: number;
  delta: number;
  balanceAfter: number;
  reason: string;
  ref?: string; // a match, a look, a set, a message
  userId?: string;
  username?: string;
}

export interface WalletAnswer {
  bolts: number | null; // null: no wallet yet
  earnedToday: number;
  dailyCap: number;
  ledger: LedgerRow[];
  nextCursor: string | null;
}

export interface EconomySummary {
  supply: {
    total: number; // in all wallets
    wallets: number;
    byReason30d: { reason: string; delta: number }[];
  };
  catalog: { version: number; items: number; hash: string };
}

export interface CatalogVersion {
  version: number;
  createdAt: number;
  count: number; // of looks
  source: string;
  note: string | null;
  hash: string;
}
