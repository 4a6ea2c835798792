import { expect, it, vi } from 'vitest';
import { unlockAudioOnGesture } from './audioUnlock';

it('wakes the sound with the first gesture that the browser counts, and asks no more', () => {
  const page = new EventTarget();
  vi.stubGlobal('addEventListener', page.addEventListener.bind(page));
  vi.stubGlobal('removeEventListener', page.removeEventListener.bind(page));
  vi.stubGlobal('document', new EventTarget());
  let gesture = '';
  let tries = 0;
  let sounds = false;
  unlockAudioOnGesture(
    () => {
      tries++;
      sounds ||= gesture === 'pointerup'; // as for a finger
    },
    () => sounds,
  );
  for (gesture of ['pointerdown', 'pointerup', 'touchend', 'click']) page.dispatchEvent(new Event(gesture));
  expect(sounds).toBe(true);
  expect(tries).toBe(2);
  vi.unstubAllGlobals();
});
