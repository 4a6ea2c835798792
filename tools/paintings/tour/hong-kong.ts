/** Neon night: a wall of towers under the peak, the one made of lit triangles, and a junk with red sails. */
import { cssColour, cssFaded } from '#paint/colours';
import type { Random } from '#paint/seeds';
import { glow, type Pen, width } from '../scenery';
import {
  beam,
  blocks,
  floodlight,
  hill,
  type Light,
  mist,
  paintPlace,
  polygon,
  reflection,
  ridge,
  type Scene,
  shaft,
  solid,
  stroke,
  windows,
} from './kit';

/**
 * Paints a harbour front at night in layers: glow and peak, haze and beams, distant towers, a
 * second haze, near towers with their signs, then the reflection and the junk. The hazes have to
 * stay between the layers, as they pale only what is already there. `water` lies `shore` px above
 * `line` and is the foot of all the towers, while the junk floats lower, in front of the
 * reflection. The near rows leave gaps on purpose for the two landmark towers and for the sails,
 * so their spans and those positions belong together.
 */
const shore = 30;
const junkAt = 1052; // left of the lamps that hang over the crowd
const neon = [0xe0303e, 0x2ac8d8, 0xf060b0, 0x6c6cf0, 0xf0a040];
/**
 * Common settings for lit windows; callers spread them and replace single values, such as a lower
 * `strength` for distant towers.
 */
const warm = {
  colours: [0xffd898, 0xd0ecff],
  share: 0.5,
  strength: 0.6,
  step: [5, 6],
  size: [2.8, 3],
} as const;

/** Four shafts of three corners, each ends higher than the last; white lines trace the braces. */
function triangleTower(pen: Pen, x: number, foot: number): void {
  const half = 18;
  // Turns a share of the half width and a height above the foot into a point, so outline, facets
  // and braces meet at the same corners.
  const at = (side: number, up: number) => [x + side * half, foot - up] as const;
  const outline = [at(-1, 0), at(-1, 66), at(0, 84), at(0, 122), at(1, 103), at(1, 0)];
  solid(
    pen,
    [x - half, x + half],
    { lit: 0x5c94d8, shade: 0x1c2c6c, rim: 'rgba(230,246,255,0.9)', from: -1, halo: 0.35 },
    (p) => polygon(p, ...outline),
    (p) => {
      for (let i = 0; i < 4; i++) {
        // Modules are 37 high and start at -8, 29, 66 and 103. The shift of -8 puts their joints
        // on the outline: the left shaft ends at 66 and the right one at 103, and the braces cross
        // at 84.5 and 121.5, next to the peaks at 84 and 122.
        const up = i * 37 - 8;
        p.fillStyle = 'rgba(150,214,255,0.42)';
        polygon(p, at(-1, up), at(0, up + 18.5), at(-1, up + 37));
        p.fillStyle = 'rgba(16,20,70,0.42)';
        polygon(p, at(1, up), at(0, up + 18.5), at(1, up + 37));
        p.fillStyle = 'rgba(70,120,210,0.4)';
        polygon(p, at(-1, up), at(0, up + 18.5), at(1, up));
      }
      p.strokeStyle = '#f4fcff';
      for (let i = 0; i < 4; i++) {
        const up = i * 37 - 8;
        stroke(p, 1.7, at(-1, up), at(1, up + 37));
        stroke(p, 1.7, at(1, up), at(-1, up + 37));
      }
      stroke(p, 1.5, at(0, 0), at(0, 122));
    },
  );
  pen.strokeStyle = '#f4fcff';
  stroke(pen, 1.8, ...outline);
  // The masts start at 112, below the slanting roof, so that no gap shows at their feet.
  for (const side of [0.06, 0.34]) stroke(pen, 1.4, at(side, 112), at(side, 146));
}

/** Rounds off in steps toward a crown of claws. */
function clawedTower(pen: Pen, random: Random, x: number, foot: number, tall: number): void {
  solid(
    pen,
    [x - 24, x + 24],
    { lit: 0xbcc8ec, shade: 0x3c4484, rim: 'rgba(240,246,255,0.8)', from: -1, halo: 0.25 },
    (p) => {
      // All three shafts stand on the same foot, each narrower and taller than the last, which
      // makes the steps. With `tall` 214 they end at about 133, 175 and 201.
      shaft(p, x, foot, 24, tall * 0.62, 23);
      shaft(p, x, foot, 21, tall * 0.82, 20);
      shaft(p, x, foot, 17, tall * 0.94, 15);
      // The claws start at 0.93, just inside the top shaft that ends at 0.94, and their tips are
      // exactly at `tall`.
      for (const side of [-14, -8, -2, 4, 10])
        shaft(p, x + side + 2, foot - tall * 0.93, 2, tall * 0.07, 0.8);
    },
    (p) => {
      p.fillStyle = 'rgba(34,38,96,0.4)';
      for (let px = -24; px < 24; px += 5) p.fillRect(x + px, foot - tall * 0.92, 1.6, tall);
      windows(p, random, [x - 23, foot - tall * 0.9, x + 23, foot], { ...warm, share: 0.4 });
      floodlight(p, foot - tall * 0.8, foot - tall * 1.04, 0xfff0c0, 0.9);
    },
  );
}

/** Battened sails like red fans over a dark hull. */
function junk(pen: Pen, x: number, foot: number): void {
  const cloth: Light = { lit: 0xff5a3c, shade: 0x8c1430, rim: 'rgba(255,226,180,0.95)', from: -1, halo: 0.4 };
  const sail = (mast: number, low: number, tall: number, wide: number) => {
    const battens = 6;
    // The end of batten `i`, counted from the foot of the sail; `side` picks the short edge before
    // the mast or the long one behind it. The right end climbs faster than the left, so the
    // battens fan out: on the large sail they are nearly level at the foot, but at the top the
    // right end is 11 px higher.
    const edge = (i: number, side: -1 | 1) => {
      const t = i / battens;
      const out =
        side < 0 ? wide * (0.32 - 0.12 * t) : wide * (0.72 + 0.1 * Math.sin(t * 2.6) - 0.5 * t ** 2.4);
      return [
        mast + side * out,
        foot - low - tall * t - (side > 0 ? tall * 0.13 * t : -tall * 0.03) + (side > 0 ? 3 : 0),
      ] as const;
    };
    solid(
      pen,
      [mast - wide * 0.32, mast + wide * 0.75],
      cloth,
      (p) => {
        p.beginPath();
        for (let i = 0; i <= battens; i++) p.lineTo(...edge(i, -1));
        // Comes back down the right edge, a span at a time. It stops at 1, since each step already
        // draws to `i - 1`. The control point lies 4 px inward, so the cloth is hollow by about 2
        // between battens.
        for (let i = battens; i > 0; i--) {
          const [[fromX, fromY], [toX, toY]] = [edge(i, 1), edge(i - 1, 1)];
          p.lineTo(fromX, fromY);
          p.quadraticCurveTo((fromX + toX) / 2 - 4, (fromY + toY) / 2, toX, toY);
        }
        p.fill();
      },
      (p) => {
        p.strokeStyle = 'rgba(90,8,32,0.75)';
        for (let i = 0; i <= battens; i++) stroke(p, 1.8, edge(i, -1), edge(i, 1));
        p.strokeStyle = 'rgba(255,196,130,0.35)';
        for (let i = 0; i <= battens; i++) {
          const [[fromX, fromY], [toX, toY]] = [edge(i, -1), edge(i, 1)];
          stroke(p, 1, [fromX, fromY + 2], [toX, toY + 2]);
        }
      },
    );
    pen.strokeStyle = '#3c2030';
    stroke(pen, 2, [mast, foot - low + 6], [mast, foot - low - tall * 1.12]);
  };
  sail(x - 46, 26, 54, 34);
  sail(x + 42, 30, 52, 32);
  // The large sail comes after the small ones and overlaps them; the hull follows all three.
  sail(x - 8, 24, 88, 56);
  solid(
    pen,
    [x - 70, x + 70],
    { lit: 0x9c5c44, shade: 0x2c1834, rim: 'rgba(255,216,160,0.9)', from: -1 },
    (p) => {
      p.beginPath();
      p.moveTo(x - 72, foot - 22);
      p.quadraticCurveTo(x - 20, foot - 9, x + 40, foot - 18);
      p.lineTo(x + 42, foot - 27);
      p.lineTo(x + 72, foot - 33);
      p.quadraticCurveTo(x + 70, foot - 6, x + 54, foot + 2);
      p.lineTo(x - 50, foot + 2);
      p.quadraticCurveTo(x - 64, foot - 6, x - 72, foot - 22);
      p.fill();
    },
    (p) => {
      p.strokeStyle = 'rgba(255,200,120,0.6)';
      p.lineWidth = 1.6;
      p.beginPath();
      p.moveTo(x - 72, foot - 16);
      p.quadraticCurveTo(x - 10, foot - 3, x + 72, foot - 14);
      p.stroke();
      p.fillStyle = '#ffd890';
      // The lit windows sit in the raised stern, the one part of the hull that is tall enough for
      // them.
      for (const at of [47, 55, 63]) p.fillRect(x + at, foot - 25, 4.5, 5);
    },
  );
}

/** Signs without words: bars of light down the edges and over the roofs. */
function signs(pen: Pen, random: Random, water: number, from: number, to: number, strength: number): void {
  // The gap of 34 to 74 px is drawn after each sign, so a sign takes four numbers: colour, height,
  // length and gap.
  for (let x = from; x < to; x += 34 + 40 * random()) {
    const colour = neon[Math.floor(random() * neon.length)];
    const [up, tall] = [34 + 46 * random(), 20 + 18 * random()];
    // `strength` scales halo, bar and white marks alike, so a dimmer row keeps its look.
    glow(pen, x + 3, water - up + tall / 2, 34, colour, 0.5 * strength);
    pen.fillStyle = cssFaded(colour, strength);
    pen.fillRect(x, water - up, 7, tall);
    pen.fillStyle = cssFaded(0xffffff, 0.35 * strength);
    for (let y = 3; y < tall - 3; y += 6) pen.fillRect(x + 1.8, water - up + y, 3.4, 3);
  }
}

function city({ pen, random, line }: Scene): void {
  const water = line - shore;
  glow(pen, 500, line - 80, 560, 0xc03c8c, 0.4);
  glow(pen, 1180, line - 80, 480, 0x2c8cb4, 0.4);
  const peak: Light = { lit: 0x2c4c6c, shade: 0x182c50, rim: 'rgba(170,214,240,0.4)', from: -1 };
  solid(pen, [0, width], peak, (p) => {
    ridge(p, 63, line, line - 168, 96, 420);
    const slope = [
      [480, 40],
      [600, 96],
      [664, 112],
      [716, 176],
      [762, 184],
      [806, 226],
      [846, 212],
      [880, 222],
      [924, 184],
      [966, 178],
      [1020, 118],
      [1100, 100],
      [1200, 40],
    ] as const;
    // The slope is written as heights above `line`; here they become y, so 226 is the summit at
    // `line - 226`.
    hill(p, line, ...slope.map(([x, up]) => [x, line - up] as const));
  });
  mist(pen, line - 210, water, 0x5c4488, 0.55);
  for (const [x, to, colour] of [
    [330, 150, 0x50e0ff],
    [560, 700, 0x60ff9c],
    [800, 640, 0xff60c0],
    [1290, 1440, 0xff60c0],
  ] as const)
    beam(pen, [x, water], [to, -30], 26, colour, 0.4);
  const row = { from: -10, to: 1560, foot: water } as const;
  const far: Light = { lit: 0x5c5ca0, shade: 0x34346c, rim: 'rgba(220,220,255,0.4)', from: -1 };
  blocks(pen, random, {
    ...row,
    tall: [70, 158],
    wide: [14, 30],
    light: far,
    panes: { ...warm, strength: 0.36 },
  });
  mist(pen, line - 170, water, 0x8c3c84, 0.45);
  // Reaches from 238 to 286 and fits between the near rows, which end at 236 and go on at 290.
  clawedTower(pen, random, 262, water, 214);
  const near: Light = { lit: 0x44487c, shade: 0x181a40, rim: 'rgba(220,230,255,0.5)', from: -1 };
  blocks(pen, random, { ...row, to: 236, tall: [60, 150], wide: [16, 32], light: near, panes: warm });
  blocks(pen, random, {
    ...row,
    from: 290,
    to: 398,
    tall: [40, 84],
    wide: [16, 28],
    light: near,
    panes: warm,
  });
  // Kept lower and dimmer than the rows at the sides, so that the peak behind stays in view.
  blocks(pen, random, {
    ...row,
    from: 452,
    to: 900,
    tall: [36, 96],
    wide: [16, 32],
    light: near,
    panes: { ...warm, strength: 0.4 },
  });
  // Haze instead of towers behind the sails
  glow(pen, junkAt, line - 60, 190, 0x4c3c88, 0.9);
  blocks(pen, random, { ...row, from: 1200, tall: [60, 176], wide: [18, 34], light: near, panes: warm });
  signs(pen, random, water, 104, 380, 0.9);
  signs(pen, random, water, 480, 860, 0.4);
  signs(pen, random, water, 1216, 1500, 0.9);
  // Spans 406 to 442, in the gap between the rows that end at 398 and start at 452.
  triangleTower(pen, 424, water);
  reflection(pen, water, line, cssFaded(0x101438, 0.3));
  junk(pen, junkAt, line - 20);
}

globalThis.paintings = paintPlace('hong-kong', {
  sky: [0x060818, 0x141440, 0x342464, 0x843c7c],
  haze: 0.35,
  crowd: { shade: 0x14142c, rim: 'rgba(255,130,170,0.6)' },
  boards: {
    colour: 0x16161a,
    trim: '#e0303e',
    motif: (p) => {
      // The beam and its posts use the colour that `p` arrives with; only the bar at the bottom
      // changes it.
      p.fillRect(-80, -26, 160, 7);
      for (const x of [-54, 0, 54]) p.fillRect(x - 3, -20, 6, 40);
      p.fillStyle = cssColour(0x2ac8d8);
      p.fillRect(-80, 32, 160, 5);
    },
  },
  floor: 0x2c2c3c,
  city,
});
