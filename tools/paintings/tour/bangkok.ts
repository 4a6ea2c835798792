/** Sunset on the river: the steep temple tower with its four companions, golden roofs and a golden bell. */
import { fillDisc } from '#paint/canvas';
import { cssFaded } from '#paint/colours';
import type { Random } from '#paint/seeds';
import { fade, glow, type Pen, width } from '../scenery';
import { barredCloud } from './cloudBanks';
import {
  arch,
  blocks,
  type Light,
  mist,
  paintPlace,
  polygon,
  reflection,
  resized,
  type Scene,
  solid,
  spire,
  stroke,
} from './kit';
import { treeLine } from './woods';

const rim = 'rgba(255,240,196,0.9)';
/**
 * Height of the strip of water between the foot of the city and the scene's base line.
 */
const shore = 30;

/**
 * Points run from the foot to the tip, in units that are multiplied by the size when drawn. Two
 * points at the same height with different half widths make a ledge.
 */
type Profile = readonly (readonly [tall: number, half: number])[];

/** A round or many-cornered body from its outline, the same on both sides. */
function turned(pen: Pen, x: number, foot: number, size: number, outline: Profile): void {
  // Goes up the left side and comes down the right one. Without the reversal the path would jump
  // from the tip to the right foot and cross itself.
  polygon(
    pen,
    ...outline.map(([tall, half]) => [x - half * size, foot - tall * size] as const),
    ...[...outline].reverse().map(([tall, half]) => [x + half * size, foot - tall * size] as const),
  );
}

const steepTower: Profile = [
  [0, 50],
  [9, 48],
  [9, 43],
  [20, 40],
  [20, 33],
  [33, 29],
  [33, 23],
  [46, 19],
  [46, 16],
  [58, 13.5],
  [58, 15.5],
  [62, 15.5],
  [62, 11],
  [70, 10.5],
  [82, 11],
  [94, 10],
  [104, 7.5],
  [110, 4.5],
  [112, 1.6],
  [126, 0.8],
];
const companion: Profile = [
  [0, 13],
  [10, 12],
  [10, 9],
  [22, 7],
  [22, 8],
  [25, 8],
  [25, 5.5],
  [36, 5.8],
  [44, 3.6],
  [48, 1.2],
  [56, 0.5],
];
const bell: Profile = [
  [0, 32],
  [6, 32],
  [6, 28],
  [12, 28],
  [12, 25],
  [18, 25],
  [18, 22],
  [24, 21],
  [34, 19.5],
  [44, 16],
  [50, 11],
  [51, 8],
  [58, 8],
  [58, 5.5],
  [64, 5.4],
  [80, 3.4],
  [96, 1.6],
  [112, 0.6],
];

function temple(pen: Pen, x: number, foot: number): void {
  const porcelain: Light = { lit: 0xfff0c0, shade: 0xa05c70, rim, from: -1, halo: 0.5 };
  // The first callback gives the silhouette, the second the decoration. The bands in the second
  // are 120 wide whatever the body measures, so they rely on being confined to the silhouette.
  const pillar = (at: number, size: number, outline: Profile) =>
    solid(
      pen,
      [at - 34 * size, at + 34 * size],
      porcelain,
      (p) => turned(p, at, foot, size, outline),
      (p) => {
        // Height of the last outline point, so the bands follow the size of the body. For the
        // steep tower it is 126, and the bands stop below 0.88 of that, about 111, to leave the
        // needle bare.
        const top = outline[outline.length - 1][0] * size;
        for (let y = 3; y < top * 0.88; y += 3.6) {
          p.fillStyle = 'rgba(110,50,90,0.32)';
          p.fillRect(at - 60, foot - y, 120, 1.2);
        }
        // Ribs run at a fixed share of the half width and so lean in with the outline: at 0.7, a
        // half width of 50 puts the rib 35 from the axis. The last two points are left out, since
        // ribs would merge on the thin tip.
        for (const share of [-0.7, -0.36, 0.36, 0.7]) {
          p.strokeStyle = 'rgba(110,50,90,0.36)';
          stroke(
            p,
            1.1,
            ...outline
              .slice(0, -2)
              .map(([tall, half]) => [at + half * share * size, foot - tall * size] as const),
          );
        }
        p.fillStyle = 'rgba(80,170,150,0.4)';
        for (let y = 8; y < top * 0.8; y += 14.4) p.fillRect(at - 60, foot - y, 120, 1.4);
      },
    );
  // The order gives the depth. The inner pair stands 36 from the axis, within the foot of the
  // tower, and is partly hidden by it; the outer pair comes last, larger, and overlaps the tower's
  // foot from the front.
  for (const side of [-1, 1]) pillar(x + side * 36, 0.92, companion);
  pillar(x, 1, steepTower);
  pen.fillStyle = 'rgba(84,36,76,0.85)';
  // Niches with their foot 23, 49 and 67 above the ground, narrower as the tower narrows. They are
  // painted before the outer companions so that those can stand in front.
  for (const [up, half] of [
    [22, 3.4],
    [48, 3],
    [66, 2.6],
  ])
    arch(pen, x, foot - up - 1, half, 8);
  for (const side of [-1, 1]) pillar(x + side * 58, 1.08, companion);
}

/** Gables in three steps, each roof orange with a green hem, each ridge with its curled horn. */
function palaceHall(pen: Pen, x: number, foot: number): void {
  const wall: Light = { lit: 0xfff0dc, shade: 0x8c6484, rim, from: -1 };
  solid(
    pen,
    [x - 42, x + 42],
    wall,
    (p) => p.fillRect(x - 40, foot - 40, 80, 40),
    (p) => {
      p.fillStyle = 'rgba(120,60,60,0.75)';
      for (const at of [-25, -5, 15]) {
        p.fillRect(x + at, foot - 31, 10, 31);
        polygon(p, [x + at - 1, foot - 30], [x + at + 5, foot - 39], [x + at + 11, foot - 30]);
      }
      p.fillStyle = 'rgba(255,206,110,0.8)';
      for (const at of [-38, -14, 6, 33]) p.fillRect(x + at, foot - 40, 4.5, 40);
    },
  );
  const roof = (half: number, eaves: number, tall: number) => {
    // A larger inset draws the same roof smaller: the ends move in by it and the ridge sinks by
    // one and a half times as much, while the eaves keep their height. For the lowest roof an
    // inset of 4 lowers the ridge from 74 to 68 above the foot.
    const slope = (p: Pen, inner: number) => {
      p.beginPath();
      p.moveTo(x - half + inner, foot - eaves);
      p.quadraticCurveTo(
        x - half * 0.3 + inner * 0.3,
        foot - eaves - tall * 0.32,
        x,
        foot - eaves - tall + inner * 1.5,
      );
      p.quadraticCurveTo(
        x + half * 0.3 - inner * 0.3,
        foot - eaves - tall * 0.32,
        x + half - inner,
        foot - eaves,
      );
      p.fill();
    };
    solid(pen, [x - half, x + half], { lit: 0xffa03c, shade: 0xa83c34, rim, from: -1 }, (p) => {
      slope(p, 0);
      // The horns and the finial belong to the silhouette, so they take the same light as the
      // roof.
      for (const side of [-1, 1]) {
        p.lineWidth = 2;
        p.beginPath();
        p.moveTo(x + side * (half - 2), foot - eaves - 1);
        p.quadraticCurveTo(x + side * (half + 7), foot - eaves - 1, x + side * (half + 6), foot - eaves - 9);
        p.stroke();
      }
      p.beginPath();
      p.moveTo(x, foot - eaves - tall + 4);
      p.quadraticCurveTo(x - 3, foot - eaves - tall - 4, x + 1, foot - eaves - tall - 11);
      p.stroke();
    });
    // Smaller copies go over the full roof, green first and gold on top, so what remains of each
    // colour is a border along the slopes. Swapping the two would hide the gold.
    pen.fillStyle = '#2f7a5c';
    slope(pen, 4);
    pen.fillStyle = '#f4b84c';
    slope(pen, 7.5);
  };
  // From the bottom up, because each roof overlaps the one below: the lowest ridge is at 34 + 40 =
  // 74, while the next eaves are already at 46.
  roof(54, 34, 40);
  roof(43, 46, 38);
  roof(32, 58, 44);
  // The carved field below the topmost gable
  pen.fillStyle = 'rgba(150,60,40,0.6)';
  // Rows of 1, 3, 5, 7 and 9 dots make a triangle. Its last row is 64 above the foot, just over
  // the topmost eaves at 58.
  for (let row = 0; row < 5; row++)
    for (let at = -row; at <= row; at++) fillDisc(pen, x + at * 4.4, foot - 84 + row * 5, 1.4);
}

function goldenBell(pen: Pen, x: number, foot: number): void {
  solid(
    pen,
    [x - 24, x + 24],
    { lit: 0xffe07c, shade: 0xa8582c, rim: 'rgba(255,252,224,0.95)', from: -1, halo: 0.4 },
    (p) => turned(p, x, foot, 1.06, bell),
    (p) => {
      p.fillStyle = 'rgba(140,70,30,0.4)';
      // The heights are scaled by 1.06 like the outline, so that the first bands lie on its
      // ledges: the one from 7 starts at 7.4 and covers the ledge at 6.4. A change of the bell's
      // size has to be made here too.
      for (const y of [7, 13, 19, 25, 53]) p.fillRect(x - 40, foot - y * 1.06, 80, 1.6);
      for (let y = 62; y < 100; y += 4) p.fillRect(x - 8, foot - y, 16, 1.5);
    },
  );
}

/** A glass tower; a ribbon of cubes winds around it, as if it crumbled there. */
function crumblingTower(pen: Pen, random: Random, x: number, line: number): void {
  const [half, tall, cube] = [21, 204, 7];
  solid(
    pen,
    [x - half, x + half],
    { lit: 0xf0a898, shade: 0x5c3c7c, rim, from: -1 },
    (p) => {
      p.fillRect(x - half, line - tall, 2 * half, tall);
      p.globalCompositeOperation = 'destination-out';
      for (let step = 0; step < 22; step++) {
        // One, two or three cubes, as the factor stays below 3.4. The number is drawn in every
        // step, even in steps 8 to 11 that cut nothing.
        const bite = Math.floor(1 + 2.4 * random()) * cube;
        const y = line - tall + 14 + step * cube;
        // The upper steps eat into the right wall, the lower ones into the left. Each cut reaches
        // 40 beyond the wall, and the extra 0.4 makes neighbouring cuts overlap, so no thin line
        // is left between them.
        if (step < 8) p.fillRect(x + half - bite, y, 40, cube + 0.4);
        if (step > 11) p.fillRect(x - half - 40, y, 40 + bite, cube + 0.4);
      }
      p.globalCompositeOperation = 'source-over';
    },
    (p) => {
      for (let step = 4; step < 17; step++) {
        // The ribbon starts on the right wall and moves 3.6 to the left with each row, from 21 in
        // step 4 to about -22 in step 16. So it links the bites on the upper right with those on
        // the lower left.
        const middle = half - (step - 4) * 3.6;
        for (let at = -1; at < 2; at++) {
          p.fillStyle = random() < 0.5 ? 'rgba(60,28,90,0.7)' : 'rgba(255,216,160,0.6)';
          p.fillRect(x + middle + at * cube, line - tall + 14 + step * cube, cube - 1, cube - 1);
        }
      }
      p.fillStyle = 'rgba(70,36,100,0.3)';
      // The lines share the step of the cubes and start one unit above their first row, so they
      // fall into the gaps between the rows.
      for (let y = line - tall + 13; y < line; y += cube) p.fillRect(x - half, y, 2 * half, 1.2);
    },
  );
}

/** Two tall red posts under a carved beam. */
function redSwing(pen: Pen, x: number, line: number): void {
  solid(pen, [x - 24, x + 24], { lit: 0xe8443c, shade: 0x701c3c, rim, from: -1 }, (p) => {
    // Each side has a post of 128 and a shorter outer brace of 76, both leaning inwards. The beams
    // that follow join the two sides.
    for (const side of [-1, 1]) {
      polygon(
        p,
        [x + side * 27, line],
        [x + side * 17, line - 128],
        [x + side * 13, line - 128],
        [x + side * 20, line],
      );
      polygon(
        p,
        [x + side * 36, line],
        [x + side * 19, line - 76],
        [x + side * 17, line - 76],
        [x + side * 31, line],
      );
    }
    p.fillRect(x - 25, line - 122, 50, 5);
    p.fillRect(x - 21, line - 108, 42, 3.6);
    polygon(
      p,
      [x - 28, line - 128],
      [x - 15, line - 133],
      [x, line - 144],
      [x + 15, line - 133],
      [x + 28, line - 128],
      [x + 20, line - 124],
      [x - 20, line - 124],
    );
  });
}

/**
 * All horizontal offsets are multiplied by the direction, so 1 puts the raised bow on the right
 * and -1 mirrors the whole boat. The hull reaches 6 sizes below the given foot.
 */
function longTailBoat(pen: Pen, x: number, foot: number, size: number, to: -1 | 1): void {
  pen.fillStyle = '#3c1c3c';
  pen.beginPath();
  pen.moveTo(x - to * 44 * size, foot - 6 * size);
  pen.quadraticCurveTo(x, foot + 5 * size, x + to * 36 * size, foot - 4 * size);
  pen.quadraticCurveTo(x + to * 48 * size, foot - 9 * size, x + to * 54 * size, foot - 22 * size);
  pen.quadraticCurveTo(x + to * 46 * size, foot + 3 * size, x + to * 26 * size, foot + 6 * size);
  pen.lineTo(x - to * 36 * size, foot + 6 * size);
  pen.fill();
  pen.fillStyle = '#d87844';
  polygon(
    pen,
    [x - to * 30 * size, foot - 15 * size],
    [x + to * 18 * size, foot - 15 * size],
    [x + to * 22 * size, foot - 11 * size],
    [x - to * 32 * size, foot - 11 * size],
  );
  pen.strokeStyle = '#3c1c3c';
  for (const at of [-28, -4, 17])
    stroke(pen, 1.4 * size, [x + to * at * size, foot - 12 * size], [x + to * at * size, foot]);
  stroke(pen, 1.6 * size, [x - to * 40 * size, foot - 8 * size], [x - to * 66 * size, foot + 5 * size]);
}

function city({ pen, random, line }: Scene): void {
  // Painted from back to front, so each call may cover what came before. All painters share one
  // random sequence: a new call that draws from it changes everything random after it.
  const water = line - shore;
  glow(pen, 660, line - 90, 480, 0xffb45c, 0.65);
  const cloud: Light = { lit: 0xf08c6c, shade: 0x9c3c74, rim: 'rgba(255,214,150,0.6)', from: -1 };
  // Position, height above the base line and half width. Clouds higher than 300 get the darker air
  // colour, the lower ones the warmer one.
  for (const [x, up, half] of [
    [520, 330, 190],
    [960, 270, 230],
    [700, 420, 160],
    [180, 214, 130],
    [1060, 470, 170],
  ])
    barredCloud(
      pen,
      random,
      { x, foot: line - up, half, light: cloud, air: up > 300 ? 0xb43c70 : 0xec6858 },
      0.6,
    );
  // The fade spans 150 to 50 above the line, a little more than the disc, which reaches from 144
  // to 56.
  pen.fillStyle = fade(pen, line - 150, line - 50, '#e83c50', '#f46c4c');
  fillDisc(pen, 680, line - 100, 44);
  const far: Light = { lit: 0xb464b0, shade: 0x64409c, rim: 'rgba(255,226,170,0.4)', from: -1 };
  const row = { from: -10, to: 1560, foot: water, wide: [18, 44] } as const;
  blocks(pen, random, {
    ...row,
    tall: [20, 92],
    light: far,
    panes: { colours: [0xffe0a0], share: 0.25, strength: 0.4 },
  });
  crumblingTower(pen, random, 1322, water);
  mist(pen, line - 130, water, 0xff8c70, 0.5);
  const trees: Light = { lit: 0x2c8c70, shade: 0x0c4454, rim: 'rgba(255,206,140,0.5)', from: -1 };
  solid(pen, [0, width], trees, (p) => {
    // The squared sine keeps the ground between 0 and 8 above the water and never below it. The
    // spires after it stand 90 to 170 apart, by chance.
    treeLine(p, random, [-10, 1560], 9, (x) => water - 8 * Math.sin(x / 61) ** 2);
    for (let x = 20; x < 1540; x += 90 + 80 * random()) spire(p, x, water, 5, 34 + 10 * random());
  });
  redSwing(pen, 232, water);
  glow(pen, 384, water - 50, 260, 0xffc040, 0.6);
  glow(pen, 1140, water - 50, 260, 0xffc040, 0.6);
  // Enlarged about a point on the shore, so that the buildings grow upwards and sideways but stay
  // on the ground. The bell overlaps the right end of the hall and therefore comes after it.
  resized(pen, [384, water], 1.12, () => temple(pen, 384, water + 2));
  resized(pen, [1092, water], 1.12, () => palaceHall(pen, 1092, water + 2));
  resized(pen, [1178, water], 1.12, () => goldenBell(pen, 1178, water + 2));
  // This strip covers the shore from 1 above the water line to 3 below it, and with it the feet of
  // the buildings, which were set 2 too low on purpose of being hidden here.
  solid(pen, [0, width], { lit: 0xd89c7c, shade: 0x6c3c64, rim, from: -1 }, (p) =>
    p.fillRect(0, water - 1, width, 4),
  );
  reflection(pen, water + 3, line, cssFaded(0x3c3c9c, 0.4));
  // Boats follow the reflection so that they lie on top of the water. The lower a boat sits, the
  // nearer it seems, so the size falls with the offset: 0.9 at 9, 0.7 at 6, 0.6 at 5.
  longTailBoat(pen, 700, water + 9, 0.9, 1);
  longTailBoat(pen, 918, water + 6, 0.7, -1);
  longTailBoat(pen, 560, water + 5, 0.6, -1);
}

// Loading the module has this one effect: paintAll waits until the global exists and then calls
// its painters by key.
globalThis.paintings = paintPlace('bangkok', {
  sky: [0x24187c, 0x8c2ca0, 0xff5484, 0xffc04c],
  crowd: { shade: 0x3c1434, rim: 'rgba(255,214,130,0.7)' },
  boards: {
    colour: 0x5a1414,
    trim: '#c89a36',
    motif: (p) => {
      for (const [x, lean] of [
        [-48, -12],
        [-16, 12],
        [16, -12],
        [48, 12],
      ]) {
        // A flame with a base 28 wide and its tip moved by the lean, which alternates. The bases
        // are 32 apart, so a gap of 4 remains.
        p.beginPath();
        p.moveTo(x - 14, 40);
        p.quadraticCurveTo(x - 20, 4, x + lean, -36);
        p.quadraticCurveTo(x + 22, 6, x + 14, 40);
        p.fill();
      }
      p.fillRect(-70, 46, 140, 5);
    },
  },
  floor: 0x7c4448,
  city,
});
