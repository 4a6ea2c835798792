/** A golden afternoon in Bucharest: the palace that fills a hill, the round concert hall, fountains along the avenue. */
import { fillDisc } from '#paint/canvas';
import type { Random } from '#paint/seeds';
import { glow, type Pen } from '../scenery';
import { cloud, mist, paintPlace, type Scene } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';
import { gulls } from './overhead';

/**
 * The palace, hall, arch and tram use this light as it stands, while the flats and the church
 * spread it and add an `air` tint, 0.25 for the farther flats and 0.1 for the church.
 */
const day: Daylight = { from: 1, rim: 'rgba(255,255,236,0.95)' };

/**
 * Paints from back to front, so the order of the calls decides what covers what. Heights are taken
 * from `line` and move with it, but the x positions are fixed.
 */
function city({ pen, random, line }: Scene): void {
  glow(pen, 1380, line - 200, 420, 0xfff4dc, 0.6);
  for (const [x, up, wide] of [
    [110, 178, 330],
    [600, 206, 420],
    [960, 250, 380],
    [1400, 190, 300],
  ] as const)
    cloud(pen, random, [x, line - up], wide, [0xfffcf0, 0x94bcf0], 1);
  raise(pen, { ...day, air: 'rgba(160,140,210,0.25)' }, (mason) => {
    houses(mason, random, { ...blocksOfFlats, from: -20, to: 1560, foot: line - 16, tall: 62 });
  });
  mist(pen, line - 100, line, 0xffd490, 0.45);
  raise(pen, { ...day, air: 'rgba(120,110,190,0.1)' }, (mason) =>
    mason.at(830, line - 20, 1.1, () => brickChurch(mason)),
  );
  raise(pen, { from: 1, rim: 'rgba(240,255,150,0.7)' }, ({ pen: leaves }) => {
    for (let x = 520; x < 1560; x += 24 + 12 * random()) {
      // Leaves gaps for the church, the concert hall and the arch. The hall is 60 units to each
      // side at scale 1.24, about 74 pixels around 1090, which fits between 1006 and 1178. Move a
      // building and its gap must move too.
      if ((x > 776 && x < 884) || (x > 1006 && x < 1178) || (x > 1320 && x < 1432)) continue;
      linden(leaves, random, x, line - 14, 58 + 22 * random());
    }
  });
  raise(pen, day, (mason) => {
    mason.at(330, line - 24, 1.22, () => palace(mason));
    mason.at(1090, line - 24, 1.24, () => concertHall(mason));
    mason.at(1376, line - 26, 1.5, () => triumphalArch(mason));
  });
  for (let x = 590; x < 1000; x += 62) fountain(pen, x, line - 22, 44);
  raise(pen, day, (mason) => mason.at(466, line - 23, 1.1, () => tram(mason)));
  gulls(pen, 'rgba(255,255,255,0.85)', [
    [410, line - 158, 8],
    [434, line - 146, 10],
    [460, line - 160, 7],
    [700, line - 190, 13],
    [748, line - 204, 10],
  ]);
}

const blocksOfFlats = {
  walls: [0xf0b078, 0xe89878, 0xf8c880, 0xe8c8a0],
  roofs: [0xc8503c, 0xb84844, 0xa85058],
  pane: 'rgba(90,80,150,0.5)',
  lamp: 'rgba(160,200,240,0.7)',
  lit: 0.3,
};

const marble = 0xffd48c;
/**
 * Translucent, so the colour of the wall beneath still tints each opening.
 */
const recess = 'rgba(104,64,120,0.72)';

/** Two red cars with a stripe of cream. */
function tram(mason: Mason): void {
  for (const x of [-37, 37]) {
    mason.wall(x, 34, [3, 33], 0xe8282c);
    // The stripe goes over the finished car body and ends at 16, exactly where the windows begin.
    mason.wall(x, 34, [12, 16], 0xfff0d0);
    mason.windows([x - 33, x + 33], [16, 33], [5, 1], 'rgba(255,240,200,0.95)');
    mason.taper(x, 34, 30, [33, 38], 0xb81c2c);
  }
}

/** Water that falls back on both sides of its jet. */
function fountain(pen: Pen, x: number, foot: number, tall: number): void {
  pen.strokeStyle = 'rgba(196,226,250,0.42)';
  for (const [out, thick] of [
    [5, 3],
    [11, 2.4],
    [17, 1.6],
  ] as const)
    for (const side of [-out, out]) {
      pen.lineWidth = thick;
      pen.beginPath();
      pen.moveTo(x, foot);
      // The control points lie 1.2 times `tall` above the foot, but a curve of this kind reaches
      // only three quarters of that: a fountain of 44 rises 39.6 pixels.
      pen.bezierCurveTo(x + side * 0.2, foot - tall * 1.2, x + side * 0.9, foot - tall * 1.2, x + side, foot);
      pen.stroke();
    }
}

/** A round crown, lighter where the sun falls on its leaves. */
function linden(pen: Pen, random: Random, x: number, foot: number, tall: number): void {
  pen.fillStyle = '#5c4c40';
  pen.fillRect(x - 2, foot - tall * 0.5, 4, tall * 0.5);
  // Each lighter layer is smaller and moves right and up, so the darker one stays visible as a
  // shaded edge. For a tree of 60 the last layer sits 6 pixels to the right and 43.2 above the
  // foot.
  for (const [shift, size, colour] of [
    [0, 0.3, '#2c7c44'],
    [0.05, 0.22, '#48a03c'],
    [0.1, 0.13, '#a4d048'],
  ] as const) {
    pen.fillStyle = colour;
    for (let i = 0; i < 14; i++) {
      // Two draws for each disc make 84 for a tree. Changing the number of discs therefore shifts
      // the size and place of every linden after it.
      const angle = random() * 2 * Math.PI;
      const out = random() * size * tall * 0.75;
      fillDisc(
        pen,
        x + shift * tall + Math.cos(angle) * out,
        foot - tall * (0.62 + shift) + Math.sin(angle) * out,
        size * tall * 0.42,
      );
    }
  }
}

/** The flag of the country, on a pole that starts at `foot`. */
function flag(mason: Mason, x: number, foot: number, size: number): void {
  mason.wall(x, size * 0.05, [foot, foot + size * 1.7], 0x98908c);
  for (const [part, colour] of ['#1c3c94', '#f0c020', '#c82434'].entries()) {
    mason.pen.fillStyle = colour;
    // Stripes start half a `size` apart and are 0.3 wider than that, so no seam shows between
    // them. The cloth ends at 1.7 times `size`, level with the top of the pole.
    mason.pen.fillRect(x + (part * size) / 2, foot + size * 0.7, size / 2 + 0.3, size);
  }
}

/** Each storey stands back behind the one below, twelve in all. */
function palace(mason: Mason): void {
  mason.outline('M-250 -14L-196 6H196L250 -14z', [-250, 250], 0x5cac48);
  // The pale cornice covers the top 3 units of its wall and juts out 2 on each side, so it has to
  // follow the wall. Windows stop one unit beneath it.
  const tier = (half: number, from: number, to: number, columns: number) => {
    mason.wall(0, half, [from, to], marble);
    mason.windows([-half + 3, half - 3], [from + 1, to - 4], [columns, 1], recess, 1);
    mason.wall(0, half + 2, [to - 3, to], 0xfff4cc);
  };
  // Each tier starts at the height where the last one ended, and the flag stands on the final 100.
  // Column counts fall with the width, which keeps the spacing between about 8.4 and 9.6 units.
  tier(188, 0, 24, 44);
  tier(176, 24, 46, 40);
  tier(126, 46, 66, 27);
  tier(84, 66, 84, 17);
  tier(46, 84, 100, 9);
  // Towers stand at the ends of the lower three tiers and rise 4 or 5 units above them, as 50 over
  // 46. They start at the ground, in front of the tiers, so only their upper part gets windows.
  for (const [x, tall] of [
    [-168, 50],
    [168, 50],
    [-110, 71],
    [110, 71],
    [-68, 89],
    [68, 89],
  ] as const) {
    mason.wall(x, 17, [0, tall], 0xffe2a4);
    mason.windows([x - 15, x + 15], [tall - 21, tall - 5], [4, 1], recess, 1);
    mason.wall(x, 19, [tall - 3, tall], 0xfff4cc);
  }
  // the portal of great columns in the middle
  mason.wall(0, 52, [0, 46], 0xffe8b0);
  mason.windows([-48, 48], [2, 42], [9, 1], recess, 1);
  mason.wall(0, 55, [43, 48], 0xfffaea);
  flag(mason, 22, 100, 17);
}

/** A ribbed dome on a round hall, and the columns of a temple before it. */
function concertHall(mason: Mason): void {
  const { pen } = mason;
  const slate = 0x6c94b8;
  mason.drum(0, 58, [0, 44], marble);
  mason.windows([-56, 56], [10, 34], [14, 1], recess, 1);
  mason.drum(0, 60, [41, 46], 0xfff4cc);
  mason.drum(0, 46, [46, 60], marble);
  for (let x = -39; x <= 39; x += 13) {
    pen.fillStyle = recess;
    pen.beginPath();
    pen.arc(x, 53, 3.6, 0, 2 * Math.PI);
    pen.fill();
  }
  mason.drum(0, 48, [59, 62], 0xfff4cc);
  mason.dome(0, 46, [62, 98], slate);
  pen.strokeStyle = 'rgba(60,72,90,0.55)';
  pen.lineWidth = 1.3;
  // Ribs start at the foot of the dome, at 62, and all meet at its top, 98. The small drum drawn
  // next starts at 96 and hides the point where they join.
  for (const out of [-36, -22, -8, 8, 22, 36])
    pen.stroke(new Path2D(`M${out} 62C${out * 1.05} 82 ${out * 0.6} 96 0 98`));
  mason.drum(0, 8, [96, 105], 0xffe8bc);
  mason.dome(0, 8.5, [105, 113], slate);
  mason.wall(0, 0.8, [112, 121], 0xc8a85c);
  mason.wall(0, 33, [0, 42], 0xc08c8c);
  for (let x = -29; x <= 29; x += 11.6) mason.drum(x, 2.7, [2, 41], 0xfcf0dc);
  mason.wall(0, 35, [40, 46], 0xfff4cc);
  mason.taper(0, 37, 0, [46, 62], 0xffe2a4);
  // A smaller, darker triangle inside the pale one leaves a rim all round, which reads as the
  // frame of the pediment.
  mason.taper(0, 24, 0, [48, 58], 0xe8b888);
  mason.wall(0, 40, [-8, 2], 0xf0d8a8);
}

/** Small, of red brick, with a porch of arches and two drums under flat domes. */
function brickChurch(mason: Mason): void {
  const brick = 0xd85c40;
  const tin = 0x5c8cac;
  mason.wall(0, 46, [0, 40], brick);
  mason.windows([-44, 44], [3, 20], [7, 1], recess, 1);
  mason.windows([-44, 44], [23, 37], [9, 1], recess, 1);
  mason.wall(0, 48, [20, 22], 0xe0a890);
  mason.taper(0, 49, 42, [40, 50], tin);
  for (const [x, half, tall] of [
    [-27, 9, 72],
    [18, 14, 80],
  ] as const) {
    // The drum starts at 44, below the roof's top at 50, so no gap opens between them. The dome is
    // as high as `half`: the left one runs from 72 to 81, and its cross ends at 91.
    mason.drum(x, half, [44, tall], brick);
    mason.windows([x - half, x + half], [tall - 24, tall - 5], [4, 1], recess, 1);
    mason.drum(x, half + 2, [tall - 3, tall], 0xe0a890);
    mason.dome(x, half + 1, [tall, tall + half], tin);
    mason.wall(x, 0.8, [tall + half - 2, tall + half + 10], 0xd8b860);
    mason.wall(x, 3, [tall + half + 5, tall + half + 6.6], 0xd8b860);
  }
}

function triumphalArch(mason: Mason): void {
  mason.wall(0, 31, [0, 70], marble);
  mason.pen.fillStyle = '#8c98a0';
  mason.pen.beginPath();
  // Heights grow upwards here, so the last two radii, the lower corners on a plain canvas, round
  // the top of the passage. A radius of 12 on a width of 24 makes a full half circle.
  mason.pen.roundRect(-12, -4, 24, 46, [0, 0, 12, 12]);
  mason.pen.fill();
  for (const x of [-27, -16, 16, 27]) mason.drum(x, 2.6, [0, 50], 0xfcf0dc);
  // These panels sit midway between the columns at 16 and 27.
  for (const x of [-21.5, 21.5]) mason.windows([x - 5, x + 5], [10, 40], [1, 1], recess, 1);
  mason.wall(0, 34, [49, 54], 0xfff4cc);
  mason.windows([-28, 28], [55, 66], [5, 1], recess);
  mason.wall(0, 33, [68, 72], 0xfff4cc);
  flag(mason, 0, 72, 16);
}

// Stays at the end, because `city` reads constants declared below it, and they must be initialised
// before it can run.
globalThis.paintings = paintPlace('bucharest', {
  sky: [0x0c4cac, 0x1c80dc, 0x6cc0f0, 0xffd890, 0xffc070],
  haze: 0.6,
  crowd: { shade: 0x4c5060, rim: 'rgba(255,250,230,0.65)' },
  boards: {
    colour: 0x463a3a,
    trim: '#b8342a',
    motif: (p) => {
      for (const [x, colour] of [
        [-46, '#a02c26'],
        [0, '#8c7050'],
        [46, '#a02c26'],
      ] as const) {
        p.fillStyle = colour;
        p.fill(new Path2D(`M${x} -54L${x + 30} 0L${x} 54L${x - 30} 0z`));
        // The same colour as the board, so the inner diamond looks like a hole. Change both
        // together.
        p.fillStyle = '#463a3a';
        p.fill(new Path2D(`M${x} -22L${x + 12} 0L${x} 22L${x - 12} 0z`));
      }
    },
  },
  floor: 0x7c7264,
  city,
});
