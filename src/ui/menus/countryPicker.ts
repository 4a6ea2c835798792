import './countryPicker.css';
import { cardKeys } from '#elements/cardKeys';
import { countryCodes, countryName, flagElement } from '#elements/countryFlags';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { backButton, buttonRow, panelScreen, softLine } from '#elements/panelScreen';
import { track } from '#net/usageEvents';
import type { Menus } from './Menus';

/** What asked for the country. */
export type CountryOrigin = 'settings' | 'signup' | 'google' | 'invite' | 'tour';

/** The picker saves nothing: `onPick` does, and draws the screen that comes next. */
export function showCountryPicker(
  menus: Menus,
  onPick: (country: string) => void,
  title: string,
  back: () => void,
  origin: CountryOrigin,
  country = menus.getSettings().country,
): void {
  const countries = countryCodes.map((code) => {
    const pick = (): void => {
      track('country_picked', { at: origin, country: code });
      onPick(code);
    };
    const button = makeButton(flagElement(code, 'flag-md'), pick, 'country plate', `country-${code}`);
    button.append(makeElement('span', {}, countryName(code)));
    button.classList.toggle('active', code === country);
    button.setAttribute('aria-pressed', String(code === country));
    return button;
  });
  const chosen = countries.find((button) => button.matches('.active'));
  const grid = makeElement('div', { class: 'country-grid' }, ...countries);
  cardKeys(grid);
  const screen = panelScreen('country-picker', title, grid, buttonRow(backButton('country-back', back)));
  screen.classList.add('wide');
  menus.show(screen);
  chosen?.scrollIntoView({ block: 'center' });
}

/** The chosen country as a button that leads to the picker. */
export function countryChip(code: string, onClick: () => void, testId: string): HTMLButtonElement {
  const name = countryName(code);
  const chip = makeButton(flagElement(code), onClick, 'country-chip plate', testId);
  chip.append(
    makeElement('span', { class: 'cc-name' }, name),
    makeElement('span', { class: 'cc-change' }, 'Change'),
  );
  chip.setAttribute('aria-label', `${name}: change the country you represent`);
  return chip;
}

/** The "Representing" row of a sign-up form. `redraw` draws the form again, with what was typed. */
export function signupCountry(
  menus: Menus,
  origin: CountryOrigin,
  redraw: () => void,
  hint = 'You can change it later in Settings.',
): HTMLElement {
  const pick = (country: string): void => {
    menus.actions.setCountry(country);
    redraw();
  };
  const open = (): void => showCountryPicker(menus, pick, 'Pick the country you represent', redraw, origin);
  const line = softLine(hint);
  line.classList.add('signup-country-hint');
  return makeElement(
    'div',
    { class: 'signup-country' },
    makeElement(
      'div',
      { class: 'signup-country-row' },
      makeElement('span', {}, 'Representing'),
      countryChip(menus.getSettings().country, open, 'signup-country'),
    ),
    line,
  );
}
