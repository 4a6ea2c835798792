/*
 * Compares the deterministic routines with the platform's own over wide ranges, then pins single
 * results at the edges where they switch branch, overflow or meet a signed zero. The ranges allow
 * a tiny error; the pinned cases don't.
 */
import { expect, it } from 'vitest';
import { detAtan, detAtan2, detCos, detExp, detSin, detTan, detTanh, pow2, powInt } from './detMath';

it.each([
  ['sine', detSin, Math.sin, -12, 12],
  ['cosine', detCos, Math.cos, -12, 12],
  ['tangent', detTan, Math.tan, -1.5, 1.5],
  ['arctangent', detAtan, Math.atan, -50, 50],
  ['exponential', detExp, Math.exp, -700, 700],
  ['hyperbolic tangent', detTanh, Math.tanh, -25, 25],
])('the %s is right to twelve digits', (_, ours, platform, from, to) => {
  let worst = 0;
  for (let i = 0; i <= 10000; i++) {
    const x = from + ((to - from) * i) / 10000;
    const exact = platform(x);
    // The error is relative, but the divisor never falls below 0.001, so a zero of the sine
    // neither divides by zero nor magnifies a harmless last digit.
    worst = Math.max(worst, Math.abs(ours(x) - exact) / Math.max(Math.abs(exact), 1e-3));
  }
  expect(worst).toBeLessThan(1e-12);
});

it('points in every direction', () => {
  for (let degrees = -179; degrees <= 180; degrees++) {
    const angle = (degrees * Math.PI) / 180;
    expect(detAtan2(Math.sin(angle), Math.cos(angle))).toBeCloseTo(angle, 12);
  }
});

// toBe compares with Object.is, so NaN equals NaN while 0 and -0 differ. For atan2(-0, -1) the
// result is π, where Math.atan2 gives -π.
it.each([
  ['atan2(0, -1)', detAtan2(0, -1), Math.PI],
  ['atan2(-0, -1)', detAtan2(-0, -1), Math.PI],
  ['atan2(0, 0)', detAtan2(0, 0), 0],
  ['atan2(1, 0)', detAtan2(1, 0), Math.PI / 2],
  ['atan(1e-9)', detAtan(1e-9), 1e-9],
  ['atan(-1e20)', detAtan(-1e20), -Math.PI / 2],
  ['sin(infinity)', detSin(Number.POSITIVE_INFINITY), Number.NaN],
  ['exp(710)', detExp(710), Number.POSITIVE_INFINITY],
  ['exp(-746)', detExp(-746), 0],
  ['exp(1e-10)', detExp(1e-10), 1.0000000001],
  ['tanh(-23)', detTanh(-23), -1],
  ['0.87^0', powInt(0.87, 0), 1],
  ['0.87^3', powInt(0.87, 3), 0.87 * 0.87 * 0.87],
  ['2^-1022', pow2(-1022), 2.2250738585072014e-308],
  ['2^1023', pow2(1023), 8.98846567431158e307],
])('%s', (_, result, expected) => {
  expect(result).toBe(expected);
});
