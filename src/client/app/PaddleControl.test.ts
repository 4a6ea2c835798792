import { expect, it } from 'vitest';
import { defaultSettings } from '#device/playerSettings';
import { Court } from './Court';
import { PaddleControl } from './PaddleControl';

it('a finger plays by pad or drag as its player has chosen, for good or in a pause', () => {
  const paddle = new PaddleControl({
    touch: true,
    arena: { pointerToPlane: () => null },
    court: new Court(),
    input: { canvasEnabled: true, feed: () => {} },
    pad: null,
    prefs: { settings: { ...defaultSettings, controls: 'pad', lastControl: 'drag' }, update: () => {} },
  });
  paddle.choose();
  expect(paddle.current).toBe('pad');
  paddle.pauseChoice()?.set('drag');
  expect(paddle.current).toBe('drag');
});
