/**
 * The building blocks of the screens over a stand-in for the arena, to judge them by eye. Only the development
 * server serves this page: /src/ui/gallery/gallery.html#settings shows the sheet of that name.
 */

import { countryCodes, countryName, flagElement } from '#elements/countryFlags';
import { type IconName, iconShapes } from '#elements/iconShapes';
import { levelTextNodes } from '#elements/levelText';
import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import {
  choice,
  lockedSegment,
  rankBadge,
  ratingChip,
  slider,
  subSlab,
  switchRow,
  withIcon,
} from '#elements/widgets';
import { paintArena } from './paintArena';

const nothing = (): void => {};
const iconNames = Object.keys(iconShapes).filter((name): name is IconName => name in iconShapes);

const screen = (kind: string, title: string, line: string, ...children: readonly Child[]): HTMLElement =>
  makeElement(
    'div',
    { class: `screen panel ${kind}`.trimEnd() },
    makeElement('h2', {}, title),
    line && makeElement('p', { class: 'muted' }, line),
    ...children,
  );

const group = (title: string, ...children: readonly Child[]): HTMLElement =>
  makeElement('div', { class: 'set-group' }, makeElement('h3', {}, title), ...children);

const row = (...children: readonly Child[]): HTMLElement => makeElement('div', { class: 'row' }, ...children);
const back = (): HTMLElement => makeButton('Back', nothing);
const play = (label: string): HTMLElement =>
  withIcon(makeButton(label, nothing, 'btn btn-primary'), 'lightning');

const segments = (names: readonly string[], current: string, extra = ''): HTMLElement =>
  choice(
    names.map((name) => ({ value: name, label: name, testid: `pick-${name}` })),
    current,
    nothing,
    extra,
  );

function levels(): HTMLElement {
  const picker = segments(['Easy', 'Medium'], 'Medium');
  picker.append(lockedSegment('Hard', nothing, 'hard'), lockedSegment('Pro', nothing, 'pro'));
  return picker;
}

function entries(): HTMLElement {
  const first = subSlab('Play now', 'lightning', nothing, 'first', 'A quick game against the computer');
  first.classList.add('slab-primary');
  return makeElement(
    'nav',
    { class: 'slabs' },
    first,
    subSlab('Quick match', 'lightning', nothing, 'quick', 'One game to 11'),
    subSlab('Arcade', 'tornado', nothing, 'arcade', 'Sign in to play', { locked: true }),
    subSlab('Practice', 'target', nothing, 'practice', 'Free rally, serves and the Spin Lab'),
    subSlab('World Tour', 'globeHemisphereWest', nothing, 'tour', '30 cities, 120 rivals: win their paddles'),
  );
}

function volume(): HTMLElement {
  return slider('Volume', 'volume', 0, 100, 5, 70, (value) => `${value}%`).row;
}

function muted(): HTMLElement {
  const handle = slider('Length', 'length', 40, 250, 5, 90, () => 'Medium');
  handle.setEnabled(false);
  return handle.row;
}

const sheets: Readonly<Record<string, () => HTMLElement>> = {
  menu: () => screen('', 'Single player', 'Play against the computer.', entries(), row(back())),
  setup: () =>
    screen(
      '',
      'Quick match',
      'One game to 11 against the computer.',
      levels(),
      segments(['Spin', 'Control'], 'Spin', 'seg-small'),
      switchRow('Wind', 'wind', true, nothing),
      switchRow('Big ball', 'ball', false, nothing),
      row(back(), play('Play')),
    ),
  settings: () =>
    screen(
      '',
      'Audio',
      '',
      group('Sound', switchRow('Sound', 'sound', true, nothing), volume(), muted()),
      group(
        'Graphics',
        segments(['Auto', 'Sharp', 'Balanced', 'Fast'], 'Auto', 'seg-small'),
        makeElement('p', { class: 'set-note' }, 'Applies the next time the game loads.'),
      ),
      group(
        'Camera',
        makeElement(
          'div',
          { class: 'set-row' },
          makeElement('span', {}, 'Camera zoom'),
          makeElement('span', { class: 'set-value' }, '106%'),
          makeButton('Reset', nothing, 'btn btn-ghost btn-small'),
        ),
      ),
      row(back()),
    ),
  fields: () =>
    screen(
      '',
      'Choose a new name',
      'Our team asked you to change your username. Pick a new one to keep playing.',
      makeElement(
        'div',
        { class: 'field' },
        makeElement('label', { for: 'name' }, 'Username'),
        makeElement('input', { class: 'text-input', id: 'name', placeholder: 'New username' }),
        makeElement('p', { class: 'field-hint' }, '3–16 letters A–Z, digits or _'),
        makeElement('p', { class: 'error-text' }, 'Choose a different name.'),
      ),
      makeElement(
        'label',
        { class: 'toggle' },
        makeElement('input', { type: 'checkbox', checked: '' }),
        'Serve practice (opponent does not return)',
      ),
      makeElement('p', { class: 'friendly-note' }, 'Sign in to keep your level and progress.'),
      makeButton('What’s new', nothing, 'btn-text'),
      row(makeButton('Sign out', nothing, 'btn btn-ghost'), play('Save')),
    ),
  pause: () =>
    screen(
      'overlay',
      'Paused',
      '',
      play('Resume'),
      makeButton('Restart', nothing),
      makeButton('Settings', nothing),
      makeButton('Quit to menu', nothing, 'btn btn-ghost'),
    ),
  pieces: () =>
    screen(
      'wide',
      'Pieces',
      'Icons, flags, chips and buttons.',
      row(
        play('Play'),
        back(),
        makeButton('Ghost', nothing, 'btn btn-ghost'),
        makeButton('Small', nothing, 'btn btn-small'),
        makeElement('button', { class: 'btn', type: 'button', disabled: '' }, 'Disabled'),
        makeButton(makeIcon('pause'), nothing, 'sq-btn'),
        makeButton(makeIcon('speakerHigh'), nothing, 'sq-btn'),
        makeElement('span', {}, ...levelTextNodes('Lv 12 ⟳2')),
        ratingChip(1284),
      ),
      row(...[900, 1100, 1210, 1400, 1550, 1700].map(rankBadge)),
      row(
        ...iconNames.map((name) =>
          makeElement('span', { title: name, style: 'font-size: 30px' }, makeIcon(name)),
        ),
      ),
      row(...iconNames.map((name) => makeIcon(name, 'ic ic-xs'))),
      row(
        ...countryCodes.map((code) =>
          makeElement('span', { title: countryName(code) }, flagElement(code, 'flag-md')),
        ),
      ),
      row(back()),
    ),
  card: () =>
    makeElement(
      'div',
      { style: 'display: grid; place-items: center; height: 100%; padding: 16px; background: #0f1620b0' },
      makeElement(
        'div',
        { class: 'panel' },
        makeElement('h2', {}, 'Sign out?'),
        makeElement('p', {}, "You'll need your password to sign back in."),
        row(makeButton('Cancel', nothing, 'btn btn-ghost'), play('Sign out')),
      ),
    ),
};

document.body.dataset.sheets = Object.keys(sheets).join(' ');

function show(): void {
  const canvas = document.querySelector<HTMLCanvasElement>('#game');
  if (canvas) paintArena(canvas);
  const sheet = sheets[location.hash.slice(1)] ?? sheets.menu;
  if (sheet) document.getElementById('ui')?.replaceChildren(makeElement('div', { class: 'menus' }, sheet()));
}

addEventListener('hashchange', show);
addEventListener('resize', show);
show();
