import type { AdminContext } from '#admin/kit/AdminContext';
import { actionButton, explained } from '#admin/kit/blocks';
import { dialogAttributes, openDialog } from '#admin/kit/dialogs';
import { errorText } from '#admin/kit/formats';
import { sendButton } from '#admin/kit/formParts';
import { adminToast } from '#admin/kit/toasts';
import { makeElement } from '#elements/makeElement';
import {
  type FlagBody,
  type FlagList,
  flagKeyProblem,
  flagKinds,
  kindDefault,
  longestDescription,
  longestKey,
  longestOwner,
} from '#wire/flagModel';
import { labelled, selectOf, textInput } from './editors/fields';
import { valueEditor } from './editors/valueEditor';
import { FlagsApi } from './FlagsApi';
import { newFlagBody } from './flagTexts';

export type FlagPreset = Pick<FlagBody, 'kind' | 'default' | 'description'> & { readonly key: string };

const blank: FlagPreset = { key: '', kind: 'boolean', default: false, description: '' };

/** `list` tells which keys are taken, if it is known. */
export function newFlagDialog(
  ctx: AdminContext,
  list: FlagList | null,
  preset: FlagPreset = blank,
  onCreated: () => void,
): void {
  let { kind, default: value } = preset;
  const key = textInput(
    {
      testid: 'admin-flag-new-key',
      label: 'Key',
      placeholder: 'area.name (store.new_layout)',
      longest: longestKey,
      className: 'adm-mono',
    },
    preset.key,
    () => check(),
  );
  const keyError = makeElement('p', {
    class: 'adm-error',
    role: 'alert',
    testid: 'admin-flag-new-key-error',
  });
  const description = makeElement('textarea', {
    rows: 2,
    maxlength: longestDescription,
    placeholder: 'What it changes, for whom',
    testid: 'admin-flag-new-description',
  });
  description.value = preset.description;
  const valueField = (): HTMLElement =>
    valueEditor(
      kind,
      value,
      (next) => {
        value = next;
      },
      'admin-flag-new-default',
      'Default',
    );
  const defaultField = labelled('Default', valueField());
  const kinds = flagKinds.map((name) => [name, name] as const);
  const kindField = selectOf(kinds, kind, 'Kind', 'admin-flag-new-kind', (chosen) => {
    kind = flagKinds.find((name) => name === chosen) ?? 'boolean';
    value = kindDefault(kind);
    defaultField.lastElementChild?.replaceWith(valueField());
  });
  const create = sendButton('Create', 'admin-flag-new-create', 'primary');

  const keyProblem = (): string | null => {
    const typed = key.value.trim();
    const isTaken = list?.flags.some((flag) => flag.key === typed);
    return flagKeyProblem(typed) ?? (isTaken ? 'A flag with this key exists.' : null);
  };
  const check = (): void => {
    const problem = keyProblem();
    keyError.textContent = key.value.trim() ? problem : '';
    create.disabled = problem !== null;
  };
  const submit = async (): Promise<void> => {
    if (create.disabled || keyProblem()) return;
    create.disabled = true;
    const name = key.value.trim();
    const body = newFlagBody({
      kind,
      default: value,
      description: description.value.trim(),
      owner: ctx.me.username.slice(0, longestOwner),
    });
    try {
      await new FlagsApi(ctx.api.account).create(name, body, 'Created');
    } catch (error) {
      keyError.textContent = errorText(error);
      create.disabled = false;
      return;
    }
    close();
    adminToast(`Created ${name}.`);
    onCreated();
    ctx.go({ tab: 'flags', id: name });
  };

  const form = makeElement(
    'form',
    dialogAttributes('admin-flag-new-dialog', 'New flag'),
    makeElement('h2', {}, 'New flag'),
    explained(
      'It starts on with nothing rolled out: everyone gets the default until you add a rule or a rollout.',
    ),
    labelled('Key', key),
    keyError,
    labelled('Kind', kindField),
    defaultField,
    labelled('Description', description),
    makeElement(
      'div',
      { class: 'adm-row adm-end' },
      actionButton('Cancel', 'admin-flag-new-cancel', () => close()),
      create,
    ),
  );
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    void submit();
  });
  const close = openDialog(form, key, () => close());
  check();
}
