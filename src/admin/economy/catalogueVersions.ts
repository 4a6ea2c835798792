import { dataTable, explained, inOneLine, smallButton, statusBadge } from '#admin/kit/blocks';
import { formatDateTime } from '#admin/kit/times';
import { makeElement } from '#elements/makeElement';
import type { CatalogVersion } from '#wire/admin/economy';

/** What was ever on the shelves. Any version but the live one can be brought back. */
export function catalogueVersionsTable(
  versions: readonly CatalogVersion[],
  live: number,
  isBusy: boolean,
  onRestore: (version: number) => void,
): HTMLElement {
  if (versions.length === 0) {
    return explained('Only the built-in catalogue.');
  }
  const action = (version: number): HTMLElement => {
    if (version === live) return statusBadge('live', 'ok');
    const restore = smallButton('Restore', 'admin-catalog-restore', () => onRestore(version));
    restore.disabled = isBusy;
    return restore;
  };
  return dataTable(
    'admin-catalog-versions',
    [...inOneLine('Version', 'Published'), { title: 'Looks', numeric: true }, 'Source', 'Note', 'Hash', ''],
    versions.map(({ version, createdAt, count, source, note, hash }) => ({
      id: String(version),
      cells: [
        `v${version}`,
        formatDateTime(createdAt),
        count,
        source,
        note ?? '—',
        makeElement('code', {}, hash),
        action(version),
      ],
    })),
  );
}
