/** The small controls that the menus are made of. None keeps state outside its elements. */

import type { IconName } from './iconShapes';
import { makeButton } from './makeButton';
import { makeElement } from './makeElement';
import { makeIcon } from './makeIcon';
import { ratingRank } from './ratingRanks';
import { keepOneStop, radioKeyboardNav } from './stripKeys';

interface SubSlabOptions {
  /**
   * Changes the look and the data mark alone; the click still reaches `onClick`.
   */
  readonly locked?: boolean;
  /**
   * Stops the press itself, since a disabled button fires no click.
   */
  readonly disabled?: boolean;
  readonly subTestid?: string;
}

/** An entry of a sub-menu. A locked one can still be pressed: its caller leads to the sign-in. */
export function subSlab(
  title: string,
  icon: IconName,
  onClick: () => void,
  testId: string,
  subtitle: string,
  { locked = false, disabled = false, subTestid = '' }: SubSlabOptions = {},
): HTMLButtonElement {
  const sub = makeElement('span', { class: 'slab-s' }, subtitle);
  // Without an id the attribute stays off, instead of standing there empty.
  if (subTestid) sub.dataset.testid = subTestid;
  const text = makeElement(
    'span',
    { class: 'slab-text' },
    makeElement('span', { class: 'slab-t' }, title),
    sub,
  );
  const slab = makeButton(text, onClick, locked ? 'slab sub-slab locked' : 'slab sub-slab', testId);
  slab.prepend(makeIcon(icon));
  slab.append(makeIcon(locked ? 'lockSimple' : 'caretRight', 'ic chev'));
  if (locked) slab.dataset.locked = 'true';
  slab.disabled = disabled;
  return slab;
}

/** A settings row with an on/off switch. */
export function switchRow(
  label: string,
  testId: string,
  on: boolean,
  onChange: (on: boolean) => void,
): HTMLDivElement {
  const button = makeElement(
    'button',
    { type: 'button', role: 'switch', 'aria-label': label, testid: testId },
    makeElement('span', { class: 'switch-knob' }),
  );
  // Sets the look and the state for screen readers together, so that the two can't drift apart.
  const show = (state: boolean): void => {
    button.classList.toggle('on', state);
    button.setAttribute('aria-checked', String(state));
  };
  show(on);
  button.addEventListener('click', () => {
    // The attribute is the only memory of the state, so `show(on)` has to run before the first
    // click. From 'false' the next state is true, from 'true' it is false.
    const next = button.getAttribute('aria-checked') !== 'true';
    show(next);
    onChange(next);
  });
  return makeElement('div', { class: 'set-row' }, makeElement('span', {}, label), button);
}

interface Slider {
  readonly row: HTMLDivElement;
  readonly input: HTMLInputElement;
  /**
   * For the caller to assign once it has the handle. The listener looks it up at each event, so a
   * later assignment takes effect at once.
   */
  onInput: (value: number) => void;
  readonly setEnabled: (enabled: boolean) => void;
}

/** A settings row with a slider over whole values and the chosen value beside it. */
export function slider(
  label: string,
  testId: string,
  min: number,
  max: number,
  step: number,
  value: number,
  format: (value: number) => string,
): Slider {
  const input = makeElement('input', {
    type: 'range',
    min,
    max,
    step,
    value: Math.round(value),
    testid: testId,
    'aria-label': label,
  });
  const shown = makeElement('span', { class: 'set-value' });
  const row = makeElement(
    'div',
    { class: 'set-row' },
    makeElement('span', {}, label),
    makeElement('div', { class: 'set-slider' }, input, shown),
  );
  const show = (current: number): void => {
    shown.textContent = format(current);
    // The filled share of the track: with min 20 and max 60, a value of 30 gives (30 - 20) / 40,
    // so 25%. `max` must be above `min`, or the division has no usable result.
    input.style.setProperty('--fill', `${((current - min) / (max - min)) * 100}%`);
    input.setAttribute('aria-valuetext', format(current));
  };
  // Rounded like the input's own value, so that both start out the same: 54.6 stands as 55 in the
  // slider and in the text. `onInput` isn't called for this first value.
  show(Math.round(value));
  const handle: Slider = {
    row,
    input,
    onInput: () => {},
    setEnabled(enabled) {
      input.disabled = !enabled;
      row.classList.toggle('disabled', !enabled);
    },
  };
  // Only the user's moves fire this event. Setting `input.value` from code leaves the text and the
  // fill as they were.
  input.addEventListener('input', () => {
    show(input.valueAsNumber);
    handle.onInput(input.valueAsNumber);
  });
  return handle;
}

interface ChoiceOption<Value extends string> {
  readonly value: Value;
  readonly label: string;
  readonly testid: string;
  readonly picture?: Element; // before the label
  readonly locked?: () => void; // called in place of choosing
}

/** One of a few: a segmented group. A locked option is shown with a lock and can't be chosen. */
export function choice<Value extends string>(
  options: readonly ChoiceOption<Value>[],
  current: string,
  onPick: (value: Value) => void,
  extraClass = '',
  groupName = '', // for who can't see what stands beside it
): HTMLDivElement {
  const group = makeElement('div', {
    class: `segmented seg-${options.length} ${extraClass}`.trimEnd(),
    ...(groupName && { 'aria-label': groupName }),
  });
  // Marks one radio and clears the others; null clears them all, and `keepOneStop` then makes the
  // first one the Tab stop.
  const mark = (picked: Element | null): void => {
    for (const button of group.querySelectorAll('[role="radio"]')) {
      button.classList.toggle('active', button === picked);
      button.setAttribute('aria-checked', String(button === picked));
    }
    keepOneStop(group);
  };
  // Can come before the segments exist, because the key listener looks them up at each press.
  radioKeyboardNav(group);
  let marked: Element | null = null;
  for (const { value, label, testid, picture, locked } of options) {
    if (locked) {
      // It gets no radio role here, so `mark` and the arrow keys pass over it and a click calls
      // `locked` without choosing.
      group.append(lockedSegment(label, locked, testid));
      continue;
    }
    const button = makeButton(
      label,
      () => {
        // The mark moves first, so `onPick` already finds the group in its new state. Arrow keys
        // end up here too, since they click the segment.
        mark(button);
        onPick(value);
      },
      'seg',
      testid,
    );
    button.setAttribute('role', 'radio');
    if (picture) button.prepend(picture);
    if (value === current) marked = button;
    group.append(button);
  }
  // Waits until the radios are all in the group, as the single Tab stop is chosen among those
  // present. A `current` that fits no open option leaves none marked.
  mark(marked);
  return group;
}

/** A segment that needs an account. */
export function lockedSegment(label: string, onClick: () => void, testId: string): HTMLButtonElement {
  const button = makeButton(label, onClick, 'seg locked', testId);
  button.append(makeIcon('lockSimple', 'ic ic-xs'));
  button.dataset.locked = 'true';
  // Replaces the visible text for screen readers, which would otherwise not learn what the lock
  // means.
  button.setAttribute('aria-label', `${label}: sign in to play`);
  return button;
}

/** Puts an icon before the content of an element and returns the element. */
export function withIcon<Target extends Element>(element: Target, icon: IconName): Target {
  element.prepend(makeIcon(icon, 'ic ic-sm'));
  return element;
}

export function ratingChip(rating: number, className = 'rating', testId = ''): HTMLSpanElement {
  const chip = makeElement('span', { class: className }, makeIcon('star', 'ic ic-xs'), rating);
  if (testId) chip.dataset.testid = testId;
  return chip;
}

export function rankBadge(rating: number): HTMLSpanElement {
  // One rank serves twice: in lower case it picks the style class, as it stands it is the text.
  const rank = ratingRank(rating);
  return makeElement(
    'span',
    { class: `rank-badge rank-${rank.toLowerCase()}`, testid: 'rank-badge' },
    makeIcon('trophy', 'ic ic-xs'),
    rank,
  );
}
