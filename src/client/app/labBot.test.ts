import { expect, it } from 'vitest';
import { labBotFromUrl } from './labBot';

it.each([
  ['?debug&labbot=0.2', 0.2],
  ['?debug&labbot', 0],
  ['?debug&labbot=7', 1],
  ['?debug&labbot=often', 0],
  ['?labbot=0.2', undefined],
  ['?debug', undefined],
])('%s plays with the error rate %s', (query, rate) => {
  expect(labBotFromUrl(query)).toBe(rate);
});
