/** A red dusk: the round hall of prayer, the palace gate, and the long wall on the hills behind them. */
import { fillDisc } from '#paint/canvas';
import { fade, glow, type Pen, width } from '../scenery';
import { barredCloud } from './cloudBanks';
import { flaredRoof } from './flaredRoofs';
import {
  arch,
  type Light,
  mist,
  paintPlace,
  polygon,
  resized,
  type Scene,
  shaft,
  solid,
  stroke,
} from './kit';
import { treeLine } from './woods';

/**
 * All lights here name the same side, 1, as do those made further down. One that differed would
 * look lit by another sun.
 */
const rim = 'rgba(255,232,184,0.9)';
const marble: Light = { lit: 0xfff0da, shade: 0x8c6c84, rim, from: 1 };
const lacquer: Light = { lit: 0xdc4c34, shade: 0x561a2c, rim: 'rgba(255,190,130,0.5)', from: 1 };
const cobalt: Light = { lit: 0x4f7ed2, shade: 0x182660, rim, from: 1 };
const glazed: Light = { lit: 0xffc04c, shade: 0x8e4a28, rim, from: 1 };

/**
 * The given height is the upper edge, and the body hangs 8 below it. Callers that stack these must
 * step by less than 8 to leave no gap.
 */
function balustrade(pen: Pen, x: number, top: number, half: number): void {
  solid(
    pen,
    [x - half, x + half],
    marble,
    (p) => p.fillRect(x - half, top, 2 * half, 8),
    (p) => {
      p.fillStyle = 'rgba(90,60,90,0.5)';
      p.fillRect(x - half, top + 5, 2 * half, 1.4);
      for (let at = 3; at < 2 * half; at += 4.5) p.fillRect(x - half + at, top + 1.4, 1.2, 3);
    },
  );
}

/** Red columns below a painted beam, and what glows between them. */
function colonnade(
  pen: Pen,
  x: number,
  foot: number,
  half: number,
  tall: number,
  bays: number,
  round = 0,
): void {
  solid(
    pen,
    [x - half, x + half],
    lacquer,
    (p) => p.fillRect(x - half, foot - tall, 2 * half, tall),
    (p) => {
      const bay = (2 * half) / bays;
      p.fillStyle = 'rgba(255,190,96,0.72)';
      for (let i = 0; i < bays; i++) {
        // Middle of the bay on a scale from -1 to 1. With 9 bays the first is at -0.89 and the
        // fifth at 0.
        const at = -1 + (2 * i + 1) / bays;
        // On a round hall the bays crowd towards the sides, as on a cylinder seen from the front.
        // With 9 bays and a half width of 37, the outermost moves from 32.9 to 36.4 off the axis
        // and shrinks to about 1.2 wide, while the middle one is 6.9.
        const turned = round > 0 ? Math.sin((at * Math.PI) / 2) : at;
        const across = bay * 0.6 * (round > 0 ? Math.cos((at * Math.PI) / 2) * 1.4 : 1);
        p.fillRect(x + half * turned - across / 2, foot - tall * 0.66, across, tall * 0.6);
      }
      p.fillStyle = 'rgba(20,74,104,0.95)';
      // The beam is 5 high but at most 0.4 of the storey, so a low storey of 9 gets 3.6 and keeps
      // room for its glow.
      p.fillRect(x - half, foot - tall, 2 * half, Math.min(5, tall * 0.4));
      p.fillStyle = 'rgba(240,190,90,0.8)';
      p.fillRect(x - half, foot - tall + Math.min(5, tall * 0.4), 2 * half, 1);
    },
  );
}

/** Three round roofs over one another, on three terraces. */
function prayerHall(pen: Pen, x: number, foot: number): void {
  // The terraces rise by 7 each and are 8 high, so they overlap by one. The third ends 21 above
  // the foot, which is where the hall begins.
  for (const [step, half] of [74, 65, 56].entries()) balustrade(pen, x, foot - 7 * (step + 1), half);
  const hall = foot - 21;
  colonnade(pen, x, hall, 37, 22, 9, 1);
  // The storeys interlock by numbers: columns of 22 reach above the eaves at 19, which hide their
  // top, and 19 + 15 = 34 is the foot of the next columns. If one height changes, all those above
  // must move with it.
  flaredRoof(
    pen,
    { x, eaves: hall - 19, half: 51, ridge: 28, tall: 15, lift: -1.5 },
    cobalt,
    'rgba(12,18,60,0.5)',
    3.6,
  );
  colonnade(pen, x, hall - 34, 28, 9, 9, 1);
  flaredRoof(
    pen,
    { x, eaves: hall - 41, half: 39, ridge: 20, tall: 14, lift: -1.5 },
    cobalt,
    'rgba(12,18,60,0.5)',
    3.4,
  );
  colonnade(pen, x, hall - 55, 20, 9, 7, 1);
  flaredRoof(
    pen,
    { x, eaves: hall - 62, half: 30, ridge: 2.5, tall: 29, lift: -1.5 },
    cobalt,
    'rgba(12,18,60,0.5)',
    3.2,
  );
  // The pieces of the finial overlap slightly, so that they join into one silhouette: the ball
  // spans 93 to 103 above the hall, between a base ending at 94 and a tip starting at 102.
  solid(pen, [x - 5, x + 5], glazed, (p) => {
    shaft(p, x, hall - 89, 3.4, 5, 2.4);
    fillDisc(p, x, hall - 98, 5);
    shaft(p, x, hall - 102, 1.6, 6, 0.5);
  });
}

/** A wall with five passages carries a hall with two roofs. */
function palaceGate(pen: Pen, x: number, foot: number): void {
  solid(
    pen,
    [x - 86, x + 86],
    lacquer,
    (p) => shaft(p, x, foot, 90, 44, 86),
    (p) => {
      p.fillStyle = '#2a0e1e';
      // Offset from the axis, half width and height; the passages get smaller towards the sides.
      for (const [at, half, tall] of [
        [0, 7.5, 30],
        [-25, 6.5, 26],
        [25, 6.5, 26],
        [-49, 5.5, 23],
        [49, 5.5, 23],
      ])
        arch(p, x + at, foot, half, tall);
      p.fillStyle = 'rgba(255,206,120,0.85)';
      p.fillRect(x - 90, foot - 44, 180, 2.2);
    },
  );
  // Its lower edge is at 51 - 8 = 43, one below the top of the wall at 44, so no sky shows between
  // them.
  balustrade(pen, x, foot - 51, 76);
  colonnade(pen, x, foot - 51, 58, 20, 9);
  // Here too the eaves at 68 cover the top of columns that reach 71, and the upper storey starts
  // at 80, within the lower roof.
  flaredRoof(
    pen,
    { x, eaves: foot - 68, half: 75, ridge: 53, tall: 13, lift: 6 },
    glazed,
    'rgba(110,50,20,0.45)',
    4,
  );
  colonnade(pen, x, foot - 80, 49, 9, 9);
  flaredRoof(
    pen,
    { x, eaves: foot - 87, half: 65, ridge: 40, tall: 23, lift: 7 },
    glazed,
    'rgba(110,50,20,0.45)',
    4,
  );
  solid(pen, [x - 45, x + 45], glazed, (p) => {
    p.fillRect(x - 41, foot - 112, 82, 3.6);
    for (const side of [-1, 1])
      polygon(
        p,
        [x + side * 35, foot - 110],
        [x + side * 43, foot - 109],
        [x + side * 41, foot - 119],
        [x + side * 38, foot - 113],
      );
  });
}

/** Two leaning towers that meet over a void. */
function loopedTower(pen: Pen, x: number, foot: number): void {
  solid(
    pen,
    [x - 32, x + 36],
    { lit: 0xd89084, shade: 0x7c4a68, rim: 'rgba(255,226,180,0.7)', from: 1 },
    (p) => {
      // One outline for both legs: up the left side, over the slanted top, down the right, then
      // back around the void, which stays open to the ground.
      polygon(
        p,
        [x - 34, foot],
        [x - 24, foot - 104],
        [x + 34, foot - 112],
        [x + 38, foot],
        [x + 14, foot],
        [x + 12, foot - 66],
        [x - 8, foot - 76],
        [x - 12, foot],
      );
    },
    (p) => {
      p.strokeStyle = 'rgba(90,40,70,0.35)';
      // Two sets of slanted lines cross into diamonds. They start far outside the tower, since
      // each moves 60 sideways as it rises 120 and the corners would otherwise stay empty.
      for (let at = -140; at < 140; at += 9) {
        stroke(p, 1, [x + at, foot], [x + at + 60, foot - 120]);
        stroke(p, 1, [x + at, foot], [x + at - 60, foot - 120]);
      }
      p.fillStyle = 'rgba(70,30,60,0.35)';
      polygon(
        p,
        [x + 12, foot - 66],
        [x - 8, foot - 76],
        [x - 5, foot - 82],
        [x + 34, foot - 78],
        [x + 36, foot - 66],
      );
    },
  );
}

/** The crest of the hills on which the wall runs. */
const crest = (x: number, line: number) =>
  line - 112 - 30 * Math.sin(x / 118 + 0.4) - 15 * Math.sin(x / 47 + 2) - 6 * Math.sin(x / 19);

function longWall(pen: Pen, line: number): void {
  const towers = [118, 318, 548, 690, 842, 1010, 1246, 1394];
  const slope: Light = { lit: 0x5c9084, shade: 0x2c4c74, rim: 'rgba(255,214,160,0.3)', from: 1 };
  // Hills, wall and towers all take their height from this one curve, so the wall cannot leave the
  // ridge.
  const top = (x: number) => crest(x, line);
  solid(pen, [0, width], slope, (p) => {
    p.beginPath();
    p.moveTo(0, line);
    for (let x = 0; x <= width; x += 4) p.lineTo(x, top(x));
    p.lineTo(width, line);
    p.fill();
  });
  solid(
    pen,
    [0, width],
    { lit: 0xffd48c, shade: 0xe09068, rim: 'rgba(255,244,205,0.95)', from: 1 },
    (p) => {
      p.beginPath();
      // Runs along the upper edge, then back along the lower one, which gives a band 7.5 thick
      // that follows the crest.
      for (let x = 0; x <= width; x += 4) p.lineTo(x, top(x) - 5);
      for (let x = width; x >= 0; x -= 4) p.lineTo(x, top(x) + 2.5);
      p.fill();
      // The battlements reach from 7 to 3 above the crest. The wall ends at 5, so they are rooted
      // in it and 2 units stand out.
      for (let x = 0; x < width; x += 5) p.fillRect(x, top(x) - 7, 2.6, 4);
      for (const x of towers) {
        shaft(p, x, top(x) + 4, 8.5, 21, 7.5);
        for (const at of [-8.5, -4, 0.6, 5.2]) p.fillRect(x + at, top(x) - 20, 3, 5);
      }
    },
    (p) => {
      p.fillStyle = 'rgba(100,50,70,0.65)';
      for (const x of towers) for (const at of [-5, -1, 3]) p.fillRect(x + at, top(x) - 11, 2, 4.5);
    },
  );
}

function city({ pen, random, line }: Scene): void {
  // From back to front, with mist between the layers. Each mist veils all that is already there,
  // so the far hills get three, the wall two, the leaning towers one and the trees none; moving a
  // layer changes how distant it looks.
  glow(pen, 800, line - 130, 470, 0xffb87c, 0.6);
  const cloud: Light = { lit: 0xf49c78, shade: 0x9c4c70, rim: 'rgba(255,220,170,0.6)', from: 1 };
  for (const [x, up, half] of [
    [560, 300, 200],
    [1010, 370, 220],
    [760, 440, 150],
    [1290, 226, 150],
    [240, 236, 130],
  ])
    barredCloud(
      pen,
      random,
      { x, foot: line - up, half, light: cloud, air: up > 300 ? 0x9c4c68 : 0xd86c5c },
      0.6,
    );
  pen.fillStyle = fade(pen, line - 210, line - 130, '#ec5444', '#f88c58');
  // The far hills come later and hide the lower part of the sun: at 800 they reach about 165 above
  // the line, while the disc spans 140 to 204.
  fillDisc(pen, 800, line - 172, 32);
  const far: Light = { lit: 0xb070a0, shade: 0x6c5ca0, rim: 'rgba(255,226,180,0.4)', from: 1 };
  solid(pen, [0, width], far, (p) => {
    p.beginPath();
    p.moveTo(0, line);
    // The same curve as the near hills, but squeezed, shifted and 26 higher, so that the two
    // ridges do not run in parallel.
    for (let x = 0; x <= width; x += 5) p.lineTo(x, crest(1.3 * x + 420, line) - 26);
    p.lineTo(width, line);
    p.fill();
  });
  mist(pen, line - 190, line - 40, 0xffa880, 0.45);
  longWall(pen, line);
  mist(pen, line - 120, line, 0xff9c70, 0.4);
  loopedTower(pen, 238, line);
  mist(pen, line - 80, line, 0xf08068, 0.3);
  const cypresses: Light = { lit: 0x30705c, shade: 0x143c48, rim: 'rgba(255,206,150,0.4)', from: 1 };
  solid(pen, [0, width], cypresses, (p) => {
    treeLine(p, random, [-10, width + 20], 9, (x) => line - 27 - 7 * Math.sin(x / 57) ** 2);
    p.fillRect(0, line - 26, width, 26);
  });
  // Enlarged about the foot, so the hall stays on its ground among the trees.
  resized(pen, [366, line - 17], 1.22, () => prayerHall(pen, 366, line - 17));
  resized(pen, [1140, line - 19], 1.14, () => palaceGate(pen, 1140, line - 19));
}

globalThis.paintings = paintPlace('beijing', {
  sky: [0x182878, 0x68409c, 0xf06c70, 0xffb868],
  crowd: { shade: 0x3c1420, rim: 'rgba(255,206,140,0.7)' },
  boards: {
    colour: 0x4e1712,
    trim: '#b98b34',
    motif: (p) => {
      p.lineWidth = 8;
      for (const [x, radius] of [
        [-34, 22],
        [6, 32],
        [44, 20],
      ]) {
        p.beginPath();
        p.arc(x, 10, radius, Math.PI, 0);
        // Starts where the first arc ended, as 0.35 and 0.65 of the radius add up to the whole. So
        // the stroke goes on without a break and curls inwards as a cloud.
        p.arc(x + radius * 0.35, 10, radius * 0.65, 0, Math.PI * 0.9);
        p.stroke();
      }
    },
  },
  floor: 0x7a4a3a,
  city,
});
