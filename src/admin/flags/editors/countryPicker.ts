import { countryFlagIcon } from '#admin/kit/blocks';
import { keepPlace } from '#admin/kit/keepPlace';
import { countryCodes, countryName } from '#elements/countryFlags';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { selectOf } from './fields';

/** A list of countries that grows by a menu and shrinks by a click. */
export function countryPicker(
  chosen: readonly string[],
  onChange: (codes: string[]) => void,
  testid: string,
): HTMLElement {
  const el = makeElement('div', { class: 'adm-row', testid });
  let codes = [...chosen];
  const set = (next: string[]): void => {
    codes = next;
    onChange(next);
    keepPlace(el, draw);
  };
  const draw = (): void => {
    const others = countriesByName()
      .filter((code) => !codes.includes(code))
      .map((code) => [code, `${countryName(code)} (${code})`] as const);
    const add = selectOf([['', '+ Country…'], ...others], '', 'Add a country', `${testid}-add`, (code) =>
      set([...codes, code]),
    );
    const chips = codes.map((code) => {
      const remove = (): void => set(codes.filter((other) => other !== code));
      const chip = makeButton(countryFlagIcon(code), remove, 'adm-chip');
      chip.append(` ${code} ×`);
      chip.title = `Remove ${countryName(code)}`;
      return chip;
    });
    el.replaceChildren(add, ...chips);
  };
  draw();
  return el;
}

let sorted: readonly string[] | null = null; // by the rules of the operator's language, which take a while

function countriesByName(): readonly string[] {
  sorted ??= countryCodes.toSorted((a, b) => countryName(a).localeCompare(countryName(b)));
  return sorted;
}
