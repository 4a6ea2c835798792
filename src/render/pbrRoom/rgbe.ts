/**
 * Radiance HDR pictures as half floats.
 *
 * A pixel is four bytes: red, green and blue, and the power of two that they share. Rows run from top to bottom, pixels
 * from left to right; the format's other orientations are refused.
 */

interface HdrImage {
  width: number;
  height: number;
  data: Uint16Array; // RGBA, half floats
}

const opaque = 0x3c00; // 1
const largestHalf = 0x7bff; // 65504: infinite light would spread over everything it is filtered with

const bits = new DataView(new ArrayBuffer(4)); // scratch
const latin1 = new TextDecoder('latin1');

/** For light, which is never negative: the sign is dropped. */
export function floatToHalf(value: number): number {
  bits.setFloat32(0, value);
  const single = bits.getUint32(0);
  const exponent = ((single >>> 23) & 0xff) - 127 + 15;
  const mantissa = single & 0x7fffff;
  if (exponent >= 31) return largestHalf;
  if (exponent < -10) return 0;
  if (exponent <= 0) return (mantissa | 0x800000) >>> (14 - exponent);
  return Math.min(largestHalf, (exponent << 10) + ((mantissa + 0x1000) >>> 13));
}

class ByteReader {
  private at = 0;

  constructor(private readonly bytes: Uint8Array) {}

  get done(): boolean {
    return this.at >= this.bytes.length;
  }

  next(): number {
    if (this.done) throw new Error('truncated');
    return this.bytes[this.at++];
  }

  line(): string {
    const end = this.bytes.indexOf(10, this.at);
    const line = this.bytes.subarray(this.at, end < 0 ? undefined : end);
    this.at = end < 0 ? this.bytes.length : end + 1;
    return latin1.decode(line);
  }

  skipIfNext(expected: readonly number[]): boolean {
    const found = expected.every((byte, i) => this.bytes[this.at + i] === byte);
    if (found) this.at += expected.length;
    return found;
  }
}

export function decodeRgbe(bytes: Uint8Array): HdrImage {
  const reader = new ByteReader(bytes);
  const { width, height } = readHeader(reader);
  const data = new Uint16Array(width * height * 4);
  const row = new Uint8Array(width * 4); // all red, then all green, blue and exponents
  for (let y = 0; y < height; y++) {
    readRow(reader, row, width);
    for (let x = 0; x < width; x++) {
      const exponent = row[3 * width + x];
      const scale = exponent === 0 ? 0 : 2 ** (exponent - 136);
      const pixel = (y * width + x) * 4;
      data[pixel] = floatToHalf(row[x] * scale);
      data[pixel + 1] = floatToHalf(row[width + x] * scale);
      data[pixel + 2] = floatToHalf(row[2 * width + x] * scale);
      data[pixel + 3] = opaque;
    }
  }
  return { width, height, data };
}

function readHeader(reader: ByteReader): { width: number; height: number } {
  if (!reader.line().startsWith('#?')) throw new Error('not a Radiance file');
  let line: string;
  do {
    if (reader.done) throw new Error('bad header');
    line = reader.line();
  } while (line !== '');
  const size = /-Y (\d+) \+X (\d+)/.exec(reader.line());
  if (!size) throw new Error('unsupported orientation');
  return { height: Number(size[1]), width: Number(size[2]) };
}

function readRow(reader: ByteReader, row: Uint8Array, width: number): void {
  if (!reader.skipIfNext([2, 2, width >> 8, width & 255])) {
    for (let x = 0; x < width; x++) {
      for (let part = 0; part < 4; part++) row[part * width + x] = reader.next();
    }
    return;
  }
  for (let part = 0; part < 4; part++) readRuns(reader, row.subarray(part * width, (part + 1) * width));
}

function readRuns(reader: ByteReader, out: Uint8Array): void {
  for (let x = 0; x < out.length; ) {
    const count = reader.next();
    if (count > 128) {
      out.fill(reader.next(), x, x + count - 128);
      x += count - 128;
    } else {
      for (const end = Math.min(out.length, x + count); x < end; x++) out[x] = reader.next();
    }
  }
}
