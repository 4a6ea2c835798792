/**
 * SHA-256 (FIPS 180-4) of a text, at once and without the platform: its own digest is asynchronous and missing on
 * pages served without TLS.
 */

// biome-ignore format: eight words a line
const roundConstants = new Uint32Array([
  0x428a2f98, 0x71374491, 0xb5c0fbcf, 0xe9b5dba5, 0x3956c25b, 0x59f111f1, 0x923f82a4, 0xab1c5ed5,
  0xd807aa98, 0x12835b01, 0x243185be, 0x550c7dc3, 0x72be5d74, 0x80deb1fe, 0x9bdc06a7, 0xc19bf174,
  0xe49b69c1, 0xefbe4786, 0x0fc19dc6, 0x240ca1cc, 0x2de92c6f, 0x4a7484aa, 0x5cb0a9dc, 0x76f988da,
  0x983e5152, 0xa831c66d, 0xb00327c8, 0xbf597fc7, 0xc6e00bf3, 0xd5a79147, 0x06ca6351, 0x14292967,
  0x27b70a85, 0x2e1b2138, 0x4d2c6dfc, 0x53380d13, 0x650a7354, 0x766a0abb, 0x81c2c92e, 0x92722c85,
  0xa2bfe8a1, 0xa81a664b, 0xc24b8b70, 0xc76c51a3, 0xd192e819, 0xd6990624, 0xf40e3585, 0x106aa070,
  0x19a4c116, 0x1e376c08, 0x2748774c, 0x34b0bcb5, 0x391c0cb3, 0x4ed8aa4a, 0x5b9cca4f, 0x682e6ff3,
  0x748f82ee, 0x78a5636f, 0x84c87814, 0x8cc70208, 0x90befffa, 0xa4506ceb, 0xbef9a3f7, 0xc67178f2,
]);

/** An unpaired surrogate becomes three bytes, where TextEncoder would put a replacement character. */
export function utf8Bytes(text: string): Uint8Array {
  // Three bytes for each UTF-16 unit always suffice: a surrogate pair has two units and needs only
  // four bytes.
  const bytes = new Uint8Array(text.length * 3);
  let count = 0;
  // Iterates by code point, so a surrogate pair arrives as one character. An unpaired surrogate
  // arrives alone and takes the three-byte branch.
  for (const character of text) {
    const code = character.codePointAt(0) ?? 0;
    if (code < 0x80) {
      bytes[count++] = code;
    } else if (code < 0x800) {
      // For é, 0xe9, the upper bits give 0xc3 and the lower six give 0xa9.
      bytes[count++] = 0xc0 | (code >> 6);
      bytes[count++] = 0x80 | (code & 0x3f);
    } else if (code < 0x10000) {
      bytes[count++] = 0xe0 | (code >> 12);
      bytes[count++] = 0x80 | ((code >> 6) & 0x3f);
      bytes[count++] = 0x80 | (code & 0x3f);
    } else {
      bytes[count++] = 0xf0 | (code >> 18);
      bytes[count++] = 0x80 | ((code >> 12) & 0x3f);
      bytes[count++] = 0x80 | ((code >> 6) & 0x3f);
      bytes[count++] = 0x80 | (code & 0x3f);
    }
  }
  // A view on the larger buffer, not a copy: its buffer property still includes the unused tail.
  return bytes.subarray(0, count);
}

/**
 * The result is a signed 32-bit number; callers bring it back to unsigned by storing it in a
 * Uint32Array or work on its bits.
 */
function rotateRight(word: number, bits: number): number {
  return (word >>> bits) | (word << (32 - bits));
}

/** 64 lower-case hexadecimal digits. */
export function sha256Hex(text: string): string {
  const message = utf8Bytes(text);
  // A one bit, zeros and the length in bits fill the last block.
  const blocks = new DataView(new ArrayBuffer(Math.floor((message.length + 8) / 64) * 64 + 64));
  // The size leaves room for the 0x80 byte and eight bytes of length: 55 bytes of text fit one
  // block of 64, while 56 need two.
  new Uint8Array(blocks.buffer).set(message);
  blocks.setUint8(message.length, 0x80);
  // DataView writes big-endian unless told otherwise, as SHA-256 requires; the same holds for the
  // words read in addBlock.
  blocks.setBigUint64(blocks.byteLength - 8, BigInt(message.length) * 8n);

  const state = new Uint32Array([
    0x6a09e667, 0xbb67ae85, 0x3c6ef372, 0xa54ff53a, 0x510e527f, 0x9b05688c, 0x1f83d9ab, 0x5be0cd19,
  ]);
  // One schedule serves all blocks, since addBlock rewrites its 64 words each time.
  const schedule = new Uint32Array(64);
  // Blocks must go in order, because each one starts from the state that the previous one left.
  for (let offset = 0; offset < blocks.byteLength; offset += 64) {
    addBlock(state, schedule, blocks, offset);
  }
  // Without the padding a word with leading zeros would shorten the digest.
  return Array.from(state, (word) => word.toString(16).padStart(8, '0')).join('');
}

/**
 * Mixes one block of 64 bytes into the state, in place.
 */
function addBlock(state: Uint32Array, schedule: Uint32Array, blocks: DataView, offset: number): void {
  for (let i = 0; i < 16; i++) schedule[i] = blocks.getUint32(offset + i * 4);
  for (let i = 16; i < 64; i++) {
    const early = schedule[i - 15];
    const late = schedule[i - 2];
    const s0 = rotateRight(early, 7) ^ rotateRight(early, 18) ^ (early >>> 3);
    const s1 = rotateRight(late, 17) ^ rotateRight(late, 19) ^ (late >>> 10);
    // The sum may pass 2^32; storing it in the Uint32Array keeps the lower 32 bits, which is the
    // addition SHA-256 asks for.
    schedule[i] = schedule[i - 16] + s0 + schedule[i - 7] + s1;
  }
  // Works on copies, because the old state is still needed for the sums at the end.
  let [a, b, c, d, e, f, g, h] = state;
  for (let i = 0; i < 64; i++) {
    const s1 = rotateRight(e, 6) ^ rotateRight(e, 11) ^ rotateRight(e, 25);
    // A plain sum of five words stays far below 2^53, so it is exact and can wait for the | 0
    // below to cut it to 32 bits.
    const t1 = h + s1 + ((e & f) ^ (~e & g)) + roundConstants[i] + schedule[i];
    const s0 = rotateRight(a, 2) ^ rotateRight(a, 13) ^ rotateRight(a, 22);
    const t2 = s0 + ((a & b) ^ (a & c) ^ (b & c));
    // The words move down one place from the end; in another order a value would be overwritten
    // before it is passed on.
    h = g;
    g = f;
    f = e;
    e = (d + t1) | 0;
    d = c;
    c = b;
    b = a;
    a = (t1 + t2) | 0;
  }
  // Adds to the state from before the block rather than replacing it; the typed array wraps each
  // sum at 2^32.
  state[0] += a;
  state[1] += b;
  state[2] += c;
  state[3] += d;
  state[4] += e;
  state[5] += f;
  state[6] += g;
  state[7] += h;
}
