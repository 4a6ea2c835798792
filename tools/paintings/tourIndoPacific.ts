/** The paddles of the bosses round the Indian and the Pacific Ocean. Lengths are template pixels. */
import { aboutPoint, fillDisc } from '#paint/canvas';
import { black, cssFaded, white } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { paintRandom } from '#paint/seeds';
import { across, down, halo, inlay, line, mirrored, path, sky } from './inlay';
import { type Pen, shape } from './paddleBrush';
import type { TourFace } from './tourFaces';
import { chennai } from './tourKolam';

const { cx } = PADDLE_TEMPLATE;

/** White sails over the harbour, a breaker before them. */
function sydney(): TourFace {
  return {
    surface: sky(901, [0x1c5c9c, 0x5c90b4, 0xe8a080, 0xe07858], 0.25),
    // The view is painted from back to front: bridge, headland, sails, then wave and branch. Later
    // pieces cover earlier ones, so a call moved up would slip behind its neighbours.
    overlay(pen) {
      halo(pen, 74, 108, 70, 0xffe8b0, 0.35);
      pen.strokeStyle = '#4c5468';
      line(pen, 5, 'M22 126Q84 44 150 126');
      line(pen, 3, 'M22 132Q84 64 150 132M14 126H160');
      // Hangers stand on the deck at 126 and end on a parabola that follows the upper arch, whose
      // crown lies at 126 - 41 = 85. At x = 34 the bracket is 1 - (52 / 64)² ≈ 0.34, so that
      // hanger stops near 112. A changed arch needs new numbers here too.
      for (let x = 34; x < 146; x += 9) line(pen, 1.4, `M${x} 126V${126 - 41 * (1 - ((x - 86) / 64) ** 2)}`);
      inlay(pen, down(pen, 136, 160, 0xc88c68, 0x7c5048), 'M46 160L54 140H218L226 160Z');
      // `x` is the foot of the shell. With `lean` 1 it spreads to the right; -1 flips the x axis
      // and it spreads to the left. sail(118, 1.12, 1) covers 118 to about 199, and its tip
      // reaches 142 - 88 * 1.12 ≈ 43.
      const sail = (x: number, size: number, lean: 1 | -1) => {
        pen.save();
        pen.translate(x, 142);
        pen.scale(size * lean, size);
        const shell = across(pen, 0, 62, 0xffffff, 0xf4f0ec, 0xb0a8b8);
        inlay(pen, shell, 'M0 0C2 -40 24 -74 62 -88C54 -58 58 -24 72 0Z', 2.6);
        pen.strokeStyle = 'rgba(120,120,150,0.45)';
        line(
          pen,
          1.2,
          'M62 -86C38 -62 20 -34 14 0M62 -86C46 -58 34 -30 29 0M62 -86C53 -56 47 -28 44 0M62 -86C58 -54 58 -28 59 0',
        );
        pen.restore();
      };
      // On either side the smaller shells come first, so that the larger neighbour overlaps them.
      sail(206, 0.62, -1);
      sail(182, 0.84, -1);
      sail(46, 0.66, 1);
      sail(74, 0.96, 1);
      sail(118, 1.12, 1);
      breaker(pen);
      figBranch(pen);
    },
  };
}

function figBranch(pen: Pen): void {
  inlay(pen, 0x7c5844, (piece) => line(piece, 6, 'M16 66C44 40 78 28 118 28M76 32C96 40 112 44 122 52'), 1.4);
  // Two coordinates for the stem, then a turn in radians. The leaf is drawn upright from the
  // origin, so small turns leave it pointing up and turns beyond π/2 let it hang.
  for (const [x, y, turn] of [
    [38, 52, -0.9],
    [56, 42, 0.2],
    [74, 32, -0.5],
    [52, 46, 2.3],
    [92, 30, 0.3],
    [84, 36, 2.6],
    [118, 28, 1.2],
    [108, 44, 2.8],
    [122, 52, 1.8],
  ] as const) {
    aboutPoint(pen, x, y, turn, () => {
      inlay(pen, down(pen, -28, 0, 0x7cc05c, 0x1c6c3c), 'M0 0C-11 -8 -9 -22 0 -30C9 -22 11 -8 0 0Z', 1.2);
    });
  }
}

function breaker(pen: Pen): void {
  inlay(
    pen,
    down(pen, 150, 230, 0x2cb4c4, 0x0c5c8c),
    'M0 166C40 150 70 168 104 166C140 164 160 150 196 156C220 160 240 154 256 150V250H0Z',
  );
  inlay(
    pen,
    across(pen, 20, 190, 0x7ce8e0, 0x1c94b4, 0x0c4c80),
    'M16 236C16 176 62 142 112 148C142 152 156 170 150 190C138 174 116 174 108 190C100 208 116 224 150 240Z',
    3,
  );
  pen.strokeStyle = white(0.55);
  line(pen, 2, 'M30 226C34 186 64 160 104 158M46 230C48 196 70 172 104 168M64 232C66 204 80 184 102 178');
  // The discs go to `inlay` through one callback, so they arrive as a single shape and not as
  // separate pieces.
  const foam = (piece: Pen) => {
    for (const [x, y, size] of [
      [84, 149, 8],
      [98, 146, 10],
      [114, 147, 11],
      [130, 152, 11],
      [144, 162, 11],
      [152, 175, 10],
      [154, 188, 7],
      [72, 154, 6],
      [164, 166, 5],
      [166, 182, 4],
      [140, 144, 5],
    ] as const)
      fillDisc(piece, x, y, size);
    // The sine takes x in radians. A step of 13 is two full turns and about 0.43, so neighbours
    // differ little and the row waves gently between 210 and 218. Discs 18 across at steps of 13
    // leave no gaps.
    for (let x = 96; x < 240; x += 13) fillDisc(piece, x, 214 + 4 * Math.sin(x), 9);
  };
  inlay(pen, 0xffffff, foam, 2.4);
}

/** Lanterns rise past the temple tower. */
function bangkok(): TourFace {
  const random = paintRandom(911);
  return {
    surface: sky(912, [0x0c1c44, 0x24385c, 0x585c50, 0xb8943c], 0.25),
    overlay(pen) {
      halo(pen, cx, 150, 120, 0xffc040, 0.25);
      // One light uses four random numbers in a fixed order: opacity, x, y, radius. Another call
      // in between, or a swap, moves the lights that follow.
      for (let i = 0; i < 60; i++) {
        pen.fillStyle = cssFaded(0xffd890, 0.3 + 0.6 * random());
        fillDisc(pen, 256 * random(), 120 * random(), 0.7 + 0.9 * random());
      }
      // The side towers come first, so the full-size one in the middle stands before them.
      for (const [x, y, size] of [
        [44, 224, 0.46],
        [212, 224, 0.46],
        [80, 228, 0.56],
        [176, 228, 0.56],
        [128, 232, 1],
      ] as const)
        prang(pen, x, y, size);
      for (const [x, y, size] of [
        [62, 62, 1.15],
        [194, 76, 1.25],
        [98, 34, 0.72],
        [168, 32, 0.85],
        [42, 118, 0.8],
        [216, 128, 0.7],
        [164, 112, 0.5],
      ] as const)
        lantern(pen, x, y, size);
      yoYo(pen, 92, 104);
    },
  };
}

/** On its string from the stall on the bridge. */
function yoYo(pen: Pen, x: number, y: number): void {
  // The string starts at the middle of the toy and ends at y = 8 however low the toy hangs. It is
  // drawn first, so the discs hide its lower end.
  pen.strokeStyle = '#fff4e0';
  line(pen, 1.3, `M${x} ${y}C${x - 8} ${y - 40} ${x + 12} ${y - 60} ${x + 2} 8`);
  inlay(pen, 0xe82c34, (piece) => fillDisc(piece, x, y, 12), 2);
  inlay(pen, 0xffe8a0, (piece) => fillDisc(piece, x, y, 6), 1);
  inlay(pen, 0xe82c34, (piece) => fillDisc(piece, x, y, 2.6), 0.6);
}

/** A temple tower on its steps; `size` 1 is 210 high. */
function prang(pen: Pen, x: number, y: number, size: number): void {
  pen.save();
  pen.translate(x, y);
  pen.scale(size, size);
  const gold = across(pen, -56, 56, 0xfff0a8, 0xf8bc44, 0xb06c20, 0x5c3018);
  // Half width at the foot, height of the foot, height of the tier. A foot sits where the tier
  // below ends: 0 + 26 = 26, 26 + 20 = 46, up to 80 + 14 = 94. The spire starts at 92, so it
  // overlaps the top tier by 2 and no gap shows.
  const tiers = [
    [62, 0, 26],
    [52, 26, 20],
    [42, 46, 18],
    [33, 64, 16],
    [26, 80, 14],
  ] as const;
  inlay(
    pen,
    gold,
    (piece) => {
      // A tier narrows by 5 on both sides toward its top. The lowest goes from 62 to 57 and the
      // next begins at 52, which leaves a ledge of 5.
      for (const [half, from, high] of tiers) {
        path(piece, `M${-half} ${-from}L${-half + 5} ${-from - high}H${half - 5}L${half} ${-from}Z`);
      }
      path(piece, 'M-21 -92C-22 -134 -14 -164 -5 -178L0 -208L5 -178C14 -164 22 -134 21 -92Z');
    },
    2.6,
  );
  pen.fillStyle = 'rgba(90,30,20,0.6)';
  for (const [half, from, high] of tiers) {
    pen.fillRect(-half + 4, -from - high, 2 * half - 8, 2.6);
    // Pointed niches 4 wide at steps of 8, from 3 above the foot to 5 below the top of the tier.
    // The count follows the width: 14 on the lowest tier, 5 on the highest.
    for (let at = -half + 9; at < half - 6; at += 8)
      path(
        pen,
        `M${at} ${-from - 3}V${-from - high + 9}L${at + 2} ${-from - high + 5}L${at + 4} ${-from - high + 9}V${-from - 3}Z`,
      );
  }
  pen.strokeStyle = 'rgba(90,30,20,0.5)';
  line(
    pen,
    1.8,
    'M-21 -106H21M-21 -120H21M-19 -134H19M-16 -148H16M-11 -162H11M-7 -94C-9 -130 -5 -160 0 -184M7 -94C9 -130 5 -160 0 -184',
  );
  pen.restore();
}

function lantern(pen: Pen, x: number, y: number, size: number): void {
  // The glow is drawn before the pen is scaled, so its radius has to be multiplied by `size` here.
  halo(pen, x, y, 44 * size, 0xffa830, 0.55);
  pen.save();
  pen.translate(x, y);
  pen.scale(size, size);
  inlay(
    pen,
    down(pen, -20, 20, 0xe86c1c, 0xffb43c, 0xfff8c8),
    'M-12 18L-16 -12C-15 -22 15 -22 16 -12L12 18Z',
    1.4,
  );
  pen.strokeStyle = 'rgba(160,60,10,0.45)';
  line(pen, 1.2, 'M-5 18L-7 -18M5 18L7 -18');
  pen.restore();
}

/** An orchid in a garden of lights. */
function singapore(): TourFace {
  return {
    surface: sky(921, [0x101c5c, 0x1c2c70, 0x1c4480, 0x103858], 0.4),
    overlay(pen) {
      lightTree(pen, 40, 118, 0x48f0dc);
      lightTree(pen, 218, 96, 0xb07cff);
      lightTree(pen, 84, 64, 0xb07cff);
      lightTree(pen, 176, 52, 0x48f0dc);
      const middle = [cx, 116] as const;
      // Petals are drawn upright, with the heart of the flower at the origin, and then turned. The
      // veins are drawn inside the same turn, or they would stay upright while the petal leaned.
      const petal = (turn: number, text: string, bright: number, deep: number, veins: string) =>
        aboutPoint(pen, ...middle, turn, () => {
          inlay(pen, down(pen, -88, 0, bright, deep), text, 3);
          pen.strokeStyle = 'rgba(110,20,130,0.4)';
          line(pen, 1.3, veins);
        });
      const narrow = 'M0 4C-24 -14 -30 -56 0 -88C30 -56 24 -14 0 4Z';
      const broad = 'M0 6C-36 -2 -56 -42 -34 -74C-18 -92 18 -92 34 -74C56 -42 36 -2 0 6Z';
      const fine = 'M0 -10V-76M-5 -12C-14 -32 -14 -50 -8 -66M5 -12C14 -32 14 -50 8 -66';
      // The veins of `fine` and two more outside them. The strings can simply be joined because
      // the added part starts with its own M.
      const wide = `${fine}M-9 -10C-30 -30 -34 -52 -25 -68M9 -10C30 -30 34 -52 25 -68`;
      // The narrow petals lie at the back, the lower two turned about 135° to either side. The
      // broad pair at about 76° covers their inner ends, and the lip is laid over all five.
      petal(0, narrow, 0xcc94f4, 0x6c2cb4, fine);
      petal(2.35, narrow, 0xb87ce8, 0x5c24a4, fine);
      petal(-2.35, narrow, 0xb87ce8, 0x5c24a4, fine);
      petal(1.32, broad, 0xecbcff, 0x8c40cc, wide);
      petal(-1.32, broad, 0xecbcff, 0x8c40cc, wide);
      inlay(
        pen,
        down(pen, 116, 184, 0xc01888, 0xf050b8, 0x8c1070),
        'M128 118C104 116 96 136 108 146C98 158 104 184 128 190C152 184 158 158 148 146C160 136 152 116 128 118Z',
        3,
      );
      inlay(pen, 0xffe050, 'M128 124C116 132 120 150 128 162C136 150 140 132 128 124Z', 1.6);
      inlay(
        pen,
        0xfff4ff,
        'M118 108C118 96 138 96 138 108C138 120 132 126 128 128C124 126 118 120 118 108Z',
        1.8,
      );
    },
  };
}

function lightTree(pen: Pen, x: number, top: number, colour: number): void {
  halo(pen, x, top, 50, colour, 0.25);
  pen.strokeStyle = cssFaded(colour, 0.85);
  // Nine strands rise from feet 1 apart and spread to tips 9 apart. For i = -4 the foot is at x -
  // 4 and the tip at x - 36, 4 below the top.
  for (let i = -4; i <= 4; i++)
    line(pen, 1.7, `M${x + i} 236Q${x + i} ${top + 40} ${x + i * 9} ${top + Math.abs(i)}`);
  // The upper hoop starts and ends at x ± 36 and top + 4, right on the tips of the outermost
  // strands. Change the spread above and these numbers go with it.
  line(
    pen,
    1.7,
    `M${x - 36} ${top + 4}Q${x} ${top - 12} ${x + 36} ${top + 4}M${x - 24} ${top + 14}Q${x} ${top + 4} ${x + 24} ${top + 14}`,
  );
}

/** The sea gate in the rains, a taxi on the wet square. */
function mumbai(): TourFace {
  // A pointed arch with its feet at 168. The sides stand straight up to `top` + 1.5 * `half` and
  // then bend to the point: arch(cx, 21, 88) begins to curve at 119.5 and closes at 88.
  const arch = (x: number, half: number, top: number) =>
    `M${x - half} 168V${top + half * 1.5}C${x - half} ${top + half * 0.7} ${x - half * 0.5} ${top + half * 0.3} ${x} ${top}C${x + half * 0.5} ${top + half * 0.3} ${x + half} ${top + half * 0.7} ${x + half} ${top + half * 1.5}V168Z`;
  // These outlines serve the stone frames, the lit openings and the glow, so the three stay in
  // line when a gate is moved.
  const gates = [arch(cx, 21, 88), arch(69, 12, 116), arch(187, 12, 116)];
  const openings = (pen: Pen) => {
    for (const gate of gates) path(pen, gate);
  };
  // What shines in the dark: the gates and the two headlights. The discs repeat the place and
  // radius of the lamps in `taxi`, so a moved taxi needs new numbers here.
  const lamps = shape((pen) => {
    openings(pen);
    for (const x of [108, 148]) fillDisc(pen, x, 187, 5.5);
  }, 0.8);
  return {
    accent: 0xf0a838,
    surface: sky(941, [0x101c38, 0x2c4664, 0x54748c, 0x2c4458], 0.8),
    overlay(pen) {
      halo(pen, cx, 110, 100, 0xffc870, 0.2);
      const stone = across(pen, 40, 216, 0xe0c8a4, 0xa08468, 0x4c4450);
      inlay(pen, stone, (piece) => piece.fillRect(44, 92, 168, 78), 2.4);
      inlay(pen, stone, (piece) => piece.fillRect(90, 62, 76, 108), 2.4);
      inlay(
        pen,
        stone,
        (piece) => {
          // The height 186 - `top` brings a turret down to 170 wherever it starts: 76 + 94 for
          // `top` 92, 46 + 124 for `top` 62. The walls end at 170 as well.
          for (const [x, top] of [
            [47, 92],
            [209, 92],
            [93, 62],
            [163, 62],
          ] as const) {
            piece.fillRect(x - 6, top - 16, 12, 186 - top);
            piece.fillRect(x - 8, top - 18, 16, 4);
            path(
              piece,
              `M${x - 6} ${top - 17}C${x - 13} ${top - 28} ${x - 4} ${top - 34} ${x} ${top - 42}C${x + 4} ${top - 34} ${x + 13} ${top - 28} ${x + 6} ${top - 17}Z`,
            );
          }
        },
        1.8,
      );
      inlay(
        pen,
        0xe0c8a4,
        (piece) => {
          piece.fillRect(42, 98, 46, 4);
          piece.fillRect(168, 98, 46, 4);
          piece.fillRect(88, 68, 80, 4);
          // Half of the stroke falls inside the gate, where the openings painted later cover it.
          // About 3 of the 6 remain as a frame.
          piece.lineWidth = 6;
          for (const gate of gates) piece.stroke(new Path2D(gate));
        },
        1.2,
      );
      pen.fillStyle = 'rgba(70,40,34,0.8)';
      for (let x = 103; x < 154; x += 8) path(pen, `M${x} 83V77L${x + 2.4} 74L${x + 4.8} 77V83Z`);
      inlay(pen, down(pen, 84, 168, 0x6c2408, 0xf07818, 0xffd050), openings, -2);
      // The wet square begins at 166 and hides the feet of walls and gates, which reach 168 to
      // 170. It must come after them.
      inlay(pen, down(pen, 166, 228, 0x3c5068, 0x141c2c), (piece) => piece.fillRect(0, 166, 256, 80), 1);
      // The blur belongs to the reflections alone. Without the restore it would stay on for the
      // taxi, the umbrella and the rain.
      pen.save();
      pen.filter = 'blur(2px)';
      pen.fillStyle = down(pen, 168, 216, 0xffb84c, 0x2c3c50);
      // Middle and half width repeat those of `gates`, so that a reflection lies right below its
      // gate.
      for (const [x, half] of [
        [cx, 21],
        [69, 12],
        [187, 12],
      ] as const)
        pen.fillRect(x - half, 169, 2 * half, 44);
      pen.restore();
      taxi(pen);
      umbrella(pen);
      const random = paintRandom(942);
      pen.strokeStyle = 'rgba(220,236,255,0.4)';
      // The rain comes last and falls before everything else. Drops lean left, the longest by
      // about 23 * 0.32 ≈ 7, and may start beyond the right edge at 256, so that side gets its
      // share too.
      for (let i = 0; i < 130; i++) {
        const [x, y, long] = [280 * random(), 230 * random(), 9 + 14 * random()];
        line(pen, 0.8 + 0.6 * random(), `M${x} ${y}L${x - long * 0.32} ${y + long}`);
      }
    },
    glow: lamps,
  };
}

function umbrella(pen: Pen): void {
  inlay(pen, 0x2c2430, (piece) => line(piece, 2.6, 'M76 180V212C76 218 68 218 68 212'), 0.8);
  // The left and right edge of a panel, measured from the stick. One panel ends where the next
  // begins, so the cover has no gaps. It also hides the top of the stick, drawn before it.
  for (const [from, to, colour] of [
    [-30, -17, 0xc8281c],
    [-17, 0, 0xffc830],
    [0, 17, 0xe83c28],
    [17, 30, 0xe8a01c],
  ] as const) {
    const panel = `M76 160Q${76 + from} 164 ${76 + from} 190Q${76 + (from + to) / 2} 182 ${76 + to} 190Q${76 + to} 164 76 160Z`;
    inlay(pen, colour, panel, 1.2);
  }
}

function taxi(pen: Pen): void {
  // Tyres and cab come before the body, which covers the tops of the tyres at 206 to 208 and the
  // foot of the cab at 175 to 178.
  inlay(pen, 0x101014, 'M98 206H110V214H98ZM146 206H158V214H146Z', 0);
  inlay(pen, 0xffc820, 'M106 178C108 164 112 158 118 157H138C144 158 148 164 150 178Z', 1.8);
  pen.fillStyle = '#28384c';
  path(pen, 'M111 177C112 167 115 163 119 162H137C141 163 144 167 145 177Z');
  inlay(
    pen,
    down(pen, 174, 210, 0x4c505c, 0x14141c),
    (piece) => {
      piece.beginPath();
      piece.roundRect(96, 175, 64, 33, 8);
      piece.fill();
    },
    2,
  );
  pen.fillStyle = black(0.7);
  pen.fillRect(118, 183, 20, 8);
  inlay(pen, 0xd0d4dc, (piece) => piece.fillRect(95, 198, 66, 4.4), 0.9);
  // One headlight is drawn on the left and mirrored to the right. The halo follows the disc, so
  // its light lies over the lamp.
  mirrored(pen, () => {
    pen.fillStyle = '#fffce4';
    fillDisc(pen, 108, 187, 5.5);
    halo(pen, 108, 187, 26, 0xffeeb0, 0.9);
  });
}

/**
 * The functions are stored uncalled, so a face is built when its entry is called and not when the
 * module loads. A key that is missing here gives undefined, though the type does not say so.
 */
export const tourIndoPacific: Record<string, () => TourFace> = {
  'paddle-tour-sydney': sydney,
  'paddle-tour-bangkok': bangkok,
  'paddle-tour-singapore': singapore,
  'paddle-tour-chennai': chennai,
  'paddle-tour-mumbai': mumbai,
};
