import './economy.css';
import { dataTable } from '#admin/kit/blocks';
import { playerLink } from '#admin/kit/playerLink';
import { formatDateTime } from '#admin/kit/times';
import { type Child, makeElement } from '#elements/makeElement';
import type { LedgerRow } from '#wire/admin/economy';

/** How Bolts moved, of one player or of many. */
export function ledgerTable(rows: readonly LedgerRow[], testid: string, withPlayer: boolean): HTMLElement {
  if (rows.length === 0) return makeElement('p', { class: 'adm-dim', testid }, 'No Bolts moved yet.');
  const numeric = true;
  const columns = ['When', { title: 'Change', numeric }, { title: 'Balance', numeric }, 'Reason', 'Ref'];
  return dataTable(
    testid,
    withPlayer ? ['Player', ...columns] : columns,
    rows.map((row, index) => {
      const cells: Child[] = [
        formatDateTime(row.createdAt),
        boltsChange(row.delta),
        row.balanceAfter,
        row.reason,
        makeElement('code', {}, row.ref ?? '—'),
      ];
      return {
        id: String(index),
        className: 'eco-move',
        cells: withPlayer ? [playerCell(row), ...cells] : cells,
      };
    }),
  );
}

/** Green for what players got, red for what they gave. */
export function boltsChange(delta: number, text = String(delta)): HTMLElement {
  return makeElement('span', { class: delta < 0 ? 'adm-neg' : 'adm-pos' }, delta > 0 ? `+${text}` : text);
}

const playerCell = ({ userId, username }: LedgerRow): Child =>
  userId ? playerLink(userId, username ?? userId) : '—';
