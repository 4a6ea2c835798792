import { dataTable, explained, statTile, tiles } from '#admin/kit/blocks';
import { makeElement } from '#elements/makeElement';
import type { EconomySummary } from '#wire/admin/economy';
import { boltsChange } from './ledgerTable';

/** What there is, and what moves most. */
export function boltsView({ supply, catalog }: EconomySummary): HTMLElement[] {
  const { total, wallets, byReason30d } = supply;
  const flows = byReason30d.toSorted((one, other) => Math.abs(other.delta) - Math.abs(one.delta));
  return [
    tiles(
      statTile('Bolts in wallets', total.toLocaleString(), `${wallets} wallets`, 'admin-economy-supply'),
      statTile('Catalogue', `v${catalog.version}`, `${catalog.items} looks · ${catalog.hash}`),
    ),
    flows.length === 0
      ? explained('No Bolts moved in 30 days.')
      : makeElement(
          'div',
          { class: 'eco-flows' },
          dataTable(
            'admin-economy-flows',
            ['Reason (30 days)', { title: 'Bolts', numeric: true }],
            flows.map(({ reason, delta }) => ({
              id: reason,
              cells: [reason, boltsChange(delta, delta.toLocaleString())],
            })),
          ),
        ),
  ];
}
