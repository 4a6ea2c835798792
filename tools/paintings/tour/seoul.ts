/** A violet dusk under granite peaks: the tower on its wooded hill, the old city gate, roofs of dark tiles. */
import { fillDisc } from '#paint/canvas';
import { cssColour, cssFaded } from '#paint/colours';
import type { Random } from '#paint/seeds';
import { glow, type Pen, width } from '../scenery';
import { barredCloud } from './cloudBanks';
import { flaredRoof } from './flaredRoofs';
import {
  arch,
  blocks,
  hill,
  type Light,
  mist,
  paintPlace,
  polygon,
  type Scene,
  shaft,
  solid,
  stroke,
  windows,
} from './kit';
import { foliage, treeLine } from './woods';

/**
 * Paints an evening skyline from back to front: city takes the Scene and lays down glow, clouds
 * and a pale disc, then the granite, far blocks, towers, houses and the gate, with mist between
 * the layers to set the earlier ones back. Heights are taken upward from line, so a smaller y is
 * higher. One pen and one random source pass through the parts, so their order decides both what
 * hides what and which random numbers a part gets. At the end paintPlace receives city as a
 * callback together with the colours.
 */
const rim = 'rgba(255,226,214,0.75)';
const slate: Light = { lit: 0x7c8ca4, shade: 0x262c4c, rim, from: -1 };

/** Summits of bare granite: middle, height above the barrier, half width. */
const summits = [
  [70, 104, 100],
  [196, 134, 84],
  [262, 108, 66],
  [520, 116, 90],
  [606, 142, 62],
  [672, 172, 52],
  [742, 202, 64],
  [800, 176, 46],
  [868, 190, 58],
  [944, 140, 70],
  [1036, 112, 80],
  [1208, 118, 90],
  [1372, 146, 88],
  [1462, 122, 80],
] as const;

/** Steep domes on long wooded slopes. */
function granite(pen: Pen, random: Random, line: number): void {
  const rock: Light = { lit: 0xe8bcc0, shade: 0x8c78ac, rim: 'rgba(255,236,226,0.8)', from: -1 };
  const crest = (x: number) => {
    let tall = 70 + 46 * Math.exp(-(((x - 760) / 210) ** 2)) + 24 * Math.exp(-(((x - 200) / 130) ** 2));
    for (const [middle, top, half] of summits) {
      const out = Math.abs(x - middle) / half;
      // A dome has its full height at the middle and 38 percent of it left at its half width. The
      // tallest, 202, is down to about 77 there, already below the ridge of some 110 around it, so
      // the maximum joins the two without a step. Where domes overlap, the higher one shows.
      if (out < 1) tall = Math.max(tall, top * (1 - 0.62 * out ** 1.7));
    }
    return line - tall - 2.4 * Math.sin(x / 5.3) - 1.8 * Math.sin(x / 2.9 + 1);
  };
  solid(
    pen,
    [0, width],
    rock,
    (p) => {
      p.beginPath();
      p.moveTo(0, line);
      for (let x = 0; x <= width; x += 3) p.lineTo(x, crest(x));
      p.lineTo(width, line);
      p.fill();
    },
    (p) => {
      for (const [x, , half] of summits) {
        // The side away from the sun, its edge broken by ledges
        const top = crest(x);
        p.fillStyle = 'rgba(84,66,130,0.42)';
        p.beginPath();
        p.moveTo(x, top - 6);
        let edge = x;
        // The ragged edge goes down in steps of 9. With random() between 0 and 1, subtracting 0.36
        // instead of 0.5 makes it drift to the right: for a half width of 64 a step adds about 2
        // on average, some 45 over the whole of the 202 high dome.
        for (let y = top; y < line; y += 9) {
          edge += (random() - 0.36) * half * 0.22;
          p.lineTo(edge, y);
          p.lineTo(edge + 2, y + 4);
        }
        p.lineTo(x + half * 1.1, line);
        p.lineTo(x + half * 0.86, top + half * 0.9);
        p.lineTo(x + half * 0.5, top - 6);
        p.fill();
        p.strokeStyle = 'rgba(84,66,130,0.22)';
        for (let crack = 0; crack < 5; crack++) {
          const [px, py] = [x - half * 0.7 * random(), top + 12 + 30 * random()];
          stroke(
            p,
            1.4,
            [px, py],
            [px - 4 * random(), py + 12],
            [px - 9 * random(), py + 24 + 20 * random()],
          );
        }
      }
    },
  );
}

function hillTower(pen: Pen, random: Random, x: number, line: number): void {
  const top = line - 72;
  const wood: Light = { lit: 0x5c7c74, shade: 0x1e2e4c, rim: 'rgba(214,240,214,0.35)', from: -1 };
  solid(
    pen,
    [x - 170, x + 150],
    wood,
    (p) => {
      // Half a cosine wave: line - 63 at the middle, line - 30 at 95 to either side, line + 3 at
      // 190. The cap of 1 keeps the cosine from rising again farther out. Trees and ground both
      // take their heights from it, so they have to change together.
      const crest = (px: number) =>
        top + 9 + (66 * (1 - Math.cos(Math.min(1, Math.abs(px - x) / 190) * Math.PI))) / 2;
      treeLine(p, random, [x - 190, x + 190], 6, crest);
      hill(
        p,
        line,
        [x - 190, crest(x - 190)],
        [x - 95, crest(x - 95) - 4],
        [x, top + 4],
        [x + 95, crest(x + 95) - 4],
        [x + 190, crest(x + 190)],
      );
    },
    (p) => {
      foliage(p, random, [x - 190, top, x + 190, line - 20], {
        count: 420,
        size: 4,
        light: 0x9cc89c,
        shadow: 0x0e1632,
      });
    },
  );
  const white: Light = { lit: 0xfff2ea, shade: 0x7a78a4, rim: 'rgba(255,255,255,0.9)', from: -1, halo: 0.35 };
  solid(pen, [x - 6, x + 6], white, (p) => shaft(p, x, top + 12, 5.4, 46, 4));
  solid(
    pen,
    [x - 15, x + 15],
    { ...white, lit: 0xe8f0ff, shade: 0x4c5a94 },
    (p) => {
      shaft(p, x, top - 28, 7, 4, 14);
      p.fillRect(x - 14, top - 39, 28, 7.5);
      shaft(p, x, top - 38, 12, 4, 12);
      p.fillRect(x - 9, top - 47, 18, 6);
      shaft(p, x, top - 46, 6, 6, 3.5);
    },
    (p) => {
      p.fillStyle = 'rgba(40,210,220,0.75)';
      p.fillRect(x - 15, top - 37, 30, 3);
      p.fillStyle = 'rgba(30,40,90,0.6)';
      p.fillRect(x - 15, top - 32.5, 30, 1.4);
      p.fillRect(x - 10, top - 45, 20, 1.6);
    },
  );
  // Six bands, 4.8 high but 4.6 apart, so neighbours overlap by 0.2 and no seam shows. The half
  // width shrinks from 2 to 0.7 on the way up.
  for (let i = 0; i < 6; i++) {
    pen.fillStyle = i % 2 === 0 ? '#e8503c' : '#fff0e6';
    const half = 2 - 0.26 * i;
    pen.fillRect(x - half, top - 57 - 4.6 * i, 2 * half, 4.8);
  }
}

/** A gate of hewn stone, and on it a hall of painted wood with two roofs. */
function cityGate(pen: Pen, x: number, foot: number): void {
  const stone: Light = { lit: 0xe6cfc0, shade: 0x6c6284, rim, from: -1 };
  solid(
    pen,
    [x - 84, x + 84],
    stone,
    (p) => shaft(p, x, foot, 88, 50, 80),
    (p) => {
      p.strokeStyle = 'rgba(70,56,90,0.4)';
      for (let row = 0; row < 6; row++) {
        const y = foot - 48 + 8.4 * row;
        stroke(p, 1, [x - 90, y], [x + 90, y]);
        // Odd rows start 8 later, half of a 16 wide block, so that the upright joints of
        // neighbouring rows do not line up.
        for (let at = -90 + 8 * (row % 2); at < 90; at += 16) stroke(p, 1, [x + at, y], [x + at, y + 8.4]);
      }
      p.fillStyle = '#a89494';
      arch(p, x, foot, 18, 42);
      p.fillStyle = '#1c1830';
      arch(p, x, foot, 14.5, 38);
    },
  );
  // One storey, from bottom up to bottom - tall. The storeys and roofs are stacked with small
  // overlaps and must be painted upward: the first storey ends at foot - 68 behind eaves at foot -
  // 64, the second runs from foot - 78 to foot - 91 behind eaves at foot - 87. Raising one means
  // raising all that lies above it.
  const painted = (half: number, bottom: number, tall: number, bays: number) =>
    solid(
      pen,
      [x - half, x + half],
      { lit: 0xc8483c, shade: 0x5a2038, rim: 'rgba(255,190,160,0.4)', from: -1 },
      (p) => p.fillRect(x - half, bottom - tall, 2 * half, tall),
      (p) => {
        // With half 58 and 7 bays a bay is about 16.6 wide. The lit panel leaves 2.4 free at
        // either side, and what stays uncovered between two panels is a red post of 4.8.
        const bay = (2 * half) / bays;
        for (let i = 0; i < bays; i++) {
          p.fillStyle = 'rgba(255,196,110,0.8)';
          p.fillRect(x - half + i * bay + 2.4, bottom - tall, bay - 4.8, tall - 2.5);
          p.fillStyle = 'rgba(90,40,50,0.5)';
          p.fillRect(x - half + (i + 0.5) * bay - 0.6, bottom - tall, 1.2, tall - 2.5);
        }
        p.fillStyle = '#2f9c86';
        p.fillRect(x - half, bottom - tall, 2 * half, tall * 0.4);
        // The step has to stay odd: at runs 0, 5, 10 and so on, and its parity picks the colour.
        for (let at = 0; at < 2 * half; at += 5) {
          p.fillStyle = at % 2 === 0 ? '#e0b02a' : '#2a6ab0';
          p.fillRect(x - half + at, bottom - tall + tall * 0.14, 2.6, tall * 0.16);
        }
      },
    );
  painted(58, foot - 49, 19, 7);
  flaredRoof(
    pen,
    { x, eaves: foot - 64, half: 82, ridge: 54, tall: 15, lift: 8 },
    slate,
    'rgba(16,18,44,0.55)',
    4,
  );
  painted(50, foot - 78, 13, 7);
  flaredRoof(
    pen,
    { x, eaves: foot - 87, half: 76, ridge: 38, tall: 27, lift: 10 },
    slate,
    'rgba(16,18,44,0.55)',
    4,
  );
  solid(pen, [x - 42, x + 42], { ...slate, lit: 0xdcdce8, shade: 0x6c7090 }, (p) => {
    p.fillRect(x - 39, foot - 117, 78, 4);
    for (const side of [-1, 1])
      polygon(p, [x + side * 33, foot - 114], [x + side * 41, foot - 113], [x + side * 42, foot - 121]);
  });
}

/** Narrows in one long curve and ends in two horns. */
function taperingTower(pen: Pen, random: Random, x: number, line: number): void {
  // Half width at the share t of the height: 23.5 at the foot, still about 20 halfway up and about
  // 9 at 0.9, so the narrowing falls mostly in the upper half.
  const half = (t: number) => 21 * (1 - t ** 2.4) ** 0.8 + 2.5;
  const tall = 214;
  solid(
    pen,
    [x - 21, x + 21],
    { lit: 0xd8d4ee, shade: 0x4c4c88, rim, from: -1, halo: 0.2 },
    (p) => {
      p.beginPath();
      for (let t = 0; t <= 1.001; t += 0.05) p.lineTo(x - half(t), line - tall * t);
      p.lineTo(x - 0.8, line - tall * 0.9);
      for (let t = 0.98; t >= 0; t -= 0.05) p.lineTo(x + half(t), line - tall * t);
      p.fill();
    },
    (p) => {
      windows(p, random, [x - 20, line - 190, x + 20, line], {
        colours: [0xffe0b0, 0xd0e8ff],
        share: 0.4,
        strength: 0.5,
        step: [5, 5],
        size: [2.6, 2],
      });
      p.fillStyle = 'rgba(50,46,110,0.5)';
      polygon(p, [x - 1, line - 196], [x + 1, line - 196], [x + 2.6, line], [x - 2.6, line]);
    },
  );
}

/** Courtyard houses: white walls, lattice windows, one roof beside the other. */
function courtyardHouses(
  pen: Pen,
  random: Random,
  foot: number,
  from: number,
  to: number,
  size: number,
): void {
  // A roof is 2 * size wide and the step is 1.7 to 2.2 times size, so some neighbours overlap, the
  // later over the earlier, and others leave a gap. Size 36 gives steps of 61 to 79 against roofs
  // of 72.
  for (let x = from; x < to; x += size * (1.7 + 0.5 * random())) {
    const top = foot - size * (0.5 + 0.3 * random());
    pen.fillStyle = cssColour(0x8c7c94);
    // The wall is 60 high whatever top came out as. At size 40 top lies 20 to 32 above foot, so
    // the wall runs on 28 to 40 below it and no house is left floating.
    pen.fillRect(x - size * 0.74, top, size * 1.48, 60);
    for (let at = -0.6; at < 0.6; at += 0.3) {
      pen.fillStyle = random() < 0.6 ? cssFaded(0xffc47c, 0.55) : 'rgba(40,30,60,0.6)';
      pen.fillRect(x + at * size, top + 2, size * 0.2, 9);
    }
    flaredRoof(
      pen,
      { x, eaves: top + 2, half: size, ridge: size * 0.66, tall: size * 0.36, lift: size * 0.09 },
      { ...slate, lit: 0x6c7490, shade: 0x2a2c50 },
      'rgba(16,18,44,0.5)',
      4,
    );
  }
}

function city({ pen, random, line }: Scene): void {
  glow(pen, 300, line - 90, 520, 0xffb0a0, 0.55);
  const cloud: Light = { lit: 0xf0a4ac, shade: 0x7c5c9c, rim: 'rgba(255,226,220,0.6)', from: -1 };
  for (const [x, up, half] of [
    [980, 318, 210],
    [500, 296, 170],
    [760, 392, 200],
    [1240, 250, 130],
  ])
    barredCloud(
      pen,
      random,
      { x, foot: line - up, half, light: cloud, air: up > 350 ? 0x64509c : 0x9c68a0 },
      0.55,
    );
  pen.fillStyle = '#f4dcd4';
  fillDisc(pen, 610, line - 440, 30);
  granite(pen, random, line);
  mist(pen, line - 190, line - 20, 0xd898b4, 0.72);
  const far: Light = { lit: 0x9a86b4, shade: 0x6a5c98, rim: 'rgba(255,226,230,0.4)', from: -1 };
  const panes = { colours: [0xffd8a0, 0xffe8d0], share: 0.3, strength: 0.45 };
  blocks(pen, random, { from: -10, to: 1560, foot: line, tall: [36, 78], wide: [20, 44], light: far, panes });
  taperingTower(pen, random, 1290, line);
  // Veils the feet of the far blocks and of taperingTower, which are painted already. What follows
  // stands nearer and has to come after it to stay clear.
  mist(pen, line - 100, line, 0xb07ca8, 0.6);
  hillTower(pen, random, 424, line);
  courtyardHouses(pen, random, line - 20, 620, 1010, 36);
  courtyardHouses(pen, random, line - 20, 1240, 1560, 40);
  courtyardHouses(pen, random, line - 16, 20, 270, 40);
  cityGate(pen, 1112, line - 14);
}

globalThis.paintings = paintPlace('seoul', {
  sky: [0x1c2458, 0x5a4c94, 0xb8789c, 0xffc4a4],
  haze: 0.35,
  crowd: { shade: 0x241c40, rim: 'rgba(255,214,196,0.65)' },
  boards: {
    colour: 0x173d2c,
    trim: '#e0b02a',
    motif: (p) => {
      for (let i = 0; i < 8; i++) {
        p.fillStyle = i % 2 === 0 ? '#c0302e' : '#e0b02a';
        p.beginPath();
        // The turn equals the angle of the position, so each petal points outward from the origin.
        // Its long radius of 20 around a centre at 34 covers 14 to 54, which just meets the disc
        // of radius 14 in the middle.
        p.ellipse(
          34 * Math.cos((i * Math.PI) / 4),
          34 * Math.sin((i * Math.PI) / 4),
          20,
          10,
          (i * Math.PI) / 4,
          0,
          2 * Math.PI,
        );
        p.fill();
      }
      p.fillStyle = '#2a7ab0';
      fillDisc(p, 0, 0, 14);
    },
  },
  floor: 0x4a5248,
  city,
});
