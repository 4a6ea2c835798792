/** Paddles of ice, stone, fire and sky. Lengths are template pixels. */
import { fillDisc } from '#paint/canvas';
import { cssColour, mixLight, scaleLight, white } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { paintRandom } from '#paint/seeds';
import { addLight, cells, clamp01, clouds, light, ramp, type Surface, smooth } from './fields';
import { bands, outline, type Pen, type Points, shape, sparkle } from './paddleBrush';
import type { PaddleFace } from './paddleFile';

/**
 * Paints five paddle faces from noise, cells and pen drawings. Each surface is a set of functions
 * that answer for one point at a time, and some faces add a drawing laid on top and a tint for the
 * handle. Noise and shapes are built once when a face is made and then sampled by closures, so a
 * shared one, such as the volcano's slope, keeps relief, colour and glow on the same edge. Random
 * numbers come from fixed seeds, so an extra draw shifts those after it.
 */
const { cx, cy } = PADDLE_TEMPLATE;

/** A frozen pane: broad facets, hoar frost creeping in from the rim. */
function ice(): Surface {
  const facet = cells(21, 46);
  const small = cells(22, 13);
  const rime = clouds(23, 26);
  const ferns = shape((pen) => {
    // Draws one twig, then six pairs of smaller ones along it. From depth 2 a root makes 1 + 12 +
    // 144 = 157 strokes, so one more level would multiply the work by about twelve.
    const grow = (x: number, y: number, angle: number, length: number, depth: number) => {
      const [toX, toY] = [x + Math.cos(angle) * length, y + Math.sin(angle) * length];
      pen.lineWidth = 0.7 + depth * 0.5;
      pen.beginPath();
      pen.moveTo(x, y);
      pen.lineTo(toX, toY);
      pen.stroke();
      if (depth === 0) return;
      for (let i = 1; i <= 6; i++) {
        // Dividing by 6.5 keeps the last pair short of the tip, at t = 0.92. The factor (1.15 - t)
        // shrinks the twigs on the way there: on a root of 62 the first are about 22 long, the
        // last about 5.
        const t = i / 6.5;
        for (const side of [-1, 1]) {
          grow(
            x + (toX - x) * t,
            y + (toY - y) * t,
            angle + side * 1.05,
            length * 0.36 * (1.15 - t),
            depth - 1,
          );
        }
      }
    };
    for (let i = 0; i < 9; i++) {
      const angle = (i / 9) * 2 * Math.PI + 0.3;
      grow(cx + Math.cos(angle) * 104, cy + Math.sin(angle) * 110, angle + Math.PI + 0.2, 62, 2);
    }
  });
  return {
    height(x, y) {
      const { id, x: mx, y: my, toEdge } = facet(x, y);
      // The cell's id serves as an angle, so a facet leans its own way. Cosine and sine make a
      // unit vector, so all are equally steep before the fade at their edges.
      const tilt = (x - mx) * Math.cos(id * 40) + (y - my) * Math.sin(id * 40);
      return 0.34 * tilt * smooth(0, 5, toEdge) + 2.4 * smooth(0, 4, toEdge) + 0.5 * ferns(x, y);
    },
    colour(x, y) {
      const { id, toEdge } = facet(x, y);
      const deep = ramp([0x4e9fd0, 0x9ad4ee, 0xd9f2fb].map(light), id * 0.8 + 0.25 * small(x, y).id);
      const edge = 1 - smooth(0.3, 2.2, toEdge);
      const rim = smooth(70, 112, Math.hypot(x - cx, (y - cy) * 0.95)) * rime(x, y);
      // Rime and ferns can add up to more than 1 where both are strong, hence the clamp before the
      // sum serves as a share of white.
      return mixLight(
        mixLight(deep, light(0xf6fdff), 0.8 * edge),
        light(0xffffff),
        clamp01(1.2 * rim + 0.85 * ferns(x, y)),
      );
    },
    gloss: () => 0.9,
  };
}

function amethystRock(): Surface {
  const dust = clouds(51, 40);
  return {
    colour(x, y) {
      const glow = 1 - smooth(10, 150, Math.hypot(x - cx, y - 200));
      return scaleLight(mixLight(light(0x24103c), light(0x7a3fae), glow), 0.7 + 0.6 * dust(x, y));
    },
  };
}

/** A cluster that grows out of the handle. */
function crystals(pen: Pen): void {
  const random = paintRandom(52);
  // Painted in this order, so a later shard covers an earlier one: the five short ones at the end
  // hide the feet of the long ones. Angles are radians from upright, positive to the right.
  const shards: [angle: number, length: number, width: number][] = [
    [-1.25, 112, 30],
    [1.25, 112, 30],
    [-0.95, 152, 34],
    [0.98, 146, 34],
    [-0.62, 176, 36],
    [0.62, 182, 36],
    [-0.3, 204, 38],
    [0.34, 196, 36],
    [0.02, 190, 46],
    [-0.78, 98, 30],
    [0.8, 96, 30],
    [-0.42, 120, 34],
    [0.4, 126, 34],
    [-0.08, 106, 40],
  ];
  for (const [angle, length, width] of shards) {
    const tone = 0.75 + random() * 0.5;
    const facet = (points: Points, from: number, to: number) => {
      const shade = pen.createLinearGradient(0, 0, 0, -length);
      shade.addColorStop(0, cssColour(from));
      shade.addColorStop(1, cssColour(to));
      pen.fillStyle = shade;
      outline(pen, points);
      pen.closePath();
      pen.fill();
    };
    pen.save();
    pen.translate(cx + angle * 26, 226);
    pen.rotate(angle);
    const half = width / 2;
    // Up is negative here, with the foot at 0. For a shard 112 long and 30 wide the shoulder is at
    // -83.5, the ridge at x -4.5 and the tip at (-1.8, -112).
    const shoulder = -length + width * 0.95;
    const ridge = -half * 0.3;
    const tip = [ridge * 0.4, -length] as const;
    pen.globalAlpha = 0.9;
    facet(
      [[-half, 0], [-half, shoulder], tip, [ridge, shoulder + 8], [ridge, 0]],
      0x6a3aa0,
      tone > 1 ? 0xe6c8ff : 0xcfa4f4,
    );
    facet(
      [
        [ridge, 0],
        [ridge, shoulder + 8],
        [half * 0.55, shoulder + 4],
        [half * 0.55, 0],
      ],
      0x46207a,
      0x9a62d8,
    );
    facet(
      [
        [half * 0.55, 0],
        [half * 0.55, shoulder + 4],
        [half, shoulder - 2],
        [half, 0],
      ],
      0x2a1150,
      0x6a3aa8,
    );
    facet([[ridge, shoulder + 8], tip, [half * 0.55, shoulder + 4]], 0x8a50c8, 0xb07ae8);
    facet([[half * 0.55, shoulder + 4], tip, [half, shoulder - 2]], 0x55309a, 0x7a48b8);
    pen.globalAlpha = 1;
    pen.strokeStyle = white(0.75);
    pen.lineWidth = 1.1;
    outline(pen, [[-half, 0], [-half, shoulder], tip, [half, shoulder - 2], [half, 0]]);
    pen.stroke();
    pen.strokeStyle = white(0.45);
    outline(pen, [[ridge, 0], [ridge, shoulder + 8], tip, [half * 0.55, shoulder + 4], [half * 0.55, 0]]);
    pen.stroke();
    pen.restore();
  }
  for (const [x, y, size] of [
    [88, 52, 11],
    [160, 34, 9],
    [186, 96, 7],
    [62, 116, 7],
  ] as const)
    sparkle(pen, x, y, size);
}

/** A mountain that spits fire; its streams run down to the handle. */
function volcano(): Surface {
  const rough = clouds(82, 26);
  const smoke = clouds(83, 52);
  const peak = [cx, 104] as const;
  // Above 0 is rock, the rest is sky. Before the noise shifts it, the rock starts at y 110 under
  // the peak and near y 146 at 60 px to the side. The noise is read at y 0, so a column crosses
  // the edge just once.
  const slope = (x: number, y: number) =>
    y - peak[1] - 6 - 0.034 * Math.abs(x - cx) ** 1.7 + 14 * (rough(x, 0) - 0.5);
  const random = paintRandom(84);
  const streams = [
    [-13, -1.25],
    [-6, -0.42],
    [2, 0.2],
    [8, 0.72],
    [14, 1.5],
  ].map(([from, lean]) => {
    let x = cx + from;
    return Array.from({ length: 17 }, (_, i): readonly [number, number] => {
      // Steps widen on the way down, so the streams fan out. Without the jitter the first one
      // drifts 1.25 * 74.8, about 94 px, to the left over its 17 steps.
      x += lean * (2.4 + 0.25 * i) + (random() - 0.5) * 7;
      return [x, peak[1] + 2 + i * 9];
    });
  });
  const flows = (width: number) => (pen: Pen) => {
    for (const stream of streams) {
      pen.lineWidth = width;
      outline(pen, stream);
      pen.stroke();
    }
  };
  const core = shape(flows(5), 0.8);
  const glow = shape(flows(13), 5);
  const fountain = (x: number, y: number) => {
    const up = peak[1] + 8 - y;
    // The jet widens with the square of the height: 7 px to each side at its foot, 34.5 px at 50
    // up. The square would widen it below the foot too, so that side is cut to 0.
    const spread = 7 + 0.011 * up * up;
    return up < 0
      ? 0
      : smooth(1, 0.2, Math.abs(x - cx + 18 * (smoke(x, y * 1.5) - 0.5)) / spread) * smooth(96, 20, up);
  };
  const fire = [0xb41c04, 0xff5a0a, 0xffb028, 0xfff2a8].map(light);
  return {
    height: (x, y) => (slope(x, y) > 0 ? 9 * rough(x * 1.6, y * 1.2) : 0),
    colour(x, y) {
      if (slope(x, y) > 0) return scaleLight(light(0x3c2622), 0.6 + 0.8 * rough(x * 2, y * 2));
      const ash = smoke(x * 1.1, y * 1.4);
      const near = 1 - smooth(10, 128, Math.hypot(x - cx, y - peak[1]));
      return ramp([0x2a0c10, 0x8a2410, 0xe8641c, 0xffb45a].map(light), 0.95 * near + 0.65 * (ash - 0.42));
    },
    glow(x, y) {
      if (slope(x, y) > 0) {
        const hot = core(x, y);
        return addLight(
          scaleLight(ramp(fire, 0.3 + 0.7 * hot), hot),
          light(0xff3a08),
          0.4 * glow(x, y) * (1 - hot),
        );
      }
      const jet = fountain(x, y);
      return scaleLight(ramp(fire, jet), jet);
    },
  };
}

function embers(pen: Pen): void {
  const random = paintRandom(85);
  for (let i = 0; i < 70; i++) {
    const angle = -Math.PI / 2 + (random() - 0.5) * 2.1;
    const reach = 20 + random() * 86;
    const [x, y] = [cx + Math.cos(angle) * reach, 100 + Math.sin(angle) * reach];
    pen.fillStyle = random() < 0.5 ? '#ffd76a' : '#ff8a2a';
    fillDisc(pen, x, y, 0.6 + random() * 1.7);
  }
}

/** A great spiral, seen at a slant. */
function galaxy(): Surface {
  const gas = clouds(91, 46, 6);
  const wisps = clouds(92, 20, 5);
  const at = (x: number, y: number) => {
    const [dx, dy] = [x - cx, y - cy];
    const across = dx * Math.cos(0.5) + dy * Math.sin(0.5);
    // After a turn of 0.5 radians the short axis is stretched by 1 / 0.62, so that points of equal
    // radius form a slanted oval in the picture.
    const down = (dy * Math.cos(0.5) - dx * Math.sin(0.5)) / 0.62;
    return { radius: Math.hypot(across, down), angle: Math.atan2(down, across) };
  };
  return {
    colour(x, y) {
      const { radius, angle } = at(x, y);
      // Twice the angle gives two arms, and as a whole number it closes without a seam where atan2
      // jumps. The logarithm winds them; the 0.7 keeps it finite at radius 0.
      const wave = Math.cos(2 * angle - 5.4 * Math.log(radius / 16 + 0.7) + 1.5 * (gas(x, y) - 0.5));
      const arm = smooth(-0.2, 1, wave) * smooth(138, 40, radius);
      const sky = mixLight(light(0x12183e), light(0x3a2c7c), gas(x + 50, y));
      const dust = 0.45 + 1.1 * wisps(x, y);
      let colour = addLight(
        sky,
        ramp([0xffd9f0, 0x9ab4ff, 0x4a7cff].map(light), radius / 105),
        0.95 * arm * dust,
      );
      colour = addLight(colour, light(0xff5fae), 0.5 * smooth(0.62, 0.8, gas(x * 1.7, y * 1.7)) * arm);
      return addLight(colour, light(0xffe9c0), 1.5 * Math.exp(-radius / 13) + 0.35 * Math.exp(-radius / 36));
    },
  };
}

function starField(pen: Pen): void {
  const random = paintRandom(93);
  for (let i = 0; i < 340; i++) {
    const size = random() < 0.06 ? 1.5 : 0.35 + random() * 0.55;
    pen.fillStyle = random() < 0.3 ? 'rgba(190,215,255,0.95)' : white(0.4 + random() * 0.6);
    fillDisc(pen, random() * 256, random() * 240, size);
  }
  for (const [x, y, size] of [
    [58, 66, 12],
    [196, 52, 9],
    [186, 176, 11],
    [78, 186, 8],
  ] as const)
    sparkle(pen, x, y, size);
}

/** A thunderhead over the sea: a heap of balls, lit from above. */
function storm(): Surface {
  const wisps = clouds(102, 22, 2);
  const drift = clouds(101, 60, 4);
  const puffs = [
    [66, 78, 26],
    [92, 62, 27],
    [120, 50, 29],
    [150, 58, 28],
    [178, 76, 25],
    [200, 94, 20],
    [44, 98, 20],
    [80, 98, 24],
    [108, 90, 25],
    [138, 92, 27],
    [166, 102, 22],
    [24, 108, 13],
    [220, 108, 13],
  ] as const;
  const heap = (x: number, y: number) => {
    const bend = 5 * (wisps(x, y) - 0.5);
    let sum = 0;
    for (const [px, py, radius] of puffs) {
      const inside = radius ** 2 - (x + bend - px) ** 2 - (y - bend - py) ** 2;
      if (inside > 0) sum += inside ** 5; // the balls melt into each other
    }
    // Fifth powers of squares, then the tenth root: a lone ball of radius 29 gives back 29 at its
    // middle, and two such balls on one spot only about 31. The last factor cuts the heap off to a
    // flat base.
    return sum ** 0.1 * smooth(122, 111, y + 2 * bend);
  };
  // Noise squeezed 14-fold across and stretched downwards makes thin streaks, and 0.35 * y slants
  // them. They begin only below the cloud.
  const rain = (x: number, y: number) =>
    smooth(0.72, 0.9, drift((x + 0.35 * y) * 14, y * 0.6)) * smooth(112, 130, y);
  return {
    height: (x, y) => 0.75 * heap(x, y),
    colour(x, y) {
      const cover = smooth(0, 7, heap(x, y));
      const sky = ramp([0x2a62b8, 0x1d4a96, 0x5f9be0].map(light), y / 190 + 0.3 * (drift(x, y) - 0.5));
      const cloud = ramp([0xf2f8ff, 0xa8c8f0, 0x34588e].map(light), (y - 28) / 92);
      const air = mixLight(mixLight(sky, light(0xb8d8ff), 0.45 * rain(x, y)), cloud, cover);
      const sea = mixLight(light(0x174487), light(0x7fb4ee), 0.7 * smooth(0.55, 0.7, drift(x * 0.6, y * 5)));
      return mixLight(air, sea, smooth(186, 189, y));
    },
  };
}

function lightning(pen: Pen): void {
  const random = paintRandom(108);
  const bolt = (x: number, y: number, toY: number, lean: number, width: number): void => {
    const points: [number, number][] = [[x, y]];
    while (y < toY) {
      y += 9 + random() * 12;
      x += lean * 6 + (random() - 0.5) * 26;
      points.push([x, y]);
      // Only wide bolts fork. A branch of the 4.2 bolt is 1.89 wide, under the limit, so branches
      // don't fork again. A branch is stroked inside this call, before its parent, which then lies
      // on top.
      if (width > 2.5 && random() < 0.4)
        bolt(x, y, Math.min(toY, y + 50), random() < 0.5 ? -1.6 : 1.6, width * 0.45);
    }
    for (const [style, factor] of [
      ['rgba(120,170,255,0.22)', 6],
      ['rgba(170,205,255,0.6)', 2.6],
      ['#ffffff', 1],
    ] as const) {
      pen.strokeStyle = style;
      pen.lineWidth = width * factor;
      outline(pen, points);
      pen.stroke();
    }
  };
  bolt(104, 110, 186, 0.1, 4.2);
  bolt(168, 110, 188, -0.3, 3);
}

/**
 * Functions, not finished faces, so nothing is built for a paddle until its entry is called.
 */
export const natureFaces: Record<string, () => PaddleFace> = {
  'paddle-ice': () => ({ surface: ice() }),
  'paddle-amethyst': () => ({
    surface: amethystRock(),
    overlay: crystals,
    inlay: bands(0x8a5cc0, [
      [256, 5],
      [266, 5],
    ]),
  }),
  'paddle-lava': () => ({ surface: volcano(), overlay: embers, inlay: bands(0xc04a20, [[322, 10]]) }),
  'paddle-galaxy': () => ({ surface: galaxy(), overlay: starField }),
  'paddle-storm': () => ({ surface: storm(), overlay: lightning }),
};
