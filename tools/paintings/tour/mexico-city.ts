/** Dusk on the avenue: the golden figure on its column, the opera house of marble, the volcano that smokes. */
import { fillDisc } from '#paint/canvas';
import { cssColour, cssFaded } from '#paint/colours';
import { blurred, glow, type Pen } from '../scenery';
import {
  arcade,
  arch,
  blocks,
  darkHair,
  dome,
  type Light,
  mist,
  mixed,
  paintPlace,
  polygon,
  type Scene,
  shaft,
  solid,
  stroke,
  tree,
} from './kit';

const marble: Light = { lit: 0xfff0dc, shade: 0x8a6a8c, rim: 'rgba(255,248,230,0.9)', from: -1 };
/**
 * Shared by the street flags, which pick with i % 3, and by the boards, which take one entry for
 * each of three flags. Both count on exactly three colours here: with fewer, an index would come
 * back undefined.
 */
const papers = [0x2fa39a, 0xd9a02a, 0xc0407e];

/** A woman with spread wings who holds up a wreath, on a tall column. */
function wingedColumn({ pen, line }: Scene, x: number): void {
  const stone: Light = { lit: 0xf6dcc0, shade: 0x7c5474, rim: 'rgba(255,244,220,0.9)', from: -1 };
  solid(
    pen,
    [x - 14, x + 14],
    stone,
    (p) => {
      // Each pair is a half width and a height, and each tier is filled from the ground up, so the
      // tiers overlap instead of being stacked. That leaves no seams, and the order of the rows
      // does not matter.
      for (const [half, tall] of [
        [44, 22],
        [34, 29],
        [22, 46],
        [17, 50],
      ] as const)
        p.fillRect(x - half, line - tall, 2 * half, tall);
      // The column starts 2 units inside the 50-high base and rises 56, to 104. That ends inside
      // the capital slab, which spans 102 to 106, so no gap opens at either joint.
      shaft(p, x, line - 48, 6.4, 56, 5);
      p.fillRect(x - 8.5, line - 106, 17, 4);
      p.fillRect(x - 6.5, line - 110, 13, 5);
      for (const side of [-1, 1]) {
        fillDisc(p, x + side * 27, line - 35, 4.4);
        p.fillRect(x + side * 27 - 5, line - 34, 10, 12);
      }
    },
    (p) => {
      p.fillStyle = 'rgba(90,50,80,0.3)';
      for (const px of [-4, -1, 2]) p.fillRect(x + px, line - 102, 1, 54);
      // The heights repeat those of the base tiers, and each strip lies 2 units under a tier's top
      // edge. Change a tier above and its line here must follow.
      for (const y of [50, 46, 29, 22]) p.fillRect(x - 45, line - y + 2, 90, 1);
      p.fillRect(x - 5, line - 44, 10, 14);
    },
  );
  const gold: Light = { lit: 0xffdc78, shade: 0xb8641e, rim: 'rgba(255,250,210,1)', from: -1, halo: 0.5 };
  // The top of the upper capital slab. The whole figure is measured from here, and her hem goes 1
  // unit lower so that she stands in the stone and does not hover.
  const foot = line - 110;
  solid(pen, [x - 12, x + 12], gold, (p) => {
    // One wing outline serves both sides: side flips every x offset. The path is not closed by
    // hand, since fill joins the last point to the first along the body.
    for (const side of [-1, 1]) {
      p.beginPath();
      p.moveTo(x + side * 2, foot - 15);
      p.quadraticCurveTo(x + side * 8, foot - 30, x + side * 25, foot - 35);
      p.quadraticCurveTo(x + side * 22, foot - 25, x + side * 17, foot - 20);
      p.quadraticCurveTo(x + side * 13, foot - 13, x + side * 2, foot - 11);
      p.fill();
    }
    polygon(
      p,
      [x - 5, foot + 1],
      [x - 3, foot - 12],
      [x - 3.6, foot - 22],
      [x + 3.6, foot - 22],
      [x + 3, foot - 12],
      [x + 7, foot + 1],
    );
    fillDisc(p, x, foot - 26, 3);
    // The arm ends at foot - 35. The ring is centred 38 up with a radius of 2.8, so its lowest
    // point is at 35.2 and it rests on the hand. Move one and the other has to move too.
    stroke(p, 2.2, [x + 2.5, foot - 20], [x + 6.5, foot - 27], [x + 5.5, foot - 35]);
    p.lineWidth = 1.5;
    p.beginPath();
    p.arc(x + 5.5, foot - 38, 2.8, 0, 2 * Math.PI);
    p.stroke();
  });
}

/** White marble, many arches, and a great dome in bands of orange and yellow tiles. */
function operaHouse({ pen, line }: Scene, x: number): void {
  const tiles: Light = { lit: 0xffa848, shade: 0x9c3a34, rim: 'rgba(255,236,180,0.95)', from: -1 };
  // Ribs start at fractions of the radius along the foot and all meet at the top point, foot -
  // tall. The bands sit at fractions of the height: on the big dome, 32 tall, share 0.44 lies
  // about 14 above its foot. The same code therefore fits the small domes.
  const ribs = (p: Pen, at: number, foot: number, radius: number, tall: number) => {
    p.lineWidth = 1.1;
    for (const share of [-0.66, -0.34, 0, 0.34, 0.66]) {
      p.strokeStyle = 'rgba(255,240,200,0.75)';
      p.beginPath();
      p.moveTo(at + radius * share, foot);
      p.quadraticCurveTo(at + radius * share * 1.02, foot - tall * 0.6, at, foot - tall);
      p.stroke();
    }
    p.fillStyle = 'rgba(255,224,120,0.65)';
    for (const share of [0.12, 0.44, 0.72])
      p.fillRect(at - radius * 1.2, foot - tall * share, radius * 2.4, 2.6);
  };
  // The domes come before the marble, which then covers their lowest edge: the side blocks reach
  // 75 against dome feet at 74, and the middle block reaches 102 against a foot at 99.
  for (const [at, foot, radius, tall] of [
    [x - 48, line - 74, 13, 16],
    [x + 48, line - 74, 13, 16],
    [x, line - 99, 29, 32],
  ] as const) {
    solid(
      pen,
      [at - radius, at + radius],
      tiles,
      (p) => dome(p, at, foot, radius, tall, 1.04),
      (p) => ribs(p, at, foot, radius, tall),
    );
  }
  solid(
    pen,
    [x - 70, x + 84],
    marble,
    (p) => {
      p.fillRect(x - 78, line - 56, 156, 56);
      p.fillRect(x - 80, line - 59, 160, 4);
      for (const side of [-1, 1]) {
        p.fillRect(x + side * 48 - 15, line - 75, 30, 20);
        p.fillRect(x + side * 70 - 7, line - 65, 14, 12);
      }
      p.fillRect(x - 30, line - 100, 60, 45);
      p.fillRect(x - 32, line - 102, 64, 4);
      polygon(p, [x - 33, line - 72], [x, line - 88], [x + 33, line - 72]);
      p.fillRect(x - 33, line - 73, 66, 73);
      // The big dome tops out at 99 + 32 = 131, so this lantern begins 2 units inside it. The
      // ball, centred at 137 with radius 3, in turn sinks 1 unit into the lantern, which ends at
      // 135.
      shaft(p, x, line - 129, 4.5, 6);
      fillDisc(p, x, line - 137, 3);
      stroke(p, 1.8, [x - 6, line - 141], [x, line - 137], [x + 6, line - 141]);
    },
    (p) => {
      p.fillStyle = 'rgba(74,44,92,0.55)';
      // The dark opening goes first. A smaller warm arch is laid inside it further down, so a dark
      // margin stays around the light; in the other order the dark would swallow the glow.
      arch(p, x, line - 6, 15, 56);
      for (const side of [-1, 1]) {
        // The ends are written out per side to keep the smaller x first. Multiplying by side would
        // give the left span as x - 34 to x - 76, back to front.
        arcade(p, side < 0 ? [x - 76, x - 34] : [x + 34, x + 76], line - 12, 3.6, 34, 10.5);
        arcade(p, [x + side * 48 - 13, x + side * 48 + 13], line - 61, 2.6, 9, 8);
      }
      for (let px = -26; px < 28; px += 6.5) p.fillRect(x + px - 1, line - 97, 2.6, 12);
      p.fillStyle = 'rgba(255,190,110,0.6)';
      arch(p, x, line - 4, 9, 44);
      p.fillStyle = 'rgba(74,44,92,0.35)';
      p.fillRect(x - 80, line - 54, 160, 1.4);
      p.fillRect(x - 33, line - 71, 66, 1.4);
      // The offsets look uneven because they are left edges: with a width of 2 the strips cover
      // -21 to -19 and 19 to 21, which is symmetrical about the door.
      for (const px of [-21, 19]) p.fillRect(x + px, line - 68, 2, 66);
    },
  );
}

/** Glass and steel from the fifties: it steps in twice and ends in a mast. */
function latinTower({ pen, line }: Scene, x: number): void {
  solid(
    pen,
    [x - 24, x + 30],
    { lit: 0xa8c4d4, shade: 0x4c4a80, rim: 'rgba(255,240,220,0.9)', from: -1 },
    (p) => {
      // The two widest blocks both stand on the ground. From there each foot is the height reached
      // before it: 152 + 16 = 168, 168 + 9 = 177, and the mast ends at 197. A change to one height
      // has to be carried up through the rest.
      shaft(p, x, line, 34, 62);
      shaft(p, x, line, 23, 152);
      shaft(p, x, line - 152, 17, 16);
      shaft(p, x, line - 168, 10, 9);
      shaft(p, x, line - 177, 3, 20, 0.8);
    },
    (p) => {
      p.fillStyle = 'rgba(48,40,92,0.5)';
      for (let y = 6; y < 168; y += 6) p.fillRect(x - 34, line - y, 68, 2.6);
      p.fillStyle = 'rgba(255,236,210,0.5)';
      for (const px of [-12, 0, 12]) p.fillRect(x + px - 0.6, line - 150, 1.2, 150);
      p.fillStyle = 'rgba(255,206,130,0.85)';
      // As wide as the 23-unit half width of the main shaft, and just under its top at 152. It is
      // painted after the floor bands so that they do not cut across it.
      p.fillRect(x - 23, line - 148, 46, 4);
    },
  );
}

/** A snowy cone with smoke, and beside it the long ridge that lies like a sleeper. */
function volcanoes({ pen, random, line }: Scene): void {
  blurred(pen, 9, (p) => {
    // Each puff goes further along the plume: t runs from 0 to just under 1, and the puffs grow,
    // fade and redden less as it rises. The powers bend the path, since height gains early and
    // drift late: at t = 0.5 a puff is about 86 up but only 98 to the right. The start, x 812, is
    // the middle of the crater painted later in front of it.
    for (let i = 0; i < 46; i++) {
      const t = i / 46;
      p.fillStyle = cssFaded(mixed(0xe89890, 0x986490, t), 0.34 * (1 - t * 0.7));
      fillDisc(
        p,
        812 + 240 * t ** 1.3 + (random() - 0.5) * 22,
        line - 152 - 150 * t ** 0.8 + (random() - 0.5) * 26,
        9 + 40 * t,
      );
    }
  });
  const rock: Light = { lit: 0xa0688c, shade: 0x4c3c70, rim: 'rgba(255,214,180,0.4)', from: -1 };
  // The upper edge of each snow outline runs 3 or 4 units above the rock's own peaks, for instance
  // 110 over 106, so no bare line of rock is left along the crest. The zigzag points form the
  // melting lower edge.
  const snow = (p: Pen, points: readonly (readonly [number, number])[]) => {
    p.fillStyle = 'rgba(255,214,206,0.6)';
    polygon(p, ...points);
  };
  solid(
    pen,
    [500, 760],
    rock,
    (p) =>
      polygon(
        p,
        [380, line],
        [500, line - 66],
        [536, line - 92],
        [562, line - 86],
        [596, line - 106],
        [630, line - 90],
        [664, line - 94],
        [700, line - 66],
        [800, line],
      ),
    (p) =>
      snow(p, [
        [490, line - 62],
        [536, line - 95],
        [562, line - 90],
        [596, line - 110],
        [630, line - 94],
        [664, line - 98],
        [700, line - 66],
        [672, line - 76],
        [650, line - 72],
        [626, line - 78],
        [598, line - 82],
        [574, line - 70],
        [548, line - 74],
        [524, line - 62],
      ]),
  );
  solid(
    pen,
    [720, 900],
    rock,
    (p) => {
      p.beginPath();
      p.moveTo(610, line);
      p.quadraticCurveTo(742, line - 58, 794, line - 146);
      // The shallow dip between the two lips is the crater. The control point lies only about 5
      // units under them, so the curve itself sinks roughly 3.
      p.quadraticCurveTo(810, line - 141, 828, line - 147);
      p.quadraticCurveTo(880, line - 58, 1020, line);
      p.fill();
    },
    (p) =>
      snow(p, [
        [752, line - 88],
        [794, line - 150],
        [828, line - 150],
        [872, line - 86],
        [862, line - 90],
        [856, line - 78],
        [846, line - 96],
        [838, line - 92],
        [833, line - 70],
        [824, line - 100],
        [817, line - 96],
        [811, line - 82],
        [803, line - 104],
        [795, line - 94],
        [788, line - 76],
        [781, line - 98],
        [773, line - 90],
        [766, line - 80],
        [760, line - 92],
      ]),
  );
  mist(pen, line - 100, line, 0xe0808c, 0.6);
}

/** Paper cut into flags, on strings across the street. */
function paperFlags(
  { pen }: Scene,
  from: readonly [number, number],
  to: readonly [number, number],
  sag: number,
  size: number,
): void {
  // Flags are spaced 1.16 sizes apart along x, slope ignored. The long strings span 788 units: at
  // size 32 that gives 788 / 37.12, rounded to 21 flags. Taking the absolute value lets a string
  // run from right to left. Under half a spacing the count is 0 and only the string is drawn.
  const count = Math.round(Math.abs(to[0] - from[0]) / (size * 1.16));
  // A straight line between the ends plus a parabola. 4t(1 - t) is 0 at both ends and 1 in the
  // middle, so the string passes through its end points and hangs exactly sag below the straight
  // line at t = 0.5.
  const at = (t: number) =>
    [from[0] + (to[0] - from[0]) * t, from[1] + (to[1] - from[1]) * t + sag * 4 * t * (1 - t)] as const;
  pen.strokeStyle = 'rgba(60,20,50,0.7)';
  stroke(pen, 1.5, ...Array.from({ length: 25 }, (_, i) => at(i / 24)));
  for (let i = 0; i < count; i++) {
    // The half step puts each flag in the middle of its share of the string, so neither end has a
    // flag hanging over the fixing point.
    const [x, y] = at((i + 0.5) / count);
    const half = size / 2;
    pen.fillStyle = cssColour(papers[i % 3]);
    pen.beginPath();
    pen.moveTo(x - half, y);
    pen.lineTo(x + half, y);
    pen.lineTo(x + half, y + size * 0.7);
    // The outline arrives at the lower right corner, so the teeth must be counted down to run
    // leftward. Each turn goes to a tip at 0.88 and back to a notch at 0.7; tooth 0 ends on the
    // left edge. Counting up would make the outline cross itself.
    for (let tooth = 3; tooth >= 0; tooth--) {
      pen.lineTo(x - half + (tooth + 0.5) * (size / 4), y + size * 0.88);
      pen.lineTo(x - half + tooth * (size / 4), y + size * 0.7);
    }
    pen.fill();
    pen.fillStyle = 'rgba(70,20,60,0.55)';
    // The holes are dark discs over the paper, not real cuts, so nothing behind a flag shows
    // through them. Offsets and radius scale with size.
    for (const [dx, dy] of [
      [0, 0.22],
      [-0.22, 0.42],
      [0.22, 0.42],
      [0, 0.58],
    ] as const)
      fillDisc(pen, x + dx * size, y + dy * size, size * 0.075);
  }
}

function city(scene: Scene): void {
  const { pen, random, line } = scene;
  glow(pen, 330, line - 70, 520, 0xffc07a, 0.6);
  volcanoes(scene);
  const far: Light = { lit: 0xb06c88, shade: 0x6c4a7c, rim: 'rgba(255,220,190,0.35)', from: -1 };
  const panes = { colours: [0xffd08a], share: 0.25, strength: 0.4 };
  // One low row runs the full width, and taller rows are added only up to 340 and from 1210. The
  // middle stays low, which keeps the volcano, spread over 610 to 1020, in view.
  blocks(pen, random, { from: -20, to: 1560, foot: line, tall: [24, 62], wide: [26, 60], light: far, panes });
  blocks(pen, random, { from: -20, to: 340, foot: line, tall: [60, 150], wide: [30, 52], light: far, panes });
  blocks(pen, random, {
    from: 1210,
    to: 1560,
    foot: line,
    tall: [50, 120],
    wide: [30, 52],
    light: far,
    panes,
  });
  mist(pen, line - 90, line, 0xd0607c, 0.45);
  pen.fillStyle = '#4a3054';
  for (let x = 0; x < 1536; x += 34 + random() * 20) {
    // Leaves clearings around the column at 425 and the opera house at 1112. The loop still takes
    // its next random step, so the planting carries on beyond. The glass tower has no clearing: it
    // is painted afterwards, over the trees behind it.
    if (Math.abs(x - 425) < 62 || Math.abs(x - 1110) < 92) continue;
    tree(pen, random, x, line, 40 + random() * 24);
  }
  wingedColumn(scene, 425);
  latinTower(scene, 1250);
  operaHouse(scene, 1112);
  // From a mast above the picture to the roofs on either side
  for (const side of [-1, 1]) {
    // The mirrored strings stop 12 units short of the centre on each side. With a sag of 150 this
    // one first dips below its roof end, to about line - 197, before it climbs to the mast.
    paperFlags(scene, [768 + side * 800, line - 226], [768 + side * 12, line - 560], 150, 32);
    paperFlags(scene, [768 + side * 800, line - 420], [768 + side * 12, line - 580], 90, 26);
  }
}

globalThis.paintings = paintPlace('mexico-city', {
  sky: [0x2c2a66, 0x7a3f86, 0xd8647c, 0xf6a472],
  crowd: { shade: 0x40204a, rim: 'rgba(255,214,160,0.7)', hairs: darkHair },
  boards: {
    colour: 0x5a1a3a,
    trim: '#d9a02a',
    motif: (p) => {
      for (const [i, x] of [-54, 0, 54].entries()) {
        p.fillStyle = cssColour(papers[i]);
        polygon(
          p,
          [x - 23, -36],
          [x + 23, -36],
          [x + 23, 20],
          [x + 17, 32],
          [x + 11.5, 20],
          [x + 6, 32],
          [x, 20],
          [x - 6, 32],
          [x - 11.5, 20],
          [x - 17, 32],
          [x - 23, 20],
        );
        // Must stay equal to the board's own colour, because that is what makes these dots look
        // like holes in the paper.
        p.fillStyle = '#5a1a3a';
        for (const [dx, dy] of [
          [0, -20],
          [-11, -4],
          [11, -4],
          [0, 8],
        ] as const)
          fillDisc(p, x + dx, dy, 4.5);
      }
    },
  },
  floor: 0x6a4458,
  quality: 0.74,
  city,
});
