import { otherValue, percentToBp } from '#admin/flags/flagTexts';
import { smallButton } from '#admin/kit/blocks';
import { keepPlace } from '#admin/kit/keepPlace';
import { makeElement } from '#elements/makeElement';
import {
  everybodyBp,
  type FlagKind,
  type FlagServe,
  type FlagVariant,
  formatBasisPoints,
  isSplit,
  kindDefault,
  totalWeight,
} from '#wire/flagModel';
import type { FlagValue } from '#wire/flagsAnswer';
import { numberInput, selectOf } from './fields';
import { valueEditor } from './valueEditor';

const modes = [
  ['one', 'One value'],
  ['split', 'Split (variants)'],
] as const;

/** What players get: one value, or a share of them each of several. */
export function serveEditor(
  kind: FlagKind,
  serve: FlagServe,
  onChange: (serve: FlagServe) => void,
  testid: string,
): HTMLElement {
  const el = makeElement('div', { class: 'flg-serve', testid });
  let current = serve;
  const set = (next: FlagServe): void => {
    current = next;
    onChange(next);
  };
  const rebuild = (next: FlagServe): void => {
    set(next);
    keepPlace(el, draw);
  };
  const draw = (): void => {
    const mode = selectOf(modes, isSplit(current) ? 'split' : 'one', 'Serve', `${testid}-mode`, (chosen) =>
      rebuild(chosen === 'split' ? splitOf(kind, current) : firstValue(kind, current)),
    );
    el.replaceChildren(
      makeElement('div', { class: 'adm-row' }, 'Serve ', mode, !isSplit(current) && single(current)),
      ...(isSplit(current) ? split(current.variants) : []),
    );
  };
  const single = (value: FlagValue): HTMLElement => valueEditor(kind, value, set, `${testid}-value`);

  const split = (variants: FlagVariant[]): HTMLElement[] => {
    const total = makeElement('span', { testid: `${testid}-total` });
    const changed = (): void => {
      drawTotal();
      set({ variants });
    };
    const drawTotal = (): void => {
      const weight = totalWeight(variants);
      total.textContent = `Total ${formatBasisPoints(weight)}`;
      total.className = weight === everybodyBp ? 'adm-dim' : 'adm-error bad';
    };
    const rows = variants.map((variant, index) => {
      const name = `Variant ${index + 1}`;
      const editValue = (value: FlagValue): void => {
        variant.value = value;
        changed();
      };
      const weight = numberInput(
        {
          min: 0,
          max: 100,
          step: 0.01,
          testid: `${testid}-weight-${index}`,
          label: `${name} weight percent`,
        },
        variant.weightBp / 100,
        (text) => {
          variant.weightBp = percentToBp(text);
          changed();
        },
      );
      const remove = smallButton('✕', `${testid}-remove-${index}`, () =>
        rebuild({ variants: variants.filter((other) => other !== variant) }),
      );
      remove.title = 'Remove this variant';
      remove.disabled = variants.length <= 2;
      return makeElement(
        'div',
        { class: 'adm-row' },
        valueEditor(kind, variant.value, editValue, `${testid}-variant-${index}`, name),
        weight,
        '%',
        remove,
      );
    });
    drawTotal();
    const added = { value: kindDefault(kind), weightBp: 0 };
    return [
      ...rows,
      makeElement(
        'div',
        { class: 'adm-row' },
        smallButton('+ Variant', `${testid}-add`, () => rebuild({ variants: [...variants, added] })),
        smallButton('Even split', `${testid}-even`, () => rebuild({ variants: evenSplit(variants) })),
        total,
      ),
    ];
  };

  draw();
  return el;
}

export function splitOf(kind: FlagKind, serve: FlagServe): FlagServe {
  const first = isSplit(serve) ? kindDefault(kind) : serve;
  const half = everybodyBp / 2;
  return {
    variants: [
      { value: first, weightBp: half },
      { value: otherValue(kind, first), weightBp: half },
    ],
  };
}

const firstValue = (kind: FlagKind, serve: FlagServe): FlagValue =>
  isSplit(serve) ? (serve.variants[0]?.value ?? kindDefault(kind)) : serve;

/** The first gets what can't be divided. */
export function evenSplit(variants: readonly FlagVariant[]): FlagVariant[] {
  const each = Math.floor(everybodyBp / variants.length);
  const rest = everybodyBp - each * variants.length;
  return variants.map(({ value }, index) => ({ value, weightBp: index === 0 ? each + rest : each }));
}
