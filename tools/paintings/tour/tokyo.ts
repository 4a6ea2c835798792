/** A clear spring day: the red and white lattice tower, the pagoda, blossom, and the white cone behind it all. */
import { fillDisc } from '#paint/canvas';
import { cssColour } from '#paint/colours';
import type { Random } from '#paint/seeds';
import { glow, type Pen } from '../scenery';
import { heapedCloud } from './cloudBanks';
import { flaredRoof } from './flaredRoofs';
import {
  blocks,
  type Light,
  mist,
  paintPlace,
  polygon,
  type Scene,
  shaft,
  solid,
  spire,
  stroke,
} from './kit';

const rim = 'rgba(255,255,255,0.85)';

function cone(pen: Pen, x: number, line: number): void {
  const [top, half] = [line - 178, 430];
  const slope = (t: number) => 20 + half * (0.35 * t + 0.65 * t ** 1.9); // from the crater's rim down
  const side = (p: Pen, to: -1 | 1) => {
    for (let i = 0; i <= 20; i++) {
      const t = to < 0 ? 1 - i / 20 : i / 20;
      p.lineTo(x + to * slope(t), top + t * 178);
    }
  };
  solid(
    pen,
    [x - 240, x + 240],
    { lit: 0x8cb0d4, shade: 0x5c7cb0, rim: 'rgba(255,255,255,0.6)', from: -1 },
    (p) => {
      p.beginPath();
      side(p, -1);
      p.lineTo(x - 6, top + 3);
      p.lineTo(x + 7, top + 2);
      side(p, 1);
      p.fill();
    },
    (p) => {
      const snow = [
        [-150, 66],
        [-92, 60],
        [-82, 84],
        [-62, 62],
        [-44, 96],
        [-28, 66],
        [-8, 104],
        [10, 64],
        [28, 92],
        [44, 62],
        [66, 88],
        [80, 58],
        [150, 66],
      ] as const;
      p.fillStyle = cssColour(0xeaf0f6);
      polygon(p, [x - 150, top - 10], ...snow.map(([at, down]) => [x + at, top + down] as const), [
        x + 150,
        top - 10,
      ]);
      p.fillStyle = 'rgba(110,140,196,0.5)';
      polygon(
        p,
        [x + 8, top - 6],
        [x + 4, top + 26],
        [x + 22, top + 50],
        [x + 14, top + 64],
        [x + 28, top + 92],
        [x + 44, top + 62],
        [x + 66, top + 88],
        [x + 80, top + 58],
        [x + 150, top + 66],
        [x + 60, top - 6],
      );
    },
  );
}

/** Four legs that meet, painted in red and white as aircraft need it. */
function latticeTower(pen: Pen, x: number, line: number): void {
  const tall = 138;
  const half = (t: number) => 1.6 + 33 * (1 - t) ** 2.3 + 2.4 * (1 - t);
  solid(
    pen,
    [x - 22, x + 22],
    { lit: 0xff6a3c, shade: 0xb02c28, rim: 'rgba(255,236,220,0.9)', from: -1 },
    (p) => {
      p.beginPath();
      for (let t = 0; t <= 1.001; t += 0.04) p.lineTo(x - half(t), line - t * tall);
      for (let t = 1; t >= -0.001; t -= 0.04) p.lineTo(x + half(t), line - t * tall);
      p.fill();
      p.fillRect(x - 0.9, line - tall - 12, 1.8, 14);
      p.globalCompositeOperation = 'destination-out';
      // The gaps between the braces: the sky shows through
      for (let t = 0.3; t < 0.72; t += 0.055) {
        const [low, high] = [half(t) - 2.6, half(t + 0.05) - 2.6];
        const [y, up] = [line - t * tall, line - (t + 0.05) * tall];
        if (t > 0.4 && t < 0.5) continue;
        polygon(p, [x - low, y - 1], [x - 0.9, y - 1], [x - high, up + 0.5]);
        polygon(p, [x + low, y - 1], [x + 0.9, y - 1], [x + high, up + 0.5]);
      }
      p.beginPath();
      p.ellipse(x, line - 10, 21, 29, 0, Math.PI, 0);
      p.lineTo(x + 25, line);
      p.lineTo(x - 25, line);
      p.fill();
      p.globalCompositeOperation = 'source-over';
    },
    (p) => {
      p.fillStyle = cssColour(0xfff4ea);
      for (const [from, to] of [
        [0.55, 0.62],
        [0.7, 0.76],
        [0.83, 0.88],
        [0.94, 0.98],
      ])
        p.fillRect(x - 20, line - to * tall, 40, (to - from) * tall);
    },
  );
  const deck: Light = { lit: 0xffffff, shade: 0x9ca8bc, rim, from: -1 };
  solid(
    pen,
    [x - 14, x + 14],
    deck,
    (p) => {
      p.fillRect(x - 13, line - 0.5 * tall, 26, 10);
      p.fillRect(x - 5.5, line - 0.79 * tall, 11, 5.5);
    },
    (p) => {
      p.fillStyle = 'rgba(50,80,120,0.7)';
      p.fillRect(x - 14, line - 0.5 * tall + 2, 28, 2.4);
      p.fillRect(x - 14, line - 0.5 * tall + 6, 28, 2.2);
      p.fillRect(x - 6, line - 0.79 * tall + 1.8, 12, 2);
    },
  );
}

function pagoda(pen: Pen, x: number, foot: number): void {
  const tiles: Light = { lit: 0x86a09c, shade: 0x2c404c, rim, from: -1 };
  const wood: Light = { lit: 0xe04a34, shade: 0x7c2030, rim: 'rgba(255,214,190,0.6)', from: -1 };
  for (let storey = 0; storey < 5; storey++) {
    const bottom = foot - 21 * storey;
    const half = 23 - 1.7 * storey;
    solid(
      pen,
      [x - half, x + half],
      wood,
      (p) => p.fillRect(x - half, bottom - 15, 2 * half, 15),
      (p) => {
        p.fillStyle = 'rgba(255,244,226,0.9)';
        for (const at of [-0.82, 0.3]) p.fillRect(x + at * half, bottom - 10, half * 0.52, 7);
        p.fillStyle = 'rgba(60,24,30,0.75)';
        p.fillRect(x - half * 0.2, bottom - 10.5, half * 0.4, 10);
        p.fillStyle = 'rgba(50,20,34,0.55)';
        p.fillRect(x - half, bottom - 15, 2 * half, 4);
      },
    );
    solid(pen, [x - half, x + half], wood, (p) => p.fillRect(x - half - 4, bottom - 2.4, 2 * half + 8, 2.4));
    const top = storey === 4;
    flaredRoof(
      pen,
      {
        x,
        eaves: bottom - 12.5,
        half: 45 - 2.6 * storey,
        ridge: top ? 3 : half - 1,
        tall: top ? 15 : 9.5,
        lift: 5,
      },
      tiles,
      'rgba(20,34,44,0.5)',
      3.6,
    );
  }
  solid(pen, [x - 3, x + 3], { lit: 0xe8c070, shade: 0x8c6438, rim, from: -1 }, (p) => {
    p.fillRect(x - 0.9, foot - 137, 1.8, 27);
    for (let ring = 0; ring < 6; ring++)
      p.fillRect(x - 3.4 + 0.3 * ring, foot - 114 - 3 * ring, 6.8 - 0.6 * ring, 1.4);
    fillDisc(p, x, foot - 137, 1.8);
  });
}

/** Slim, white, with two rings near its head. */
function broadcastTower(pen: Pen, x: number, line: number): void {
  solid(
    pen,
    [x - 12, x + 12],
    { lit: 0xf2f8ff, shade: 0x88a4c4, rim, from: -1 },
    (p) => {
      shaft(p, x, line, 15, 100, 7.5);
      shaft(p, x, line - 100, 7.5, 66, 5.5);
      shaft(p, x, line - 132, 6, 9, 12);
      shaft(p, x, line - 158, 5, 6, 8.5);
      shaft(p, x, line - 164, 3, 26, 1.6);
      spire(p, x, line - 190, 1.6, 26);
    },
    (p) => {
      p.strokeStyle = 'rgba(80,110,150,0.45)';
      for (let y = 0; y < 130; y += 9) {
        stroke(p, 0.9, [x - 16, line - y], [x + 16, line - y - 15]);
        stroke(p, 0.9, [x + 16, line - y], [x - 16, line - y - 15]);
      }
    },
  );
}

/** Clouds of petals about a dark trunk: from the middle, above the foot, radius; all as shares of the height. */
const crown = [
  [-0.5, 0.46, 0.15],
  [0.5, 0.47, 0.15],
  [-0.14, 0.5, 0.17],
  [0.2, 0.5, 0.16],
  [-0.32, 0.62, 0.18],
  [0.33, 0.64, 0.18],
  [0, 0.74, 0.22],
] as const;

function cherryTree(pen: Pen, random: Random, x: number, foot: number, tall: number): void {
  pen.strokeStyle = cssColour(0x5c404c);
  for (const lean of [-0.4, 0, 0.38]) {
    pen.lineWidth = tall * 0.06;
    pen.beginPath();
    pen.moveTo(x, foot);
    pen.quadraticCurveTo(x, foot - tall * 0.3, x + lean * tall, foot - tall * 0.56);
    pen.stroke();
  }
  const petals = (colour: number, count: number, spread: number, shift: number, size: number) => {
    pen.fillStyle = cssColour(colour);
    for (const [out, up, radius] of crown)
      for (let i = 0; i < count; i++) {
        const [angle, far] = [2 * Math.PI * random(), Math.sqrt(random()) * spread * radius * tall];
        const [px, py] = [
          x + out * tall + Math.cos(angle) * far,
          foot - up * tall + Math.sin(angle) * far * 0.8,
        ];
        fillDisc(pen, px - shift * tall, py - shift * tall, size * radius * tall * (0.8 + 0.5 * random()));
      }
  };
  petals(0xcc8ca6, 14, 1, 0, 0.28);
  petals(0xeaa8bc, 14, 0.95, 0.02, 0.2);
  petals(0xfad0d8, 11, 0.8, 0.05, 0.13);
}

function city({ pen, random, line }: Scene): void {
  glow(pen, 260, line - 260, 480, 0xfff8e8, 0.25);
  const cloud: Light = { lit: 0xf0f0ee, shade: 0x9cbcdc, rim: 'rgba(255,255,255,0.7)', from: -1 };
  for (const [x, up, half] of [
    [1010, 330, 130],
    [560, 290, 90],
    [1320, 290, 70],
  ])
    heapedCloud(pen, random, { x, foot: line - up, half, light: cloud, air: 0x84b4d8 });
  cone(pen, 770, line);
  mist(pen, line - 110, line - 10, 0xc4d0e4, 0.85);
  const row = { from: -10, to: 1560, foot: line, wide: [20, 48] } as const;
  const panes = { colours: [0x54749c], share: 0.6, strength: 0.22, step: [9, 9], size: [5, 3] } as const;
  blocks(pen, random, {
    ...row,
    tall: [36, 84],
    light: { lit: 0xc4d2e2, shade: 0x98acc8, rim: 'rgba(255,255,255,0.5)', from: -1 },
    panes,
  });
  broadcastTower(pen, 1298, line);
  mist(pen, line - 90, line, 0xc4d0e4, 0.5);
  blocks(pen, random, {
    ...row,
    tall: [22, 44],
    light: { lit: 0xb8c0cc, shade: 0x7488a8, rim: 'rgba(255,255,255,0.6)', from: -1 },
    panes,
  });
  latticeTower(pen, 424, line - 6);
  for (const [x, tall] of [
    [56, 92],
    [190, 108],
    [310, 70],
    [566, 60],
    [656, 66],
    [940, 66],
    [1226, 72],
    [1376, 110],
  ])
    cherryTree(pen, random, x, line - 6, tall);
  pagoda(pen, 1112, line - 13);
}

globalThis.paintings = paintPlace('tokyo', {
  sky: [0x2c6cb4, 0x5c98cc, 0x94c0e0, 0xc4d8ec],
  haze: 0.3,
  crowd: { shade: 0x2c3c60, rim: 'rgba(255,255,255,0.6)' },
  boards: {
    colour: 0x1a2350,
    trim: '#e4e0d4',
    motif: (p) => {
      p.lineWidth = 15;
      for (const y of [-26, 22]) {
        p.beginPath();
        for (let x = -80; x <= 80; x += 8) p.lineTo(x, y + 13 * Math.sin(x / 25.5));
        p.stroke();
      }
    },
  },
  floor: 0x8090a8,
  city,
});
