import { expect, it } from 'vitest';
import { comeEvenly } from './steadyPicture';

it.each([
  ['on a fast device', [17, 16, 17, 18, 16, 17], true],
  ['on a slow one', [310, 290, 420, 350, 300, 330], true],
  ['while a shader is compiled', [17, 16, 410, 17, 16, 17], false],
  ['too early to tell', [17, 16], false],
])('frames %s', (_, frames, isEven) => {
  expect(comeEvenly(frames)).toBe(isEven);
});
