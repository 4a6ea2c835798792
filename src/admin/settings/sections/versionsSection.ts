import type { ConfigVersion } from '#admin/api/AdminApi';
import { adminSection, dataTable, explained, inOneLine, sentence, smallButton } from '#admin/kit/blocks';
import { formatDateTime } from '#admin/kit/times';
import { makeElement } from '#elements/makeElement';

interface VersionActions {
  diff(version: number): void;
  restore(version: number): void;
}

/** The first version is in force. */
export function versionsSection(
  versions: readonly ConfigVersion[],
  diff: HTMLElement,
  actions: VersionActions,
): HTMLElement {
  const rows = versions.map(({ version, ts, adminId, adminName, note }, index) => {
    const restore = smallButton('Restore', 'admin-config-restore', () => actions.restore(version));
    restore.disabled = index === 0;
    return {
      id: String(version),
      cells: [
        `v${version}${index === 0 ? ' (current)' : ''}`,
        formatDateTime(ts),
        adminName ?? adminId?.slice(0, 8) ?? 'server',
        sentence(note),
        makeElement(
          'div',
          { class: 'adm-row' },
          smallButton('Diff', 'admin-config-diff-btn', () => actions.diff(version)),
          restore,
        ),
      ],
    };
  });
  return adminSection(
    'Versions',
    versions.length === 0
      ? explained('No versions.')
      : dataTable(
          'admin-config-versions',
          [...inOneLine('Version', 'When', 'By'), 'Note', ...inOneLine('')],
          rows,
        ),
    diff,
  );
}
