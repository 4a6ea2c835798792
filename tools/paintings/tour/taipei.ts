/** A green dusk after rain: the tower of eight flared storeys, the white memorial hall, lanterns on their way up. */
import { fillDisc, radialGradient } from '#paint/canvas';
import type { Random } from '#paint/seeds';
import { glow, type Pen, width } from '../scenery';
import { flaredRoof, onRoof } from './flaredRoofs';
import {
  arch,
  blocks,
  type Light,
  mist,
  paintPlace,
  polygon,
  ridge,
  type Scene,
  shaft,
  solid,
  spire,
  stroke,
  windows,
} from './kit';
import { foliage, treeLine } from './woods';

const rim = 'rgba(255,240,200,0.85)';

/** Each of the eight segments is wider at its top than at its foot, as a stalk of bamboo. */
function flaredTower(pen: Pen, random: Random, x: number, line: number): void {
  const glass: Light = { lit: 0xe8fff0, shade: 0x28748a, rim, from: 1, halo: 0.5 };
  const [base, segment] = [line - 40, 10.4];
  solid(
    pen,
    [x - 17, x + 17],
    glass,
    (p) => {
      shaft(p, x, line, 23, 40, 14.5);
      for (let i = 0; i < 8; i++) shaft(p, x, base - segment * i, 12, segment - 0.4, 18);
      shaft(p, x, base - segment * 8, 8.5, 7, 10);
      shaft(p, x, base - segment * 8 - 7, 5.5, 6, 6.5);
      spire(p, x, base - segment * 8 - 12, 2, 16);
    },
    (p) => {
      for (let i = 0; i < 8; i++) {
        const foot = base - segment * i;
        p.fillStyle = 'rgba(8,44,56,0.6)';
        p.fillRect(x - 18, foot - 1.6, 36, 1.8);
        p.fillStyle = 'rgba(255,232,160,0.75)';
        p.fillRect(x - 18, foot - segment + 0.6, 36, 1.5);
        p.fillRect(x - 2.2, foot - segment + 2, 4.4, 2.6);
      }
      p.fillStyle = 'rgba(8,44,56,0.32)';
      for (let at = -20; at <= 20; at += 4) p.fillRect(x + at, line - 140, 1.1, 140);
      windows(p, random, [x - 20, line - 36, x + 20, line], {
        colours: [0xffe8a8],
        share: 0.35,
        strength: 0.6,
        step: [4, 5],
        size: [2, 2.4],
      });
    },
  );
}

/** White walls, a tall doorway, and a blue roof of eight sides in two steps. */
function memorialHall(pen: Pen, x: number, foot: number): void {
  const white: Light = { lit: 0xfffaec, shade: 0x7c94a4, rim: 'rgba(255,255,240,0.95)', from: 1, halo: 0.12 };
  const blue: Light = { lit: 0x4c86dc, shade: 0x14286c, rim, from: 1 };
  for (const [i, half] of [84, 74, 64].entries()) {
    solid(
      pen,
      [x - half, x + half],
      white,
      (p) => shaft(p, x, foot - 8 * i, half, 8, half - 3),
      (p) => {
        p.fillStyle = 'rgba(80,104,130,0.4)';
        p.fillRect(x - half, foot - 8 * i - 2, 2 * half, 2);
        for (let at = -half; at < half; at += 5)
          if (Math.abs(at) > 15) p.fillRect(x + at, foot - 8 * i - 7, 1, 4);
        for (let y = 1; y < 8; y += 2) p.fillRect(x - 13, foot - 8 * i - y, 26, 0.8);
      },
    );
  }
  const floor = foot - 24;
  solid(
    pen,
    [x - 46, x + 46],
    white,
    (p) => shaft(p, x, floor, 48, 40, 43),
    (p) => {
      p.fillStyle = 'rgba(90,110,140,0.3)';
      p.fillRect(x - 48, floor - 33, 96, 1.5);
      polygon(p, [x - 48, floor], [x - 43, floor - 40], [x - 36, floor - 40], [x - 38, floor]);
      p.fillStyle = '#26466c';
      arch(p, x, floor, 10, 31);
      p.fillStyle = 'rgba(255,206,120,0.9)';
      arch(p, x, floor, 7, 26);
    },
  );
  const lower = { x, eaves: floor - 37, half: 62, ridge: 37, tall: 15, lift: 7 };
  const upper = { x, eaves: floor - 55, half: 48, ridge: 2.5, tall: 40, lift: 7 };
  flaredRoof(pen, lower, blue, 'rgba(8,16,70,0.5)', 3.6);
  solid(pen, [x - 35, x + 35], { lit: 0xd05038, shade: 0x5c2038, rim, from: 1 }, (p) =>
    p.fillRect(x - 35, floor - 57, 70, 7),
  );
  flaredRoof(pen, upper, blue, 'rgba(8,16,70,0.5)', 3.4);
  pen.strokeStyle = 'rgba(190,220,255,0.75)';
  for (const roof of [lower, upper])
    for (const side of [-0.46, 0.46])
      stroke(pen, 1.6, ...[0, 0.25, 0.5, 0.75, 1].map((down) => onRoof(roof, side, down)));
  solid(pen, [x - 4, x + 4], { lit: 0xffd870, shade: 0xa86c28, rim, from: 1 }, (p) => {
    fillDisc(p, x, floor - 97, 3.8);
    spire(p, x, floor - 99, 1.6, 8);
  });
}

/** A paper lantern, brightest above its flame. */
function skyLantern(pen: Pen, x: number, y: number, size: number, strength: number): void {
  glow(pen, x, y, size * 3, 0xff9a3c, 0.4 * strength);
  pen.save();
  pen.globalAlpha = strength;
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
  [150, 190, 15],
  [252, 130, 20],
  [322, 210, 12],
  [196, 74, 9],
  [1264, 196, 18],
  [1346, 118, 13],
  [1400, 212, 22],
  [1216, 96, 9],
  [400, 232, 17],
  [520, 330, 24],
  [640, 246, 19],
  [742, 410, 30],
  [860, 300, 19],
  [960, 236, 14],
  [1048, 372, 25],
  [1130, 250, 16],
  [450, 440, 14],
  [930, 470, 17],
] as const; // from the left, above the barrier, size

function city({ pen, random, line }: Scene): void {
  glow(pen, 980, line - 60, 560, 0xffc880, 0.5);
  const slope = (lit: number, shade: number): Light => ({
    lit,
    shade,
    rim: 'rgba(250,255,214,0.35)',
    from: 1,
  });
  solid(pen, [0, width], slope(0x74a894, 0x3c7480), (p) => ridge(p, 41, line, line - 156, 84, 330));
  mist(pen, line - 150, line, 0xf0b884, 0.62);
  const crest = (x: number) => line - 62 - 34 * Math.sin(x / 143) ** 3 - 13 * Math.sin(x / 51);
  solid(
    pen,
    [0, width],
    slope(0x4c9474, 0x1c5458),
    (p) => {
      treeLine(p, random, [-10, width + 20], 6, crest);
      for (let x = 0; x < width; x += 4) p.fillRect(x, crest(x), 5, 200);
    },
    (p) =>
      foliage(p, random, [0, line - 112, width, line - 30], {
        count: 2200,
        size: 2.4,
        light: 0xa8d89c,
        shadow: 0x0c3c44,
      }),
  );
  mist(pen, line - 100, line, 0xd8a880, 0.42);
  const row = { from: -10, to: 1560, foot: line, wide: [22, 52] } as const;
  const panes = { colours: [0xffe0a0, 0xffc880], share: 0.35, strength: 0.5 };
  blocks(pen, random, {
    ...row,
    tall: [30, 66],
    light: { lit: 0x6c9c90, shade: 0x34666e, rim: 'rgba(255,246,210,0.4)', from: 1 },
    panes,
  });
  mist(pen, line - 70, line, 0x709c84, 0.4);
  const near: Light = { lit: 0x3c6c6c, shade: 0x17424c, rim: 'rgba(255,246,210,0.4)', from: 1 };
  blocks(pen, random, { ...row, to: 398, tall: [22, 44], light: near, panes });
  blocks(pen, random, { ...row, from: 450, tall: [22, 44], light: near, panes });
  glow(pen, 424, line - 90, 150, 0xffe8a8, 0.4);
  flaredTower(pen, random, 424, line);
  memorialHall(pen, 1112, line - 14);
  for (const [x, up, size] of lanterns) skyLantern(pen, x, line - up, size, size < 13 ? 0.75 : 0.95);
}

globalThis.paintings = paintPlace('taipei', {
  sky: [0x06284c, 0x0f6478, 0x58a494, 0xf4cc84],
  crowd: { shade: 0x12302c, rim: 'rgba(255,232,170,0.65)' },
  boards: {
    colour: 0x1e4a3c,
    trim: '#d8e4cc',
    motif: (p) => {
      p.lineWidth = 8;
      p.beginPath();
      for (let turn = 0; turn < 3.2 * Math.PI; turn += 0.2)
        p.lineTo((5 + 3 * turn) * Math.cos(turn), (5 + 3 * turn) * Math.sin(turn));
      p.stroke();
      p.beginPath();
      p.arc(-52, 24, 22, Math.PI, 0);
      p.stroke();
      p.beginPath();
      p.arc(54, 26, 18, Math.PI, 0);
      p.stroke();
    },
  },
  floor: 0x4a685c,
  city,
});
