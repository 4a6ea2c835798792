/** A teal dusk after rain: the tower of eight flared storeys, the red hotel under its golden roof, lanterns on their way up. */
import { fillDisc, radialGradient } from '#paint/canvas';
import type { Random } from '#paint/seeds';
import { glow, type Pen, width } from '../scenery';
import { flaredRoof } from './flaredRoofs';
import {
  blocks,
  cloud,
  floodlight,
  type Light,
  mist,
  paintPlace,
  ridge,
  type Scene,
  shaft,
  solid,
  spire,
  windows,
} from './kit';
import { type Daylight, houses, raise } from './oldTowns';
import { foliage, treeLine } from './woods';

const rim = 'rgba(255,226,170,0.85)';

/** Each of the eight segments is wider at its top than at its foot, as a stalk of bamboo. */
function flaredTower(pen: Pen, random: Random, x: number, line: number): void {
  const glass: Light = { lit: 0x8cffdc, shade: 0x0c7c8c, rim: 'rgba(255,250,214,0.95)', from: 1, halo: 0.7 };
  // The foot below `base` is 46 tall and eight segments of 17 stand on it, which puts `crown` at
  // line - 182.
  const [base, segment] = [line - 46, 17];
  const crown = base - 8 * segment;
  glow(pen, x, line - 130, 240, 0x40f0c0, 0.45);
  solid(
    pen,
    [x - 20, x + 20],
    glass,
    (p) => {
      shaft(p, x, line, 32, 46, 18);
      // A height of 16.2 in steps of 17 leaves a slit of 0.8 between segments. Each widens from
      // 15.5 to 23 on either side of `x`, and the next starts narrow again, which gives the
      // outline its steps.
      for (let i = 0; i < 8; i++) shaft(p, x, base - segment * i, 15.5, segment - 0.8, 23);
      shaft(p, x, crown, 11, 9, 13);
      shaft(p, x, crown - 9, 7, 8, 8.5);
      shaft(p, x, crown - 17, 4, 5, 4);
      spire(p, x, crown - 21, 2.2, 24);
    },
    (p) => {
      for (let i = 0; i < 8; i++) {
        const foot = base - segment * i;
        p.fillStyle = 'rgba(4,44,64,0.75)';
        p.fillRect(x - 25, foot - 2.2, 50, 2.8);
        p.fillStyle = 'rgba(4,60,80,0.45)';
        for (const up of [5.5, 8.5, 11.5]) p.fillRect(x - 25, foot - up, 50, 1.2);
        p.fillStyle = 'rgba(255,226,130,0.95)';
        // The gold band starts at foot - 16.2, exactly the segment's top edge, so the 0.8 here and
        // in the shaft's height must stay equal.
        p.fillRect(x - 25, foot - segment + 0.8, 50, 2.6);
        fillDisc(p, x, foot - segment + 6, 3.4);
      }
      p.fillStyle = 'rgba(4,52,70,0.3)';
      for (let at = -20; at <= 20; at += 5) p.fillRect(x + at - 0.7, crown, 1.4, 190);
      windows(p, random, [x - 28, line - 44, x + 28, line], {
        colours: [0xffe08c],
        share: 0.6,
        strength: 0.9,
        step: [5, 6],
        size: [2.8, 3],
      });
    },
  );
}

/** Tea houses one above the other, golden windows and strings of red lanterns. */
function teaHill({ pen, random, line }: Scene): void {
  const lamps: Daylight = { from: 1, rim: 'rgba(255,214,140,0.8)', halo: 0.45 };
  // The max keeps a negative number out of the fractional power, which would give NaN: at x = 300
  // the inner value is 1 - 1.049. The hill peaks at line - 138 for x = 90 and is level with `line`
  // from 295 on.
  const slope = (x: number) => line - 138 * Math.max(0, 1 - ((x - 90) / 205) ** 2) ** 0.8;
  raise(pen, lamps, (mason) => {
    mason.outline(
      `M-20 ${line}V${line - 120}C60 ${line - 160} 180 ${line - 130} 300 ${line}z`,
      [-20, 300],
      0x0c4450,
    );
    // Rows go from the top of the hill downward, so a lower row can cover the feet of the one
    // above. `down` is how far below the slope a row stands.
    for (const [down, from, to] of [
      [6, -30, 196],
      [46, -20, 226],
      [84, -34, 250],
      [120, -24, 268],
    ]) {
      // The min keeps a row from sinking below `line`. In the last row x = 90 gives line - 18,
      // while x = 250 would give about line + 55 and is held at `line`.
      const foot = (x: number) => Math.min(line, slope(x) + down);
      houses(mason, random, { ...wooden, from, to, foot, tall: 34 });
      for (let x = from + 8; x < to; x += 15) {
        const y = foot(x) - 18 + 3 * Math.sin(x / 9);
        mason.pen.fillStyle = '#ff4c34';
        mason.pen.beginPath();
        mason.pen.ellipse(x, y, 4.4, 5, 0, 0, 2 * Math.PI);
        mason.pen.fill();
        mason.pen.fillStyle = '#ffd06c';
        mason.pen.fillRect(x - 1.6, y + 4, 3.2, 2.4);
      }
    }
  });
}

/**
 * Declared below teaHill, which reads it only when called. It must be set before paintPlace
 * receives `city` at the end.
 */
const wooden = {
  walls: [0x8c3830, 0x7c3034, 0x98482c, 0x6c2c3c],
  roofs: [0x1c5c64, 0x184c5c, 0x246c68],
  pane: 'rgba(255,150,70,0.75)',
  lamp: 'rgba(255,226,130,0.98)',
  lit: 0.65,
};

/** A palace of red columns under two golden roofs. */
function grandHotel(pen: Pen, x: number, foot: number): void {
  const red: Light = { lit: 0xf0503c, shade: 0x8c1c38, rim, from: 1, halo: 0.35 };
  const gold: Light = { lit: 0xffc84c, shade: 0xb86420, rim: 'rgba(255,248,200,0.95)', from: 1, halo: 0.3 };
  const half = 88;
  solid(
    pen,
    [x - half, x + half],
    red,
    (p) => {
      p.fillRect(x - half - 12, foot - 12, 2 * half + 24, 12);
      p.fillRect(x - half, foot - 66, 2 * half, 60);
    },
    (p) => {
      const [bays, floors] = [15, 5];
      // With half = 88 a bay is 11.73 wide and its window 7.33; the 4.4 between windows leaves the
      // red wall showing as columns. The lowest row ends at foot - 14, just above the plinth's top
      // at foot - 12.
      const bay = (2 * half) / bays;
      for (let row = 0; row < floors; row++)
        for (let i = 0; i < bays; i++) {
          const [left, top] = [x - half + i * bay + 2.2, foot - 62 + row * 10.4];
          p.fillStyle = 'rgba(255,206,110,0.92)';
          p.fillRect(left, top, bay - 4.4, 6.4);
          p.fillStyle = 'rgba(110,20,40,0.6)';
          p.fillRect(left, top, bay - 4.4, 1.6);
        }
      p.fillStyle = 'rgba(255,240,206,0.9)';
      for (let row = 1; row <= floors; row++) p.fillRect(x - half, foot - 64 + row * 10.4, 2 * half, 1.3);
      floodlight(p, foot - 40, foot, 0xffb060, 0.4);
    },
  );
  // The two roofs and the storey between them depend on each other. The lower roof rises to foot -
  // 77, the storey fills foot - 86 to foot - 76, and the upper eaves at foot - 83 cover its head.
  // Moving one means moving the others.
  const lower = { x, eaves: foot - 62, half: half + 18, ridge: half - 12, tall: 15, lift: 8 };
  const upper = { x, eaves: foot - 83, half: half + 4, ridge: half * 0.56, tall: 30, lift: 9 };
  flaredRoof(pen, lower, gold, 'rgba(140,64,16,0.55)', 4.2);
  solid(
    pen,
    [x - half, x + half],
    red,
    (p) => p.fillRect(x - half + 14, foot - 86, 2 * half - 28, 10),
    (p) => {
      p.fillStyle = 'rgba(255,206,110,0.95)';
      for (let at = -half + 18; at < half - 20; at += 9) p.fillRect(x + at, foot - 84, 5, 5);
    },
  );
  flaredRoof(pen, upper, gold, 'rgba(140,64,16,0.55)', 4.2);
  solid(pen, [x - 50, x + 50], gold, (p) => {
    // half * 0.56 is the `ridge` of `upper`, so the cap and its finials must keep that factor to
    // end where the roof does.
    p.fillRect(x - half * 0.56 - 2, foot - 116, half * 1.12 + 4, 4);
    for (const side of [-1, 1]) spire(p, x + side * half * 0.56, foot - 113, 3.4, 10);
  });
}

/** A paper lantern, brightest above its flame. */
function skyLantern(pen: Pen, x: number, y: number, size: number, strength: number): void {
  // The glow gets its strength as an argument because globalAlpha is not yet set. The save and
  // restore below keep that alpha from reaching whatever is painted next.
  glow(pen, x, y, size * 3, 0xff9a3c, 0.4 * strength);
  pen.save();
  pen.globalAlpha = strength;
  // For size = 20 the bright core has radius 2 and sits 14 below the middle; the dark red is
  // reached on a circle of radius 28 around the middle.
  pen.fillStyle = radialGradient(
    pen,
    [x, y + size * 0.7, size * 0.1, x, y, size * 1.4],
    [
      [0, '#ffe29a'],
      [0.5, '#f89a44'],
      [1, '#b8442c'],
    ],
  );
  pen.beginPath();
  pen.moveTo(x - size * 0.52, y + size);
  pen.quadraticCurveTo(x - size * 1.05, y - size * 0.5, x - size * 0.5, y - size * 0.95);
  pen.quadraticCurveTo(x, y - size * 1.2, x + size * 0.5, y - size * 0.95);
  pen.quadraticCurveTo(x + size * 1.05, y - size * 0.5, x + size * 0.52, y + size);
  pen.fill();
  pen.restore();
}

const lanterns = [
  [214, 196, 17],
  [262, 238, 11],
  [150, 232, 12],
  [1262, 186, 20],
  [1330, 226, 14],
  [1216, 226, 11],
  [1420, 176, 16],
  [400, 262, 17],
  [480, 356, 24],
  [590, 272, 18],
  [692, 430, 30],
  [724, 302, 14],
  [846, 342, 22],
  [930, 248, 15],
  [1020, 392, 26],
  [1120, 292, 18],
  [420, 450, 14],
  [900, 480, 17],
] as const; // from the left, above the barrier, size

function city(scene: Scene): void {
  const { pen, random, line } = scene;
  glow(pen, 800, line - 10, 520, 0xff4c8c, 0.55);
  glow(pen, 1190, line - 40, 380, 0xffa050, 0.6);
  for (const [x, up, wide] of [
    [560, 214, 420],
    [1040, 262, 460],
    [820, 392, 520],
    [330, 366, 360],
  ] as const)
    cloud(pen, random, [x, line - up], wide, [0xff9c9c, 0x5c5ca8], 0.85);
  const slope = (lit: number, shade: number): Light => ({
    lit,
    shade,
    rim: 'rgba(255,214,170,0.2)',
    from: 1,
  });
  solid(pen, [0, width], slope(0x98648c, 0x2c6484), (p) => ridge(p, 41, line, line - 150, 84, 330));
  mist(pen, line - 140, line, 0xff9470, 0.5);
  // Cubing the sine keeps its sign but flattens the stretches between hill and dip. The crest
  // rises at most 107 above `line`, so the foliage band, which starts at line - 112, takes in the
  // highest point.
  const crest = (x: number) => line - 50 - 44 * Math.sin(x / 143) ** 3 - 13 * Math.sin(x / 51);
  solid(
    pen,
    [0, width],
    slope(0x1c7068, 0x083c50),
    (p) => {
      treeLine(p, random, [-10, width + 20], 6, crest);
      // Columns 5 wide at every fourth pixel overlap, so no seams show, and a height of 200
      // reaches below `line` even from the highest crest.
      for (let x = 0; x < width; x += 4) p.fillRect(x, crest(x), 5, 200);
    },
    (p) =>
      foliage(p, random, [0, line - 112, width, line - 30], {
        count: 1500,
        size: 2.4,
        light: 0x48b088,
        shadow: 0x04283c,
      }),
  );
  // Both rows of blocks share this span. The far one is up to 104 tall and the near one 62 at
  // most, so far roofs stay visible above it, veiled by the mist painted in between.
  const row = { from: -10, to: 1560, foot: line, wide: [22, 52] } as const;
  const panes = { colours: [0xffe08c, 0xffb050], share: 0.5, strength: 0.55 };
  blocks(pen, random, {
    ...row,
    tall: [40, 104],
    light: { lit: 0x4c6ca0, shade: 0x244478, rim: 'rgba(255,206,160,0.5)', from: 1 },
    panes,
  });
  mist(pen, line - 80, line, 0xff6c8c, 0.35);
  const near: Light = { lit: 0x185468, shade: 0x082c48, rim: 'rgba(255,206,160,0.5)', from: 1 };
  blocks(pen, random, { ...row, tall: [30, 62], light: near, panes });
  teaHill(scene);
  flaredTower(pen, random, 341, line);
  grandHotel(pen, 1160, line - 24);
  for (const [x, up, size] of lanterns) skyLantern(pen, x, line - up, size, size < 13 ? 0.75 : 0.95);
}

globalThis.paintings = paintPlace('taipei', {
  sky: [0x041c50, 0x086c90, 0x4c7cb4, 0xff7c94],
  crowd: { shade: 0x12302c, rim: 'rgba(255,232,170,0.65)' },
  boards: {
    colour: 0x1e4a3c,
    trim: '#d8e4cc',
    motif: (p) => {
      p.lineWidth = 8;
      p.beginPath();
      // After beginPath the first lineTo acts as a moveTo, so the spiral needs no start point. Its
      // radius grows from 5 to about 35 at turn = 10.
      for (let turn = 0; turn < 3.2 * Math.PI; turn += 0.2)
        p.lineTo((5 + 3 * turn) * Math.cos(turn), (5 + 3 * turn) * Math.sin(turn));
      p.stroke();
      p.beginPath();
      // From PI to 0 in the default clockwise direction the arc passes over the top, which makes a
      // hump and not a bowl.
      p.arc(-52, 24, 22, Math.PI, 0);
      p.stroke();
      p.beginPath();
      p.arc(54, 26, 18, Math.PI, 0);
      p.stroke();
    },
  },
  floor: 0x4a685c,
  quality: 0.72,
  city,
});
