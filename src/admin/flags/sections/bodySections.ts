/** The parts of a flag's draft but its rules. Each edits it in place. */

import { labelled, textInput } from '#admin/flags/editors/fields';
import { rolloutEditor } from '#admin/flags/editors/rolloutEditor';
import { serveEditor } from '#admin/flags/editors/serveEditor';
import { valueEditor } from '#admin/flags/editors/valueEditor';
import { adminSection, checkbox, dateTimeField, explained } from '#admin/kit/blocks';
import { makeElement } from '#elements/makeElement';
import { type FlagBody, longestDescription, longestOwner } from '#wire/flagModel';

const longestSalt = 64;

export function aboutSection(draft: FlagBody, changed: () => void): HTMLElement {
  const description = makeElement('textarea', {
    rows: 2,
    maxlength: longestDescription,
    testid: 'admin-flag-description',
  });
  description.value = draft.description;
  description.addEventListener('input', () => {
    draft.description = description.value;
    changed();
  });
  const owner = textInput(
    { testid: 'admin-flag-owner', label: 'Owner', placeholder: 'Who owns it', longest: longestOwner },
    draft.owner ?? '',
    (name) => {
      draft.owner = name.trim() || null;
      changed();
    },
  );
  const setExpiry = (time: number | null): void => {
    draft.expiresAt = time;
    changed();
  };
  const setServerOnly = (isServerOnly: boolean): void => {
    draft.serverOnly = isServerOnly;
    changed();
  };
  return adminSection(
    'About',
    labelled('Description', description),
    makeElement(
      'div',
      { class: 'adm-row flg-about' },
      labelled('Owner', owner),
      dateTimeField(draft.expiresAt, setExpiry, 'admin-flag-expires', 'Expires (stale after)'),
      checkbox(
        'Server only (never sent to the game)',
        'admin-flag-serveronly',
        draft.serverOnly,
        setServerOnly,
      ),
    ),
  );
}

export function defaultSection(draft: FlagBody, changed: () => void): HTMLElement {
  return adminSection(
    'Default',
    explained('What everyone gets when the flag is off, archived, or nothing else applies.'),
    makeElement(
      'div',
      { class: 'adm-row' },
      valueEditor(
        draft.kind,
        draft.default,
        (value) => {
          draft.default = value;
          changed();
        },
        'admin-flag-default',
        'Default',
      ),
    ),
  );
}

export function rolloutSection(draft: FlagBody, changed: () => void): HTMLElement {
  return adminSection(
    'Global rollout',
    explained(
      'For players no rule matched: this share gets the serve below, the rest the default. Sticky per player (per page load for guests).',
    ),
    rolloutEditor(
      draft.rolloutBp,
      (share) => {
        draft.rolloutBp = share;
        changed();
      },
      'admin-flag-rollout',
    ),
    serveEditor(
      draft.kind,
      draft.serve,
      (serve) => {
        draft.serve = serve;
        changed();
      },
      'admin-flag-serve',
    ),
  );
}

export function saltSection(draft: FlagBody, saved: string, changed: () => void): HTMLElement {
  const warning = makeElement(
    'p',
    { class: 'flg-warning', role: 'status', testid: 'admin-flag-salt-warning' },
    'Changing the salt reshuffles every sticky assignment: players may switch variants.',
  );
  warning.hidden = draft.salt === saved;
  const label = 'Allocation salt';
  const salt = textInput(
    { testid: 'admin-flag-salt', label, longest: longestSalt, className: 'adm-mono' },
    draft.salt,
    (text) => {
      draft.salt = text.trim();
      warning.hidden = draft.salt === saved;
      changed();
    },
  );
  return adminSection('Salt', makeElement('div', { class: 'adm-row' }, labelled(label, salt)), warning);
}
