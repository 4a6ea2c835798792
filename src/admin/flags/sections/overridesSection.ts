import { textInput } from '#admin/flags/editors/fields';
import { playerPicker } from '#admin/flags/editors/playerPicker';
import { valueEditor } from '#admin/flags/editors/valueEditor';
import type { FlagsApi } from '#admin/flags/FlagsApi';
import { flagValueText } from '#admin/flags/flagTexts';
import type { AdminContext } from '#admin/kit/AdminContext';
import {
  actionButton,
  adminSection,
  dataTable,
  dateTimeField,
  explained,
  inOneLine,
  sentence,
  smallButton,
} from '#admin/kit/blocks';
import { confirmDialog } from '#admin/kit/dialogs';
import { playerLink } from '#admin/kit/playerLink';
import { formatDateTime } from '#admin/kit/times';
import { makeElement } from '#elements/makeElement';
import { longest } from '#wire/admin/formLimits';
import { type FlagDetail, type FlagOverride, isSplit } from '#wire/flagModel';

/** Makes a change, says how it went, and shows the flag anew. True: it succeeded. */
export type Attempt = (change: () => Promise<string>) => Promise<boolean>;

export const pickedText = ({ username, id }: { username: string; id: string }): string =>
  `${username} (${id.slice(0, 8)})`;

/** Single players' own values. */
export function overridesSection(
  ctx: AdminContext,
  api: FlagsApi,
  { flag, overrides }: FlagDetail,
  attempt: Attempt,
): HTMLElement {
  const remove = async ({ userId, username }: FlagOverride): Promise<void> => {
    const isSure = await confirmDialog({
      title: 'Remove this override?',
      body: `${username || userId} goes back to the rules.`,
      ok: 'Remove',
    });
    if (!isSure) return;
    await attempt(async () => {
      await api.clearOverride(flag.key, userId);
      return 'Override removed.';
    });
  };
  const rows = overrides.map((override) => {
    const { userId, username, value, expiresAt, note, ts } = override;
    return {
      id: userId,
      cells: [
        playerLink(userId, username || userId),
        makeElement('code', {}, flagValueText(value)),
        expiresAt === null ? 'never' : formatDateTime(expiresAt),
        sentence(note),
        formatDateTime(ts),
        smallButton('Remove', 'admin-flag-override-delete', () => void remove(override)),
      ],
    };
  });
  return adminSection(
    'Overrides',
    explained('A player with an override gets its value whatever the rules say (until it expires).'),
    rows.length > 0
      ? dataTable(
          'admin-flag-overrides',
          [...inOneLine('Player', 'Value', 'Expires'), 'Note', ...inOneLine('Set', '')],
          rows,
        )
      : explained('No overrides.'),
    newOverride(ctx, api, flag, attempt),
  );
}

function newOverride(
  ctx: AdminContext,
  api: FlagsApi,
  flag: FlagDetail['flag'],
  attempt: Attempt,
): HTMLElement {
  let player: { id: string; username: string } | null = null;
  let value = isSplit(flag.serve) ? flag.default : flag.serve;
  let expiresAt: number | null = null;
  const who = makeElement('span', { testid: 'admin-flag-override-who' }, 'No player picked.');
  const note = textInput({
    testid: 'admin-flag-override-note',
    label: 'Note',
    placeholder: 'Note',
    longest: longest.overrideNote,
  });
  const submit = async (): Promise<void> => {
    if (!player) return;
    const { id, username } = player;
    add.disabled = true;
    const isSet = await attempt(async () => {
      await api.setOverride(flag.key, id, { value, expiresAt, note: note.value.trim() || null });
      return `Override set for ${username}.`;
    });
    add.disabled = isSet; // until the flag is shown anew
  };
  const add = actionButton('Set override', 'admin-flag-override-add', () => void submit(), 'primary');
  add.disabled = true;
  return makeElement(
    'div',
    { class: 'adm-row flg-entry' },
    playerPicker(
      ctx,
      (picked) => {
        player = picked;
        who.textContent = pickedText(picked);
        add.disabled = false;
      },
      'admin-flag-override-search',
    ),
    who,
    valueEditor(
      flag.kind,
      value,
      (next) => {
        value = next;
      },
      'admin-flag-override-value',
      'Override value',
    ),
    dateTimeField(
      null,
      (time) => {
        expiresAt = time;
      },
      'admin-flag-override-expires',
      'Expires',
    ),
    note,
    add,
  );
}
