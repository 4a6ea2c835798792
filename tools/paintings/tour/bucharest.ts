/** Bucharest by day: the palace that fills a hill, the round concert hall, lindens along the avenue. */
import { fillDisc } from '#paint/canvas';
import { black } from '#paint/colours';
import type { Random } from '#paint/seeds';
import { glow, type Pen } from '../scenery';
import { cloud, mist, paintPlace, type Scene, stroke } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';

const day: Daylight = { from: 1, rim: 'rgba(255,252,240,0.75)' };

function city({ pen, random, line }: Scene): void {
  glow(pen, 1330, line - 260, 420, 0xfff4d0, 0.3);
  for (const [x, up, wide] of [
    [660, 300, 460],
    [1150, 214, 420],
    [90, 196, 300],
    [600, 170, 330],
  ] as const)
    cloud(pen, random, [x, line - up], wide, [0xecdcc4, 0x9cb8c8], 0.9);
  raise(pen, { ...day, air: 'rgba(120,140,168,0.4)' }, (mason) => {
    houses(mason, random, { ...blocksOfFlats, from: -20, to: 1560, foot: line - 16, tall: 58 });
  });
  mist(pen, line - 90, line, 0xd8b890, 0.3);
  raise(pen, day, (mason) => {
    mason.at(352, line - 24, 1.12, () => palace(mason));
    mason.at(1112, line - 24, 1.08, () => concertHall(mason));
    mason.at(1322, line - 28, 1.1, () => triumphalArch(mason));
  });
  raise(pen, { ...day, air: 'rgba(110,120,140,0.25)' }, (mason) =>
    mason.at(800, line - 20, 1.16, () => brickChurch(mason)),
  );
  raise(pen, { from: 1, rim: 'rgba(226,240,170,0.5)' }, ({ pen: leaves }) => {
    for (let x = 572; x < 1560; x += 22 + 12 * random()) {
      if ((x > 736 && x < 864) || (x > 1030 && x < 1194) || (x > 1270 && x < 1376)) continue;
      linden(leaves, random, x, line - 10, 52 + 20 * random());
    }
  });
  tramWires(pen, line);
}

const blocksOfFlats = {
  walls: [0xc89c74, 0xb88c78, 0xd4ac80, 0xb0a090],
  roofs: [0x984c3c, 0x84504c, 0x74545c],
  pane: 'rgba(90,100,120,0.5)',
  lamp: 'rgba(120,140,160,0.6)',
  lit: 0.3,
};

const marble = 0xe4c898;
const recess = 'rgba(84,60,76,0.7)';

/** A round crown, lighter where the sun falls on its leaves. */
function linden(pen: Pen, random: Random, x: number, foot: number, tall: number): void {
  pen.fillStyle = '#5c4c40';
  pen.fillRect(x - 2, foot - tall * 0.5, 4, tall * 0.5);
  for (const [shift, size, colour] of [
    [0, 0.3, '#3c6840'],
    [0.05, 0.22, '#4c7c46'],
    [0.1, 0.13, '#6c9850'],
  ] as const) {
    pen.fillStyle = colour;
    for (let i = 0; i < 14; i++) {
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
    mason.pen.fillRect(x + (part * size) / 2, foot + size * 0.7, size / 2 + 0.3, size);
  }
}

/** Each storey stands back behind the one below, twelve in all. */
function palace(mason: Mason): void {
  mason.outline('M-250 -14L-196 6H196L250 -14z', [-250, 250], 0x7c9c64);
  const tier = (half: number, from: number, to: number, columns: number) => {
    mason.wall(0, half, [from, to], marble);
    mason.windows([-half + 3, half - 3], [from + 1, to - 4], [columns, 1], recess, 1);
    mason.wall(0, half + 2, [to - 3, to], 0xfcf4e0);
  };
  tier(188, 0, 24, 44);
  tier(176, 24, 46, 40);
  tier(126, 46, 66, 27);
  tier(84, 66, 84, 17);
  tier(46, 84, 100, 9);
  for (const [x, tall] of [
    [-168, 50],
    [168, 50],
    [-110, 71],
    [110, 71],
    [-68, 89],
    [68, 89],
  ] as const) {
    mason.wall(x, 17, [0, tall], 0xf4e8d0);
    mason.windows([x - 15, x + 15], [tall - 21, tall - 5], [4, 1], recess, 1);
    mason.wall(x, 19, [tall - 3, tall], 0xfcf4e0);
  }
  // the portal of great columns in the middle
  mason.wall(0, 52, [0, 46], 0xf8ecd4);
  mason.windows([-48, 48], [2, 42], [9, 1], recess, 1);
  mason.wall(0, 55, [43, 48], 0xfffaea);
  flag(mason, 0, 100, 14);
}

/** A ribbed dome on a round hall, and the columns of a temple before it. */
function concertHall(mason: Mason): void {
  const { pen } = mason;
  const slate = 0x7c8c94;
  mason.drum(0, 58, [0, 44], marble);
  mason.windows([-56, 56], [10, 34], [14, 1], recess, 1);
  mason.drum(0, 60, [41, 46], 0xfcf4e0);
  mason.drum(0, 46, [46, 60], marble);
  for (let x = -39; x <= 39; x += 13) {
    pen.fillStyle = recess;
    pen.beginPath();
    pen.arc(x, 53, 3.6, 0, 2 * Math.PI);
    pen.fill();
  }
  mason.drum(0, 48, [59, 62], 0xfcf4e0);
  mason.dome(0, 46, [62, 98], slate);
  pen.strokeStyle = 'rgba(60,72,90,0.55)';
  pen.lineWidth = 1.3;
  for (const out of [-36, -22, -8, 8, 22, 36])
    pen.stroke(new Path2D(`M${out} 62C${out * 1.05} 82 ${out * 0.6} 96 0 98`));
  mason.drum(0, 8, [96, 105], 0xe0d4c0);
  mason.dome(0, 8.5, [105, 113], slate);
  mason.wall(0, 0.8, [112, 121], 0xc8a85c);
  mason.wall(0, 33, [0, 42], 0xc0b0a0);
  for (let x = -29; x <= 29; x += 11.6) mason.drum(x, 2.7, [2, 41], 0xfcf0dc);
  mason.wall(0, 35, [40, 46], 0xfcf4e0);
  mason.taper(0, 37, 0, [46, 62], 0xf4e8d0);
  mason.taper(0, 24, 0, [48, 58], 0xc8b8a4);
  mason.wall(0, 40, [-8, 2], 0xd8ccb8);
}

/** Small, of red brick, with a porch of arches and two drums under flat domes. */
function brickChurch(mason: Mason): void {
  const brick = 0xb4604c;
  const tin = 0x7c8c94;
  mason.wall(0, 46, [0, 40], brick);
  mason.windows([-44, 44], [3, 20], [7, 1], recess, 1);
  mason.windows([-44, 44], [23, 37], [9, 1], recess, 1);
  mason.wall(0, 48, [20, 22], 0xe0a890);
  mason.taper(0, 49, 42, [40, 50], tin);
  for (const [x, half, tall] of [
    [-27, 9, 72],
    [18, 14, 80],
  ] as const) {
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
  mason.pen.roundRect(-12, -4, 24, 46, [0, 0, 12, 12]);
  mason.pen.fill();
  for (const x of [-27, -16, 16, 27]) mason.drum(x, 2.6, [0, 50], 0xfcf0dc);
  for (const x of [-21.5, 21.5]) mason.windows([x - 5, x + 5], [10, 40], [1, 1], recess, 1);
  mason.wall(0, 34, [49, 54], 0xfcf4e0);
  mason.windows([-28, 28], [55, 66], [5, 1], recess);
  mason.wall(0, 33, [68, 72], 0xfcf4e0);
  flag(mason, 0, 72, 16);
}

function tramWires(pen: Pen, line: number): void {
  pen.strokeStyle = black(0.4);
  for (const [from, to] of [
    [-60, 118],
    [1246, 1424],
    [1424, 1600],
  ] as const)
    for (const up of [150, 142]) {
      pen.lineWidth = 1.2;
      pen.stroke(new Path2D(`M${from} ${line - up}Q${(from + to) / 2} ${line - up + 12} ${to} ${line - up}`));
    }
  for (const x of [118, 1246, 1424]) stroke(pen, 3, [x, line - 10], [x, line - 158]);
}

globalThis.paintings = paintPlace('bucharest', {
  sky: [0x1c5490, 0x3c80b8, 0x78a8c4, 0xd8b890],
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
        p.fillStyle = '#463a3a';
        p.fill(new Path2D(`M${x} -22L${x + 12} 0L${x} 22L${x - 12} 0z`));
      }
    },
  },
  floor: 0x7c7264,
  city,
});
