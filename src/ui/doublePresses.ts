/**
 * Many people press everything twice. The first press often brings up something else in the same place, and the second
 * would press that unread: from the main menu into the settings, and on to the privacy policy.
 *
 * So the second half of a double press is heard only by what heard the first. What comes from a key is always heard, as
 * from most screen readers.
 */

import { doublePressMs } from '#elements/deafAtFirst';

const samePlacePx = 30; // as far as a finger strays

/** A control's test id, which it keeps when it is drawn anew, or the control itself. */
type Pressed = string | Element;

interface Press {
  readonly at: number; // ms, of the press itself, which a busy page hears of late
  readonly x: number;
  readonly y: number;
  readonly on: Pressed;
}

/** For as long as the page lives. */
export function watchDoublePresses(): void {
  let last: Press | null = null;
  const onClick = (event: MouseEvent): void => {
    const { detail, timeStamp: at, clientX: x, clientY: y } = event;
    const on = pressedBy(event.target);
    if (detail === 0 || !on) return; // no press of a mouse or a finger, or on nothing
    const isSecondHalf =
      last && at - last.at < doublePressMs && Math.hypot(x - last.x, y - last.y) < samePlacePx;
    if (!last || !isSecondHalf || last.on === on) {
      last = { at, x, y, on }; // the newest one heard: who keeps on pressing gets through
      return;
    }
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  document.addEventListener('click', onClick, { capture: true });
}

function pressedBy(target: EventTarget | null): Pressed | null {
  const touched = target instanceof Element ? target.closest('label, button, a, input') : null;
  const control = touched instanceof HTMLLabelElement ? touched.control : touched;
  const testId = control?.getAttribute('data-testid');
  return testId?.endsWith('-back') ? 'back' : (testId ?? control); // two ways back in a row are meant
}
