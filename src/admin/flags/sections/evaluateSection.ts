import { numberInput, selectOf, textInput } from '#admin/flags/editors/fields';
import { playerPicker } from '#admin/flags/editors/playerPicker';
import type { FlagsApi } from '#admin/flags/FlagsApi';
import { flagValueText, reasonText } from '#admin/flags/flagTexts';
import type { AdminContext } from '#admin/kit/AdminContext';
import { actionButton, adminSection, explained, smallButton } from '#admin/kit/blocks';
import { parseNumber } from '#admin/kit/formats';
import { tellFailure } from '#admin/kit/tellFailure';
import { makeElement } from '#elements/makeElement';
import {
  type EvalSubject,
  type FlagDefinition,
  type FlagTrace,
  flagPlatforms,
  formatBasisPoints,
} from '#wire/flagModel';
import { pickedText } from './overridesSection';

const guestText = 'A guest (fill in below), or pick a player.';

const platforms = [
  ['', 'Platform: any'],
  ['touch', 'touch'],
  ['pc', 'pc'],
] as const;

/** Asks the server what somebody gets, and why. */
export function evaluateSection(
  ctx: AdminContext,
  api: FlagsApi,
  flag: FlagDefinition,
  onTrace: (trace: FlagTrace) => void,
): HTMLElement {
  let userId: string | null = null;
  const who = makeElement('span', { testid: 'admin-flag-eval-who' }, guestText);
  const result = makeElement('div', { role: 'status', testid: 'admin-flag-trace' });
  const sid = textInput({
    testid: 'admin-flag-eval-sid',
    label: 'Guest sid',
    placeholder: 'guest sid (8+ chars)',
    className: 'adm-mono',
  });
  const platform = selectOf(platforms, '', 'Platform', 'admin-flag-eval-platform');
  const version = textInput({
    testid: 'admin-flag-eval-version',
    label: 'Client version',
    placeholder: 'client 0.12.0',
  });
  const country = textInput({
    testid: 'admin-flag-eval-country',
    label: 'Country',
    placeholder: 'country RO',
    longest: 2,
  });
  const level = numberInput(
    { min: 1, max: 50, testid: 'admin-flag-eval-level', label: 'Level', placeholder: 'level' },
    '',
  );
  const subject = (): EvalSubject => ({
    userId: userId ?? undefined,
    sid: sid.value.trim() || undefined,
    platform: flagPlatforms.find((name) => name === platform.value),
    clientVersion: version.value.trim() || undefined,
    country: country.value.trim().toUpperCase() || undefined,
    level: parseNumber(level.value),
  });
  const evaluate = async (): Promise<void> => {
    run.disabled = true;
    try {
      const trace = await api.evaluate(flag.key, subject());
      result.replaceChildren(...describeTrace(trace, flag));
      onTrace(trace);
    } catch (error) {
      tellFailure(ctx, error);
    }
    run.disabled = false;
  };
  const run = actionButton('Evaluate', 'admin-flag-eval-run', () => void evaluate(), 'primary');
  return adminSection(
    'Evaluate as',
    explained(
      'What the server answers for this player or guest, with the saved version (not unsaved edits).',
    ),
    makeElement(
      'div',
      { class: 'adm-row' },
      playerPicker(
        ctx,
        (player) => {
          userId = player.id;
          who.textContent = pickedText(player);
        },
        'admin-flag-eval-search',
      ),
      who,
      smallButton('Guest instead', 'admin-flag-eval-guest', () => {
        userId = null;
        who.textContent = guestText;
      }),
    ),
    makeElement('div', { class: 'adm-row flg-entry' }, sid, platform, version, country, level, run),
    result,
  );
}

function describeTrace({ trace, ctx }: FlagTrace, { rules }: FlagDefinition): HTMLElement[] {
  const { value, reason, ruleId, bucket } = trace;
  const { userId, sid, role, country, level, signedIn, platform, clientVersion } = ctx;
  const rule = rules.find(({ id }) => id === ruleId);
  const subject = userId ? `user ${userId.slice(0, 8)}` : `guest ${sid ?? '(no sid)'}`;
  const facts = [
    subject,
    `role ${role ?? '—'}`,
    country ?? '—',
    `level ${level}`,
    signedIn ? 'signed in' : 'guest',
    platform ?? 'any',
    `client ${clientVersion ?? '—'}`,
  ];
  return [
    makeElement(
      'p',
      {},
      'Value ',
      makeElement('b', { class: 'adm-mono', testid: 'admin-flag-trace-value' }, flagValueText(value)),
      ' · ',
      makeElement('span', { testid: 'admin-flag-trace-reason' }, reasonText(reason)),
      rule && ` · rule “${rule.name}”`,
      bucket !== undefined &&
        makeElement('span', { class: 'adm-dim' }, ` · bucket ${formatBasisPoints(bucket)}`),
    ),
    makeElement('p', { class: 'adm-dim adm-mono' }, `as: ${facts.join(' · ')}`),
  ];
}
