/*
 * Pins down the shared wording: how a tag leaves its name, how the wind turns with the side, how
 * rubbers are grouped and how arcade options are listed.
 */
import { expect, it } from 'vitest';
import { vec } from '#core/maths/vec3';
import { arcadeLabel, rubberCall, rubberSwitch, shortTag, splitNameTag, windAngle } from './playTexts';

// A tag needs a name and a space before it, so '(Easy)' and 'Kim(Easy)' stay whole. Of two tags
// the last is split off.
it.each([
  ['Ana Moldovan (Pro)', 'Ana Moldovan', '(Pro)', 'PRO'],
  ['  Kim  (Medium) ', 'Kim', '(Medium)', 'MED'],
  ['Kim (a) (Easy)', 'Kim (a)', '(Easy)', 'EASY'],
  ['(Easy)', '(Easy)', '', ''],
  ['Kim(Easy)', 'Kim(Easy)', '', ''],
])('splits the name %j', (text, name, tag, short) => {
  expect(splitNameTag(text)).toEqual({ name, tag });
  expect(shortTag(tag)).toBe(short);
});

it('shows the wind as the player sees it', () => {
  expect(windAngle(vec(0, 0, -2), 0)).toBeCloseTo(0);
  expect(windAngle(vec(2, 0, 0), 0)).toBeCloseTo(90);
  expect(windAngle(vec(2, 0, 0), 1)).toBeCloseTo(-90);
});

it('treats all rubbers without grip as one family', () => {
  // Same family, yet a change: the exact rubber is compared.
  expect(rubberSwitch('control', 'longPips')).toBe('anti');
  expect(rubberSwitch('control', 'anti')).toBeNull();
  expect(rubberCall(['inverted', 'shortPips'])).toEqual(['Spin', 'Control']);
  expect(rubberCall(['inverted', 'inverted'])).toBeNull();
});

it('lists the arcade options that are on', () => {
  expect(arcadeLabel({ slowMo: true, wind: true, bigBall: false })).toBe(
    'Arcade · Wind · Slow-mo match point',
  );
  expect(arcadeLabel({ slowMo: false, wind: false, bigBall: false })).toBe('Arcade');
});
