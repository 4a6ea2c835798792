/** Düsseldorf at night: the tower that tells the time in lamps, houses that lean and ripple, harp cables on the Rhine. */
import { fillDisc } from '#paint/canvas';
import { black, cssColour, cssFaded } from '#paint/colours';
import type { Random } from '#paint/seeds';
import { fade, fill, glow, stars } from '../scenery';
import { blocks, cloud, mist, paintPlace, reflection, type Scene, stroke } from './kit';
import { type Daylight, houses, type Mason, raise } from './oldTowns';
import { moon } from './overhead';
import { places } from './places';

/**
 * Paints a river bank at night from back to front: sky and glows, distant blocks under a mist,
 * then the buildings in three calls of `raise`, and the water last. `raise` takes its halo for a
 * whole call, which is why the towers with a halo of their own are kept apart from the old town.
 * Buildings placed with `mason.at` count heights upward from their foot, whereas the bridge and
 * the quay use the picture's own pixels, where y grows downward. `random` is shared by the stars,
 * blocks, houses and coloured panes, so one more draw early on changes those after it.
 */
const { barrier: line } = places.dusseldorf;
const water = line - 40;
const night: Daylight = { from: -1, rim: 'rgba(220,230,255,0.6)' };

function city({ pen, random }: Scene): void {
  stars(pen, random, 120, 300);
  moon(pen, [740, line - 380], 32, 0xdce4f4);
  cloud(pen, random, [800, line - 330], 460, [0x48507c, 0x1c2450], 0.9);
  glow(pen, 352, water - 70, 280, 0xff4c6c, 0.5);
  glow(pen, 1130, water - 40, 340, 0xffa060, 0.5);
  blocks(pen, random, {
    from: -20,
    to: 1560,
    foot: water,
    tall: [16, 58],
    wide: [24, 50],
    light: { lit: 0x34406c, shade: 0x1c2448, rim: 'rgba(200,210,255,0.2)', from: -1 },
    panes: { colours: [0xffd090, 0xc8dcff], share: 0.3, strength: 0.5 },
  });
  // Lies over the distant blocks only, as the sharp buildings of the near bank are painted after
  // it.
  mist(pen, water - 80, water, 0x5c5c90, 0.4);
  raise(pen, night, (mason) => {
    harpBridge(mason);
    quay(mason);
    // The spire comes before the houses, so that their row hides its foot.
    mason.at(166, water, 0.86, () => twistedSpire(mason));
    houses(mason, random, { ...oldTown, from: -20, to: 392, foot: water, tall: 32 });
    houses(mason, random, { ...oldTown, from: 462, to: 560, foot: water, tall: 26 });
    houses(mason, random, { ...oldTown, from: 1240, to: 1560, foot: water, tall: 30 });
  });
  raise(pen, { ...night, halo: 0.4 }, (mason) => {
    mason.at(356, line - 4, 1.28, () => timeTower(mason));
  });
  raise(pen, { ...night, halo: 0.3 }, (mason) => {
    mason.at(1388, water, 0.95, () => chequeredTower(mason, random));
    leaningHouses(mason);
  });
  // The water is opaque and comes after the buildings, cutting them all off at `water + 2`. Of the
  // quay, which reaches from `water - 2` to `water + 8`, a strip of 4 px is left.
  fill(pen, fade(pen, water, line, '#1c2850', '#0c1230'), water + 2, line);
  reflection(pen, water + 2, line, 'rgba(14,20,52,0.35)');
}

/** The wall along the Rhine on which all of them stand. */
function quay(mason: Mason): void {
  mason.wall(768, 800, [water + 8, water - 2], 0x58587c);
}

/**
 * Shared by the three rows of houses; each adds its own span and height. It must be set before
 * `paintPlace` is called at the end, since `city` reads it.
 */
const oldTown = {
  walls: [0xf0a070, 0xe8c080, 0xe07c6c, 0xf4d4a4],
  roofs: [0x5c3c64, 0x6c4464],
  pane: 'rgba(30,26,50,0.6)',
  lamp: 'rgba(255,212,140,0.7)',
  lit: 0.45,
};

/** A slim shaft with a flared head; lamps in a column on it count hours, minutes and seconds. */
function timeTower(mason: Mason): void {
  const { pen } = mason;
  // The scale holds for all that follows, so the lamps become ovals: 2.4 to either side but 1.5 up
  // and down.
  pen.scale(1.6, 1); // as slim as it is, nobody would see it
  const concrete = 0xd8e4ff;
  mason.outline('M-12 0Q-5 18 -4 92H4Q5 18 12 0z', [-8, 8], concrete, 1);
  mason.outline('M-4 85L-19 95V100H19V95L4 85z', [-19, 19], 0xd0d8e8, 1);
  mason.wall(0, 19, [96, 99.4], 0xffd890);
  mason.outline('M-19 100L-13 105H13L19 100z', [-19, 19], 0x9ca4bc, 1);
  mason.drum(0, 7, [105, 108], concrete);
  mason.drum(0, 2.4, [108, 113], 0xe8ecf8);
  mason.drum(0, 1.5, [113, 118], 0xe04040);
  for (let h = 14; h < 84; h += 4) {
    // Heights run 14, 18, 22 and so on; the remainder by 20 is below 4 at 22, 42, 62 and 82, so
    // every fifth lamp is red.
    pen.fillStyle = h % 20 < 4 ? '#ff5040' : '#ffe8a0';
    fillDisc(pen, 0, h, 1.5);
  }
  pen.fillStyle = '#ff5040';
  fillDisc(pen, 0, 119, 2.2);
}

/** Three buildings, white, silver and brick red, none of whose walls is straight. */
function leaningHouses(mason: Mason): void {
  const silver = 0xb0dcff;
  const white = 0xfff4e4;
  const red = 0xe85840;
  // Later rows stand before earlier ones. The positions are spread by 1.2 about 1122 and moved to
  // 1130, so 1022 lands on 1010 and 1222 on 1250.
  for (const [x, half, tall, lean, colour] of [
    [1022, 17, 74, -5, red],
    [1052, 18, 92, 4, red],
    [1034, 15, 56, -7, red],
    [1086, 17, 84, -4, silver],
    [1134, 18, 90, 6, silver],
    [1110, 19, 108, 2, silver],
    [1170, 17, 76, -5, white],
    [1222, 18, 70, 7, white],
    [1196, 19, 100, 4, white],
  ] as const)
    mason.at(1130 + 1.2 * (x - 1122), water, 1.1, () => ripplingTower(mason, half, tall, lean, colour));
}

/** Panes of all colours from top to bottom, and a red box that leans out over the edge. */
function chequeredTower(mason: Mason, random: Random): void {
  const { pen } = mason;
  mason.wall(0, 24, [0, 138], 0x3c4468);
  // Twelve rows of four panes. The last row ends at 135 and the last column at 21.6, both within
  // the wall of 138 by 24.
  for (let h = 4; h < 134; h += 11)
    for (let x = -22; x < 20; x += 11.2) {
      // The dark pane is listed twice, so on average two in seven are unlit.
      const panes = ['#a84048', '#b8783c', '#3c7ca4', '#4c8c70', '#a8b0c4', '#283058', '#283058'];
      pen.fillStyle = panes[Math.floor(panes.length * random())];
      pen.fillRect(x, h, 10, 10);
    }
  // The box spans -22 to 32, so it juts out by 8 on the right.
  mason.wall(5, 27, [138, 149], 0xb83844);
}

function ripplingTower(mason: Mason, half: number, tall: number, lean: number, colour: number): void {
  const { pen } = mason;
  // The lean grows with height while a sine bends the wall back and forth. Both edges and the
  // windows use the same sway, or the windows would drift out of the wall.
  const sway = (h: number) => lean * (h / tall) ** 1.5 + 3.2 * Math.sin((h / tall) * 5 + lean);
  const edge = (side: number, h: number) =>
    `${side * half * (1 + 0.1 * Math.sin(h / 19 + side)) + sway(h)} ${h}`;
  // The last of the 21 heights is exactly `tall`, which the comparisons below need to find the top
  // corners.
  const up = Array.from({ length: 21 }, (_, i) => (tall * i) / 20);
  // Tilts the roof by lowering one corner and raising the other: a lean of 4 puts the left one 7
  // below `tall` and the right one 7 above.
  const slant = lean > 0 ? 7 : -7;
  const left = up.map((h) => edge(-1, h - (h === tall ? slant : 0)));
  // Reversed, so that the outline climbs the left edge, crosses the roof and comes down on the
  // right instead of crossing itself.
  const right = up.map((h) => edge(1, h + (h === tall ? slant : 0))).reverse();
  mason.outline(`M${[...left, ...right].join('L')}z`, [-half - 4, half + 6], colour, 1);
  const columns = 3;
  // Stops 16 below the top, so that the highest pane still ends under the lowered corner of the
  // roof.
  for (let h = 6; h < tall - 16; h += 12)
    for (let i = 0; i < columns; i++) {
      const x = sway(h + 4) + (i - 1) * half * 0.58;
      // the frames stick out of the wall
      pen.fillStyle = cssFaded(0x101428, 0.55);
      pen.fillRect(x - 3.4, h - 0.8, 6.8, 8.6);
      // Chosen without `random`: `i * 5` gives three different remainders by 3, so one window in a
      // row is dark. With `half` 17 and `tall` 74 the lowest row yields 97, 102 and 107, and the
      // middle one is dark.
      pen.fillStyle = (Math.round(h) + i * 5 + Math.round(half + tall)) % 3 ? cssColour(0xffdc98) : '#3c4c78';
      pen.fillRect(x - 2.4, h, 4.6, 6.8);
    }
}

/** The cables lie side by side, like the strings of a harp. */
function harpBridge(mason: Mason): void {
  const { pen } = mason;
  const deck = water - 18;
  pen.strokeStyle = 'rgba(186,200,240,0.6)';
  // Cable `i` starts 17 * i above the deck and ends 23 * i from the pylon, so all on one side are
  // parallel. The longest reach 115, which nearly closes the 236 between the pylons.
  for (const x of [648, 884])
    for (const side of [-1, 1])
      for (let i = 1; i <= 5; i++) stroke(pen, 1.5, [x, deck - 17 * i], [x + side * 23 * i, deck]);
  mason.wall(760, 300, [deck, deck + 6], 0x8088b0);
  // The pylons come last and stand before deck and cables, 7 px higher than the topmost cable.
  for (const x of [648, 884]) mason.taper(x, 4, 3, [water + 3, deck - 92], 0xa0a8d0, 1);
}

/** A brick tower whose slate spire has turned about itself. */
function twistedSpire(mason: Mason): void {
  const { pen } = mason;
  const brick = 0xb07058;
  mason.wall(-50, 36, [0, 48], brick);
  mason.taper(-50, 38, 30, [48, 74], 0x444c6c);
  mason.wall(0, 18, [0, 92], brick);
  for (const h of [40, 66]) mason.windows([-14, 14], [h, h + 20], [2, 1], black(0.5), 1);
  mason.wall(0, 20, [90, 94], 0xd09478);
  mason.outline('M-19 94C-14 118 -14 134 -3 158L3 190L5 158C8 136 18 118 19 94z', [-19, 19], 0x6c84a0, 1);
  pen.strokeStyle = 'rgba(30,40,70,0.6)';
  pen.lineWidth = 1.6;
  // The seams start 12 apart at the foot, swing to the right and meet at one point below the tip;
  // this makes the spire look twisted.
  for (const shift of [0, 12, 24])
    pen.stroke(new Path2D(`M${-16 + shift} 94C${-16 + shift} 124 ${8 + shift / 4} 130 3 186`));
  pen.strokeStyle = '#f0c870';
  stroke(pen, 1.5, [3, 188], [3, 202]);
  stroke(pen, 1.5, [-1, 197], [7, 197]);
}

globalThis.paintings = paintPlace('dusseldorf', {
  sky: [0x040c34, 0x0c3484, 0x2c6cc4, 0x8cc0e8, 0x8cc0e8],
  crowd: { shade: 0x1c2040, rim: 'rgba(210,222,255,0.6)' },
  boards: {
    colour: 0x18191c,
    trim: '#b02428',
    // Three slanted bars, 28 wide and 52 apart. `i % 2` is 0 for the middle one alone, as -1
    // counts as true, so that one is red and its neighbours grey.
    motif: (p) => {
      for (let i = -1; i <= 1; i++) {
        p.fillStyle = i % 2 ? '#5a5e66' : '#b02428';
        p.fill(new Path2D(`M${i * 52 - 36} 54L${i * 52 + 8} -54H${i * 52 + 36}L${i * 52 - 8} 54z`));
      }
    },
  },
  floor: 0x3c4058,
  city,
});
