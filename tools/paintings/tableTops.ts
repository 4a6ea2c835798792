/**
 * The tables of the game that are drawn from a picture. Only the surface: its lines are drawn by the game. Nothing on
 * it is much brighter than the rest, so that a ball shows everywhere. Lengths are table units, 512 across.
 */
import { colourBytes, mixLight } from '#paint/colours';
import { resolveTableStyle } from '#paint/lookStyles';
import { paintRandom } from '#paint/seeds';
import { clouds, drawn, type Field, light, noise, paintSurface, ramp, type Surface, smooth } from './fields';
import { gradeTo } from './grading';
import { stampMark } from './stamp';

export const tableTemplate = [512, 920] as const;
const [width, length] = tableTemplate;
const scale = 2;

/**
 * Grading comes last and works on the finished canvas, as the same canvas is returned. The id only
 * supplies the default mean colour, so a caller that passes its own mean needs no style for that
 * id.
 */
export function paintTableFile(
  id: string,
  surface: Surface,
  mean = resolveTableStyle(id).surface,
): HTMLCanvasElement {
  const picture = paintSurface(tableTemplate, scale, surface);
  gradeTo(picture, colourBytes(mean));
  return picture;
}

const shape = (draw: (pen: CanvasRenderingContext2D) => void, soft = 0): Field =>
  drawn(tableTemplate, 1.5, soft, draw);

/** 1 in the middle of the table, 0 at its corners. */
const lamp: Field = (x, y) => smooth(1.15, 0, Math.hypot((x / width - 0.5) * 1.5, (y / length - 0.5) * 1.7));

type Pen = CanvasRenderingContext2D;

/** Competition paint: plain, but for a mark on each half, tone on tone. */
function paint(dark: number, bright: number, drawMark: (pen: Pen) => void): Surface {
  const speckle = noise(201);
  const uneven = clouds(202, 160, 3);
  const marks = shape((pen) => {
    // The mark is drawn once as it stands and once turned by half a turn about the middle of the
    // table, so each half gets its own. The save and restore matter because the sign moves the pen
    // itself, and that shift would otherwise carry into the second pass.
    for (const turn of [0, Math.PI]) {
      pen.save();
      pen.translate(width / 2, length / 2);
      pen.rotate(turn);
      drawMark(pen);
      pen.restore();
    }
  });
  return {
    colour(x, y) {
      const tone = 0.75 * lamp(x, y) + 0.25 * uneven(x, y) + 0.22 * (speckle(x * 2, y * 2) - 0.5);
      return mixLight(light(dark), light(bright), tone + 0.5 * marks(x, y));
    },
  };
}

function sign(pen: Pen): void {
  // The origin is the middle of the table, so this lands 460 - 96 = 364 units from it, which
  // leaves 96 units to the end of the table.
  pen.translate(0, length / 2 - 96);
  stampMark(pen, 74);
}

function speedStripes(pen: Pen): void {
  // Each pair is the distance from the middle at the right edge and the thickness. The left end
  // lies 210 units farther out, so the widest stripe goes from 300 to 510, past the table's end at
  // 460, and is cut off there.
  for (const [from, thickness] of [
    [300, 34],
    [350, 16],
    [378, 7],
  ] as const) {
    pen.beginPath();
    pen.moveTo(width / 2, from);
    pen.lineTo(width / 2, from + thickness);
    pen.lineTo(-width / 2, from + thickness + 210);
    pen.lineTo(-width / 2, from + 210);
    pen.fill();
  }
}

function slate(): Surface {
  const layers = clouds(211, 120, 6);
  const grit = noise(212);
  const worn = clouds(213, 200, 4);
  const vein = clouds(214, 260, 3);
  return {
    height: (x, y) => 5 * layers(x * 0.8, y * 2.2) + 0.3 * grit(x, y),
    colour(x, y) {
      const stone = mixLight(light(0x34383b), light(0x66686a), layers(x, y * 1.7));
      // A vein runs where the clouds cross 0.5: full within 0.001 of it, gone beyond 0.006. The
      // swapped coordinates of the second factor make its strength vary along the way.
      const line = smooth(0.006, 0.001, Math.abs(vein(x + 0.6 * y, y * 0.5) - 0.5)) * 0.5 * layers(y, x);
      const rubbed = 0.35 * smooth(0.52, 0.7, worn(x, y));
      const speck = grit(x * 1.7, y * 1.7) > 0.93 ? 0.25 : 0;
      return mixLight(stone, light(0x8b8b88), line + rubbed + speck);
    },
  };
}

/** Broad slanted bands that meet at the net. */
function arena(): Surface {
  const speckle = noise(221);
  return {
    colour(x, y) {
      const toNet = Math.abs(y - length / 2);
      // Both distances are absolute, so the value is never negative and the remainder below stays
      // from 0 to 1. At the middle line, 46 units from the net give 0.5, where a bright band has
      // just begun.
      const along = (toNet + 0.62 * Math.abs(x - width / 2)) / 92;
      const band = smooth(0.47, 0.5, along % 1) * smooth(1, 0.97, along % 1);
      const tone = band * 0.85 + 0.12 * speckle(x * 2, y * 2) + 0.2 * lamp(x, y);
      return mixLight(light(0x680810), light(0x98202c), tone);
    },
  };
}

/** Twill of carbon tows, under lacquer. */
function carbon(): Surface {
  const tow = 13;
  const sheen = clouds(231, 240, 3);
  return {
    colour(x, y) {
      const column = Math.floor(x / tow);
      const row = Math.floor(y / tow);
      // Two tows over, two under, shifted by one in each row, which makes the diagonal: column 3
      // is under in row 0 and over in row 1. Adding 4 keeps the remainder positive for negative
      // cells.
      const over = (((column + row) % 4) + 4) % 4 < 2;
      const across = ((over ? x : y) / tow) % 1;
      // Height of a round thread: 1 in its middle, 0.6 at a tenth of its width, 0 at its edges.
      const round = Math.sqrt(Math.max(0, 1 - (2 * across - 1) ** 2));
      const fibre = 0.92 + 0.08 * Math.sin((over ? x : y) * 4.2);
      const lit = (over ? 0.95 : 0.34) * (0.35 + 0.65 * round) * fibre * (0.7 + 0.6 * sheen(x, y));
      return mixLight(light(0x0e0f10), light(0x4e5256), lit);
    },
  };
}

/** Night over the table, with a moon on each side of the net. */
function midnight(): Surface {
  const haze = clouds(241, 190, 6);
  const random = paintRandom(242);
  const stars = shape((pen) => {
    for (let i = 0; i < 420; i++) {
      // Every star takes its random numbers in the same order, so one more call here would move
      // all the stars after it.
      pen.globalAlpha = 0.35 + random() * 0.65;
      pen.beginPath();
      pen.arc(random() * width, random() * length, random() < 0.12 ? 2.6 : 1.2, 0, 7);
      pen.fill();
    }
  });
  const moons = shape((pen) => {
    for (const [x, y, side] of [
      [366, 212, 1],
      [146, 708, -1],
    ] as const) {
      pen.beginPath();
      pen.arc(x, y, 62, 0, 2 * Math.PI);
      pen.fill();
      // Cuts a shifted disc out of the moon and leaves a crescent. Without the reset below, the
      // second moon would erase instead of paint.
      pen.globalCompositeOperation = 'destination-out';
      pen.beginPath();
      pen.arc(x + 30 * side, y - 18 * side, 54, 0, 2 * Math.PI);
      pen.fill();
      pen.globalCompositeOperation = 'source-over';
    }
  }, 0.8);
  return {
    colour(x, y) {
      const sky = ramp(
        [0x2c0a4e, 0x5c1a78, 0x7a2c8c].map(light),
        0.2 + 0.5 * lamp(x, y) + 0.5 * (haze(x, y) - 0.4),
      );
      return mixLight(sky, light(0xa060b8), 0.7 * stars(x, y) + 0.42 * moons(x, y));
    },
  };
}

/**
 * The values are functions, so noise and masks are built only for a table that is asked for.
 */
export const tableTops: Record<string, () => Surface> = {
  'table-pro-green': () => paint(0x123f20, 0x2a6a3e, sign),
  'table-pro-blue': () => paint(0x0a2f58, 0x225a92, speedStripes),
  'table-street-slate': slate,
  'table-arena-red': arena,
  'table-carbon': carbon,
  'table-midnight': midnight,
};
