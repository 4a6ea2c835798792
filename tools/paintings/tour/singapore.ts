/** Night by the bay: three towers under one ship, trees of light, the lotus, the great wheel. */
import { fillDisc } from '#paint/canvas';
import { cssFaded } from '#paint/colours';
import type { Random } from '#paint/seeds';
import { fade, glow, type Pen, stars, width } from '../scenery';
import {
  beam,
  blocks,
  floodlight,
  type Light,
  mist,
  paintPlace,
  polygon,
  reflection,
  type Scene,
  solid,
  stroke,
  windows,
} from './kit';
import { treeLine } from './woods';

/**
 * Paints a night harbour from back to front on one pen: stars and glows, two rows of blocks, mist,
 * then the wheel, the beams, the towers, the petals, the trees and the stone figure, standing on
 * or near the height water, which is line - shore. Each of these parts gets a middle x and a foot
 * and measures its shapes from them, so it can be moved as a whole. city fixes the order of
 * painting, and paintPlace receives city as a callback with the colours.
 */
const shore = 34;

/** Each tower leans on a second leg; a long hull lies across all three and juts out at one end. */
function towersWithShip(pen: Pen, random: Random, x: number, foot: number): void {
  const glass: Light = { lit: 0xf0dcc4, shade: 0x54508c, rim: 'rgba(255,244,220,0.8)', from: -1, halo: 0.35 };
  const top = foot - 92;
  for (const at of [-44, 0, 44])
    solid(
      pen,
      [x + at - 17, x + at + 17],
      glass,
      (p) => {
        p.beginPath();
        p.moveTo(x + at - 18, foot);
        // The sides curve from 18 at the foot to 12 at the top. With the towers 44 apart this
        // leaves 8 between their feet and 20 between their tops.
        p.quadraticCurveTo(x + at - 13, foot - 40, x + at - 12, top);
        p.lineTo(x + at + 12, top);
        p.quadraticCurveTo(x + at + 13, foot - 40, x + at + 18, foot);
        p.fill();
      },
      (p) => {
        // The dark wedge that parts the two legs: 3 wide at the top and 11 at the foot.
        p.fillStyle = 'rgba(40,34,90,0.55)';
        p.beginPath();
        p.moveTo(x + at + 1, top);
        p.lineTo(x + at + 4, top);
        p.quadraticCurveTo(x + at + 4, foot - 40, x + at + 8, foot);
        p.lineTo(x + at - 3, foot);
        p.fill();
        for (let y = top + 3; y < foot; y += 4) {
          p.fillStyle = 'rgba(40,34,90,0.34)';
          p.fillRect(x + at - 20, y, 40, 1.5);
        }
        windows(p, random, [x + at - 16, top, x + at + 16, foot], {
          colours: [0xffe6b0],
          share: 0.4,
          strength: 0.7,
          step: [4, 4],
          size: [2.4, 2],
        });
        floodlight(p, foot - 40, foot, 0xc860d8, 0.45);
      },
    );
  // Painted after the towers, and its underside at top + 1 lies 1 below their tops, so no sky
  // shows between. The tower tops reach 56 to either side of x; the hull goes to 86 on the left
  // but 72 on the right, which makes the long overhang.
  solid(
    pen,
    [x - 80, x + 74],
    { lit: 0xffffff, shade: 0x7c80b4, rim: 'rgba(255,255,255,0.95)', from: -1, halo: 0.5 },
    (p) => {
      p.beginPath();
      p.moveTo(x - 86, top - 12);
      p.quadraticCurveTo(x, top - 8, x + 72, top - 13);
      p.quadraticCurveTo(x + 72, top - 3, x + 58, top + 1);
      p.lineTo(x - 56, top + 1);
      p.quadraticCurveTo(x - 76, top - 2, x - 86, top - 12);
      p.fill();
      for (let at = -66; at < 66; at += 7) fillDisc(p, x + at, top - 12 - 1.5 * random(), 2 + 1.4 * random());
      p.fillRect(x - 20, top - 17, 26, 6);
    },
    (p) => {
      p.fillStyle = 'rgba(70,230,214,0.85)';
      p.fillRect(x - 70, top - 3.6, 136, 2);
      p.fillStyle = 'rgba(60,130,100,0.75)';
      p.fillRect(x - 90, top - 20, 170, 9);
    },
  );
}

/** A trunk of steel rods that spread into a crown; lamps wander up and down in it. */
function steelTree(pen: Pen, x: number, foot: number, tall: number, colour: number): void {
  const reach = tall * 0.36;
  glow(pen, x, foot - tall * 0.8, tall * 0.8, colour, 0.5);
  const rods: Light = { lit: 0xffd8fa, shade: colour, rim: 'rgba(255,240,255,0.9)', from: -1, halo: 0.5 };
  solid(
    pen,
    [x - reach * 0.7, x + reach],
    rods,
    (p) => {
      p.lineWidth = 1.5;
      for (let i = -9; i <= 9; i++) {
        // The sine spaces the 19 rods as if they stood around a round trunk seen from the side:
        // wide apart in the middle and crowded at the edges. For i = 3 side is already 0.5, for i
        // = 9 it is 1.
        const side = Math.sin((i / 9) * (Math.PI / 2));
        p.beginPath();
        p.moveTo(x + side * tall * 0.085, foot);
        p.bezierCurveTo(
          x + side * tall * 0.05,
          foot - tall * 0.5,
          x + side * tall * 0.06,
          foot - tall * 0.72,
          x + side * reach,
          foot - tall * (0.97 + 0.03 * (1 - side * side)),
        );
        p.stroke();
      }
      // Flat rings that hold the rods together. The widest one belongs to the rod tips: its centre
      // at 0.97 of the height matches the outermost tips, and its upper edge, 0.03 higher, matches
      // the middle one at 1.
      for (const [share, up] of [
        [1, 0.97],
        [0.72, 0.915],
        [0.44, 0.85],
      ]) {
        p.beginPath();
        p.ellipse(x, foot - tall * up, reach * share, tall * 0.03, 0, 0, 2 * Math.PI);
        p.stroke();
      }
    },
    (p) => floodlight(p, foot - tall * 0.6, foot, 0x30c8d0, 0.7),
  );
  // Plants climb the trunk
  pen.fillStyle = fade(pen, foot - tall * 0.62, foot - tall * 0.2, 'rgba(30,90,90,0)', 'rgba(30,90,90,0.7)');
  polygon(
    pen,
    [x - tall * 0.07, foot],
    [x - tall * 0.04, foot - tall * 0.6],
    [x + tall * 0.04, foot - tall * 0.6],
    [x + tall * 0.07, foot],
  );
}

/** Fingers of different length around a bowl. */
function lotusHall(pen: Pen, x: number, foot: number): void {
  const petals = [
    [-46, 30],
    [-30, 40],
    [46, 26],
    [32, 36],
    [-14, 46],
    [17, 44],
    [1, 50],
  ];
  // Each pair is the sideways lean of the tip and its height. The order is from back to front: the
  // widely leaning petals come first and the almost upright one of 50 last, over the feet of the
  // others.
  for (const [lean, tall] of petals)
    solid(
      pen,
      [x - 46, x + 46],
      { lit: 0xbcb4e0, shade: 0x50488c, rim: 'rgba(230,224,255,0.55)', from: -1 },
      (p) => {
        p.beginPath();
        p.moveTo(x - 9 + lean * 0.2, foot);
        p.quadraticCurveTo(x + lean * 0.7 - 12, foot - tall * 0.5, x + lean - 5, foot - tall);
        p.lineTo(x + lean + 7, foot - tall + 2);
        p.quadraticCurveTo(x + lean * 0.7 + 9, foot - tall * 0.4, x + 9 + lean * 0.2, foot);
        p.fill();
      },
    );
}

function greatWheel(pen: Pen, x: number, foot: number): void {
  const radius = 76;
  // The hub is 92 above foot, so the rim stays 16 clear of the ground and the cabins, 5 farther
  // out, still have room below them.
  const hub = foot - radius - 16;
  glow(pen, x, hub, 130, 0x5878f0, 0.35);
  pen.strokeStyle = 'rgba(176,196,255,0.45)';
  for (let i = 0; i < 28; i++) {
    const angle = (i * Math.PI) / 14;
    stroke(pen, 0.8, [x, hub], [x + radius * Math.cos(angle), hub + radius * Math.sin(angle)]);
  }
  pen.strokeStyle = '#a8c0ff';
  for (const [size, thick] of [
    [radius, 3],
    [radius - 6, 1.2],
  ]) {
    pen.lineWidth = thick;
    pen.beginPath();
    pen.arc(x, hub, size, 0, 2 * Math.PI);
    pen.stroke();
  }
  for (let i = 0; i < 28; i++) {
    // The half step puts the cabins midway between the 28 spokes. They are plain upright
    // rectangles that are not turned with the angle, so they hang level all the way round.
    const angle = ((i + 0.5) * Math.PI) / 14;
    pen.fillStyle = i % 2 === 0 ? '#ff9cd8' : '#a0e8ff';
    pen.fillRect(x + (radius + 5) * Math.cos(angle) - 3, hub + (radius + 5) * Math.sin(angle) - 2.4, 6, 4.8);
  }
  pen.strokeStyle = '#b8c4f0';
  for (const side of [-1, 1]) stroke(pen, 3.4, [x, hub], [x + side * 34, foot]);
}

/** Half lion, half fish, and a jet of water from its mouth. */
function lionFish(pen: Pen, x: number, foot: number): void {
  const stone: Light = { lit: 0xffffff, shade: 0x6c78b4, rim: 'rgba(255,255,255,0.95)', from: -1, halo: 0.4 };
  const carved = 'rgba(70,78,146,0.6)';
  solid(
    pen,
    [x - 18, x + 46],
    stone,
    (p) => {
      p.beginPath();
      p.moveTo(x - 16, foot);
      p.bezierCurveTo(x - 26, foot - 22, x - 10, foot - 34, x - 13, foot - 56);
      p.lineTo(x + 18, foot - 62);
      p.bezierCurveTo(x + 26, foot - 38, x + 18, foot - 22, x + 30, foot - 18);
      p.bezierCurveTo(x + 38, foot - 16, x + 38, foot - 30, x + 30, foot - 40);
      p.bezierCurveTo(x + 42, foot - 40, x + 48, foot - 34, x + 50, foot - 46);
      p.bezierCurveTo(x + 60, foot - 26, x + 52, foot, x + 32, foot);
      p.fill();
    },
    (p) => {
      p.strokeStyle = carved;
      p.lineWidth = 1.2;
      for (let row = 0; row < 8; row++)
        for (let at = -21; at < 40; at += 7) {
          p.beginPath();
          // Half circles open at the top, as y grows downward. Their width of 7.2 just fills the
          // step of 7, and odd rows move by 3.5, half a step, so that they interlock like scales.
          p.arc(x + at + 3.5 * (row % 2), foot - 48 + row * 6.4, 3.6, 0, Math.PI);
          p.stroke();
        }
    },
  );
  // The mane falls back in locks, then the face before it
  solid(
    pen,
    [x - 14, x + 26],
    stone,
    (p) => {
      for (let i = 0; i < 11; i++) {
        // From -2.1 to 1.5 the discs run from the upper left over the top and down the right side
        // to the bottom. The left is left out because the face is painted there next.
        const angle = -2.1 + i * 0.36;
        const [out, size] = [16 + (i % 2) * 3, 7.5];
        fillDisc(p, x + 4 + out * Math.cos(angle), foot - 70 + out * 1.15 * Math.sin(angle), size);
      }
      fillDisc(p, x + 5, foot - 68, 18);
    },
    (p) => {
      p.strokeStyle = carved;
      p.lineWidth = 1.4;
      for (let i = 0; i < 8; i++) {
        const angle = -1.8 + i * 0.42;
        p.beginPath();
        p.arc(x + 5 + 15 * Math.cos(angle), foot - 69 + 17 * Math.sin(angle), 5, angle - 1.2, angle + 1.6);
        p.stroke();
      }
    },
  );
  solid(
    pen,
    [x - 24, x + 12],
    stone,
    (p) => {
      p.beginPath();
      p.moveTo(x + 6, foot - 86);
      p.bezierCurveTo(x - 4, foot - 91, x - 10, foot - 85, x - 12, foot - 79);
      p.lineTo(x - 22, foot - 74);
      p.quadraticCurveTo(x - 25, foot - 69, x - 20, foot - 67.5);
      p.lineTo(x - 11, foot - 66);
      p.lineTo(x - 18, foot - 61.5);
      p.quadraticCurveTo(x - 17, foot - 56, x - 8, foot - 54);
      p.quadraticCurveTo(x + 8, foot - 52, x + 11, foot - 66);
      p.fill();
    },
    (p) => {
      p.fillStyle = '#30366c';
      polygon(p, [x - 9, foot - 79], [x - 3, foot - 80.5], [x - 4, foot - 77]);
      p.strokeStyle = carved;
      stroke(p, 1.3, [x - 11, foot - 81], [x - 2, foot - 83.5]);
      stroke(p, 1.3, [x - 16, foot - 70], [x - 11, foot - 74]);
    },
  );
  pen.strokeStyle = 'rgba(206,232,255,0.8)';
  for (const [reach, thick] of [
    [68, 3.6],
    [77, 1.6],
    [60, 1.8],
  ]) {
    pen.lineWidth = thick;
    pen.beginPath();
    // All three streams leave from one point between the lips, just in front of the corner of the
    // mouth at x - 11, foot - 66. If the face is redrawn, this point has to move with it.
    pen.moveTo(x - 15, foot - 64.5);
    pen.quadraticCurveTo(x - reach * 0.74, foot - 74, x - reach, foot + 2);
    pen.stroke();
  }
}

function city({ pen, random, line }: Scene): void {
  const water = line - shore;
  stars(pen, random, 90, 200);
  glow(pen, 430, line - 70, 420, 0xa040b0, 0.55);
  glow(pen, 1120, line - 70, 420, 0x2890a8, 0.5);
  // Shared by both rows of blocks; the second overrides from and to. Between 340 and 500 no blocks
  // are asked for, which is where the three towers and their hull stand, around 424.
  const row = { from: 500, to: 1010, foot: water, wide: [22, 46] } as const;
  const panes = { colours: [0xffd8a0, 0x9cd8ff], share: 0.4, strength: 0.42 };
  blocks(pen, random, {
    ...row,
    tall: [54, 128],
    light: { lit: 0x4c4c94, shade: 0x2a2c68, rim: 'rgba(190,200,255,0.3)', from: -1 },
    panes,
  });
  blocks(pen, random, {
    ...row,
    from: -10,
    to: 340,
    tall: [20, 62],
    light: { lit: 0x40407c, shade: 0x222458, rim: 'rgba(190,200,255,0.3)', from: -1 },
    panes,
  });
  mist(pen, line - 140, water, 0x7848b0, 0.5);
  greatWheel(pen, 216, water);
  // The beams start at water - 104, the height of the deck in towersWithShip: its top is 92 above
  // foot and the deck 12 above that. They are painted first so that the hull covers their lower
  // ends. A change in the height of the towers has to be repeated here.
  for (const [to, colour] of [
    [250, 0x60e0ff],
    [420, 0xd080ff],
    [610, 0x60e0ff],
  ] as const)
    beam(pen, [424, water - 104], [to, -20], 26, colour, 0.3);
  towersWithShip(pen, random, 424, water);
  lotusHall(pen, 574, water);
  solid(
    pen,
    [980, width],
    { lit: 0x2c6c70, shade: 0x12304c, rim: 'rgba(140,255,230,0.4)', from: -1 },
    (p) => {
      // Squaring the sine keeps it from going negative, so the tree line swells between 0 and 6
      // above water and does not sink below it.
      treeLine(p, random, [990, 1560], 9, (x) => water - 6 * Math.sin(x / 40) ** 2);
    },
  );
  // The trees go from the shortest, 74, to the tallest, 116, so that the tallest ends up in front.
  steelTree(pen, 1212, water, 74, 0x6c50e0);
  steelTree(pen, 1050, water, 84, 0x6c50e0);
  steelTree(pen, 1160, water, 96, 0xb040c8);
  steelTree(pen, 1104, water, 116, 0xc83cb8);
  pen.strokeStyle = 'rgba(255,214,160,0.8)';
  pen.lineWidth = 2.2;
  pen.beginPath();
  // A bridge hung between the trees at 1050 and 1160, with its ends tied to those two positions.
  // It sags to about 40 above water near 1104 and is painted last, so it passes in front of the
  // trunk there.
  pen.moveTo(1050, water - 46);
  pen.quadraticCurveTo(1104, water - 34, 1160, water - 48);
  pen.stroke();
  lionFish(pen, 1350, water + 4);
  reflection(pen, water + 2, line, cssFaded(0x141c58, 0.35));
}

globalThis.paintings = paintPlace('singapore', {
  sky: [0x060a2c, 0x14185c, 0x3c2c84, 0x7c3c94],
  crowd: { shade: 0x14183c, rim: 'rgba(170,236,255,0.55)' },
  boards: {
    colour: 0x0f3e40,
    trim: '#3ad8c8',
    // The first bar takes the fill colour that the caller has set; the legs and the lower bar get
    // their own.
    motif: (p) => {
      p.fillRect(-80, -26, 160, 4);
      p.fillStyle = '#9a6ad8';
      for (const x of [-60, 0, 60]) p.fillRect(x - 3, -22, 6, 50);
      p.fillRect(-80, 32, 160, 6);
    },
  },
  floor: 0x2c4858,
  city,
});
