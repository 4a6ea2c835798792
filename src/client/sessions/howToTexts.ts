/** What How to play answers to a stroke that went wrong. */

import type { DrillFeedback } from '#core/practice/drillFeedback';
import type { ServeFault } from './ServeWatch';

const bounceIt: DrillFeedback = { title: 'Fault', line: 'Bounce it on your side, then on theirs' };

export const serveFaultTexts: Readonly<
  Record<'mouse' | 'touch', Readonly<Record<ServeFault, DrillFeedback>>>
> = {
  mouse: {
    missed: { title: 'Missed', line: 'Swipe forward through the ball as it falls' },
    net: { title: 'Net', line: 'The serve must clear the net: swipe a little higher' },
    bounce: bounceIt,
  },
  touch: {
    missed: { title: 'Missed', line: 'Flick up through the ball as it falls' },
    net: { title: 'Net', line: 'The serve must clear the net: flick a little higher' },
    bounce: bounceIt,
  },
};

/** By step: the ball landed, but not with the spin that was asked for. */
export const wrongStrokeTexts: Readonly<Partial<Record<string, DrillFeedback>>> = {
  spin: { title: 'Landed, no topspin', line: 'Swipe faster, up and over the ball' },
  sidespin: { title: 'Landed, no sidespin', line: 'Swipe sideways across the ball' },
};
