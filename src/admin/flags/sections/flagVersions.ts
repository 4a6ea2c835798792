import type { FlagsApi } from '#admin/flags/FlagsApi';
import type { AdminContext } from '#admin/kit/AdminContext';
import { adminSection, dataTable, explained, inOneLine, sentence, smallButton } from '#admin/kit/blocks';
import { confirmDialog } from '#admin/kit/dialogs';
import { diffTable } from '#admin/kit/diffTable';
import { Latest } from '#admin/kit/Latest';
import { tellFailure } from '#admin/kit/tellFailure';
import { formatDateTime } from '#admin/kit/times';
import { makeElement } from '#elements/makeElement';
import { type FlagDetail, flagBody } from '#wire/flagModel';
import type { Attempt } from './overridesSection';

/** What the flag was, to compare and to bring back. */
export function flagVersions(
  ctx: AdminContext,
  api: FlagsApi,
  { flag, versions }: FlagDetail,
  attempt: Attempt,
): HTMLElement {
  const { key, version: current } = flag;
  const diff = makeElement('div', { class: 'adm-stack', testid: 'admin-flag-version-diff' });
  const comparisons = new Latest();
  const compare = async (version: number): Promise<void> => {
    const isLatest = comparisons.ask();
    try {
      const old = await api.version(key, version);
      if (!isLatest()) return;
      diff.replaceChildren(
        makeElement('h3', {}, `v${version} → current v${current}`),
        diffTable(old, flagBody(flag), 'admin-flag-diff'),
      );
    } catch (error) {
      tellFailure(ctx, error);
    }
  };
  const restore = async (version: number): Promise<void> => {
    const isSure = await confirmDialog({
      title: `Restore v${version}?`,
      body: `Its body becomes a new version (v${current + 1}). Overrides are not touched.`,
      ok: 'Restore',
    });
    if (!isSure) return;
    await attempt(async () => `Restored v${version} as v${(await api.restore(key, version)).version}.`);
  };
  const rows = versions.map(({ version, ts, adminId, adminName, note }) => {
    const isCurrent = version === current;
    const bringBack = smallButton('Restore', 'admin-flag-version-restore', () => void restore(version));
    bringBack.disabled = isCurrent;
    return {
      id: String(version),
      className: isCurrent ? 'flg-current' : '',
      cells: [
        isCurrent ? `v${version} (current)` : `v${version}`,
        formatDateTime(ts),
        adminName ?? adminId ?? '—',
        sentence(note),
        makeElement(
          'div',
          { class: 'adm-row' },
          smallButton('Diff', 'admin-flag-version-diff-btn', () => void compare(version)),
          bringBack,
        ),
      ],
    };
  });
  return adminSection(
    'Versions',
    rows.length > 0
      ? dataTable(
          'admin-flag-versions',
          [...inOneLine('Version', 'When', 'By'), 'Note', ...inOneLine('')],
          rows,
        )
      : explained('No versions.'),
    diff,
  );
}
