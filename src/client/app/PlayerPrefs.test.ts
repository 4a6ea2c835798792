import { afterEach, expect, it, vi } from 'vitest';
import { buzzHit } from '#device/haptics';
import { memoryStorage } from '#device/memoryStorage';
import { Court } from './Court';
import { PlayerPrefs } from './PlayerPrefs';

afterEach(() => vi.unstubAllGlobals());

/** The page, as far as the player's settings reach it. */
function openPage() {
  const sfx = { muted: false, volume: 1 };
  const ambience = { enabled: true };
  const seen: Record<string, unknown> = {};
  const set = (name: string) => (value: unknown) => {
    seen[name] = value;
  };
  const arena = {
    setTrailLength: set('trail'),
    setTableFrame: set('frame'),
    setResolution: set('resolution'),
    setSpinHints: set('hints'),
  };
  const pad = { setSide: set('pad') };
  const prefs = new PlayerPrefs({ touch: true, arena, ambience, court: new Court(), pad, sfx });
  prefs.apply();
  return { prefs, inForce: () => ({ ...sfx, city: ambience.enabled, ...seen }) };
}

it('what a player has set is in force at once, and on the next visit, though another tab was open', () => {
  vi.stubGlobal('localStorage', memoryStorage());
  const { prefs, inForce } = openPage();
  const otherTab = openPage();
  prefs.change({ volume: 0.3, ambience: false, ballTrailMs: 200, tableFrame: 'wood' });
  prefs.change({ resolution: 'fast', spinHints: false, padSide: 'left' });
  prefs.toggleMute();
  otherTab.prefs.update({ cameraZoom: 1.2 });
  const wanted = {
    muted: true,
    volume: 0.3,
    city: false,
    trail: 200,
    frame: 'wood',
    resolution: 'fast',
    hints: false,
    pad: 'left',
  };
  expect(inForce()).toEqual(wanted);
  expect(openPage().inForce()).toEqual(wanted);
});

it('a hit buzzes under the finger until the player switches that off', () => {
  const vibrate = vi.fn();
  vi.stubGlobal('navigator', { vibrate });
  const { prefs } = openPage();
  buzzHit(5);
  expect(vibrate).toHaveBeenCalledOnce();
  prefs.change({ vibration: false });
  buzzHit(5);
  expect(vibrate).toHaveBeenCalledOnce();
});
