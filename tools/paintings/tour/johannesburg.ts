/** A storm at sunset on the high plain: the round tower with its ring of light, the painted cooling towers, purple trees. */
import { fillDisc, linearGradient } from '#paint/canvas';
import { cssColour, cssFaded } from '#paint/colours';
import { fade, glow, type Pen, width } from '../scenery';
import {
  blocks,
  cableFan,
  cloud,
  darkHair,
  type Light,
  leafyTree,
  mist,
  paintPlace,
  polygon,
  ridge,
  type Scene,
  shaft,
  solid,
  stroke,
} from './kit';

/**
 * Paints one city from back to front: glows, sun, clouds and lightning, then the plain and its
 * haze, the houses, the landmarks and last the trees. `paintPlace` takes this as the `city`
 * function, together with the colours of sky, crowd and boards, and paints spectators, boards and
 * floor over its foot. The bodies of the landmarks go through `solid`, which first fills a
 * silhouette and then draws details that show only inside it, so details may run past the edge.
 * One random sequence serves the whole picture: an extra draw anywhere changes what is painted
 * after it.
 */
const concrete: Light = {
  lit: 0xffc890,
  shade: 0x6c3c6c,
  rim: 'rgba(255,240,200,0.95)',
  from: -1,
  halo: 0.25,
};

/** Fifty floors in a ring, and on top a band of light that the whole city sees. */
function roundTower({ pen, random, line }: Scene, x: number): void {
  const top = line - 126;
  // Only the upper half of a flat ellipse, from left to right, so each floor line arches 4 px
  // upward in the middle.
  const ring = (p: Pen, y: number, radius: number) => p.ellipse(x, y, radius, 4, 0, Math.PI, 2 * Math.PI);
  solid(
    pen,
    [x - 28, x + 30],
    concrete,
    (p) => p.fillRect(x - 30, top, 60, line - top),
    (p) => {
      // Floors bend with the wall; toward its edges the windows crowd
      for (let y = top + 6; y < line + 6; y += 5.4) {
        p.strokeStyle = 'rgba(60,34,60,0.55)';
        p.lineWidth = 2.4;
        p.beginPath();
        ring(p, y, 30);
        p.stroke();
        for (let i = 0; i < 13; i++) {
          if (random() > 0.3) continue;
          // Equal steps of angle, not of x, make the windows crowd at the sides: i = 0 lands about
          // 28 px left of the middle, i = 6 in the middle, i = 12 about 28 px right of it.
          const angle = Math.PI * (0.08 + 0.07 * i);
          p.fillStyle = cssFaded(0xffdc90, 0.5 + 0.5 * random());
          p.fillRect(x - Math.cos(angle) * 29 - 1.2, y - Math.sin(angle) * 4 - 1.2, 2.6, 2.6);
        }
      }
      p.strokeStyle = 'rgba(255,226,190,0.5)';
      for (const px of [-25, -15, 0, 15, 25]) stroke(p, 1.3, [x + px, top], [x + px, line]);
    },
  );
  // A body of its own, because it has other colours than the wall. Its radius of 32.5 overhangs
  // the wall's 30, and it must come second to cover the wall's upper end.
  solid(
    pen,
    [x - 31, x + 31],
    { lit: 0xff6a52, shade: 0xb02450, rim: 'rgba(255,220,190,1)', from: -1, halo: 0.9 },
    (p) => {
      p.beginPath();
      ring(p, top - 18, 32.5);
      p.lineTo(x + 32.5, top + 2);
      // Runs back from right to left. The final `true` keeps to the upper half of the ellipse, so
      // the lower edge arches like the upper one; clockwise, it would bulge downward.
      p.ellipse(x, top + 2, 32.5, 4, 0, 2 * Math.PI, Math.PI, true);
      p.fill();
    },
    (p) => {
      p.strokeStyle = 'rgba(255,236,210,0.95)';
      p.lineWidth = 2.2;
      for (const y of [top - 16.5, top + 1]) {
        p.beginPath();
        ring(p, y, 32.5);
        p.stroke();
      }
    },
  );
}

/** A bare shaft; near its head six round decks, each wider than the one below. */
function telecomTower({ pen, line }: Scene, x: number): void {
  solid(
    pen,
    [x - 14, x + 16],
    { ...concrete, lit: 0xf4ccaa },
    (p) => {
      shaft(p, x, line, 9.5, 112, 6.6);
      for (let i = 0; i < 6; i++) {
        // Half widths grow from 11 to 21.5. Decks are 5 px high and 6.6 px apart, which leaves
        // gaps of 1.6 px.
        const half = 11 + 2.1 * i;
        p.beginPath();
        p.roundRect(x - half, line - 92 - 6.6 * i, 2 * half, 5, 2);
        p.fill();
      }
      // The core behind the decks closes those gaps; without it the decks would float apart and
      // the lamps below would have nothing to shine on.
      p.fillRect(x - 9, line - 126, 18, 36);
      shaft(p, x, line - 126, 4, 12, 2.6);
      shaft(p, x, line - 136, 1.2, 15, 0.7);
    },
    (p) => {
      p.fillStyle = 'rgba(60,30,60,0.35)';
      for (const px of [-3, 2]) p.fillRect(x + px, line - 88, 1.4, 90);
      p.fillStyle = 'rgba(255,214,130,0.9)';
      // Lamps in the gap under every second deck. For i = 1 the deck ends at line - 93.6 and the
      // strip fills line - 93.4 to line - 92, where the next deck begins. Of its 40 px only the 18
      // px of the core show.
      for (const i of [1, 3, 5]) p.fillRect(x - 20, line - 87 - 6.6 * i + 0.2, 40, 1.4);
    },
  );
  glow(pen, x, line - 150, 12, 0xff4c3c, 0.9);
}

/** White masts lean out over the railway yard. */
function mastBridge({ pen, line }: Scene, left: number, right: number): void {
  const deck = line - 46;
  // The cables go straight onto the picture, before the body, so that masts and deck cover their
  // ends.
  pen.strokeStyle = 'rgba(255,236,226,0.55)';
  pen.lineWidth = 0.9;
  for (const [x, tall, side] of [
    [left, 74, 1],
    [right, 58, -1],
  ] as const) {
    // `side` points from each mast toward the other. These inner cables reach 128 px, the outer
    // ones 72 px, which stays within the 88 px that the deck runs on beyond each mast.
    cableFan(pen, [x, deck - tall], deck, [x + side * 26, x + side * 128], 9, 26);
    cableFan(pen, [x, deck - tall], deck, [x - side * 16, x - side * 72], 6, 20);
  }
  solid(
    pen,
    [left, right],
    { lit: 0xdcb4ac, shade: 0x7c5a80, rim: 'rgba(255,240,220,0.7)', from: -1 },
    (p) => {
      p.fillRect(left - 88, deck, right - left + 176, 6);
      for (const [x, tall] of [
        [left, 74],
        [right, 58],
      ] as const) {
        polygon(
          p,
          [x - 9, line],
          [x - 2, deck - tall],
          [x + 2, deck - tall],
          [x + 9, line],
          [x + 5, line],
          [x, deck - tall + 18],
          [x - 5, line],
        );
      }
    },
  );
}

/** Narrow, for the wall bends toward the player where it stands. */
function lowSun(pen: Pen, x: number, y: number): void {
  glow(pen, x, y, 150, 0xffe090, 0.8);
  pen.fillStyle = fade(pen, y - 32, y + 32, '#fff2b8', '#ff9c48');
  pen.beginPath();
  pen.ellipse(x, y, 26, 31, 0, 0, 2 * Math.PI);
  pen.fill();
}

/**
 * Gets the layer of the tower's body, already filled, so it needs no clipping. It has to cover the
 * whole body, since whatever it leaves out stays white.
 */
type Mural = (pen: Pen, x: number, foot: number) => void;

/** A cooling tower: wide at its foot, slim below its rim, and painted all round. */
function paintedTower(pen: Pen, x: number, foot: number, tall: number, mural: Mural): void {
  // Half the width at height t, from 0 at the foot to 1 at the rim. The power narrows the wall
  // upward and the last term widens it again above 0.75. With `tall` 146 that gives about 55 px at
  // the foot, 38 at the waist and 41 at the rim.
  const half = (t: number) => tall * (0.25 + 0.13 * (1 - t) ** 1.7 + 0.03 * Math.max(0, t - 0.75) * 4);
  solid(
    pen,
    [x - tall * 0.3, x + tall * 0.3],
    { lit: 0xffffff, shade: 0xffffff, rim: 'rgba(255,244,210,0.95)', from: -1, halo: 0.3 },
    (p) => {
      p.beginPath();
      for (let i = 0; i <= 20; i++) p.lineTo(x - half(i / 20), foot - (i / 20) * tall);
      for (let i = 20; i >= 0; i--) p.lineTo(x + half(i / 20), foot - (i / 20) * tall);
      p.fill();
    },
    (p) => {
      mural(p, x, foot);
      p.fillStyle = 'rgba(40,16,60,0.55)';
      p.beginPath();
      // The dark mouth. Its upper half lies above the body and is cut off, so only the near curve
      // shows.
      p.ellipse(x, foot - tall, half(1) - 2, tall * 0.022, 0, 0, 2 * Math.PI);
      p.fill();
      // Must follow the mural: warm at the left, clear at about a third of the way, dark violet at
      // the right.
      p.fillStyle = linearGradient(
        p,
        [x - tall * 0.34, 0, x + tall * 0.34, 0],
        [
          [0, 'rgba(255,200,120,0.25)'],
          [0.35, 'rgba(80,20,80,0)'],
          [1, 'rgba(50,16,84,0.72)'],
        ],
      );
      p.fillRect(x - tall, foot - tall * 1.1, 2 * tall, tall * 1.2);
    },
  );
}

/** The sun over the township, a road between its houses. */
const sunMural: Mural = (p, x, foot) => {
  p.fillStyle = '#1c8cdc';
  p.fillRect(x - 80, foot - 160, 160, 160);
  p.fillStyle = '#ffd03c';
  for (let ray = 0; ray < 9; ray++) {
    // Negative angles point up, as y grows downward. The nine rays run from 0.04π to 0.96π, with
    // ray 4 upright; each is 0.18 wide and so is the gap to the next.
    const angle = -Math.PI * (0.04 + 0.115 * ray);
    polygon(
      p,
      [x, foot - 52],
      [x + 120 * Math.cos(angle - 0.09), foot - 52 + 120 * Math.sin(angle - 0.09)],
      [x + 120 * Math.cos(angle + 0.09), foot - 52 + 120 * Math.sin(angle + 0.09)],
    );
  }
  fillDisc(p, x, foot - 54, 21);
  p.fillStyle = '#e8402c';
  // Covers the sun below foot - 52, so that a little more than its upper half stands over the
  // horizon. The green then leaves an 18 px strip of this red.
  p.fillRect(x - 80, foot - 52, 160, 52);
  p.fillStyle = '#28a054';
  p.fillRect(x - 80, foot - 34, 160, 34);
  for (const [i, colour] of ['#ffffff', '#ffd03c', '#f07cac', '#ffffff', '#38b8e0'].entries()) {
    const left = x - 46 + i * 19;
    p.fillStyle = colour;
    p.fillRect(left, foot - 46, 14, 16);
    p.fillStyle = '#602040';
    polygon(p, [left - 2, foot - 46], [left + 7, foot - 55], [left + 16, foot - 46]);
  }
};

/** Bands as on the walls of the villages. */
const bandMural: Mural = (p, x, foot) => {
  p.fillStyle = '#f8ecd8';
  p.fillRect(x - 80, foot - 160, 160, 160);
  // `up` is the distance from the foot to the lower edge of a band. The bands leave 20 to 52 free
  // for the triangles and 60 to 96 for the diamonds.
  for (const [up, tall, colour] of [
    [0, 20, '#1c5cb8'],
    [52, 8, '#1c1c28'],
    [96, 8, '#1c1c28'],
    [104, 60, '#f0a020'],
  ] as const) {
    p.fillStyle = colour;
    p.fillRect(x - 80, foot - up - tall, 160, tall);
  }
  for (let i = -4; i <= 4; i++) {
    const middle = x + i * 22;
    // `Math.abs` mirrors the colours about the middle, and is needed besides: -3 % 2 is -1 in
    // JavaScript, which would find no colour.
    p.fillStyle = ['#e03c2c', '#1c8c58'][Math.abs(i) % 2];
    polygon(p, [middle - 11, foot - 20], [middle, foot - 52], [middle + 11, foot - 20]);
    p.fillStyle = ['#1c6cc8', '#e03c2c'][Math.abs(i) % 2];
    polygon(p, [middle, foot - 61], [middle + 10, foot - 78], [middle, foot - 95], [middle - 10, foot - 78]);
    p.fillStyle = '#ffd03c';
    polygon(p, [middle, foot - 71], [middle + 4, foot - 78], [middle, foot - 85], [middle - 4, foot - 78]);
  }
};

/** From the cloud to the plain, with its branches. */
function lightning(pen: Pen, ...points: readonly (readonly [number, number])[]): void {
  // The same path three times, from a wide faint glow to a thin bright core; the other order would
  // veil the core.
  for (const [thick, colour] of [
    [16, 'rgba(200,160,255,0.14)'],
    [7, 'rgba(226,200,255,0.35)'],
    [2.8, '#fff8ff'],
  ] as const) {
    pen.strokeStyle = colour;
    stroke(pen, thick, ...points);
    // The branch leaves from the third point, so a bolt needs at least three.
    const [x, y] = points[2];
    stroke(pen, thick * 0.6, [x, y], [x - 26, y + 22], [x - 22, y + 36], [x - 50, y + 62]);
  }
}

/**
 * From dark to bright, as `leafyTree` expects: it darkens the first for the trunk and lays the
 * others on as smaller coats.
 */
const blossom = [0x6c30b0, 0xa058e8, 0xd8a0ff] as const;

function city(scene: Scene): void {
  const { pen, random, line } = scene;
  glow(pen, 200, line - 20, 440, 0xffb030, 0.9);
  glow(pen, 800, line - 20, 520, 0xff5c78, 0.35);
  glow(pen, 1080, line - 240, 330, 0xb890ff, 0.4);
  lowSun(pen, 176, line - 158);
  for (const [x, up, wide] of [
    [1180, 300, 620],
    [420, 330, 640],
    [820, 226, 520],
    [110, 212, 380],
    [1420, 206, 380],
  ] as const)
    cloud(pen, random, [x, line - up], wide, [0x4c3c98, 0xe85c80], 1);
  // Starts 30 px above the foot of the first cloud and ends 4 px above the rim of the painted
  // tower at 1100, which stands at line - 156. Move them together.
  lightning(
    pen,
    [1040, line - 330],
    [1068, line - 284],
    [1050, line - 254],
    [1086, line - 214],
    [1074, line - 194],
    [1098, line - 160],
  );
  const sand: Light = { lit: 0xffb450, shade: 0xb04c60, rim: 'rgba(255,236,180,0.9)', from: -1 };
  solid(pen, [0, width], sand, (p) => ridge(p, 7, line, line - 84, 34, 420));
  mist(pen, line - 110, line, 0xff8c4c, 0.5);
  const panes = { colours: [0xffe090, 0xffc060], share: 0.4, strength: 0.55 };
  const far: Light = { lit: 0xc8647c, shade: 0x6c3c80, rim: 'rgba(255,226,180,0.6)', from: -1 };
  blocks(pen, random, {
    from: 440,
    to: 1090,
    foot: line,
    tall: [44, 112],
    wide: [24, 46],
    light: far,
    panes,
  });
  mist(pen, line - 90, line, 0xe8586c, 0.4);
  mastBridge(scene, 668, 872);
  const near: Light = { lit: 0x984870, shade: 0x38205c, rim: 'rgba(255,220,160,0.75)', from: -1 };
  blocks(pen, random, { from: -20, to: 560, foot: line, tall: [40, 92], wide: [28, 46], light: near, panes });
  blocks(pen, random, {
    from: 1230,
    to: 1560,
    foot: line,
    tall: [50, 120],
    wide: [28, 46],
    light: near,
    panes,
  });
  telecomTower(scene, 432);
  roundTower(scene, 356);
  paintedTower(pen, 1100, line - 10, 146, bandMural);
  // The feet of the two towers overlap by about 19 px, so the later one stands in front.
  paintedTower(pen, 1192, line - 10, 146, sunMural);
  // Trees between 496 and 1030 stay at 72 px or less, the outer ones reach 104 to 140. The gaps
  // after 262 and 1030 keep the landmarks in view.
  for (const [x, tall] of [
    [40, 120],
    [150, 140],
    [262, 104],
    [496, 70],
    [548, 58],
    [620, 62],
    [768, 56],
    [900, 60],
    [984, 66],
    [1030, 72],
    [1290, 104],
    [1390, 140],
    [1490, 120],
  ] as const)
    leafyTree(pen, random, [x, line], tall, blossom);
}

globalThis.paintings = paintPlace('johannesburg', {
  sky: [0x14104c, 0x442890, 0x9c3c84, 0xff7c50, 0xffb858],
  crowd: { shade: 0x44284c, rim: 'rgba(255,224,170,0.75)', hairs: darkHair },
  boards: {
    colour: 0x2c3340,
    trim: '#d8d0c0',
    // Called once for each board, with 0, 0 moved to its middle. A board is 192 px wide, so shapes
    // and outlines have to stay within 96 px on either side; these reach 84 before the outline.
    motif: (p) => {
      // Painted as the walls of the villages are: bold, outlined, each side the mirror of the other
      const shapes = [
        [
          0xa63a2c,
          [
            [-84, 34],
            [-52, -34],
            [-20, 34],
          ],
        ],
        [
          0xb08a2a,
          [
            [-66, 34],
            [-52, 4],
            [-38, 34],
          ],
        ],
        [
          0x2f4f7a,
          [
            [0, -38],
            [26, 0],
            [0, 38],
            [-26, 0],
          ],
        ],
        [
          0xd8d0c0,
          [
            [0, -16],
            [11, 0],
            [0, 16],
            [-11, 0],
          ],
        ],
        [
          0x3f6a3a,
          [
            [20, 34],
            [52, -34],
            [84, 34],
          ],
        ],
        [
          0xb08a2a,
          [
            [38, 34],
            [52, 4],
            [66, 34],
          ],
        ],
      ] as const;
      p.strokeStyle = '#161616';
      p.lineWidth = 5;
      // List order is painting order: each small shape must follow the large one it lies in.
      for (const [colour, points] of shapes) {
        p.fillStyle = cssColour(colour);
        polygon(p, ...points);
        // `polygon` leaves its closed path current, so this outlines the shape just filled.
        p.stroke();
      }
    },
  },
  floor: 0x8a6a5c,
  quality: 0.68,
  city,
});
