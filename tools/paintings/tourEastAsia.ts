/** The paddles of the East Asian bosses. Lengths are template pixels. */
import { aboutPoint, fillDisc } from '#paint/canvas';
import { cssColour, cssFaded, mixLight, scaleLight, white } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { paintRandom } from '#paint/seeds';
import { clouds, light, smooth } from './fields';
import { across, around, down, halo, inlay, line, path, sky } from './inlay';
import { oval, type Pen } from './paddleBrush';
import type { TourFace } from './tourFaces';
import { beijing } from './tourPhoenix';

/**
 * Builds the pictures of four paddles here and lists them with a fifth, beijing, which is
 * imported. As a rule a face pairs a computed surface with an overlay painted from back to front,
 * so moving a call changes what hides what. The helpers blossom, claw, neon and seigaiha draw
 * single motifs on the pen they are given, and blossom serves both the plum of taipei and the
 * cherry of tokyo. Filters, clips and blend modes stay on the pen until they are undone, so each
 * is reset before the next sharp detail.
 */
const { cx } = PADDLE_TEMPLATE;

/** A blossom with five petals, for plum and cherry. */
function blossom(
  pen: Pen,
  x: number,
  y: number,
  size: number,
  petals: readonly [inner: number, outer: number],
  notched: boolean,
): void {
  // The x position doubles as the angle in radians. Flowers at different places are thus turned
  // differently, yet the same on every run.
  aboutPoint(pen, x, y, x, () => {
    // Scales everything that follows, line widths included. Petals are 18 long, so a size of 1.25
    // gives a flower that reaches 22.5 pixels from its centre.
    pen.scale(size, size);
    const petal = notched
      ? 'M0 0C-9 -5 -10 -14 -4 -18L0 -15L4 -18C10 -14 9 -5 0 0Z'
      : 'M0 0C-11 -4 -11 -18 0 -18C11 -18 11 -4 0 0Z';
    for (let i = 0; i < 5; i++) {
      aboutPoint(pen, 0, 0, (2 * Math.PI * i) / 5, () =>
        inlay(pen, down(pen, -18, 0, petals[1], petals[0]), petal, 1.2),
      );
    }
    pen.strokeStyle = '#c83c5c';
    // The stamens go on after all five petals, since a later petal would cover them.
    around(pen, [0, 0], 7, () => line(pen, 0.9, 'M0 0V-7'));
    pen.fillStyle = '#ffd84a';
    around(pen, [0, 0], 7, () => fillDisc(pen, 0, -7.4, 1.4));
    fillDisc(pen, 0, 0, 2);
  });
}

/** A tower like a stalk of bamboo, seen past a branch of plum. */
function taipei(): TourFace {
  return {
    surface: sky(1001, [0x0c3040, 0x2c6458, 0xa8b468, 0x4c6c34], 0.4),
    overlay(pen) {
      halo(pen, 84, 84, 80, 0xe8f4a0, 0.25);
      inlay(pen, 0x3c7450, 'M0 178C40 140 70 158 100 168C150 138 200 146 256 176V250H0Z', 1.4);
      const jade = across(pen, 100, 164, 0xf4fff0, 0x9cd8b0, 0x3c8c6c, 0x1c5048);
      inlay(
        pen,
        jade,
        (piece) => {
          path(piece, 'M104 240L110 184H146L152 240Z');
          // Eight storeys stacked upwards, 15.4 apart and 15 high. Each flares from a narrow foot
          // to a wide top, and i narrows them with height: the top edge is 46 wide for i = 0 and
          // 36.2 for i = 7. The last one ends at about 61, where the spire begins.
          for (let i = 0; i < 8; i++) {
            const y = 184 - 15.4 * i;
            path(
              piece,
              `M${112 + i * 0.5} ${y}L${105 + i * 0.7} ${y - 15}H${151 - i * 0.7}L${144 - i * 0.5} ${y}Z`,
            );
          }
          path(piece, 'M116 62L118 48H138L140 62ZM122 48V38H134V48ZM126.4 38L128 12L129.6 38Z');
        },
        2.2,
      );
      // Repeats the step and the taper of the storeys above, so both loops must change together.
      // Each pale band is as wide as the top edge of its storey and covers the gap of 0.4 below
      // the next one.
      for (let i = 0; i < 8; i++) {
        const y = 184 - 15.4 * i;
        pen.fillStyle = '#f0e49c';
        pen.fillRect(105 + i * 0.7, y - 15.4, 46 - i * 1.4, 2);
        pen.fillStyle = 'rgba(8,44,40,0.5)';
        for (let x = 113; x < 142; x += 5) pen.fillRect(x, y - 11, 1.6, 10);
      }
      // The nearer hill comes after the tower and hides its foot.
      inlay(pen, 0x1c4c34, 'M0 200C50 178 90 196 128 204C170 186 220 190 256 204V250H0Z', 1.6);
      inlay(
        pen,
        0x4c2c28,
        (piece) => {
          line(piece, 8, 'M14 176C50 172 66 148 92 138');
          line(piece, 5, 'M92 138C120 128 150 140 184 118M70 150C66 120 78 100 70 70');
          line(
            piece,
            3,
            'M184 118C200 108 206 96 222 92M150 131C166 146 184 146 200 156M72 104C88 92 92 84 94 72',
          );
        },
        1.8,
      );
      for (const [x, y, size] of [
        [48, 168, 1],
        [70, 70, 0.95],
        [92, 136, 1.25],
        [74, 108, 0.8],
        [126, 132, 0.95],
        [166, 128, 1.2],
        [204, 98, 1.1],
        [198, 156, 0.95],
        [96, 72, 0.65],
      ] as const)
        blossom(pen, x, y, size, [0xe0406c, 0xffb4cc], false);
      // Closes round the blossom at the same point, so it has to be drawn after the flowers.
      claw(pen, 70, 70);
    },
  };
}

/** It never misses: the champion keeps an arcade. */
function claw(pen: Pen, x: number, y: number): void {
  // The gradient is placed relative to x, so the shine moves with the claw.
  const steel = across(pen, x - 20, x + 20, 0xffffff, 0xb8c4cc, 0x5c6c78);
  inlay(
    pen,
    steel,
    (piece) => {
      line(piece, 3, `M${x} 0V${y - 26}`);
      // Two prongs that mirror each other about x. For the point 70, 70 they start beside the
      // cable at y = 46 and end at 57, 85 and 83, 85, which leaves an opening of 26.
      line(
        piece,
        4,
        `M${x - 4} ${y - 24}C${x - 26} ${y - 16} ${x - 26} ${y + 6} ${x - 13} ${y + 15}M${x + 4} ${y - 24}C${x + 26} ${y - 16} ${x + 26} ${y + 6} ${x + 13} ${y + 15}`,
      );
      oval(piece, x, y - 26, 9, 5);
    },
    1.2,
  );
}

/** A junk bent from neon, over a wet wall. */
function hongKong(): TourFace {
  const bricks = clouds(1011, 18, 4);
  const tubes: readonly (readonly [colour: number, text: string])[] = [
    [0xff3c50, 'M118 150V42C150 58 168 96 166 146ZM118 70L145 66M118 96L160 92M118 122L166 118'],
    [0xff3c50, 'M106 148V64C82 74 64 102 60 142ZM106 88L80 88M106 108L66 112M106 128L61 130'],
    [0xff9c3c, 'M176 144V82C194 94 204 116 204 140ZM176 102L194 102M176 122L203 120'],
    [0x30e8ff, 'M46 152C60 160 190 160 214 148C210 172 198 184 180 186H84C64 184 52 170 46 152Z'],
    [0xff4cd0, 'M40 200C54 190 68 190 82 200S110 210 124 200S152 190 166 200S194 210 212 198'],
    [0xffe860, 'M66 34A19 19 0 1 0 84 60A22 22 0 0 1 66 34Z'],
    [0x58ff8c, 'M198 42L210 60H186ZM198 86L210 68H186Z'],
  ];
  return {
    surface: {
      height(x, y) {
        const row = Math.floor(y / 13);
        // Distance to the nearest joint of bricks 30 wide and 13 high, with odd rows moved by half
        // a brick. At x = 40, y = 20 the row is 1, the joints above and below are 7 and 6 away and
        // the upright one 5, so the result is 5, well past the 2.2 where the groove ends.
        const toEdge = Math.min(y % 13, 13 - (y % 13), Math.abs(((x + (row % 2) * 15) % 30) - 15) * -1 + 15);
        return 2.4 * smooth(0, 2.2, toEdge) + 2 * bricks(x, y);
      },
      colour(x, y) {
        const wall = scaleLight(light(0x74405c), 0.55 + 0.8 * bricks(x, y));
        // Blends the wall towards blue further down, between 60 and 210, which gives the wet look
        // of the lower part.
        return mixLight(wall, light(0x1c3c60), 0.8 * smooth(60, 210, y));
      },
      gloss: () => 0.5,
    },
    overlay(pen) {
      halo(pen, 128, 100, 110, 0xff3c6c, 0.2);
      halo(pen, 128, 178, 90, 0x30b0ff, 0.15);
      for (const [colour, text] of tubes) neon(pen, colour, text);
    },
  };
}

/**
 * Builds a tube from four strokes of the same path: two wide blurred ones for the glow, then the
 * coloured glass and a thin white core.
 */
function neon(pen: Pen, colour: number, text: string): void {
  pen.save();
  // Adds light instead of covering, so the glows of neighbouring tubes brighten each other. The
  // restore ends this mode and the blur; otherwise the glass and the core would be soft as well.
  pen.globalCompositeOperation = 'lighter';
  for (const [width, blur, strength] of [
    [14, 8, 0.3],
    [8, 3, 0.5],
  ] as const) {
    pen.filter = `blur(${blur}px)`;
    pen.strokeStyle = cssFaded(colour, strength);
    line(pen, width, text);
  }
  pen.restore();
  pen.strokeStyle = cssColour(colour);
  line(pen, 5.4, text);
  pen.strokeStyle = white(0.85);
  line(pen, 2, text);
}

/** A round fan before a door of paper, small lights in formation round it. */
function seoul(): TourFace {
  const fibre = clouds(1021, 24, 5);
  const radius = 73;
  return {
    surface: {
      colour: (x, y) => scaleLight(light(0x2c3c60), 0.6 + 0.8 * fibre(x * 2, y)),
    },
    overlay(pen) {
      inlay(
        pen,
        0xb08850,
        (piece) => {
          for (let x = 20; x < 256; x += 21.6) piece.fillRect(x - 3, 0, 6, 240);
          for (let y = 10; y < 240; y += 21.6) piece.fillRect(0, y - 3, 256, 6);
        },
        1.4,
      );
      // The handle goes in before the round face, which hides its upper end.
      inlay(pen, across(pen, 120, 136, 0xb86c34, 0x5c2c18), (piece) => piece.fillRect(121, 110, 14, 130), 2);
      inlay(pen, 0x2c1c18, (piece) => fillDisc(piece, cx, 106, radius + 5), 4);
      for (const [i, colour] of [0xd8282c, 0x1c54b0, 0xf4b820].entries()) {
        // Three equal pieces a third of a turn apart, the first starting straight up.
        aboutPoint(pen, cx, 106, (2 * Math.PI * i) / 3 - Math.PI / 2, () => {
          pen.beginPath();
          pen.arc(0, 0, radius, 0, (2 * Math.PI) / 3);
          const [ex, ey] = [radius * Math.cos((2 * Math.PI) / 3), radius * Math.sin((2 * Math.PI) / 3)];
          const swirl = new Path2D();
          swirl.arc(0, 0, radius, 0, (2 * Math.PI) / 3);
          // Runs from the rim back to the centre in a half circle that bulges out of the piece,
          // and the next arc returns to the rim in one that cuts into it. Both have the same shape
          // a third of a turn apart, so each bulge fills its neighbour's hollow and the three
          // pieces cover the disc without gaps.
          swirl.arc(ex / 2, ey / 2, radius / 2, (2 * Math.PI) / 3, (5 * Math.PI) / 3);
          swirl.arc(radius / 2, 0, radius / 2, Math.PI, 0, true);
          inlay(pen, colour, (piece) => piece.fill(swirl), 0);
        });
      }
      pen.save();
      pen.beginPath();
      pen.arc(cx, 106, radius, 0, 7);
      pen.clip();
      for (let i = -12; i <= 12; i++) {
        const turn = i * 0.13;
        for (const [shift, colour] of [
          [0, 'rgba(40,16,10,0.35)'],
          [1.4, white(0.25)],
        ] as const) {
          pen.strokeStyle = colour;
          line(
            pen,
            1.4,
            `M${cx + shift} 190L${cx + shift + 200 * Math.sin(turn)} ${190 - 200 * Math.cos(turn)}`,
          );
        }
      }
      // The clip must end here, because the gold rim covers 73 to 76 from the centre and lies
      // wholly outside it.
      pen.restore();
      inlay(
        pen,
        0xe8b450,
        (piece) => {
          piece.lineWidth = 3;
          piece.beginPath();
          piece.arc(cx, 106, radius + 1.5, 0, 7);
          piece.stroke();
        },
        1,
      );
      // The lights stand 83 from the centre, clear of the dark backing, which ends at 78.
      around(pen, [cx, 106], 30, () => {
        halo(pen, 0, -radius - 10, 9, 0xfff0b0, 0.9);
        pen.fillStyle = '#fffdf0';
        fillDisc(pen, 0, -radius - 10, 2.2);
      });
      // Covers the point where the folds meet and the join with the handle.
      inlay(pen, 0xe8b450, 'M114 182C118 168 138 168 142 182L136 194H120Z', 2);
    },
  };
}

/** The mountain before a sun like a firework, in the week of the cherries. */
function tokyo(): TourFace {
  return {
    surface: sky(1031, [0x8c90b8, 0xc8b8cc, 0xf8d8d4, 0xe8c0c8], 0.3),
    overlay(pen) {
      inlay(pen, down(pen, 24, 130, 0xf04038, 0xd82038), (piece) => fillDisc(piece, cx, 82, 52), 2);
      pen.strokeStyle = '#ffd890';
      pen.fillStyle = '#fff0b8';
      // An even count lets the long and short rays alternate all the way round without two equal
      // ones meeting.
      around(pen, [cx, 74], 26, (i) => {
        const reach = i % 2 === 0 ? 40 : 29;
        line(pen, 1.3, `M0 -12V${-reach}`);
        fillDisc(pen, 0, -reach, 1.9);
      });
      // Comes after the sun and its rays and hides their lower part. The slopes run past both
      // sides of the picture, so the ends of the shape stay out of sight.
      inlay(
        pen,
        down(pen, 70, 200, 0x5c6c9c, 0x3c4870, 0x7c84a8),
        'M-10 196C40 172 80 124 108 72H148C176 124 216 172 266 196V250H-10Z',
        3,
      );
      // Shares the summit edge from 108 to 148 with the mountain; move one and the other must
      // follow.
      inlay(
        pen,
        0xfcfcff,
        'M108 72H148C156 88 164 102 173 116L160 108L154 126L142 110L134 132L124 112L114 128L104 108L92 122L84 114C93 101 101 87 108 72Z',
        2,
      );
      pen.fillStyle = white(0.6);
      pen.filter = 'blur(3px)';
      for (const [x, y, width] of [
        [70, 160, 60],
        [190, 150, 54],
        [120, 172, 70],
      ] as const)
        oval(pen, x, y, width, 5);
      // Ends the blur of the mist, which would otherwise soften the waves and the branches too.
      pen.filter = 'none';
      // The rows go from far to near, because each one covers the lower part of the row before it.
      for (const [y, colour] of [
        [184, 0x3c5c94],
        [198, 0x2c4478],
        [212, 0x1c2c5c],
      ] as const)
        seigaiha(pen, y, colour);
      inlay(
        pen,
        0x4c3034,
        (piece) => {
          line(piece, 7, 'M10 66C40 60 54 44 84 36');
          line(piece, 4, 'M84 36C100 30 116 32 130 24M52 48C60 66 76 70 84 78');
          line(piece, 6, 'M246 140C226 138 214 122 196 118');
          line(piece, 3, 'M214 126C206 138 194 142 184 144');
        },
        1.4,
      );
      for (const [x, y, size] of [
        [44, 60, 1.25],
        [66, 40, 1.1],
        [92, 36, 1.25],
        [84, 78, 1.05],
        [62, 66, 0.8],
        [128, 26, 0.9],
        [36, 88, 0.8],
        [196, 116, 1.2],
        [218, 134, 1.1],
        [184, 146, 0.9],
        [218, 108, 0.8],
      ] as const)
        blossom(pen, x, y, size, [0xf48cb0, 0xfff0f4], true);
      // The loose petals come last and drift over everything else, between 30 and 226 across and
      // 40 and 200 down.
      const random = paintRandom(1032);
      for (let i = 0; i < 16; i++) {
        inlay(
          pen,
          0xffdce8,
          (piece) => oval(piece, 30 + 196 * random(), 40 + 160 * random(), 3.6, 2.2, 3 * random()),
          0.6,
        );
      }
    },
  };
}

/** A row of waves like scales. */
function seigaiha(pen: Pen, y: number, colour: number): void {
  // Sets alternate rows half a step apart. 198 % 28 is 2, so that row starts at 0, while 184 and
  // 212 leave 16 and start at 14. The test fits these heights only, so rows moved elsewhere need a
  // new one. The limit of 270 carries the scales past the right edge.
  for (let x = y % 28 === 2 ? 0 : 14; x < 270; x += 28) {
    inlay(pen, 0xf4f4fc, (piece) => fillDisc(piece, x, y + 12, 15), 0.7);
    // The discs shrink, and each leaves a ring of the one before: the tone shows from 13 to 9 and
    // from 7 to 3, with pale rings between. In the opposite order only the largest would remain
    // visible.
    for (const [size, tone] of [
      [13, colour],
      [9, 0xf4f4fc],
      [7, colour],
      [3, 0xf4f4fc],
    ] as const) {
      pen.fillStyle = cssColour(tone);
      fillDisc(pen, x, y + 12, size);
    }
  }
}

/**
 * The functions run only when a face is wanted. Their keys share one record with the other groups
 * in tourFaces, so each must be unique there.
 */
export const tourEastAsia: Record<string, () => TourFace> = {
  'paddle-tour-taipei': taipei,
  'paddle-tour-hong-kong': hongKong,
  'paddle-tour-seoul': seoul,
  'paddle-tour-tokyo': tokyo,
  'paddle-tour-beijing': beijing,
};
