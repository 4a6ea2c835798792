/**
 * A spiral storm on each half of the table, computed pixel by pixel in sRGB values. It is far too much for one step:
 * strips of rows are painted until a few milliseconds have passed.
 */
import { colourBytes } from './colours';
import type { TableBrush } from './tablePatterns';

const stripRows = 48;
/**
 * Checked after each row, so a step paints at least one row and may overrun by the last.
 */
const stepMs = 3;

/** Writes the colour of a pixel, given in table units, as three bytes. */
type RowPainter = (along: number) => (across: number, out: Uint8ClampedArray, at: number) => void;

export function* stormSteps(brush: TableBrush): Generator<void, void> {
  const { context } = brush;
  const { width, height } = context.canvas;
  const perUnit = width / 512;
  const row = stormRows(brush, height / perUnit);
  const strip = context.createImageData(width, stripRows);
  // Makes the strip opaque once; the painters write only the three colour bytes.
  strip.data.fill(255);
  yield;
  for (let top = 0; top < height; ) {
    const startedAt = performance.now();
    let rows = 0;
    while (rows < stripRows && top + rows < height) {
      // Samples at the pixel's centre: at 96 pixels across, the first lies 0.5 / 0.1875 = 2.67
      // units in.
      const paint = row((top + rows + 0.5) / perUnit);
      for (let x = 0; x < width; x++) paint((x + 0.5) / perUnit, strip.data, (rows * width + x) * 4);
      rows++;
      if (performance.now() - startedAt > stepMs) break;
    }
    // Ignores the context's scale, so positions are canvas pixels. Only the rows just painted are
    // copied, as the rest of the strip may hold older ones.
    context.putImageData(strip, 0, top, 0, 0, width, rows);
    top += rows;
    yield;
  }
}

function stormRows({ style, random }: TableBrush, length: number): RowPainter {
  const surface = colourBytes(style.surface);
  const bright = colourBytes(style.accents?.[0] ?? style.highlight);
  const dark = colourBytes(style.accents?.[1] ?? 0x2c3a50);
  const phases = [random() * 6, random() * 6, random() * 6, random() * 6];

  // What depends on the row alone is worked out once here, not for each pixel.
  return (along) => {
    const eye = (along < length / 2 ? 0.25 : 0.75) * length;
    const py = (along - eye) / 0.92;
    const drift = 1.7 * Math.sin(0.031 * along + phases[1]);
    const swell = 0.052 * along + phases[2];
    return (across, out, at) => {
      const px = across - 256;
      const fromEye = Math.hypot(px, py);
      const reach = fromEye / (0.62 * 512);
      const turbulence =
        0.5 * Math.sin(0.045 * across + phases[0] + drift) +
        0.5 * Math.sin(swell + 1.5 * Math.sin(0.038 * across + phases[3]));
      // The factor 3 gives three arms. It must stay whole: atan2 jumps by a full turn left of the
      // eye, and only whole multiples of that vanish in the cosine.
      const arm = 3 * (Math.atan2(py, px) - 4.2 * Math.sqrt(reach)) + 0.4 * turbulence;
      // Grows from 0 at the eye to 1 at a reach of 0.25, holds until 0.75 and is gone at 1.375.
      const strength = Math.min(1, 4 * reach) * Math.max(0, 1 - 1.6 * Math.max(0, reach - 0.75));
      const level = 0.5 + 0.575 * Math.cos(arm) * strength + 0.05 * turbulence * (1 - 0.5 * strength);

      const k = Math.min(1, (level - 0.5) / 0.42);
      // The bright side is eased at both ends: level 0.71 gives k = 0.5 and a share of 0.5. The
      // dark side is linear and stops at 0.85.
      const [tone, share] =
        level > 0.5 ? [bright, k * k * (3 - 2 * k)] : [dark, 0.85 * Math.min(1, (0.5 - level) / 0.5)];
      // The high power narrows the wave to a thin line beside the arm: a cosine of 0.9 leaves
      // about 0.19.
      const crest = Math.max(0, Math.cos(arm - 1.1)) ** 16 * strength;
      const toBright = crest > 0.01 ? 0.95 * crest : 0;
      const ring = fromEye / 24;
      const toEye = ring < 1.6 ? 0.9 * Math.max(0, 1 - ring) : 0;
      // Peaks 24 units from the eye and fades out at 16 and 32. It is blended last, so it stays
      // bright over the darkened eye.
      const toRim = ring < 1.6 ? 0.85 * Math.max(0, 1 - 3 * Math.abs(ring - 1)) : 0;
      for (let channel = 0; channel < 3; channel++) {
        let value = surface[channel] + (tone[channel] - surface[channel]) * share;
        value += (bright[channel] - value) * toBright;
        value += (dark[channel] - value) * toEye;
        value += (bright[channel] - value) * toRim;
        out[at + channel] = value; // rounded by the array
      }
    };
  };
}
