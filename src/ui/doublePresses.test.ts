import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { watchDoublePresses } from './doublePresses';

/** What lies under the finger: a page with one control after the other in the same place. */
class Place extends EventTarget {
  testId = '';
  readonly closest = () => this;
  readonly getAttribute = () => this.testId;
}

beforeEach(() => {
  vi.stubGlobal('Element', Place);
  vi.stubGlobal('HTMLLabelElement', class {});
});

afterEach(() => void vi.unstubAllGlobals());

it.each([
  { does: 'opens one door by a double press', presses: ['0 single', '200 quick'], heard: [true, false] },
  {
    does: 'gets on by pressing on',
    presses: ['0 single', '250 quick', '500 quick', '750 start', '1000 start'],
    heard: [true, false, true, false, true],
  },
  { does: 'presses one control fast', presses: ['0 next', '90 next', '180 next'], heard: [true, true, true] },
  { does: 'goes back twice', presses: ['0 quick-back', '150 single-back'], heard: [true, true] },
])('a player $does', ({ presses, heard }) => {
  const place = new Place();
  vi.stubGlobal('document', place);
  watchDoublePresses();
  const isHeard = (press: string): boolean => {
    const [at, testId] = press.split(' ');
    place.testId = testId;
    const click = new Event('click', { cancelable: true });
    Object.defineProperty(click, 'timeStamp', { value: Number(at) });
    place.dispatchEvent(Object.assign(click, { detail: 1, clientX: 5, clientY: 5 }));
    return !click.defaultPrevented;
  };
  expect(presses.map(isHeard)).toEqual(heard);
});
