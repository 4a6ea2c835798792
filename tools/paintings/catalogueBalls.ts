/**
 * Balls that the store sells: maps of their whole surface, 512 × 256, the face in the middle column. All of them are
 * bright, and marked so that spin shows from every side.
 */
import { ballContrast, leastBallContrast } from '#paint/ballContrast';
import { renderBallSprite } from '#paint/ballPictures';
import { makeCanvas } from '#paint/canvas';
import { type LinearColour, mixLight, scaleLight } from '#paint/colours';
import { cells, clouds, light, paintSurface, ramp, smooth } from './fields';

/**
 * Shared by the maps and by the contrast check, which reads back exactly this area.
 */
const [width, height] = [512, 256];

/** A point of the ball's surface; the face is +z. */
type Painter = (x: number, y: number, z: number) => LinearColour;

/**
 * Turns each pixel into a point on the unit sphere, by longitude and latitude. Column 256 gives
 * turn 0 and so z = 1 at the equator, column 384 gives x = 1, and row 0 is the pole at y = 1. The
 * left and right edges meet at the back.
 */
function ballMap(painter: Painter): HTMLCanvasElement {
  return paintSurface([width, height], 1, {
    colour(column, row) {
      const turn = (column / width - 0.5) * 2 * Math.PI;
      const up = (0.5 - row / height) * Math.PI;
      return painter(Math.sin(turn) * Math.cos(up), Math.sin(up), Math.cos(turn) * Math.cos(up));
    },
  });
}

/** A value on the ball from one on the plane, without a seam: three looks along the axes, blended. */
function wrapped(field: (x: number, y: number) => number): (x: number, y: number, z: number) => number {
  return (x, y, z) => {
    // Fourth powers let the axis that faces the point most win quickly: at (0, 0, 1) only the
    // third look counts. On the unit sphere the sum is at least 1/3, so the division holds.
    const [wx, wy, wz] = [x ** 4, y ** 4, z ** 4];
    const sum = wx + wy + wz;
    // The offsets take the three looks from different places of the plane, so that they don't
    // repeat each other.
    return (wx * field(y + 5, z + 3) + wy * field(x + 9, z + 7) + wz * field(x + 1, y + 2)) / sum;
  };
}

function saturn(): HTMLCanvasElement {
  const swirl = wrapped(clouds(601, 0.3, 4));
  const bands = [0xf0c484, 0xfff0c4, 0xf8d69c, 0xfff8e0, 0xf4c888, 0xffeabc, 0xe4b070, 0xfff2d0].map(light);
  return ballMap((x, y, z) => {
    // Height picks the band, from 0 at the lower pole to 1.02 at the upper one, and the swirl
    // shifts it by at most about 0.025. Tripling y flattens the swirls into streaks.
    const at = (y * 0.5 + 0.5) * 1.02 + 0.05 * (swirl(x, y * 3, z) - 0.5);
    // The centre (0.35, -0.32, 0.88) lies on the unit sphere; moving it off would shrink the spot.
    // The factors 0.75 and 1.5 make it twice as wide as high. The limits run backwards, so it is
    // full within 0.2 and gone beyond 0.3.
    const spot = smooth(0.3, 0.2, Math.hypot((x - 0.35) * 0.75, (y + 0.32) * 1.5, z - 0.88));
    return mixLight(ramp(bands, at), light(0xa8401e), spot);
  });
}

function earth(): HTMLCanvasElement {
  const land = wrapped(clouds(611, 0.85, 6));
  const sky = wrapped(clouds(612, 0.5, 5));
  return ballMap((x, y, z) => {
    const high = land(x, y, z);
    // One height field decides both colours: the sea brightens towards the coast at about 0.5, and
    // the ground changes its colours from there up to about 0.64.
    const sea = ramp([0x7cc4ff, 0xc4eaff].map(light), 3 * (high - 0.25));
    const ground = ramp([0xfff4b8, 0xb0ec90, 0x7cd87c].map(light), 7 * (high - 0.5));
    let colour = mixLight(sea, ground, smooth(0.495, 0.51, high));
    // Ice starts nearer to the equator on high ground: at a height of 0.5 it begins at |y| = 0.87
    // and is full at 0.92. Clouds come last, so they also cover land and ice.
    colour = mixLight(colour, light(0xffffff), smooth(0.92, 0.97, Math.abs(y) + 0.1 * high));
    return mixLight(colour, light(0xffffff), 0.9 * smooth(0.54, 0.66, sky(x, y * 1.7, z)));
  });
}

function smiley(): HTMLCanvasElement {
  const skin = [0xffd21e, 0xffe860].map(light);
  const ink = light(0x3a2208);
  const cheek = light(0xff9a62);
  return ballMap((x, y, z) => {
    const { across, up, isOdd } = faceAt(x, y, z);
    // The absolute value draws both cheeks with one distance.
    const blush = smooth(0.17, 0.1, Math.hypot(Math.abs(across) - 0.62, up + 0.12));
    const colour = mixLight(mixLight(skin[0], skin[1], 0.5 + 0.5 * y), cheek, blush);
    return mixLight(colour, ink, smileInk(across, up, isOdd));
  });
}

/** A ball turns, so a face looks out of each of its six sides. Places run from -1 to 1 on each. */
function faceAt(x: number, y: number, z: number): { across: number; up: number; isOdd: boolean } {
  // The largest coordinate names the side of a cube around the ball, and dividing by it spreads
  // the place over -1 to 1. For example, (0.36, 0.48, 0.8) is on the front at across 0.45 and up
  // 0.6.
  const [wide, high, deep] = [x, y, z].map(Math.abs);
  if (high > wide && high > deep) return { across: x / high, up: -z / y, isOdd: y < 0 };
  // Dividing by z with its sign turns across around on the back, so that the face there isn't
  // mirrored; the other sides use their signs in the same way. The three negative sides are odd
  // and wink.
  if (deep > wide) return { across: x / z, up: y / deep, isOdd: z < 0 };
  return { across: -z / x, up: y / wide, isOdd: x < 0 };
}

/** How much of the pen's ink lies there. */
function smileInk(across: number, up: number, winks: boolean): number {
  // Soft-edged pen line: full ink up to 0.025 inside its half width, none from 0.025 outside it.
  const stroke = (off: number, half: number) => smooth(half + 0.025, half - 0.025, Math.abs(off));
  const eye = (x: number) => smooth(1.15, 0.85, Math.hypot((across - x) / 0.12, (up - 0.28) / 0.22));
  // The upper half of a circle with radius 0.16, which makes a closed eye.
  const wink = up < 0.2 ? 0 : stroke(Math.hypot(across - 0.3, up - 0.2) - 0.16, 0.06);
  // The lower arc of a circle around (0, 0.12): with radius 0.62 its lowest point is at up = -0.5.
  const mouth = up > -0.1 ? 0 : stroke(Math.hypot(across, up - 0.12) - 0.62, 0.075);
  // The strongest stroke wins, so overlapping ink doesn't add up beyond 1.
  return Math.max(eye(-0.3), winks ? wink : eye(0.3), mouth);
}

/** Little mirrors, each with a piece of the room in it. */
function disco(): HTMLCanvasElement {
  const rows = 14;
  const tints = [0xffffff, 0xe8f2ff, 0xbcd0ea, 0xffc2e6, 0xb4f6ff, 0xffffff, 0xe2d2ff].map(light);
  const { canvas, context } = makeCanvas(width, height);
  const mirrors = paintSurface([width, height], 1, {
    colour(x, y) {
      const row = Math.floor((y / height) * rows);
      // Fewer mirrors towards the poles keep them roughly square: 28 in a middle row, but 4 in the
      // top one, where rounding alone would give 3. The number must be whole, or a mirror would be
      // cut at the seam.
      const around = Math.max(4, Math.round(2 * rows * Math.sin(((row + 0.5) / rows) * Math.PI)));
      const along = (x / width) * around;
      // A repeatable number from 0 to below 1 for each mirror, made from its row and place, so
      // every pixel of a mirror agrees on tint and tilt.
      const id = Math.abs((Math.sin(row * 127.1 + Math.floor(along) * 311.7) * 43758.5) % 1);
      // Distance to the nearer side in map pixels, narrowed by the sine because the map stretches
      // the rows near the poles. This keeps the gaps equally thick on the ball.
      const across =
        Math.min(along % 1, 1 - (along % 1)) * (width / around) * Math.sin(((row + 0.5) / rows) * Math.PI);
      const down = (((y / height) * rows) % 1) * (height / rows);
      const gap = smooth(0.4, 1.6, Math.min(across, down, height / rows - down));
      // Brightness runs from 0.92 at the upper left corner of a mirror towards the lower right: up
      // to about 1.41 for an id near 1, down to 0.71 for an id of 0.
      const tilt = 0.92 + 0.35 * ((along % 1) + (down * rows) / height) * (id - 0.3);
      // The factor 6.99 keeps the index at 6 or less, within the seven tints.
      return mixLight(light(0x66728c), scaleLight(tints[Math.floor(id * 6.99)], tilt), gap);
    },
  });
  context.drawImage(mirrors, 0, 0);
  return canvas;
}

/** Grains and flares of a small sun. */
function sun(): HTMLCanvasElement {
  const flow = wrapped(clouds(631, 0.55, 5));
  const grain = cells(632, 0.16);
  const grains = wrapped((x, y) => smooth(0, 0.05, grain(x + 4, y + 4).toEdge));
  return ballMap((x, y, z) => {
    // Grain borders add nothing and grain middles 0.55; the flow then shifts whole regions. A
    // middle with a flow of 0.5 comes to about 0.8.
    const heat = 0.55 * grains(x, y, z) + 1.4 * (flow(x, y, z) - 0.32);
    return ramp([0xffcc62, 0xffe690, 0xfff6c0, 0xfffff2].map(light), heat);
  });
}

/** Seen from above: clear where the ball is, then bands of ice and dust. */
function saturnRing(): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(256, 256);
  const image = context.createImageData(256, 256);
  const bands = clouds(641, 0.05, 3);
  for (let row = 0, at = 0; row < 256; row++) {
    for (let column = 0; column < 256; column++, at += 4) {
      const out = Math.hypot(column - 127.5, row - 127.5) / 127.5;
      // The band depends only on the distance from the centre, so it closes into a circle.
      const band = bands(out, 0.5);
      const gap = smooth(0.012, 0.022, Math.abs(out - 0.83));
      // Clear up to 0.6 of the radius, solid from 0.63 to 0.96 and gone at 0.99, which also
      // empties the corners. The gap at 0.83 cuts through, and the bands vary the opacity.
      const solid = smooth(0.6, 0.63, out) * smooth(0.99, 0.96, out) * gap * (0.5 + 0.8 * band);
      image.data.set([250 - 60 * band, 226 - 70 * band, 178 - 70 * band, 255 * Math.min(1, solid)], at);
    }
  }
  context.putImageData(image, 0, 0);
  return canvas;
}

/** A ball that is hard to see isn't painted. */
function inPlainSight(paint: () => HTMLCanvasElement): () => HTMLCanvasElement {
  // The check runs only when the map is painted, on a matte sprite of 64 pixels instead of the map
  // itself. A ball below the least contrast stops the painting with an error that carries the
  // function's name, so pass named functions.
  return () => {
    const map = paint();
    const picture = map.getContext('2d')?.getImageData(0, 0, width, height);
    const drawn = new Uint8ClampedArray(64 * 64 * 4);
    if (picture) renderBallSprite(picture, 64, 'matte', drawn);
    const contrast = ballContrast(drawn);
    if (contrast < leastBallContrast) {
      throw new Error(`${paint.name} has a contrast of ${contrast.toFixed(1)} to the classic table.`);
    }
    return map;
  };
}

/**
 * A ring doesn't go through the contrast check; only maps do.
 */
export const catalogueBalls: Record<string, { map(): HTMLCanvasElement; ring?(): HTMLCanvasElement }> = {
  'ball-saturn': { map: inPlainSight(saturn), ring: saturnRing },
  'ball-earth': { map: inPlainSight(earth) },
  'ball-smiley': { map: inPlainSight(smiley) },
  'ball-disco': { map: inPlainSight(disco) },
  'ball-sun': { map: inPlainSight(sun) },
};
