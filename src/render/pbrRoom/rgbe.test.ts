/*
 * Builds small Radiance files byte by byte and checks the half floats decoded from them, the
 * errors for files that cannot be read, and the rounding at both ends of the half float range.
 */
import { expect, it } from 'vitest';
import { decodeRgbe, floatToHalf } from './rgbe';

const file = (size: string, ...body: number[]) =>
  Uint8Array.from([...Buffer.from(`#?RADIANCE\nFORMAT=32-bit_rle_rgbe\n\n${size}\n`), ...body]);
const halves = (...values: number[]) => Uint16Array.from(values, floatToHalf);

it('reads plain rows from the top, and light as red, green, blue and one exponent', () => {
  // Exponent 129 scales by 2 ** (129 - 136), or 1/128, so 128, 64 and 32 become 1, 0.5 and 0.25.
  // Exponent 0 makes a pixel black whatever its colours.
  const picture = decodeRgbe(file('-Y 2 +X 1', 128, 64, 32, 129, 200, 200, 200, 0));
  expect(picture).toEqual({ width: 1, height: 2, data: halves(1, 0.5, 0.25, 1, 0, 0, 0, 1) });
});

it('reads rows of runs, which never write past their end', () => {
  const red = [128 + 8, 128];
  // A count up to 128 copies that many bytes, a larger one repeats the next byte count - 128
  // times: here four single bytes, then 64 four times.
  const green = [4, 0, 0, 128, 128, 128 + 4, 64];
  // A run of 100 in a row of 8: the surplus is dropped and the exponents still start at their own
  // place.
  const blue = [128 + 100, 32];
  const exponent = [128 + 8, 129];
  const { data } = decodeRgbe(file('-Y 1 +X 8', 2, 2, 0, 8, ...red, ...green, ...blue, ...exponent));
  const greens = [0, 0, 1, 1, 0.5, 0.5, 0.5, 0.5];
  expect(data).toEqual(halves(...greens.flatMap((value) => [1, value, 0.25, 1])));
});

it.each([
  ['not a Radiance file', Uint8Array.from(Buffer.from('<!doctype html>\n'))],
  ['bad header', Uint8Array.from(Buffer.from('#?RADIANCE\nFORMAT=32-bit_rle_rgbe'))],
  ['unsupported orientation', file('+Y 1 +X 1', 1, 1, 1, 1)],
  ['truncated', file('-Y 1 +X 2', 1, 1, 1, 1)],
  ['truncated', file('-Y 1 +X 8', 2, 2, 0, 8, 128 + 8)],
])('refuses what it cannot read: %s', (message, bytes) => {
  expect(() => decodeRgbe(bytes)).toThrow(message);
});

it.each([
  [1, 0x3c00],
  [0.5, 0x3800],
  [2 ** -24, 1], // the smallest there is
  [1e-9, 0],
  [65504, 0x7bff],
  [65530, 0x7bff], // would round up to infinity
  [1e6, 0x7bff],
])('%d as a half float', (value, bits) => {
  expect(floatToHalf(value)).toBe(bits);
});
