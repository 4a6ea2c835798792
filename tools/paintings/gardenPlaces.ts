/** Gardens and what grows in them. */
import { aboutPoint, fillDisc } from '#paint/canvas';
import { cssColour, cssFaded } from '#paint/colours';
import type { Random } from '#paint/seeds';
import {
  barrierTop,
  blurred,
  fade,
  fence,
  fill,
  floor,
  floorTop,
  glow,
  hills,
  lantern,
  type Pen,
  stars,
  stoneWall,
  underSky,
  width,
} from './scenery';

/** A garden of blossoming trees and paper lanterns, at dusk. */
function garden(): HTMLCanvasElement {
  // Everything goes onto one canvas from back to front, so the order of the calls decides what
  // hides what: the sky first, then hills, pagodas, trees and lanterns, and the fence and floor
  // last.
  const { canvas, pen, random } = underSky(341, [0x1c2450, 0x5a3f7a, 0xc0607a, 0xf2a070]);
  hills(pen, 343, 480, 70, 420, 0x4b3a68);
  pagoda(pen, 1150, 566, 0x2a1c40, 0.7);
  pagoda(pen, 330, 566, 0x35264e, 0.45);
  // A lean is in radians from upright and a positive one tips to the right, so the trees near both
  // edges bend inward. The third number is the tree's nominal height, by which its branches and
  // leaves are scaled.
  for (const [x, lean, tall] of [
    [96, 0.25, 210],
    [640, -0.16, 165],
    [905, 0.2, 180],
    [1440, -0.25, 215],
  ] as const)
    tree(pen, random, [x, 590, tall], lean, [0x9c4a74, 0xd67a9c, 0xf2adc2]);
  for (const [from, to, y] of [
    [120, 620, 330],
    [660, 920, 356],
    [930, 1430, 326],
  ] as const) {
    // A parabola that is 0 at both ends and 60 in the middle: the first string hangs from 330 down
    // to 390 at t = 0.5. The lanterns use it too, which keeps them on the string.
    const sag = (t: number) => y + 60 * (1 - (2 * t - 1) ** 2);
    pen.strokeStyle = '#1d1430';
    pen.lineWidth = 3;
    pen.beginPath();
    // Adding 0.05 twenty times doesn't give exactly 1, so the limit lies a little above it;
    // otherwise rounding could drop the last stretch of string. The first lineTo on an empty path
    // only sets the starting point.
    for (let t = 0; t <= 1.001; t += 0.05) pen.lineTo(from + (to - from) * t, sag(t));
    pen.stroke();
    // About one lantern for 88 pixels: 500 / 88 gives 6, and 260 / 88 gives 3.
    const count = Math.round((to - from) / 88);
    for (let i = 0; i < count; i++) {
      // The middle of the lantern's equal share, so none hangs at the very end of a string. With
      // six, the first is at t = 1/12.
      const t = (i + 0.5) / count;
      lantern(pen, from + (to - from) * t, sag(t) + 24, i % 3 === 1 ? 0xffb04a : 0xff6a48);
    }
  }
  fence(pen, 0x4a2028, 0x7c3a38, 0xa8504a);
  floor(pen, 0x7a7284);
  return canvas;
}

/**
 * The origin is the middle of the foot, so `size` shrinks the building toward its base line and
 * leaves it standing there.
 */
function pagoda(pen: Pen, x: number, base: number, colour: number, size = 1): void {
  aboutPoint(pen, x, base, 0, () => {
    pen.scale(size, size);
    // Storeys rise by 66 and their half widths shrink: 104, 87, 70, 53. The name `floor` hides the
    // imported function inside this loop.
    for (let floor = 0; floor < 4; floor++) {
      const y = -floor * 66;
      const half = 104 - floor * 17;
      pen.fillStyle = cssColour(colour);
      // The wall reaches from 46 above the storey's line to 2 below it. As the roof beneath ends
      // 14 above that line, the two overlap and no sky shows between them.
      pen.fillRect(-half * 0.62, y - 46, half * 1.24, 48);
      pen.fillStyle = 'rgba(255,190,110,0.75)';
      for (let i = -2; i <= 2; i++) pen.fillRect(i * half * 0.23 - 6, y - 34, 12, 22);
      pen.fillStyle = cssColour(colour);
      pen.beginPath();
      // The eaves reach out to 1.15 of the half width, and the curves draw the roof in to 0.42 of
      // it, 30 higher. The lower edge is shorter than the eaves, which gives them their upturned
      // points.
      pen.moveTo(-half * 1.15, y - 50);
      pen.quadraticCurveTo(-half * 0.6, y - 54, -half * 0.42, y - 80);
      pen.lineTo(half * 0.42, y - 80);
      pen.quadraticCurveTo(half * 0.6, y - 54, half * 1.15, y - 50);
      pen.lineTo(half * 0.9, y - 40);
      pen.lineTo(-half * 0.9, y - 40);
      pen.fill();
    }
    // The spire takes the fill colour left by the last roof. That roof ends at -278 and the spire
    // starts at -274, so they join without a gap.
    pen.fillRect(-3, -330, 6, 56);
  });
}

/** Its crown in three colours, dark ones first; none for a bare tree. */
function tree(
  pen: Pen,
  random: Random,
  [x, y, tall]: readonly [number, number, number],
  lean: number,
  leaves: readonly number[],
): void {
  // Filled while the branches grow and read only afterwards, so all of the leaves lie over all of
  // the wood.
  const tips: [number, number][] = [];
  pen.strokeStyle = '#2a1826';
  // Draws one branch and then calls itself for two thinner ones from its end. Both the wood and
  // the leaves draw on the same `random`, so changing the number or order of its calls changes
  // every tree painted after that.
  const grow = (fromX: number, fromY: number, angle: number, length: number, thick: number): void => {
    const [toX, toY] = [fromX + Math.cos(angle) * length, fromY + Math.sin(angle) * length];
    pen.lineWidth = thick;
    pen.beginPath();
    pen.moveTo(fromX, fromY);
    pen.lineTo(toX, toY);
    pen.stroke();
    // This ends the recursion. A branch is less than 0.78 times as long as its parent, so from a
    // trunk of 0.42 the limit is passed after three to five forks, which gives 8 to 32 tips.
    if (length < tall * 0.13) {
      tips.push([toX, toY]);
      return;
    }
    for (const side of [-1, 1]) {
      // One branch turns off to each side, by 0.28 to 0.7 radians, so the two never grow along the
      // same line.
      const turn = angle + side * (0.28 + random() * 0.42);
      grow(toX, toY, turn, length * (0.66 + random() * 0.12), thick * 0.66);
    }
  };
  // Angle 0 points right and y grows downward, so a quarter turn back is straight up. A tree with
  // `tall` 200 has a trunk 84 long and 17 thick.
  grow(x, y, lean - Math.PI / 2, tall * 0.42, tall * 0.085);
  // One size for each leaf colour, taken by index, so `leaves` may hold at most three. They get
  // smaller so that the darker discs still show round the lighter ones.
  const sizes = [0.085, 0.066, 0.036];
  for (const [i, colour] of leaves.entries()) {
    pen.fillStyle = cssFaded(colour, 0.82);
    for (const [tipX, tipY] of tips) {
      for (let blob = 0; blob < 5; blob++) {
        const atX = tipX + (random() - 0.5) * 0.3 * tall;
        // The first colour sits 0.03 of the height lower and the third as much higher, so the
        // crown is shaded below and bright on top. For a `tall` of 200 that is 6 pixels either
        // way.
        const atY = tipY + ((random() - 0.5) * 0.2 + 0.03 * (1 - i)) * tall;
        fillDisc(pen, atX, atY, tall * sizes[i] * (0.5 + 0.7 * random()));
      }
    }
  }
}

/** Maples in every colour of a fire. */
function autumn(): HTMLCanvasElement {
  const { canvas, pen, random } = underSky(431, [0x6a9cc4, 0xa4c0cc, 0xe8d8b0, 0xf4c88c], 0.3);
  hills(pen, 432, 420, 110, 340, 0xa8745c);
  const crowns = [
    [0x7a2a1c, 0xc04a24, 0xe87a34],
    [0x8a5218, 0xd08a24, 0xf0b84c],
    [0x6a1c24, 0xa82c30, 0xd85a44],
  ];
  // The back row goes onto a layer of its own, so the blur doesn't touch the sky and hills already
  // painted. Its trees are 120 to 160 tall against 185 or more in front, which sets them farther
  // away.
  blurred(pen, 1.6, (layer) => {
    for (let x = 20; x < width; x += 92)
      tree(layer, random, [x, 575, 120 + random() * 40], 0, crowns[Math.floor(random() * 3)]);
  });
  // The crowns go round in turn here, so neighbours always differ; the back row picks them at
  // random.
  for (const [i, x] of [110, 400, 690, 1010, 1240, 1450].entries()) {
    tree(pen, random, [x, 590, 185 + random() * 50], (random() - 0.5) * 0.3, crowns[i % 3]);
  }
  stoneWall(pen, random, 0x8a8074);
  for (let i = 0; i < 260; i++) {
    pen.fillStyle = cssColour(crowns[i % 3][1]);
    // The square crowds the leaves toward the upper end of their 90 pixels: half of them land in
    // the first 22.5. A turn of up to 3 radians is nearly all a rectangle needs, as it looks the
    // same after half a turn.
    aboutPoint(pen, random() * width, floorTop - 6 + random() ** 2 * 90, random() * 3, () =>
      pen.fillRect(-7, -4, 14, 8),
    );
  }
  floor(pen, 0x9c7c58);
  return canvas;
}

/** Nobody has lived here for a hundred years. Or have they? */
function manor(): HTMLCanvasElement {
  const { canvas, pen, random } = underSky(441, [0x0a0c1c, 0x1c2440, 0x3c4a5c, 0x7c8a6c], 0.9);
  glow(pen, 1090, 410, 330, 0xe8f0b0, 0.45);
  pen.fillStyle = '#d8dca8';
  fillDisc(pen, 1090, 410, 92);
  hills(pen, 442, 470, 70, 300, 0x28303c);
  aboutPoint(pen, 1060, 520, 0, () => {
    pen.fillStyle = '#11131e';
    // Left edge, width, wall height and roof height. The parts meet exactly, as -120 + 74 = -46
    // and -46 + 110 = 64, so a change to one width means moving its neighbours.
    for (const [x, wide, tall, roof] of [
      [-120, 74, 104, 62],
      [-46, 110, 78, 46],
      [64, 60, 134, 78],
    ] as const) {
      pen.fillRect(x, -tall, wide, tall + 50);
      pen.beginPath();
      pen.moveTo(x - 9, -tall);
      pen.lineTo(x + wide / 2, -tall - roof);
      pen.lineTo(x + wide + 9, -tall);
      pen.fill();
    }
    pen.fillStyle = '#f0b040';
    // Upper left corners, measured from the same origin as the walls. They come after the whole
    // silhouette, so no wall can cover a lit window.
    for (const [x, y] of [
      [-98, -74],
      [-72, -74],
      [-26, -48],
      [6, -48],
      [36, -48],
      [86, -98],
      [86, -54],
      [-98, -30],
    ])
      pen.fillRect(x, y, 13, 22);
  });
  for (const [x, tall, lean] of [
    [90, 250, 0.2],
    [330, 170, -0.1],
    [640, 200, 0.15],
    [860, 130, -0.2],
    [1400, 240, -0.2],
  ] as const) {
    // With no leaf colours the crown loop never runs, and only the branches remain.
    tree(pen, random, [x, 590, tall], lean, []);
  }
  fence(pen, 0x10121a, 0x2c3040, 0x3c4254, 40);
  floor(pen, 0x4a5248);
  return canvas;
}

/** Hundreds of wishes rise over the river. */
function lanternRiver(): HTMLCanvasElement {
  const { canvas, pen, random } = underSky(451, [0x081028, 0x102448, 0x1c4064, 0x3c6a7c], 0.6);
  stars(pen, random, 160);
  hills(pen, 452, 440, 80, 280, 0x12283c);
  fill(pen, fade(pen, 512, barrierTop, '#1c4a60', '#0c2436'), 512, barrierTop);
  pen.strokeStyle = '#8a3430';
  pen.lineWidth = 17;
  pen.beginPath();
  // The deck of a bridge: the arc's top is at y = 440 and its ends are near 519, just below the
  // waterline at 512. The thinner arc, 26 higher, is its rail.
  pen.arc(430, 690, 250, Math.PI * 1.24, Math.PI * 1.76);
  pen.stroke();
  pen.lineWidth = 6;
  pen.beginPath();
  pen.arc(430, 664, 250, Math.PI * 1.24, Math.PI * 1.76);
  pen.stroke();
  for (let i = 0; i < 46; i++) {
    // A larger `far` makes a larger lantern, from 0.35 to 1.1 of full size. They aren't sorted, so
    // a small one may lie over a large one.
    const far = random();
    const size = 0.35 + 0.75 * far;
    const [x, y] = [random() * width, 60 + random() * 420];
    aboutPoint(pen, x, y, (random() - 0.5) * 0.2, () => {
      pen.scale(size, size);
      skyLantern(pen);
    });
  }
  for (let i = 0; i < 40; i++) {
    pen.fillStyle = cssFaded(0xff9a3c, 0.1 + 0.15 * random()); // they shine in the water
    pen.fillRect(random() * width, 516 + random() * 42, 20 + random() * 50, 3);
  }
  fence(pen, 0x1c1c30, 0x5c2c30, 0x8a3c38, 84);
  floor(pen, 0x4c5870);
  return canvas;
}

/**
 * Drawn about the origin, from about -33 to 32, so the caller must move, tilt and scale the pen
 * first. The glow comes before the paper so that it stays behind it.
 */
function skyLantern(pen: Pen): void {
  glow(pen, 0, 8, 78, 0xff9a3c, 0.5);
  pen.fillStyle = fade(pen, -34, 34, '#e87a34', '#ffe0a0');
  pen.beginPath();
  pen.moveTo(-15, 32);
  pen.bezierCurveTo(-22, 8, -30, -8, -22, -26);
  pen.quadraticCurveTo(0, -40, 22, -26);
  pen.bezierCurveTo(30, -8, 22, 8, 15, 32);
  pen.fill();
}

/**
 * The values are the functions themselves, so a picture is painted only when its entry is called.
 */
export const gardenPlaces = {
  'background-garden': garden,
  'background-garden-leaves': autumn,
  'background-garden-bats': manor,
  'background-garden-lanterns': lanternRiver,
};
