/*
 * Compares the digest with Node's own, and checks by hand the one kind of text that the two encode
 * differently.
 */
import { createHash } from 'node:crypto';
import { expect, it } from 'vitest';
import { sha256Hex, utf8Bytes } from './sha256';

it('agrees with the standard digest whatever the length and the letters', () => {
  // Up to 130 bytes the padding spills into a further block twice, at 56 and at 120.
  for (let length = 0; length <= 130; length++) {
    for (const text of ['a'.repeat(length), `é漢🏓${'a'.repeat(length)}`]) {
      expect(sha256Hex(text)).toBe(createHash('sha256').update(text).digest('hex'));
    }
  }
});

it('keeps an unpaired surrogate apart from every other text', () => {
  expect([...utf8Bytes('\ud800')]).toEqual([0xed, 0xa0, 0x80]);
});
