import { expect, it } from 'vitest';
import { isInviteCode, normalizeInviteCode, parseEnvelope, parsePausesLeft } from './rooms';

it.each([
  ['AB2CD3', true],
  ['ab2cd3', false],
  ['AB2CD', false],
  ['AB2CD34', false],
  ['AB1CD3', false],
  ['ABOCD3', false],
  [234567, false],
])('invite code %s: valid %s', (code, valid) => {
  expect(isInviteCode(code)).toBe(valid);
});

it.each([
  ['  ab-2c d3x9 ', 'AB2CD3'],
  ['i0o1', 'I0O1'],
  ['https://play.example/?join=AB2CD3', 'AB2CD3'],
  ['Come and play! http://192.168.1.5:8080/?gfx=low&join=ab2cd3&lang=en#top See you', 'AB2CD3'],
])('reads the invite code in %j', (text, code) => {
  expect(normalizeInviteCode(text)).toBe(code);
});

it.each([
  [
    [1, 0],
    [1, 0],
  ],
  [
    [3, -1],
    [2, 2],
  ],
  [
    [1.5, '1'],
    [2, 2],
  ],
  [[0], [0, 2]],
  ['x', [2, 2]],
])('pauses left %j read as %j', (value, pauses) => {
  expect(parsePausesLeft(value)).toEqual(pauses);
});

it('drops socket texts that are no message', () => {
  expect(parseEnvelope('{"t":"hello","v":29}')).toEqual({ t: 'hello', v: 29 });
  for (const text of ['{"t":1}', '["t"]', 'null', '3', '{"t":']) expect(parseEnvelope(text)).toBeNull();
});
