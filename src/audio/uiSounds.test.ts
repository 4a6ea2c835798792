/*
 * Runs the choice of a sound on plain objects, so no DOM is needed.
 */
import { expect, it } from 'vitest';
import { type PressedElement, uiSoundFor } from './uiSounds';

/**
 * An enabled button that gives a click; each row changes only what its case is about.
 */
const button: PressedElement = {
  tag: 'BUTTON',
  className: '',
  role: null,
  testid: null,
  text: 'Play',
  disabled: false,
};

// The row with `btn-row` shows that a class must match as a whole word, not as a beginning.
it.each<[string, Partial<PressedElement>, string | null]>([
  ['a button', {}, 'ui-click'],
  ['a disabled tab', { role: 'tab', disabled: true }, null],
  ['a tab', { role: 'tab' }, 'ui-tab'],
  ['a link that looks like a button', { tag: 'A', className: 'big btn' }, 'ui-click'],
  ['plain text', { tag: 'P', className: 'btn-row' }, null],
  ['the way back, by its test id', { testid: 'settings-back' }, 'ui-back'],
  ['the way back, by its text', { text: ' Close ' }, 'ui-back'],
  ['putting on a look', { testid: 'look-equip' }, 'ui-confirm'],
])('%s has its own sound', (_, element, sound) => {
  expect(uiSoundFor({ ...button, ...element })).toBe(sound);
});
