import type { Account } from '../database/tables';

/** What an operator must be at least. */
export type Need = 'admin' | 'superadmin' | 'owner';

const ranks = { player: 0, admin: 1, superadmin: 2, owner: 3 } as const;

type Ranked = Pick<Account, 'id' | 'role' | 'isOwner'>;

const rankOf = ({ role, isOwner }: Ranked): number => (isOwner === 1 ? ranks.owner : ranks[role]);

export const isAtLeast = (operator: Ranked, need: Need): boolean => rankOf(operator) >= ranks[need];

/** Operators change accounts below their own; the owner also the own one. */
export const mayEdit = (operator: Ranked, target: Ranked): boolean =>
  rankOf(operator) > rankOf(target) || (operator.isOwner === 1 && operator.id === target.id);
