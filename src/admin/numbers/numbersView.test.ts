import { expect, test } from 'vitest';
import { isSafeDashboard } from './numbersTab';
import { frameTimeText, percentText, ratioText } from './numbersView';

test('shares are short, and a dash where there is nothing to share', () => {
  const cases = [
    [0.12345, '12.3%'],
    [0.5, '50%'],
    [0, '0%'],
    [null, '–'],
  ] as const;
  for (const [share, text] of cases) expect(percentText(share)).toBe(text);
  expect(ratioText({ num: 3, den: 0 })).toBe('–');
  expect(frameTimeText({ median: 1234, p90: null, samples: 5 })).toBe('1.2 s / – (5 loads)');
});

test('only a plain secure address becomes a link', () => {
  expect(isSafeDashboard('https://analytics.example/project/1?tab=a&b')).toBe(true);
  for (const address of [
    '',
    'https://',
    'http://a.example',
    'https://a b',
    'https://a"b',
    'https://a<b',
    'javascript:1',
  ]) {
    expect(isSafeDashboard(address)).toBe(false);
  }
});
