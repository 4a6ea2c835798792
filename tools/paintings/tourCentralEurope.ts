/** The paddles of the bosses of Central Europe. Lengths are template pixels. */
import { aboutPoint, fillDisc } from '#paint/canvas';
import { cssColour, mixLight, scaleLight } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { paintRandom } from '#paint/seeds';
import { cells, clouds, light, noise, smooth } from './fields';
import { across, around, down, halo, inlay, line, mirrored, path, sky } from './inlay';
import { oval, type Pen, shape, sparkle } from './paddleBrush';
import type { TourFace } from './tourFaces';

/**
 * Builds five paddle pictures, each as a function that returns a TourFace. A face has a surface,
 * which gives colour and relief point by point, and in most cases an overlay that a pen draws on
 * top of it. Within an overlay later calls cover earlier ones, so the order of the calls is part
 * of the picture. Scattered details take their numbers from generators with fixed seeds that are
 * created during the call. The record at the end ties the functions to the keys of their paddles.
 */
const { cx, cy } = PADDLE_TEMPLATE;

/** Linden leaves and blossom in cross-stitch, on linen. */
function bucharest(): TourFace {
  const size = 4.2;
  const thread = noise(801);
  const middle = [cx, cy] as const;
  const leaf = 'M0 -34C-8 -24 -33 -28 -31 -50C-29 -66 -7 -70 0 -95C7 -70 29 -66 31 -50C33 -28 8 -24 0 -34Z';
  // Draws four copies a quarter turn apart round the middle of the paddle, so a path is written
  // once, round the origin and pointing up. A turn of Math.PI / 4 moves the copies from the axes
  // to the diagonals.
  const motif = (draw: (pen: Pen) => void, turn = 0) =>
    shape((pen) => around(pen, middle, 4, () => draw(pen), turn));
  // Where fields overlap, inkAt keeps the last match, so this list runs from the bottom ink to the
  // top one. The triangles with sides of 34, 28, 14 and 8 must stay in that order, or the large
  // ones would hide the small ones.
  const inks = [
    [motif((pen) => path(pen, leaf), Math.PI / 4), 0x2c8c44],
    [motif((pen) => line(pen, 3.4, 'M0 -26V-82M0 -40L-16 -52M0 -40L16 -52'), Math.PI / 4), 0xd8ec80],
    [motif((pen) => path(pen, 'M0 -52L16 -68L0 -84L-16 -68Z')), 0xffc81c],
    [motif((pen) => path(pen, 'M0 -61L7 -68L0 -75L-7 -68Z')), 0xc81420],
    [motif((pen) => path(pen, 'M-4 -56V0H4V-56ZM-14 -46H14V-40H-14Z')), 0x1c1418],
    [motif((pen) => path(pen, 'M0 -34L34 0H0Z')), 0x1c1418],
    [motif((pen) => path(pen, 'M0 -28L28 0H0Z')), 0xd81824],
    [motif((pen) => path(pen, 'M0 -14L14 0H0Z')), 0xfff0d8],
    [motif((pen) => path(pen, 'M0 -8L8 0H0Z')), 0xd81824],
  ] as const;
  // Gives the strength of the thread at a point of its grid cell. The two differences are zero on
  // the two diagonals, which forms the cross: u = 0.25, v = 0.75 lies on the second diagonal,
  // while u = 0.5, v = 0 is 0.5 from both and falls in the gap.
  const stitch = (x: number, y: number) => {
    const [u, v] = [(x / size) % 1, (y / size) % 1];
    return smooth(0.4, 0.2, Math.min(Math.abs(u - v), Math.abs(u + v - 1)));
  };
  // Returns the ink of a whole cell, or null for bare linen. Each point is first moved to the
  // centre of its cell, so a stitch never changes colour halfway: x = 10 falls in column 2 and is
  // tested at 2.5 * 4.2 = 10.5.
  const inkAt = (x: number, y: number): number | null => {
    const [column, row] = [Math.floor(x / size) + 0.5, Math.floor(y / size) + 0.5];
    // Distance from the middle as a share of an ellipse with half axes 100 and 106. Straight to
    // the side, 90 pixels give 0.9 and the dark band, 95 give 0.95 and the red border. Both return
    // before the motifs are tested, so no motif can break the border.
    const out = Math.hypot((column * size - cx) / 100, (row * size - cy) / 106);
    if (out > 0.885) return out > 0.925 ? 0xd81824 : 0x1c1418;
    let ink: number | null = null;
    for (const [field, colour] of inks) if (field(column * size, row * size) > 0.5) ink = colour;
    return ink;
  };
  return {
    surface: {
      height: (x, y) => (inkAt(x, y) === null ? 0 : 1.7 * stitch(x, y)),
      colour(x, y) {
        // The two samples are stretched in opposite directions, one changing quickly along x and
        // the other along y. Their product gives the crossed threads of the weave.
        const weave = 0.9 + 0.2 * thread(x * 0.8, y * 0.2) * thread(x * 0.2, y * 0.8);
        const linen = scaleLight(light(0xe8d8a8), weave);
        const ink = inkAt(x, y);
        // Between the arms of a cross the ink is dimmed to half and not replaced by linen, so a
        // stitched area stays closed.
        return ink === null ? linen : mixLight(scaleLight(light(ink), 0.5), light(ink), stitch(x, y));
      },
    },
  };
}

/** A heart of gingerbread, iced, on the chequered shield. */
function zagreb(): TourFace {
  const heart =
    'M128 206C104 180 46 150 46 98C46 66 70 48 94 50C112 52 124 64 128 78C132 64 144 52 162 50C186 48 210 66 210 98C210 150 152 180 128 206Z';
  const size = 25.5;
  const stone = clouds(811, 20, 3);
  return {
    surface: {
      colour(x, y) {
        // Columns count from the middle and can be negative. A remainder of -1 is not 0, so the
        // pattern also alternates on the left: x - cx = -10 and y = 10 give -1 + 0, a white
        // square.
        const red = (Math.floor((x - cx) / size) + Math.floor((y - 3) / size)) % 2 === 0;
        return scaleLight(light(red ? 0xe0444c : 0xfff6f0), 0.84 + 0.28 * stone(x, y));
      },
      height(x, y) {
        // Distance in pixels to the nearest joint, on either side of zero. The 1.5 keeps the value
        // positive before the second remainder: at = -5.1 gives -0.2, then 0.3, then 0.2 * 25.5 =
        // 5.1. It must use the same origins, cx and 3, as the colours, or the grooves would leave
        // the edges of the squares.
        const toJoint = (at: number) => Math.abs(((((at / size) % 1) + 1.5) % 1) - 0.5) * size;
        return 1.4 * smooth(0, 2.4, Math.min(toJoint(x - cx), toJoint(y - 3)));
      },
      gloss: () => 0.4,
    },
    overlay(pen) {
      inlay(pen, down(pen, 48, 206, 0xe82434, 0xb80c20, 0x7c0414), heart, 6);
      const icing = (width: number, text: string) =>
        inlay(pen, 0xfffaf4, (piece) => line(piece, width, text), 1.3);
      icing(
        3.6,
        'M128 192C104 168 59 142 59 99C59 76 76 62 94 63C112 65 122 78 128 94C134 78 144 65 162 63C180 62 197 76 197 99C197 142 152 168 128 192Z',
      );
      // Lists only points left of the middle; mirrored supplies the right half.
      const dots = (piece: Pen) => {
        for (const [x, y] of [
          [52, 112],
          [62, 134],
          [76, 152],
          [92, 167],
          [109, 183],
          [53, 88],
          [65, 66],
          [84, 56],
          [106, 60],
        ] as const)
          fillDisc(piece, x, y, 2.7);
      };
      mirrored(pen, () => inlay(pen, 0xffe048, dots, 0.9));
      mirrored(pen, () => {
        icing(2.8, 'M86 92C74 92 72 108 84 110C94 110 94 98 86 100M84 110C88 126 98 136 110 142');
        inlay(pen, 0x3cae5c, 'M98 134C86 132 80 140 80 148C90 150 98 146 98 134Z', 1);
      });
      inlay(pen, 0xfffaf4, (piece) => around(piece, [cx, 122], 10, () => oval(piece, 0, -19, 6, 8)), 1.4);
      // Drawn after the ten petals, so that the disc covers their inner ends.
      inlay(
        pen,
        across(pen, 110, 146, 0xf4fcff, 0x8cb4cc, 0xe0f4fc),
        (piece) => fillDisc(piece, cx, 122, 15),
        1.6,
      );
      // The discs have a radius of 4.2 but their centres are only about 6.3 apart, so the five
      // merge into one flower.
      inlay(pen, 0xffe048, (piece) => around(piece, [cx, 164], 5, () => fillDisc(piece, 0, -5.4, 4.2)), 1);
      inlay(pen, 0x2c6cc8, (piece) => fillDisc(piece, cx, 164, 3.4), 0.7);
    },
  };
}

/** Parliament by torchlight, over the warm springs that carry its picture. */
function budapest(): TourFace {
  // The water line. The walls in parliament end at 134 as well; the two numbers must change
  // together, or the building and its reflection would come apart.
  const shore = 134;
  return {
    surface: sky(821, [0x1c0c28, 0x4c1c2c, 0xa84c20, 0xf09838], 0.3),
    overlay(pen) {
      halo(pen, cx, 96, 120, 0xffb050, 0.2);
      parliament(pen);
      for (const [x, y, turn] of [
        [44, 78, -0.7],
        [66, 50, -0.3],
        [96, 32, 0.4],
        [160, 32, -0.4],
        [190, 50, 0.3],
        [212, 78, 0.7],
      ] as const)
        torch(pen, x, y, turn);
      // Everything up to the restore applies to the water only: the clip, the flipped axes and the
      // alpha would otherwise spoil the ripples drawn next.
      pen.save();
      pen.beginPath();
      pen.rect(0, shore, 256, 120);
      pen.clip();
      pen.fillStyle = down(pen, shore, 226, 0xd87828, 0x5c2420);
      pen.fillRect(0, shore, 256, 120);
      // Together with the flip this sends y to 268 - y. The shore at 134 stays in place and a wall
      // top at 104 lands at 164. The alpha lets the water colour show through the second drawing
      // of the building.
      pen.translate(0, 2 * shore);
      pen.scale(1, -1);
      pen.globalAlpha = 0.75;
      parliament(pen);
      pen.restore();
      const random = paintRandom(822);
      for (let i = 0; i < 90; i++) {
        const y = shore + 3 + 88 * random();
        pen.fillStyle = i % 2 === 0 ? 'rgba(255,214,130,0.6)' : 'rgba(80,28,28,0.4)';
        // Ripples grow thicker towards the viewer, from about 0.54 just under the shore to about
        // 1.6 at the bottom.
        oval(pen, random() * 256, y, 5 + 14 * random(), 0.5 + (y - shore) / 80);
      }
    },
  };
}

/** One of six that somebody keeps in the air. */
function torch(pen: Pen, x: number, y: number, turn: number): void {
  // The glow goes down first, under the handle and the flame. Both are drawn round the origin, so
  // turn tilts them as one, and the flame covers the upper end of the handle.
  halo(pen, x, y, 30, 0xff9830, 0.8);
  aboutPoint(pen, x, y, turn, () => {
    inlay(pen, 0x6c3820, 'M-2.6 4H2.6L1.6 22H-1.6Z', 0.7);
    inlay(
      pen,
      down(pen, -16, 6, 0xff7a1c, 0xffc840, 0xfff8d0),
      'M0 6C-9 4 -8 -5 -3 -9C-3 -6 0 -6 1 -16C8 -8 9 3 0 6Z',
      0.8,
    );
  });
}

/**
 * Draws the building at fixed coordinates and sets its own colours, so budapest can call it twice,
 * the second time under a flipped pen.
 */
function parliament(pen: Pen): void {
  const stone = down(pen, 20, 134, 0xfff0b8, 0xffcc6c, 0xd08430);
  inlay(
    pen,
    stone,
    (piece) =>
      mirrored(piece, () => {
        // This half runs to 130, a little past the middle, so that it overlaps its mirror image
        // and leaves no seam.
        path(piece, 'M24 134V104H96V88H130V134Z');
        for (const x of [30, 42, 74, 86]) path(piece, `M${x - 2.6} 106V92L${x} 78L${x + 2.6} 92V106Z`);
        path(piece, 'M50 106V80L58 52L66 80V106Z');
        path(piece, 'M96 90V64L101 42L106 64V90Z');
      }),
    1.6,
  );
  inlay(
    pen,
    down(pen, 30, 76, 0xf08c4c, 0x9c3c28),
    'M105 74C104 50 116 38 126 33L128 10L130 33C140 38 152 50 151 74Z',
  );
  // The drum starts at 72 and so covers the lower edge of the dome at 74.
  inlay(
    pen,
    0xffe49c,
    (piece) => {
      piece.fillRect(103, 72, 50, 18);
      line(piece, 1.4, 'M128 34V72M118 39C112 50 111 60 111 72M138 39C144 50 145 60 145 72');
    },
    1,
  );
  pen.fillStyle = 'rgba(120,44,16,0.75)';
  for (let x = 27; x < 230; x += 7.2) path(pen, `M${x} 130V114L${x + 1.8} 110L${x + 3.6} 114V130Z`);
  for (let x = 107; x < 150; x += 7) pen.fillRect(x, 77, 3, 10);
}

/** The old clock that knows the stars. */
function prague(): TourFace {
  const cobbles = cells(831, 21);
  const wear = clouds(832, 14, 4);
  const middle = [cx, cy] as const;
  return {
    surface: {
      // The square root makes the height rise steeply at the joint and flatten towards the centre,
      // which rounds each cobble.
      height: (x, y) => 6 * Math.sqrt(smooth(0, 8, cobbles(x, y).toEdge)) + 2 * wear(x, y),
      colour(x, y) {
        const { id, toEdge } = cobbles(x, y);
        // The id picks one tone for a whole cobble, while the distance to the edge darkens the
        // joints to 0.3 of the light.
        return scaleLight(
          mixLight(light(0x6c6050), light(0xc0a880), id),
          (0.3 + 0.7 * smooth(0, 3.4, toEdge)) * (0.7 + 0.5 * wear(x, y)),
        );
      },
    },
    overlay(pen) {
      const gold = across(pen, 40, 216, 0xfff0a8, 0xf0bc40, 0xb87c1c, 0xf8d060);
      inlay(pen, gold, (piece) => fillDisc(piece, ...middle, 92), 4);
      // Leaves 6 pixels of the gold disc visible as a rim. The 24 marks then sit between radius 71
      // and 83, outside the dial of 68.
      inlay(pen, 0x1c1c2c, (piece) => fillDisc(piece, ...middle, 86), -2);
      inlay(
        pen,
        gold,
        (piece) => {
          around(piece, middle, 24, (i) => {
            if (i % 2 === 0) path(piece, 'M0 -83L4 -77L0 -71L-4 -77Z');
            else piece.fillRect(-1.3, -82, 2.6, 10);
          });
        },
        0.8,
      );
      inlay(
        pen,
        down(pen, 50, 190, 0x1c5cb8, 0x58a0d8, 0xe08438, 0x2c1820),
        (piece) => fillDisc(piece, ...middle, 68),
        2,
      );
      pen.strokeStyle = '#ffdc7c';
      pen.save();
      pen.beginPath();
      // The large circles reach beyond the dial, so they are clipped just inside its edge. An end
      // angle of 7 is more than a full turn and closes the circle. Without the restore below, the
      // ring and the hands would be clipped too.
      pen.arc(...middle, 67, 0, 7);
      pen.clip();
      for (const [y, radius] of [
        [118, 40],
        [188, 70],
        [204, 62],
        [232, 74],
        [22, 62],
      ] as const) {
        pen.lineWidth = 1.8;
        pen.beginPath();
        pen.arc(cx, y, radius, 0, 7);
        pen.stroke();
      }
      pen.restore();
      inlay(pen, gold, (piece) => ring(piece, 142, 94, 45, 29), 2.4);
      pen.strokeStyle = '#5c3010';
      around(pen, [142, 94], 12, () => line(pen, 1.8, 'M0 -30V-44'));
      pen.fillStyle = '#5c3010';
      // The extra Math.PI / 12 is half a step, which puts the signs midway between the twelve
      // strokes. At 37 from the centre they lie in the middle of the ring, which spans 29 to 45.
      around(
        pen,
        [142, 94],
        12,
        (i) => (i % 2 === 0 ? fillDisc(pen, 0, -37, 3) : path(pen, 'M-3.4 -34L0 -41L3.4 -34Z')),
        Math.PI / 12,
      );
      inlay(
        pen,
        gold,
        (piece) => {
          line(piece, 4, 'M150 170L98 48');
          path(piece, 'M98 48L88 42L92 30L98 38L104 28L107 42Z');
        },
        1.8,
      );
      inlay(
        pen,
        0xffd848,
        (piece) => {
          fillDisc(piece, 110, 76, 10);
          around(piece, [110, 76], 12, () => path(piece, 'M-2.8 -10L0 -17L2.8 -10Z'));
        },
        1.6,
      );
      inlay(pen, 0xe8ecf4, (piece) => line(piece, 3.4, 'M116 142L176 66'), 1.4);
      inlay(pen, across(pen, 164, 188, 0xffffff, 0x2c3040), (piece) => fillDisc(piece, 172, 70, 9), 1.6);
      // Comes last to cover the hands where they pass the middle.
      inlay(pen, gold, (piece) => fillDisc(piece, ...middle, 7), 1.8);
    },
  };
}

/**
 * The inner arc runs against the outer one, so the nonzero fill rule leaves a hole; in the same
 * direction the hole would be filled. Uses the fill style that is set on the pen.
 */
function ring(pen: Pen, x: number, y: number, outer: number, inner: number): void {
  pen.beginPath();
  pen.arc(x, y, outer, 0, 2 * Math.PI);
  pen.arc(x, y, inner, 2 * Math.PI, 0, true);
  pen.fill();
}

/** The skyline and an anvil, cut out of a steel plate that lies on the fire. */
function dusseldorf(): TourFace {
  const brushed = clouds(841, 50, 6);
  // One outline serves the glow, the heat in the steel and the inlay in the overlay, so a change
  // here keeps all three aligned.
  const city = (pen: Pen) => {
    path(
      pen,
      'M82 232L86 92H94L98 232ZM72 88C68 76 74 68 80 66L86 58V48H94V58L100 66C106 68 112 76 108 88L100 94H80ZM88.4 48L90 14L91.6 48Z',
    );
    path(pen, 'M118 232C112 196 124 168 116 124L146 112C152 150 140 190 148 232Z');
    path(pen, 'M153 232C148 200 160 176 152 142L178 134C188 166 174 200 182 232Z');
    path(pen, 'M187 232C182 208 192 186 186 160L212 152C218 180 208 206 214 232Z');
    path(pen, 'M22 168H74V176C66 178 62 182 60 188L66 204H38L44 188C42 180 30 180 22 168Z');
  };
  const cut = shape(city, 0.5);
  const heat = shape(city, 9);
  return {
    accent: 0xf0803c,
    surface: {
      colour: (x, y) => {
        // Compressing x and stretching y turns the clouds into long upright streaks, like brushed
        // metal. The height samples the same clouds in nearly the same way.
        const steel = scaleLight(light(0xa4a2ac), 0.5 + 0.8 * brushed(x * 4, y * 0.14));
        return mixLight(steel, light(0xff6c34), 0.55 * heat(x, y));
      },
      height: (x, y) => 1.5 * brushed(x * 4, y * 0.2),
      gloss: () => 0.5,
    },
    overlay(pen) {
      inlay(pen, down(pen, 14, 224, 0xff8a2c, 0xffc04c, 0xfff4b0, 0xff9c30, 0xe84814), city, -2.4);
      pen.fillStyle = '#6c3430';
      for (const [x, y, lean] of [
        [120, 138, -0.2],
        [156, 154, -0.2],
        [190, 170, -0.2],
      ] as const) {
        for (let row = 0; row < 5; row++) {
          for (let column = 0; column < 3; column++) {
            // The sine shifts whole rows sideways to follow the swaying walls, and each column
            // sits 2 pixels higher than the one to its left, like the slanting roofs.
            aboutPoint(
              pen,
              x + 5 + column * 8.6 + 2.4 * Math.sin(row * 0.9),
              y + row * 14 - column * 2,
              lean,
              () => pen.fillRect(-2.4, -4, 4.8, 7.5),
            );
          }
        }
      }
      for (let y = 102; y < 210; y += 9) fillDisc(pen, 90, y, 1.8);
      pen.fillRect(74, 76, 32, 4);
      const rivets = (piece: Pen) => around(piece, [cx, cy], 18, () => fillDisc(piece, 0, -87, 4.2));
      inlay(pen, 0xc4c2cc, rivets, 2);
      const random = paintRandom(842);
      for (let i = 0; i < 46; i++) {
        pen.fillStyle = cssColour(random() < 0.5 ? 0xffe08a : 0xff8c3c);
        // The exponent below 1 moves sparks downwards: a draw of 0.5 becomes about 0.62, so y is
        // near 98 and not 85.
        fillDisc(pen, 60 + 150 * random(), 30 + 110 * random() ** 0.7, 0.7 + 1.3 * random());
      }
      for (const [x, y, size] of [
        [146, 70, 9],
        [184, 96, 7],
        [52, 132, 7],
      ] as const)
        sparkle(pen, x, y, size);
    },
    glow: cut,
  };
}

/**
 * Holds functions, not finished faces, so no field is built until a paddle is asked for. The keys
 * must differ from those of the other groups, because tourFaces spreads them all into one record
 * and a later duplicate would win.
 */
export const tourCentralEurope: Record<string, () => TourFace> = {
  'paddle-tour-bucharest': bucharest,
  'paddle-tour-zagreb': zagreb,
  'paddle-tour-budapest': budapest,
  'paddle-tour-prague': prague,
  'paddle-tour-dusseldorf': dusseldorf,
};
