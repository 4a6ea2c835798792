/** Nets that the store sells: mesh 512 × 128 on a clear ground, tape 512 × 32. Both go on at their sides. */
import { aboutPoint, fillDisc, linearGradient, makeCanvas } from '#paint/canvas';
import { cssColour } from '#paint/colours';
import { paintRandom } from '#paint/seeds';

type Pen = CanvasRenderingContext2D;

const width = 512;

/** Draws everything three times, so that what leaves at one side comes back at the other. */
function strip(height: number, draw: (pen: Pen) => void): HTMLCanvasElement {
  // The drawing runs at -512, 0 and 512, so something at x = 500 that reaches to 524 also shows
  // its last 12 pixels at the left edge. This only works if each run draws exactly the same, so
  // random numbers must start anew inside the drawing function.
  const { canvas, context } = makeCanvas(width, height);
  context.lineCap = 'round';
  context.lineJoin = 'round';
  for (const shift of [-width, 0, width]) aboutPoint(context, shift, 0, 0, () => draw(context));
  return canvas;
}

function line(pen: Pen, points: readonly (readonly [number, number])[], style: string, thick: number): void {
  pen.strokeStyle = style;
  pen.lineWidth = thick;
  pen.beginPath();
  // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
  for (const [x, y] of points) pen.lineTo(x, y);
  pen.stroke();
}

const rainbow = ['#ff4a5a', '#ff9a2e', '#ffd93a', '#4fd36a', '#3fb6ff', '#9a6bff'];

/** Slanted cords in six colours. */
const ribbonNet = {
  mesh: (pen: Pen) => {
    // The colours close at the seam because 18 cords are three full rounds of the six colours.
    // Another number should stay a multiple of 6.
    const apart = width / 18;
    for (let i = 0; i < 18; i++) {
      for (const lean of [-1, 1]) {
        const x = i * apart;
        // Each cord leans over four spacings and starts and ends outside the picture, so that its
        // round caps are cut off.
        const cord = [
          [x, -4],
          [x + lean * apart * 4, 132],
        ] as const;
        // The wider dark line goes first and stays visible for 0.9 pixels on both sides of the
        // colour, which sets crossing cords apart.
        line(pen, cord, 'rgba(20,18,34,0.7)', 5.4);
        line(pen, cord, rainbow[i % 6], 3.6);
      }
    }
  },
  tape: (pen: Pen) => {
    for (let i = 0; i < 12; i++) {
      pen.fillStyle = rainbow[i % 6];
      pen.beginPath();
      pen.moveTo((i * width) / 12, 0);
      // Each band reaches one pixel under the next, so that no clear hairline shows between them.
      // The lower edge is 20 pixels further right, which gives the slant; the last band leans over
      // the side and comes back at the left.
      pen.lineTo(((i + 1) * width) / 12 + 1, 0);
      pen.lineTo(((i + 1) * width) / 12 + 21, 32);
      pen.lineTo((i * width) / 12 + 20, 32);
      pen.fill();
    }
    // The gloss comes after the bands and spans exactly one width. The three runs therefore meet
    // without overlapping, and no part gets the white twice.
    pen.fillStyle = 'rgba(255,255,255,0.35)';
    pen.fillRect(0, 3, width, 5);
  },
};

/** Links of steel. */
const chainNet = {
  mesh: (pen: Pen) => {
    const link = width / 16;
    for (let row = 0; row < 4; row++) {
      for (let i = 0; i < 16; i++) {
        // Odd rows are moved by half a link. Their last lying link is centred on the right edge,
        // at 15.5 × 32 + 16 = 512, and is completed by the neighbouring run.
        const x = (i + (row % 2) / 2) * link;
        const y = row * 32 + 16;
        // Each place gets a lying link and an upright one, half a link apart, so that they
        // interlock along the row. An upright one reaches 15 pixels up and down, which nearly
        // touches the next row, 32 pixels away.
        for (const [turn, long] of [
          [0, 14],
          [Math.PI / 2, 15],
        ] as const) {
          aboutPoint(pen, x + (turn === 0 ? link / 2 : 0), y, turn, () => {
            // Three strokes from wide to thin build a round bar: dark outline, steel, highlight.
            // The order matters, as each covers the middle of the one before.
            for (const [style, thick] of [
              ['#1c2026', 7.4],
              ['#8e99a6', 4.8],
              ['#e6edf4', 1.5],
            ] as const) {
              pen.strokeStyle = style;
              pen.lineWidth = thick;
              pen.beginPath();
              // Only the highlight is moved, by one pixel in the link's own direction, so on
              // upright links it goes to the side.
              pen.ellipse(0, thick === 1.5 ? -1 : 0, long, 7, 0, 0, 2 * Math.PI);
              pen.stroke();
            }
          });
        }
      }
    }
  },
  tape: (pen: Pen) => {
    pen.fillStyle = linearGradient(
      pen,
      [0, 0, 0, 32],
      [
        [0, '#dfe6ee'],
        [0.3, '#8d97a3'],
        [1, '#3b424c'],
      ],
    );
    pen.fillRect(0, 0, width, 32);
    for (let i = 0; i < 8; i++) {
      pen.fillStyle = '#2a3038';
      // The dark disc is larger and lies lower right of the bright one, so a crescent of shadow is
      // left around the rivet.
      fillDisc(pen, (i + 0.5) * 64 + 1, 18, 8);
      pen.fillStyle = '#cfd8e2';
      fillDisc(pen, (i + 0.5) * 64, 16, 7);
    }
  },
};

/** Ivy on a trellis, in flower, under a white rail. */
const gardenNet = {
  mesh: (pen: Pen) => {
    // Seeded in here and not outside, so that all three runs of the strip get the same leaves and
    // flowers and the sides match.
    const random = paintRandom(701);
    // Eight crossing pairs, 64 pixels apart, fill the width exactly, so the trellis goes on across
    // the seam.
    for (let i = 0; i < 8; i++) {
      const x = i * 64;
      line(
        pen,
        [
          [x, 132],
          [x + 64, -4],
        ],
        '#6d4a2c',
        5,
      );
      line(
        pen,
        [
          [x + 64, 132],
          [x, -4],
        ],
        '#855c38',
        5,
      );
    }
    const leaves = ['#2f7a35', '#46994a', '#68b356', '#1f5f2c'];
    for (let i = 0; i < 92; i++) {
      // The order of these calls is part of the picture: one more or one fewer changes each leaf
      // after it, and the flowers too.
      const [x, y, turn, size] = [random() * width, 14 + random() * 114, random() * 6.3, 9 + random() * 7];
      aboutPoint(pen, x, y, turn, () => {
        pen.fillStyle = leaves[i % 4];
        pen.beginPath();
        // Two curves between the tips make a pointed leaf. A curve reaches half as far as its
        // control point, so a size of 10 gives a leaf 20 long and 8 wide.
        pen.moveTo(-size, 0);
        pen.quadraticCurveTo(0, -size * 0.8, size, 0);
        pen.quadraticCurveTo(0, size * 0.8, -size, 0);
        pen.fill();
      });
    }
    for (let i = 0; i < 13; i++) {
      // One flower for each thirteenth of the width, moved by up to 0.6 of that step, keeps them
      // spread without looking regular.
      const [x, y] = [(i + random() * 0.6) * (width / 13), 14 + random() * 100];
      pen.fillStyle = i % 3 === 0 ? '#ffd6e6' : '#ff9ac0';
      for (let petal = 0; petal < 5; petal++) {
        // 1.2566 is a fifth of a full turn, so the five petals close the circle.
        fillDisc(pen, x + 6 * Math.cos(petal * 1.2566), y + 6 * Math.sin(petal * 1.2566), 5.2);
      }
      pen.fillStyle = '#ffe35a';
      fillDisc(pen, x, y, 3.6);
    }
  },
  tape: (pen: Pen) => {
    pen.fillStyle = linearGradient(
      pen,
      [0, 0, 0, 32],
      [
        [0, '#ffffff'],
        [0.6, '#f4ecdc'],
        [1, '#cdbb9c'],
      ],
    );
    pen.fillRect(0, 0, width, 32);
    for (let i = 0; i < 5; i++) {
      const wave = Array.from(
        { length: 33 },
        (_, k) => [k * 16, 4 + i * 6 + 1.6 * Math.sin((k / 32) * 2 * Math.PI * (i + 1) + i)] as const,
      );
      line(pen, wave, 'rgba(150,120,80,0.3)', 1.5);
    }
  },
};

/** Beams instead of cords. */
const laserNet = {
  mesh: (pen: Pen) => {
    for (const [y, colour] of [
      [14, '#ff2e9a'],
      [39, '#b14bff'],
      [64, '#3f8cff'],
      [89, '#2ee6ff'],
      [114, '#38ffa6'],
    ] as const) {
      // The halo is laid in two layers, the wide faint one first, so it grows denser towards the
      // beam. With 25 pixels between beams and 17 for the widest layer, halos don't run into each
      // other.
      for (const [opacity, thick] of [
        [0.16, 17],
        [0.4, 9],
      ] as const) {
        pen.globalAlpha = opacity / 1.6;
        pen.fillStyle = colour;
        pen.fillRect(0, y - thick / 2, width, thick);
      }
      // Without this the core would be drawn as faintly as the halo.
      pen.globalAlpha = 1;
      pen.fillRect(0, y - 2.4, width, 4.8);
      pen.fillStyle = 'rgba(255,255,255,0.85)';
      pen.fillRect(0, y - 0.9, width, 1.8);
    }
  },
  tape: (pen: Pen) => {
    pen.fillStyle = '#171a2c';
    pen.fillRect(0, 0, width, 32);
    pen.fillStyle = '#e9f6ff';
    pen.fillRect(0, 0, width, 6);
    for (let i = 0; i < 16; i++) {
      pen.fillStyle = i % 2 === 0 ? '#2ee6ff' : '#ff2e9a';
      pen.fillRect(i * 32 + 6, 14, 20, 8);
    }
  },
};

/** Flags from a village fair: long, and of no colour that balls have, so that none is taken for one. */
const fairNet = {
  mesh: (pen: Pen) => {
    // Eight flags repeat the four colours twice, so the order also holds across the seam.
    const colours = [0xd8382f, 0x2f6fd1, 0x2f9a5a, 0x8a4ac0];
    const wide = width / 8;
    for (let i = 0; i < 8; i++) {
      const x = i * wide;
      pen.fillStyle = cssColour(colours[i % 4]);
      pen.beginPath();
      pen.moveTo(x + 3, 0);
      pen.lineTo(x + wide - 3, 0);
      // The tip ends 16 pixels above the lower edge of the mesh.
      pen.lineTo(x + wide / 2, 112);
      pen.fill();
    }
    // Drawn after the flags, so that the cord covers their upper edges.
    line(
      pen,
      [
        [0, 2],
        [width, 2],
      ],
      '#4a3322',
      5,
    );
  },
  tape: (pen: Pen) => {
    pen.fillStyle = '#f7f2e6';
    pen.fillRect(0, 0, width, 32);
    for (let i = 0; i < 16; i++) {
      pen.fillStyle = '#d9382f';
      pen.fillRect(i * 32, 0, 16, 32);
    }
  },
};

/**
 * Binds each drawing to the height of its picture. Nothing is painted until mesh or tape is
 * called.
 */
const paintNet = ({ mesh, tape }: { mesh(pen: Pen): void; tape(pen: Pen): void }) => ({
  mesh: () => strip(128, mesh),
  tape: () => strip(32, tape),
});

export const catalogueNets: Record<string, ReturnType<typeof paintNet>> = {
  'net-ribbon': paintNet(ribbonNet),
  'net-chain': paintNet(chainNet),
  'net-garden': paintNet(gardenNet),
  'net-laser': paintNet(laserNet),
  'net-fair': paintNet(fairNet),
};
