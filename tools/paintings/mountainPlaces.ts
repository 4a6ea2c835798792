/** Places in the mountains. */
import { aboutPoint, linearGradient } from '#paint/canvas';
import { mixLight, scaleLight } from '#paint/colours';
import { paintRandom } from '#paint/seeds';
import { addLight, clouds, light, paintSurface, ramp, smooth } from './fields';
import {
  fade,
  fill,
  floor,
  floorTop,
  height,
  hills,
  logs,
  penOf,
  pines,
  stars,
  stoneWall,
  underSky,
  width,
} from './scenery';

/** Peaks over a lake, before the sun is up. */
function alps(): HTMLCanvasElement {
  const rough = clouds(321, 130, 6);
  const mist = clouds(322, 260, 5);
  // Folding the noise about its middle turns it into sharp crests: 0.5 gives 1, while 0 and 1 give
  // 0. The three weights add up to 1, so the result stays within 0 to 1 if the noise does; the
  // offsets keep the finer folds from lining up with the coarse one.
  const ridge = (x: number, seed: number, size: number) => {
    const fold = (t: number) => 1 - Math.abs(2 * rough(t, seed * 97) - 1);
    return 0.62 * fold(x / size) + 0.26 * fold((x / size) * 2.7 + 40) + 0.12 * fold((x / size) * 7 + 90);
  };
  // The farther range comes first. The heights of the ridge are worked out once for each column,
  // as the colour function needs them, and their neighbours, at every pixel.
  const ranges = [
    { base: 585, tall: 255, size: 1.9, rock: 0x5a6c9a, snow: 0xe9c4c4, line: 0.16 },
    { base: 590, tall: 165, size: 1.3, rock: 0x33507a, snow: 0xb9c6e2, line: 0.24 },
  ].map((range, i) => ({
    ...range,
    tops: Float32Array.from(
      { length: width + 2 },
      (_, x) => range.base - range.tall * ridge(x + 700 * i, i + 1, range.size) ** 1.35,
    ),
  }));
  const canvas = paintSurface([width, height], 1, {
    colour(x, y) {
      let colour = ramp([0x24406e, 0x5a6ea4, 0xc98c98, 0xf0b48c].map(light), (y / 520) ** 1.1);
      colour = addLight(colour, light(0xffd0b0), 0.18 * smooth(0.5, 0.75, mist(x, y * 3)));
      for (const { tops, rock, snow, line, tall } of ranges) {
        const top = tops[Math.floor(x)];
        // Above this ridge the colour of what lies behind stays. Below it the range sets its own
        // colour, so the nearer range hides the farther one.
        if (y < top) continue;
        const deep = (y - top) / tall;
        // Positive where the ridge drops to the right. It counts against the light, so slopes that
        // face left are the sunny ones. The limits keep the index inside `tops`, whose entry at
        // `width` is used near the right edge.
        const fall = tops[Math.min(width, Math.floor(x) + 14)] - tops[Math.max(0, Math.floor(x) - 14)];
        const facet = 2 * rough(x * 2.6 + 1.6 * y, y * 1.5 - 0.9 * x) - 1;
        const sunny = smooth(-0.75, 0.75, 0.012 * -fall + 1.9 * facet);
        // The edges are given high to low, so this is 1 near the crest and 0 farther down. In the
        // first range snow is full to a depth of 0.13 and gone by 0.3, with noise moving that
        // border by up to 0.17.
        const snowy = smooth(line + 0.14, line - 0.03, deep + 0.34 * (rough(x * 4, y * 2.4) - 0.5));
        colour = mixLight(
          scaleLight(light(rock), 0.55 + 0.65 * sunny),
          scaleLight(light(snow), 0.5 + 0.55 * sunny),
          snowy,
        );
        // Haze thickens toward the foot of each range, to at most 0.55, which sets it off from the
        // range in front.
        colour = mixLight(colour, light(0x8d8fb4), 0.55 * smooth(0.25, 0.95, deep));
      }
      return colour;
    },
  });
  const pen = penOf(canvas);
  const random = paintRandom(323);
  pines(pen, random, 540, 58, 0x2b4760);
  pines(pen, random, 566, 84, 0x16293c);
  logs(pen, 0x4a3527, 0xdfe8f4);
  fill(pen, fade(pen, floorTop, height, '#93a6c4', '#b9c8dd'), floorTop);
  return canvas;
}

/** Wooded slopes, one behind the other, each paler than the one before. */
function mistyHills(): HTMLCanvasElement {
  const { canvas, pen, random } = underSky(391, [0x7c98a0, 0x9db4b4, 0xc2cfc6, 0xd6dccc], 0.3);
  // The veil thickens over 90 pixels and stops sharply at `y`, so what is painted next has to
  // cover that edge. It lies only on what is already there: the first hills get three veils, the
  // last pines none.
  const mist = (y: number) =>
    fill(pen, fade(pen, y - 90, y, 'rgba(206,218,208,0)', 'rgba(206,218,208,0.62)'), y - 90, y);
  hills(pen, 392, 350, 120, 420, 0x8aa6a4);
  mist(480);
  hills(pen, 393, 410, 110, 300, 0x628684);
  pines(pen, random, 500, 54, 0x54787a);
  mist(540);
  pines(pen, random, 536, 84, 0x345a58);
  mist(566);
  pines(pen, random, 572, 116, 0x1c3c38);
  logs(pen, 0x4c4434, 0x5c7c44);
  floor(pen, 0x7a8c68);
  return canvas;
}

/** Terraces of warm water under bare rock. */
function thermalLake(): HTMLCanvasElement {
  const { canvas, pen, random } = underSky(401, [0x2c5a8c, 0x5c94b8, 0xa8ccd0, 0xf0dcc0]);
  hills(pen, 402, 345, 150, 230, 0x9c8078);
  hills(pen, 403, 400, 120, 170, 0x7a5c58);
  for (let step = 0; step < 5; step++) {
    const y = 446 + step * 24;
    // The step is at the end of the body, as each basin has its own random width. Starting up to
    // 60 pixels off the left side leaves no gap there.
    for (let x = -60 + random() * 60; x < width; ) {
      const across = 150 + random() * 210;
      // The stone is wider than the basin's share, 0.56 to either side, so neighbours overlap. The
      // water on it is smaller and higher, which leaves a lip of 14 pixels below.
      pen.fillStyle = fade(pen, y, y + 34, '#f2e6d2', '#a88e7c');
      pen.beginPath();
      pen.ellipse(x + across / 2, y + 14, across * 0.56, 22, 0, 0, 2 * Math.PI);
      pen.fill();
      pen.fillStyle = fade(pen, y - 6, y + 20, '#8fe0dc', '#2f9cae');
      pen.beginPath();
      pen.ellipse(x + across / 2, y + 8, across * 0.5, 14, 0, 0, 2 * Math.PI);
      pen.fill();
      x += across;
    }
  }
  stoneWall(pen, random, 0xb49c88);
  floor(pen, 0xc8b49c);
  return canvas;
}

/** The Milky Way above a desert with an observatory. */
function observatory(): HTMLCanvasElement {
  const band = clouds(411, 150, 6);
  const dust = clouds(412, 60, 5);
  const canvas = paintSurface([width, height], 1, {
    colour(x, y) {
      const night = ramp([0x050a20, 0x0c1a3e, 0x24386a, 0x5c5c84].map(light), (y / 580) ** 1.6);
      // Height above or below a slanting line, in units of 150 pixels. The line falls from y = 560
      // at the left to 100 at x = 1000, and the noise bends it by up to 60.
      const toBand = Math.abs(y - 560 + 0.46 * x + 120 * (band(x, y) - 0.5)) / 150;
      const way = smooth(1, 0, toBand) * (0.35 + dust(x, y));
      // Swapping x and y gets a second pattern out of the same noise, so the band's tint doesn't
      // follow its brightness.
      return addLight(night, mixLight(light(0x7a8cd0), light(0xf0c8d8), dust(y, x)), 0.42 * way);
    },
  });
  const pen = penOf(canvas);
  const random = paintRandom(413);
  stars(pen, random, 700, 560);
  hills(pen, 414, 440, 70, 360, 0x2c2c50);
  for (const [x, size] of [
    [330, 1],
    [1190, 1.25],
  ] as const) {
    // Scaled about a point 24 pixels above the foot of the walls, so both domes stand at nearly
    // the same level.
    aboutPoint(pen, x, 540, 0, () => {
      pen.scale(size, size);
      pen.fillStyle = '#7c84a4';
      pen.fillRect(-56, -46, 112, 70);
      pen.fillStyle = linearGradient(
        pen,
        [-60, 0, 60, 0],
        [
          [0, '#d4dcf0'],
          [1, '#5c6488'],
        ],
      );
      pen.beginPath();
      pen.arc(0, -46, 58, Math.PI, 0);
      pen.fill();
      pen.fillStyle = '#141a34';
      pen.beginPath();
      // The opening reaches slightly beyond the dome's curve, so it also breaks the outline.
      pen.moveTo(6, -46);
      pen.lineTo(14, -104);
      pen.lineTo(32, -98);
      pen.lineTo(30, -46);
      pen.fill();
      pen.fillStyle = '#ffc87a';
      for (const window of [-40, -16, 36]) pen.fillRect(window, -26, 10, 16);
    });
  }
  // Nearer hills, painted after the domes so that they cover whatever reaches behind them.
  hills(pen, 415, 520, 46, 260, 0x15152e);
  stoneWall(pen, random, 0x4c4c70);
  floor(pen, 0x5a5678);
  return canvas;
}

export const mountainPlaces = {
  'background-alps': alps,
  'background-alps-fog': mistyHills,
  'background-alps-steam': thermalLake,
  'background-alps-stars': observatory,
};
