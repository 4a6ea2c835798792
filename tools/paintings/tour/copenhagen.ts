/** Copenhagen at dusk: coloured gables on the quay with masts before them, the spire that one climbs outside. */
import { fillDisc } from '#paint/canvas';
import { black, cssColour } from '#paint/colours';
import { fade, fill, glow } from '../scenery';
import { cloud, gables, paintPlace, reflection, type Scene, stroke } from './kit';
import { type Daylight, type Mason, raise } from './oldTowns';
import { gulls } from './overhead';
import { places } from './places';

/**
 * Paints an evening harbour from back to front: whatever comes later hides what it overlaps, so
 * the order of calls in `city` is the depth of the picture. Distances hang on `line`, taken from
 * the barrier of the place, and on `water`, 44 px above it. In the picture y grows downward, but
 * within `mason.at` heights grow upward from the foot of a building. `city` gives its drawing
 * methods to `raise`, which lends them a mason, and is itself handed to `paintPlace` with the
 * colours of sky, crowd and boards.
 */
const { barrier: line } = places.copenhagen;
const water = line - 44;
const dusk: Daylight = { from: 1, rim: 'rgba(255,226,190,0.6)' };

function city({ pen, random }: Scene): void {
  glow(pen, 860, water - 10, 460, 0xffc090, 0.36);
  cloud(pen, random, [980, line - 330], 420, [0xf8b8a0, 0xa06c90], 0.9);
  cloud(pen, random, [520, line - 420], 300, [0xe0a0a8, 0x805c90], 0.9);
  const air = 'rgba(210,150,130,0.5)';
  raise(pen, { ...dusk, air }, (mason) => {
    // The wings are 2.09 rad apart, so turns between 0 and that reach any position; different ones
    // keep the turbines from looking like copies.
    for (const [x, size, turn] of [
      [700, 0.5, 0.2],
      [770, 0.55, 0.9],
      [846, 0.6, 1.6],
      [1216, 0.86, 0.5],
      [1300, 0.94, 1.4],
      [1392, 1.02, 0.1],
    ] as const)
      mason.at(x, water, size, () => turbine(mason, turn));
  });
  // The water goes over the feet of the turbines but under the quays, which reach below `water`
  // and would vanish if they were painted first.
  fill(pen, fade(pen, water, line, '#f0948c', '#2c5ca0'), water, line);
  raise(pen, { ...dusk, air: 'rgba(190,96,110,0.2)' }, (mason) => {
    mason.at(1010, water, 1, () => stockExchange(mason));
  });
  raise(pen, dusk, (mason) => {
    gables(mason.pen, random, {
      from: -24,
      to: 500,
      foot: water - 3,
      tall: [64, 84],
      wide: [32, 44],
      walls: [0xf49c24, 0xe03c30, 0x2c7cd0, 0xfff0d4, 0xffb428, 0x38a898, 0xf46c3c],
      roof: 0x7c3830,
      pane: 'rgba(255,232,180,0.72)',
      shade: 0x4c3048,
    });
    // Its top lies 1 px above the foot of the gables at `water - 3`, so no gap shows between
    // houses and quay.
    mason.wall(240, 264, [water - 4, water + 3], 0x6c5c64);
    mason.wall(1040, 126, [line - 38, line], 0x5c4c5c);
    mason.at(1134, line - 34, 1.1, () => spiralChurch(mason));
    mason.at(1300, water + 8, 1.25, () => figureOnRock(mason));
  });
  // Comes before the ships, or it would lie over their hulls, which stand at `water + 10`.
  reflection(pen, water + 3, line, 'rgba(60,60,100,0.4)');
  raise(pen, dusk, (mason) => {
    for (const [x, size] of [
      [150, 0.94],
      [286, 1.1],
      [424, 1],
    ] as const)
      mason.at(x, water + 10, size, () => sailingShip(mason));
  });
  gulls(pen, 'rgba(250,236,230,0.8)', [
    [560, line - 320, 15],
    [620, line - 350, 11],
    [1010, line - 270, 13],
    [930, line - 410, 16],
    [236, line - 196, 9],
  ]);
}

function turbine(mason: Mason, turn: number): void {
  const white = 0xf4ece8;
  mason.taper(0, 2.6, 1.4, [0, 104], white, 1);
  // From here on the hub is the origin, for the wings as well as for the disc.
  mason.pen.translate(0, 104);
  for (let wing = 0; wing < 3; wing++) {
    // Saved and restored around each wing, or the angles would add up instead of standing at 0,
    // 120 and 240 degrees from `turn`.
    mason.pen.save();
    mason.pen.rotate(turn + (wing * 2 * Math.PI) / 3);
    mason.outline('M-1.6 0L-2.4 10L0 50L1.8 8z', [-3, 3], white);
    mason.pen.restore();
  }
  mason.pen.fillStyle = cssColour(white);
  fillDisc(mason.pen, 0, 0, 2.8);
}

/** A square brick tower, then a black and gold helter-skelter up to a globe. */
function spiralChurch(mason: Mason): void {
  const { pen } = mason;
  const wall = 0xa85c48;
  const gold = 0xf0b848;
  // The nave spans -88 to -16 and the tower begins at -18, so they overlap by 2 and the tower,
  // drawn later, covers the joint.
  mason.wall(-52, 36, [0, 34], wall);
  mason.taper(-52, 38, 30, [34, 56], 0x4c4450);
  mason.windows([-86, -22], [4, 32], [5, 1], 'rgba(255,226,170,0.6)', 1);
  mason.wall(0, 18, [0, 34], wall);
  for (const x of [-16, 16]) mason.wall(x, 2.4, [0, 34], 0xc87c60);
  mason.windows([-12, 12], [8, 30], [2, 1], black(0.45), 1);
  mason.wall(0, 20, [32, 36], 0xd8b098);
  mason.wall(0, 15, [36, 49], 0x3c3c44);
  mason.windows([-14, 14], [36, 49], [3, 1], 'rgba(255,222,150,0.85)', 1);
  // each turn of the stair stands out from the one above it and rises to the right, with a golden rail
  const half = (h: number) => 17.5 - (h - 48) * 0.27;
  // Drawn from the bottom up, since each turn has to cover the top of the one below. The first, at
  // 48, is 17.5 to either side and 13 tall, so its upper left corner is at 61, while the next
  // already starts at 59. Half the width shrinks to 4.8 at 95.
  for (const low of [48, 59, 69.5, 79, 87.5, 95]) {
    const [wide, tall] = [half(low), 13 - (low - 48) * 0.08];
    const [left, right] = [low, low + wide * 0.42];
    mason.outline(
      `M${-wide} ${left}L${wide} ${right}L${wide * 0.66} ${low + tall + 4}L${-wide * 0.66} ${low + tall}z`,
      [-wide, wide],
      0x54484c,
      1,
    );
    pen.strokeStyle = cssColour(gold);
    stroke(pen, 1.7, [-wide - 0.6, left + 1.6], [wide + 0.6, right + 1.6]);
  }
  // The globe reaches from 103 to 111 and so closes the last turn, whose top is at about 104 on
  // the left.
  pen.fillStyle = mason.shaded(-4, 4, gold, 1);
  fillDisc(pen, 0, 107, 4);
  mason.taper(0, 1.5, 0.9, [109, 117], gold);
}

/** A long brick hall with stepped dormers; four dragons twist their tails into its spire. */
function stockExchange(mason: Mason): void {
  const wall = 0x9c5448;
  mason.wall(-80, 88, [0, 26], wall);
  mason.windows([-166, 6], [4, 22], [14, 1], 'rgba(255,220,170,0.5)');
  mason.taper(-80, 90, 84, [26, 42], 0x5c8c7c);
  // The gables rise from 26 to 42 like the roof behind them, so they end at its ridge.
  for (let x = -156; x < 4; x += 24) mason.taper(x, 6, 1, [26, 42], wall);
  mason.wall(-80, 7, [40, 52], 0x5c8c7c);
  mason.taper(-80, 5.5, 0.6, [52, 98], 0x6c9c88, 1);
  mason.pen.strokeStyle = '#3c5c58';
  // The strokes stay 10 wide while the spire narrows: near 54 they barely fit its width, near 90
  // they stick out by more than 3 on either side.
  for (let h = 54; h < 92; h += 6) stroke(mason.pen, 1.2, [-85, h], [-75, h + 5]);
}

/** A girl of bronze sits on a boulder and looks out to sea. */
function figureOnRock(mason: Mason): void {
  const bronze = 0x5c7468;
  mason.outline('M-30 0C-30 12 -20 20 -6 21C8 23 20 18 30 0z', [-30, 30], 0x6c6068);
  mason.outline(
    'M-13 20C-14 27 -10 30 -7 31C-9 38 -8 44 -4 46C-5 52 1 54 3 50C5 47 3 45 1 44C3 40 3 36 2 32C8 33 13 30 15 26C18 20 22 14 27 9C22 10 15 15 10 20z',
    [-13, 20],
    bronze,
  );
  // The arm has the bronze of the body, so that the two melt into one outline.
  mason.pen.strokeStyle = cssColour(bronze);
  stroke(mason.pen, 2.6, [-4, 43], [-9, 33], [-13, 22]);
}

/** An old wooden ship at the quay, her sails furled. */
function sailingShip(mason: Mason): void {
  const { pen } = mason;
  mason.outline('M-58 14Q-50 -8 -36 -10H34Q50 -4 62 18Q20 4 -58 14z', [-58, 62], 0x4c2c2c);
  pen.strokeStyle = '#e8d0a8';
  pen.lineWidth = 1.4;
  pen.stroke(new Path2D('M-56 12Q20 2 60 16'));
  pen.strokeStyle = 'rgba(60,36,44,0.75)';
  for (const [x, top] of [
    [-24, 104],
    [14, 124],
  ] as const) {
    // The shrouds come before the mast, which then covers the point where they meet, 8 below its
    // top.
    for (const side of [-26, -13, 13, 26]) stroke(pen, 0.8, [x + side, 8], [x, top - 8]);
    mason.taper(x, 1.9, 1.1, [0, top], 0x6c4434, 1);
    for (const h of [0.5, 0.74]) {
      // Higher yards are shorter: 28 * 0.8 = 22.4 to either side at half the height, 15.7 at 0.74.
      // The furled sail hangs from the yard by 3.5 in its middle, half the 7 of its control point.
      const reach = 28 * (1.3 - h);
      mason.wall(x, reach, [top * h, top * h + 1.6], 0x6c4434);
      mason.outline(
        `M${x - reach} ${top * h}Q${x} ${top * h - 7} ${x + reach} ${top * h}z`,
        [x - reach, x + reach],
        0xf0e0c8,
      );
    }
  }
  stroke(pen, 2, [56, 14], [84, 30]);
  // One line from the bowsprit over both masts to the stern, touching each mast 6 below its top.
  stroke(pen, 0.8, [84, 30], [14, 118], [-24, 98], [-56, 14]);
}

globalThis.paintings = paintPlace('copenhagen', {
  sky: [0x2050a8, 0x7c78c8, 0xff9c94, 0xffc07c],
  crowd: { shade: 0x34304c, rim: 'rgba(255,220,180,0.6)' },
  boards: {
    colour: 0x3a332c,
    trim: '#c8962a',
    // Here y grows downward and the houses stand on 52. With `tall` 84 the eaves are at -32 and
    // the tip at -54; the windows begin 10 and 32 below the eaves, so they move along when a
    // height changes.
    motif: (p) => {
      for (const [x, tall, colour] of [
        [-50, 64, '#a8322a'],
        [0, 84, '#c8962a'],
        [50, 56, '#2a5a8a'],
      ] as const) {
        p.fillStyle = colour;
        p.fill(new Path2D(`M${x - 22} 52V${52 - tall}L${x} ${30 - tall}L${x + 22} ${52 - tall}V52z`));
        p.fillStyle = black(0.4);
        for (const side of [-13, 5]) p.fillRect(x + side, 62 - tall, 8, 13);
        for (const side of [-13, 5]) p.fillRect(x + side, 84 - tall, 8, 13);
      }
    },
  },
  floor: 0x5c5246,
  city,
});
