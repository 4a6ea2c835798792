import { countPlayers, describeRuleWhen, splitIds } from '#admin/flags/flagTexts';
import type { AdminContext } from '#admin/kit/AdminContext';
import { checkbox, dateTimeField, smallButton } from '#admin/kit/blocks';
import { makeElement } from '#elements/makeElement';
import {
  everybodyBp,
  type FlagKind,
  type FlagRule,
  flagPlatforms,
  longestRuleName,
  type RuleConditions,
  ruleRoles,
} from '#wire/flagModel';
import { countryPicker } from './countryPicker';
import { labelled, numberInput, selectOf, textInput } from './fields';
import { playerPicker } from './playerPicker';
import { rolloutEditor } from './rolloutEditor';
import { serveEditor } from './serveEditor';

interface RuleHooks {
  readonly changed: () => void;
  readonly winning: boolean; // it decided the last evaluation
  readonly move: (step: number) => void;
  readonly remove: () => void;
}

const platforms = [
  ['', 'Any'],
  ['touch', 'Touch (phones, tablets)'],
  ['pc', 'PC (mouse)'],
] as const;

const signIns = [
  ['', 'Anyone'],
  ['true', 'Signed in'],
  ['false', 'Guests'],
] as const;

/** Edits the rule in place. */
export function ruleEditor(
  ctx: AdminContext,
  kind: FlagKind,
  rule: FlagRule,
  index: number,
  count: number,
  hooks: RuleHooks,
): HTMLElement {
  const id = `admin-flag-rule-${index}`;
  const { when } = rule;
  const summary = makeElement('p', { class: 'adm-dim', testid: `${id}-summary` }, describeRuleWhen(rule));
  const setCondition = <Name extends keyof RuleConditions>(name: Name, value: RuleConditions[Name]): void => {
    if (value === undefined) delete when[name];
    else when[name] = value;
    summary.textContent = describeRuleWhen(rule);
    hooks.changed();
  };
  const setList = (name: 'users' | 'countries', list: string[]): void =>
    setCondition(name, list.length > 0 ? list : undefined);

  const roles = ruleRoles.map((role) =>
    checkbox(role, `${id}-role-${role}`, when.roles?.includes(role) ?? false, (isChosen) => {
      const chosen = ruleRoles.filter((other) =>
        other === role ? isChosen : (when.roles?.includes(other) ?? false),
      );
      setCondition('roles', chosen.length > 0 ? chosen : undefined);
    }),
  );
  const minLevel = numberInput(
    { min: 1, max: 50, placeholder: '—', testid: `${id}-minlevel`, label: 'Minimum level' },
    when.minLevel ?? '',
    (text) => setCondition('minLevel', text && Number.isInteger(Number(text)) ? Number(text) : undefined),
  );
  const minClient = textInput(
    { placeholder: '0.12.0', testid: `${id}-minclient`, label: 'Minimum client version' },
    when.minClient,
    (text) => setCondition('minClient', text.trim() || undefined),
  );
  const platform = selectOf(platforms, when.platform ?? '', 'Platform', `${id}-platform`, (chosen) =>
    setCondition(
      'platform',
      flagPlatforms.find((name) => name === chosen),
    ),
  );
  const signedIn = selectOf(signIns, String(when.signedIn ?? ''), 'Signed in', `${id}-signedin`, (chosen) =>
    setCondition('signedIn', chosen ? chosen === 'true' : undefined),
  );

  return makeElement(
    'div',
    { class: hooks.winning ? 'flg-rule winning' : 'flg-rule', testid: id, 'data-rule-id': rule.id },
    ruleHead(id, rule, index, count, hooks),
    hooks.winning && makeElement('p', { class: 'adm-ok' }, 'This rule decided the evaluated value.'),
    summary,
    makeElement(
      'div',
      { class: 'flg-conditions' },
      usersField(ctx, id, when.users ?? [], (users) => setList('users', users)),
      makeElement(
        'div',
        { class: 'adm-stack flg-field' },
        'Countries (the flag the player picked)',
        countryPicker(when.countries ?? [], (codes) => setList('countries', codes), `${id}-countries`),
        'Roles',
        makeElement('div', { class: 'adm-row' }, ...roles),
      ),
    ),
    makeElement(
      'div',
      { class: 'flg-conditions flg-narrow' },
      labelled('Platform', platform),
      labelled('Signed in', signedIn),
      labelled('Min level', minLevel),
      labelled('Min client', minClient),
      dateTimeField(when.from ?? null, (at) => setCondition('from', at ?? undefined), `${id}-from`, 'From'),
      dateTimeField(
        when.until ?? null,
        (at) => setCondition('until', at ?? undefined),
        `${id}-until`,
        'Until',
      ),
    ),
    rolloutEditor(
      rule.rolloutBp ?? everybodyBp,
      (share) => {
        if (share === everybodyBp) delete rule.rolloutBp;
        else rule.rolloutBp = share;
        hooks.changed();
      },
      `${id}-rollout`,
      'Of the matching players',
    ),
    serveEditor(
      kind,
      rule.serve,
      (serve) => {
        rule.serve = serve;
        hooks.changed();
      },
      `${id}-serve`,
    ),
  );
}

function ruleHead(
  id: string,
  rule: FlagRule,
  index: number,
  count: number,
  { changed, move, remove }: RuleHooks,
): HTMLElement {
  const name = textInput(
    {
      testid: `${id}-name`,
      label: 'Rule name',
      placeholder: 'Rule name (e.g. Beta testers)',
      longest: longestRuleName,
    },
    rule.name,
    (text) => {
      rule.name = text;
      changed();
    },
  );
  const up = smallButton('↑', `${id}-up`, () => move(-1));
  const down = smallButton('↓', `${id}-down`, () => move(1));
  const away = smallButton('✕', `${id}-delete`, remove);
  up.title = 'Move up (checked earlier)';
  down.title = 'Move down';
  away.title = 'Delete this rule';
  up.disabled = index === 0;
  down.disabled = index === count - 1;
  return makeElement('div', { class: 'adm-row flg-rule-head' }, `#${index + 1}`, name, up, down, away);
}

/** Account ids, typed, pasted or found by name. */
function usersField(
  ctx: AdminContext,
  id: string,
  users: readonly string[],
  onChange: (users: string[]) => void,
): HTMLElement {
  const list = makeElement('textarea', {
    rows: 2,
    class: 'adm-mono',
    placeholder: 'Account ids, one per line',
    'aria-label': 'Players (account ids)',
    testid: `${id}-users`,
  });
  const counted = makeElement('span', {});
  const update = (): void => {
    const ids = splitIds(list.value);
    counted.textContent = ids.length > 0 ? countPlayers(ids.length) : '';
    onChange(ids);
  };
  const pick = (player: { id: string }): void => {
    const ids = splitIds(list.value);
    if (!ids.includes(player.id)) list.value = [...ids, player.id].join('\n');
    update();
  };
  list.value = users.join('\n');
  counted.textContent = users.length > 0 ? countPlayers(users.length) : '';
  list.addEventListener('input', update);
  return makeElement(
    'div',
    { class: 'adm-stack flg-field' },
    makeElement('div', { class: 'adm-row' }, 'Players', counted),
    list,
    playerPicker(ctx, pick, `${id}-user-search`),
  );
}
