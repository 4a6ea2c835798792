/** Evening on the long beach: the temple gate full of figures, the brick station, the striped lighthouse. */
import { fillDisc } from '#paint/canvas';
import { cssColour, cssFaded } from '#paint/colours';
import type { Random } from '#paint/seeds';
import { fade, fill, glow, type Pen, width } from '../scenery';
import { barredCloud } from './cloudBanks';
import {
  arcade,
  arch,
  blocks,
  dome,
  type Light,
  mist,
  paintPlace,
  palm,
  polygon,
  resized,
  type Scene,
  shaft,
  solid,
  spire,
  stroke,
} from './kit';

/**
 * Shared by the lights of the gate, station, lighthouse and boats; the clouds and the far town
 * bring their own.
 */
const rim = 'rgba(255,236,200,0.85)';
const paints = [0xe85c50, 0x3ca0a8, 0xf4b03c, 0xd874a0, 0x5c8ccc, 0x74a85c, 0xfff0d0];

/** Seven storeys of painted gods and guards, a barrel roof on top with a row of golden pots. */
function templeGate(pen: Pen, random: Random, x: number, foot: number): void {
  const stucco: Light = { lit: 0xffd8a0, shade: 0x8c4c64, rim, from: -1 };
  solid(
    pen,
    [x - 50, x + 50],
    { ...stucco, lit: 0xe8c8a4, shade: 0x74506c },
    (p) => {
      p.fillRect(x - 52, foot - 26, 104, 26);
      p.fillRect(x - 55, foot - 28, 110, 4);
    },
    (p) => {
      p.fillStyle = 'rgba(80,40,60,0.4)';
      // The offsets mirror each other once the width of 4 is counted: -45 to -41 on the left
      // matches 41 to 45 on the right.
      for (const at of [-45, -34, -23, 19, 30, 41]) p.fillRect(x + at, foot - 23, 4, 23);
      p.fillStyle = '#381c34';
      p.fillRect(x - 9, foot - 23, 18, 23);
    },
  );
  const storeys = 7;
  // Half width at a given level, which may be a fraction: 48 at the foot and 24.6 for the seventh
  // storey.
  const half = (level: number) => 48 - 3.9 * level;
  for (let level = 0; level < storeys; level++) {
    // 28 is the top of the stone base, so the first storey rests on its cornice and the others
    // follow 11.6 apart.
    const bottom = foot - 28 - 11.6 * level;
    // A storey narrows only to its value at 0.8 of a level, 44.88 for the first, while the next
    // begins at 44.1. That leaves a small step between them.
    const [low, high] = [half(level), half(level + 0.8)];
    solid(
      pen,
      [x - low, x + low],
      stucco,
      (p) => {
        shaft(p, x, bottom, low, 11.6, high);
        p.fillRect(x - low - 1.5, bottom - 2.6, 2 * low + 3, 2.6);
      },
      (p) => {
        p.fillStyle = 'rgba(120,50,70,0.42)';
        p.fillRect(x - 60, bottom - 11.6, 120, 9);
        const apart = 5.2;
        // Figures start 7.8 from the middle, clear of the niche that ends at 5.6, and stop short
        // of the corner. The lowest storey fits eight on a side, the highest four.
        for (let at = apart * 1.5; at < low - 1; at += apart)
          for (const side of [-1, 1]) {
            const px = x + side * at;
            // Colours are drawn for each figure on its own, so the two sides match in place but
            // not in paint.
            p.fillStyle = cssColour(paints[Math.floor(random() * paints.length)]);
            p.fillRect(px - 1.5, bottom - 7.4, 3, 5.2);
            p.fillStyle = '#ffe0b0';
            fillDisc(p, px, bottom - 8.8, 1.5);
          }
        p.fillStyle = '#f4c060';
        p.fillRect(x - 5.6, bottom - 11, 11.2, 9);
        p.fillStyle = '#46203c';
        arch(p, x, bottom - 2, 3.3, 8);
        // The evening sun leaves the far side in shadow
        p.fillStyle = 'rgba(70,24,74,0.34)';
        // Laid over figures and niche alike, so it must stay last. It begins at 0.3 of the half
        // width, 14.4 for the lowest storey.
        p.fillRect(x + low * 0.3, bottom - 12, low, 13);
      },
    );
  }
  // Follows the number of storeys: seven put the roof's foot at 28 + 81.2 = 109.2 above the
  // ground.
  const top = foot - 28 - 11.6 * storeys;
  solid(
    pen,
    [x - 24, x + 24],
    { ...stucco, lit: 0xf89c5c, shade: 0x8c3c5c },
    (p) => {
      p.beginPath();
      p.moveTo(x - 22, top + 1);
      // The control points lie outside both ends, so the side swells past 22 before it closes in
      // to 14 at the ridge.
      p.bezierCurveTo(x - 30, top - 9, x - 22, top - 17, x - 14, top - 17);
      p.lineTo(x + 14, top - 17);
      p.bezierCurveTo(x + 22, top - 17, x + 30, top - 9, x + 22, top + 1);
      p.fill();
    },
    (p) => {
      p.strokeStyle = 'rgba(110,40,70,0.5)';
      // Ribs spread by a quarter on the way down, from 18 at the ridge to 22.5 at the foot, to
      // follow the roof.
      for (let at = -18; at <= 18; at += 4) stroke(p, 1.1, [x + at, top - 17], [x + at * 1.25, top]);
      p.fillStyle = '#ffd070';
      for (const side of [-1, 1]) fillDisc(p, x + side * 22, top - 7, 4);
    },
  );
  solid(pen, [x - 18, x + 18], { lit: 0xffe07c, shade: 0xb46c30, rim, from: -1 }, (p) => {
    for (const at of [-13, -6.5, 0, 6.5, 13]) {
      // A radius of 2 at 19 up rests the pots exactly on the ridge at 17.
      fillDisc(p, x + at, top - 19, 2);
      spire(p, x + at, top - 20, 1, 7);
    }
  });
}

/** Red brick with white trim: arcades, pointed corner towers, a clock over the middle. */
function station(pen: Pen, x: number, foot: number): void {
  const brick: Light = { lit: 0xe8543c, shade: 0x70243c, rim, from: -1 };
  const trim = 'rgba(255,236,214,0.9)';
  solid(
    pen,
    [x - 92, x + 92],
    brick,
    (p) => {
      p.fillRect(x - 92, foot - 50, 184, 50);
      for (const at of [-46, 46])
        polygon(p, [x + at - 17, foot - 49], [x + at, foot - 66], [x + at + 17, foot - 49]);
    },
    (p) => {
      p.fillStyle = trim;
      for (const y of [50, 27, 24]) p.fillRect(x - 92, foot - y, 184, 1.6);
      arcade(p, [x - 90, x + 90], foot - 29, 4.4, 16, 11.25);
      arcade(p, [x - 90, x + 90], foot, 4.6, 20, 11.25);
      p.fillStyle = '#4c1c34';
      // Repeats the ends and spacing of the pale arches with smaller openings, which leaves 1.4 of
      // trim at the sides and 2 above. Pale has to come before dark.
      arcade(p, [x - 90, x + 90], foot - 29, 3, 14, 11.25);
      arcade(p, [x - 90, x + 90], foot, 3.2, 18, 11.25);
      p.fillStyle = trim;
      for (const at of [-46, 46]) fillDisc(p, x + at, foot - 55, 3);
    },
  );
  for (const at of [-86, -24, 24, 86]) {
    solid(
      pen,
      [x + at - 8, x + at + 8],
      brick,
      (p) => p.fillRect(x + at - 7.5, foot - 66, 15, 66),
      (p) => {
        p.fillStyle = trim;
        for (const y of [66, 50, 27]) p.fillRect(x + at - 9, foot - y, 18, 2);
        arch(p, x + at, foot - 52, 3, 11);
      },
    );
    // Domes get a solid of their own because they take a paler light than the brick. Each stands
    // on the tower's top at 66, and its spire starts 2 below the dome's tip.
    solid(pen, [x + at - 8, x + at + 8], { lit: 0xfff0dc, shade: 0x9c6c84, rim, from: -1 }, (p) => {
      dome(p, x + at, foot - 66, 7.5, 12);
      spire(p, x + at, foot - 76, 1.2, 9);
    });
  }
  solid(
    pen,
    [x - 13, x + 13],
    brick,
    (p) => {
      // Comes after the wall and corner towers, so the middle tower stands in front of the facade.
      p.fillRect(x - 12.5, foot - 104, 25, 104);
      p.fillRect(x - 15, foot - 106, 30, 4);
    },
    (p) => {
      p.fillStyle = trim;
      for (const y of [106, 80, 58, 50]) p.fillRect(x - 16, foot - y, 32, 2);
      for (const side of [-1, 1]) p.fillRect(x + side * 11.4 - 1, foot - 104, 2, 104);
      fillDisc(p, x, foot - 91, 8.6);
      for (const side of [-5, 5]) arch(p, x + side, foot - 60, 3, 16);
      p.strokeStyle = '#3c2034';
      // One line draws both hands: 6 long straight up to twelve, then about 4.5 long towards four.
      stroke(p, 1.5, [x, foot - 97], [x, foot - 91], [x + 4, foot - 89]);
    },
  );
  solid(pen, [x - 14, x + 14], { lit: 0xfff0dc, shade: 0x9c6c84, rim, from: -1 }, (p) => {
    for (const side of [-1, 1]) spire(p, x + side * 12, foot - 104, 2, 14);
    dome(p, x, foot - 106, 10.5, 19);
    spire(p, x, foot - 122, 1.5, 13);
  });
}

/**
 * The tower tapers from 15 to 11 on each side, and the gallery, lamp room and dome overlap in turn
 * above it, so no joint opens.
 */
function lighthouse(pen: Pen, x: number, foot: number): void {
  solid(
    pen,
    [x - 15, x + 15],
    { lit: 0xfff4e8, shade: 0x9c7494, rim, from: -1 },
    (p) => {
      shaft(p, x, foot, 15, 164, 11);
      p.fillRect(x - 17, foot - 166, 34, 5);
      p.fillRect(x - 8, foot - 182, 16, 18);
      dome(p, x, foot - 181, 9, 11);
    },
    (p) => {
      // Steps of two paint bands 0, 2, 4 and 6 and leave the pale shaft between them. Seven bands
      // of 23.5 make 164.5, close to the shaft's 164.
      for (let band = 0; band < 7; band += 2) {
        // The gradient spans the whole tower rather than one band, so the red deepens steadily
        // from band to band.
        p.fillStyle = fade(p, foot - 170, foot, '#f04838', '#b02c44');
        p.fillRect(x - 20, foot - 162 + band * 23.5, 40, 23.5);
      }
      p.fillStyle = 'rgba(80,30,80,0.3)';
      p.fillRect(x + 4, foot - 190, 20, 190);
      // The lamp is painted after the shadow, which would otherwise darken its right edge from x +
      // 4 on.
      p.fillStyle = '#ffe9a8';
      p.fillRect(x - 6, foot - 178, 12, 10);
    },
  );
}

/** A fishing boat with a high bow, drawn up on the sand. */
function beachedBoat(pen: Pen, x: number, foot: number, size: number, hull: number, to: -1 | 1): void {
  // Turns boat units, with up as positive, into canvas points; to = -1 mirrors them. At 880 with
  // size 0.86 the bow's 46 lands on 840.44. The const tuple lets a point be spread into the curve
  // calls. Only the points are mirrored, so the light keeps its side.
  const at = (along: number, up: number) => [x + to * along * size, foot - up * size] as const;
  solid(
    pen,
    [x - 40 * size, x + 40 * size],
    { lit: hull, shade: 0x3c2450, rim, from: -1 },
    (p) => {
      p.beginPath();
      p.moveTo(...at(-40, 16));
      p.quadraticCurveTo(...at(6, 8), ...at(46, 30));
      p.quadraticCurveTo(...at(34, 2), ...at(18, 0));
      p.lineTo(...at(-28, 0));
      p.quadraticCurveTo(...at(-38, 4), ...at(-40, 16));
      p.fill();
    },
    (p) => {
      p.strokeStyle = 'rgba(255,240,200,0.75)';
      // The pen itself is not scaled, so the width has to be.
      p.lineWidth = 2 * size;
      p.beginPath();
      // Follows the upper edge of the hull 5 to 7 units below it.
      p.moveTo(...at(-42, 11));
      p.quadraticCurveTo(...at(6, 3), ...at(46, 23));
      p.stroke();
    },
  );
}

/**
 * Goes from the glow at the horizon to the boats on the sand, and later shapes cover earlier ones.
 * Clouds, glints, far town and temple figures use the same random in that order.
 */
function city({ pen, random, line }: Scene): void {
  const sea = line - 74;
  glow(pen, 300, sea + 10, 460, 0xffd060, 0.8);
  const cloud: Light = { lit: 0xffc4a4, shade: 0x947ca8, rim: 'rgba(255,240,214,0.6)', from: -1 };
  for (const [x, up, half] of [
    [600, 280, 170],
    [930, 330, 220],
    [1030, 196, 120],
  ])
    barredCloud(
      pen,
      random,
      { x, foot: line - up, half, light: cloud, air: up > 250 ? 0x6c80a8 : 0xb090a8 },
      0.6,
    );
  fill(pen, fade(pen, sea, line, cssColour(0x3cc0c4), cssColour(0x1c84b0)), sea, line);
  // Each glint takes four random values and stays within 2 to 28 below the horizon, on the far
  // part of the water.
  for (let i = 0; i < 26; i++) {
    pen.fillStyle = cssFaded(0xffdcc0, 0.12 + 0.22 * random());
    pen.fillRect(random() * width, sea + 2 + random() * 26, 20 + random() * 60, 1.3);
  }
  mist(pen, sea - 60, sea + 2, 0xffc8a0, 0.5);
  const far: Light = { lit: 0xd89090, shade: 0x9c6890, rim: 'rgba(255,232,200,0.5)', from: -1 };
  blocks(pen, random, { from: 1180, to: 1560, foot: sea + 6, tall: [16, 54], wide: [30, 56], light: far });
  // Wet sand, then dry
  pen.fillStyle = 'rgba(255,244,226,0.75)';
  pen.beginPath();
  pen.moveTo(0, line - 40);
  // Two sines of different length keep the waterline from looking regular; it wanders between 37
  // and 49 above the line.
  for (let x = 0; x <= width; x += 12) pen.lineTo(x, line - 43 - 4 * Math.sin(x / 83) - 2 * Math.sin(x / 31));
  pen.lineTo(width, line);
  pen.lineTo(0, line);
  pen.fill();
  pen.fillStyle = fade(pen, line - 42, line, '#f0b888', '#c0785c');
  pen.beginPath();
  // The same waves, 3 lower and slightly shifted, so an uneven pale rim is left of the shape
  // beneath, about 2.1 high at the left edge. The first lineTo after beginPath serves as the
  // starting point.
  for (let x = 0; x <= width; x += 12)
    pen.lineTo(x, line - 40 - 4 * Math.sin(x / 83 + 0.12) - 2 * Math.sin(x / 31 + 0.2));
  pen.lineTo(width, line);
  pen.lineTo(0, line);
  pen.fill();
  lighthouse(pen, 176, line - 24);
  pen.fillStyle = pen.strokeStyle = '#3c2c54';
  for (const [x, tall, lean] of [
    [110, 150, -0.1],
    [246, 116, 0.1],
    [1276, 122, 0.1],
    [1344, 152, -0.08],
  ])
    palm(pen, x, line - 16, tall, lean);
  // The ground given to the gate is also the point given to resized, as with the station; change
  // them in pairs.
  resized(pen, [440, line - 12], 1.14, () => templeGate(pen, random, 440, line - 12));
  resized(pen, [1090, line - 14], 1.12, () => station(pen, 1090, line - 14));
  // The farther up the sand a boat lies, the smaller it is: 22 above the line has size 1, 27 has
  // 0.86.
  beachedBoat(pen, 622, line - 26, 0.92, 0x3c8cb4, 1);
  beachedBoat(pen, 742, line - 22, 1, 0xd8604c, 1);
  beachedBoat(pen, 880, line - 27, 0.86, 0x4ca088, -1);
}

globalThis.paintings = paintPlace('chennai', {
  sky: [0x1c60b4, 0x6c88d4, 0xff9ca0, 0xffc868, 0xffc868],
  haze: 0.2,
  crowd: { shade: 0x3c1c38, rim: 'rgba(255,228,190,0.65)' },
  boards: {
    colour: 0x4a1420,
    trim: '#e8e0d0',
    motif: (p) => {
      // No strokeStyle is set here, so the loops take the colour that p already carries.
      p.lineWidth = 4;
      for (const [x, turn] of [
        [-52, 0.6],
        [0, -0.6],
        [52, 0.6],
      ]) {
        p.beginPath();
        // Neighbours lean opposite ways, and each loop is about 58 across with centres 52 apart,
        // so they overlap like links.
        p.ellipse(x, 4, 32, 22, turn, 0, 2 * Math.PI);
        p.stroke();
      }
      p.fillStyle = '#d8a03a';
      for (const x of [-52, 0, 52]) fillDisc(p, x, 4, 7);
    },
  },
  floor: 0x7c4c48,
  city,
});
