import type { MatchFilters } from '#admin/api/queries';
import { anyOr, type FilterField, type FilterValues } from '#admin/kit/filterBar';
import { dayEnd, parseDay } from '#admin/kit/times';

export const matchFilterFields: readonly FilterField[] = [
  {
    key: 'mode',
    label: 'Mode',
    type: 'select',
    options: anyOr(['online', 'Ranked'], ['friend', 'Friend'], ['single', 'Single player']),
  },
  { key: 'player', label: 'Player', type: 'text', placeholder: 'username or id' },
  {
    key: 'voided',
    label: 'Voided',
    type: 'select',
    options: anyOr(['1', 'Voided only'], ['0', 'Not voided']),
  },
  { key: 'from', label: 'From', type: 'date', advanced: true },
  { key: 'to', label: 'To', type: 'date', advanced: true },
  { key: 'forfeit', label: 'Forfeits', type: 'check', advanced: true },
  { key: 'notCounted', label: 'Not counted', type: 'check', advanced: true },
];

/** What the form asks of the server. */
export function matchFilters({
  mode,
  player,
  from,
  to,
  voided,
  forfeit,
  notCounted,
}: FilterValues): MatchFilters {
  return {
    mode,
    player: player?.trim(),
    from: parseDay(from),
    to: dayEnd(to),
    voided: voided ? voided === '1' : undefined,
    forfeit: forfeit === '1' || undefined,
    notCounted: notCounted === '1' || undefined,
  };
}
