/** The paddle from Beijing, the last of the tour. Lengths are template pixels. */
import { aboutPoint, fillDisc } from '#paint/canvas';
import { scaleLight } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { clouds, light, smooth } from './fields';
import { across, down, inlay, line, mirrored, path } from './inlay';
import { oval, type Pen, shape } from './paddleBrush';
import type { TourFace } from './tourFaces';

const { cx, cy } = PADDLE_TEMPLATE;

/** A phoenix of gold on red lacquer, among clouds. */
export function beijing(): TourFace {
  const lacquer = clouds(1041, 60, 4);
  // Turn in radians and length of the feathers on the left wing, from slightly below level, about
  // -110°, to steeply up, about -28°. Mirroring makes the right wing.
  const wing = [
    [-1.92, 72],
    [-1.62, 84],
    [-1.32, 92],
    [-1.04, 96],
    [-0.76, 96],
    [-0.48, 90],
  ] as const;
  // A feather stands upright on the origin and its tip lies at -`long`, so a turn about the root
  // is enough to place it. All inner points scale with the length, but the width does not.
  const feather = (long: number) =>
    `M-3 0C-9 ${-0.5 * long} -11 ${-0.8 * long} 3 ${-long}C12 ${-0.8 * long} 9 ${-0.4 * long} 3 0Z`;
  // Turns close to π point these feathers downward. They come in pairs of opposite sign, with 3.14
  // for the one in the middle.
  const tail = [
    [2.62, 74],
    [2.9, 92],
    [3.14, 84],
    [-2.9, 92],
    [-2.62, 74],
  ] as const;
  const root = [120, 128] as const;
  // The parts that glow: the long wing feathers and the eyes of the tail. It reads the same tables
  // as the painting, so light and gold stay together when a feather is changed. The ovals are
  // slightly larger than the painted eyes, 8 by 11 against 7 by 9.4.
  const plumage = (pen: Pen) => {
    mirrored(pen, () => {
      for (const [turn, long] of wing) aboutPoint(pen, ...root, turn, () => path(pen, feather(long)));
    });
    for (const [turn, long] of tail) aboutPoint(pen, cx, 138, turn, () => oval(pen, 0, -long, 8, 11));
  };
  return {
    accent: 0xe8b03c,
    surface: {
      colour: (x, y) =>
        scaleLight(
          light(0xd82018),
          (0.6 + 0.7 * lacquer(x, y)) * smooth(200, 50, Math.hypot(x - cx, y - cy)),
        ),
      height: (x, y) => 2 * lacquer(x, y),
      gloss: () => 0.6,
    },
    // Painted from back to front: clouds, tail, wings, crest, body. The body hides the roots of
    // the feathers, so it has to follow them.
    overlay(pen) {
      mirrored(pen, () => {
        for (const [x, y, size] of [
          [52, 170, 0.95],
          [86, 28, 0.7],
        ] as const)
          cloud(pen, x, y, size);
      });
      for (const [turn, long] of tail) {
        aboutPoint(pen, cx, 138, turn, () => {
          // The curve runs past `long` to make room round the eye, which is centred at `long`.
          // With 92 the feather ends near 105.
          inlay(
            pen,
            down(pen, -long, 0, 0xffe890, 0xd88420),
            `M-3 0C-4 ${-0.6 * long} -13 ${-0.8 * long} -12 ${-long}C-10 ${-long - 18} 10 ${-long - 18} 12 ${-long}C13 ${-0.8 * long} 4 ${-0.6 * long} 3 0Z`,
            2,
          );
          inlay(pen, 0x149c94, (piece) => oval(piece, 0, -long, 7, 9.4), 1);
          inlay(pen, 0xf04424, (piece) => oval(piece, 0, -long, 3.4, 5), 0.7);
        });
      }
      mirrored(pen, () => {
        // The index sets the colour of the spots, teal on even feathers and red on odd ones. A
        // spot sits at 0.8 of the length, 77 out on a feather of 96.
        for (const [i, [turn, long]] of wing.entries()) {
          aboutPoint(pen, ...root, turn, () => {
            inlay(pen, down(pen, -long, 0, 0xfff4b4, 0xf8bc38, 0xb8600c), feather(long), 1.8);
            inlay(
              pen,
              i % 2 === 0 ? 0x149c94 : 0xf04424,
              (piece) => oval(piece, 1, -0.8 * long, 3.4, 8),
              0.8,
            );
          });
        }
        // Short feathers at half length, over the long ones. A loop of their own puts them above
        // the whole wing; in the loop before, the next long feather would cover them.
        for (const [turn, long] of wing) {
          aboutPoint(pen, ...root, turn, () =>
            inlay(pen, down(pen, -0.5 * long, 0, 0xf0602c, 0xf8c040), feather(0.5 * long), 1.2),
          );
        }
      });
      const body = across(pen, 106, 152, 0xfff4b0, 0xf8bc38, 0xb8600c);
      inlay(
        pen,
        0xf04424,
        (piece) => {
          // Turn and length of the three crest plumes. They are drawn before the body, so the head
          // covers the foot of their stems.
          for (const [turn, long] of [
            [-1.25, 30],
            [-0.85, 34],
            [-0.45, 32],
          ] as const) {
            aboutPoint(piece, 130, 50, turn, () => {
              line(piece, 2.4, `M0 0Q-5 ${-0.5 * long} 0 ${-long}`);
              fillDisc(piece, 0, -long, 4.2);
            });
          }
        },
        1.1,
      );
      inlay(
        pen,
        body,
        'M128 164C110 152 106 130 117 112C125 98 127 88 123 76C117 60 124 44 138 43C147 43 152 48 153 54C160 55 166 60 166 68C161 64 156 64 150 65C142 67 138 72 139 82C140 96 149 106 151 120C153 138 146 154 128 164Z',
        3,
      );
      pen.strokeStyle = 'rgba(150,50,10,0.65)';
      // Five rows of scales from 112 to 148. A row is two arcs 14 wide that sag by 4, half the 8
      // of their control points.
      for (let y = 112; y < 150; y += 9)
        line(pen, 1.6, `M114 ${y}Q121 ${y + 8} 128 ${y}Q135 ${y + 8} 142 ${y}`);
      line(pen, 1.4, 'M128 78Q134 82 138 78M129 88Q134 92 139 88M127 98Q134 103 140 98');
      pen.fillStyle = '#1c0c0c';
      path(pen, 'M136 53C140 49 146 50 148 54C144 57 139 57 136 53Z');
    },
    glow: shape(plumage, 0.6),
  };
}

/** A scroll of cloud, its tail drifting outward. */
function cloud(pen: Pen, x: number, y: number, size: number): void {
  // The origin moves to the middle of the scroll, so `size` scales it in place and the line grows
  // thicker with it.
  aboutPoint(pen, x, y, 0, () => {
    pen.scale(size, size);
    inlay(
      pen,
      0xe09c3c,
      (piece) =>
        line(
          piece,
          4.4,
          'M-4 0C-4 -8 8 -8 8 2C8 14 -14 14 -14 -2C-14 -20 18 -20 20 0C28 -4 34 2 32 10M-14 6C-24 2 -34 6 -44 14',
        ),
      1.4,
    );
  });
}
