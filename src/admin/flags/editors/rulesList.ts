import { moveItem, randomText } from '#admin/flags/flagTexts';
import type { AdminContext } from '#admin/kit/AdminContext';
import { actionButton, explained } from '#admin/kit/blocks';
import { keepPlace } from '#admin/kit/keepPlace';
import { makeElement } from '#elements/makeElement';
import { type FlagKind, type FlagRule, kindDefault, mostRules } from '#wire/flagModel';
import { ruleEditor } from './ruleEditor';

interface RulesHooks {
  readonly changed: () => void;
  readonly winning: () => string | null; // the rule that decided the last evaluation
}

export interface RulesList {
  readonly el: HTMLElement;
  redraw(): void;
}

/** Edits the list in place. */
export function rulesList(
  ctx: AdminContext,
  kind: FlagKind,
  rules: FlagRule[],
  { changed, winning }: RulesHooks,
): RulesList {
  const el = makeElement('div', { class: 'flg-rules', testid: 'admin-flag-rules' });
  const redraw = (): void => keepPlace(el, draw);
  const replace = (next: readonly FlagRule[]): void => {
    rules.splice(0, rules.length, ...next);
    changed();
    redraw();
  };
  const move = (index: number, step: number): void => {
    replace(moveItem(rules, index, step));
    const moved = `[data-testid="admin-flag-rule-${index + step}`;
    const again = el.querySelector<HTMLElement>(`${moved}-${step < 0 ? 'up' : 'down'}"]:enabled`);
    (again ?? el.querySelector<HTMLElement>(`${moved}-name"]`))?.focus(); // goes with the rule
  };
  const draw = (): void => {
    const editors = rules.map((rule, index) =>
      ruleEditor(ctx, kind, rule, index, rules.length, {
        changed,
        winning: rule.id === winning(),
        move: (step) => move(index, step),
        remove: () => replace(rules.filter((other) => other !== rule)),
      }),
    );
    const add = actionButton('+ Add rule', 'admin-flag-add-rule', () => {
      const serve = kind === 'boolean' ? true : kindDefault(kind);
      replace([...rules, { id: randomText(6), name: `Rule ${rules.length + 1}`, when: {}, serve }]);
    });
    add.disabled = rules.length >= mostRules;
    const none = explained('No rules: the global rollout below decides.');
    el.replaceChildren(...(editors.length > 0 ? editors : [none]), add);
  };
  draw();
  return { el, redraw };
}
