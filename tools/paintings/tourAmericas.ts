/** The paddles of the American bosses. Lengths are template pixels. */
import { aboutPoint, fillDisc } from '#paint/canvas';
import { black, mixLight } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { type Field, light, smooth } from './fields';
import { across, around, down, halo, inlay, line, mirrored, path, sky } from './inlay';
import { outline, oval, type Pen, shape } from './paddleBrush';
import type { TourFace } from './tourFaces';
import { mexicoCity } from './tourSkull';

const { cx } = PADDLE_TEMPLATE;

/** A tower in steps, its crown lit, before rays of brass. */
function newYork(): TourFace {
  const rays = shape((pen) =>
    around(pen, [cx, 206], 36, () => {
      outline(pen, [
        [0, 0],
        [-9.5, -260],
        [9.5, -260],
      ]);
      pen.fill();
    }),
  );
  const night = sky(601, [0x0e1636, 0x2a2858, 0x84424e, 0xe08a48], 0.1);
  const tiers = [
    [44, 158],
    [34, 118],
    [25, 86],
    [18, 64],
    [11, 50],
    [5.5, 40],
  ] as const;
  return {
    surface: {
      colour: (x, y) =>
        mixLight(night.colour(x, y), light(0xe0b068), 0.32 * rays(x, y) * smooth(230, 30, 206 - y)),
    },
    overlay(pen) {
      halo(pen, cx, 54, 80, 0xffc070, 0.6);
      inlay(pen, down(pen, 100, 230, 0x3f9c98, 0x1c3850), (piece) => {
        path(piece, 'M20 240V152H34V140H56V240ZM62 240V126H70V118H78V240Z');
        path(piece, 'M176 240V134H192V240ZM198 240V122L204 108L206 82L208 108L214 122V140H232V240Z');
      });
      windows(pen, [
        [37, 146],
        [46, 146],
        [66, 132],
        [181, 140],
        [203, 128],
        [211, 128],
      ]);
      const stone = across(pen, 84, 176, 0xfff0c8, 0xe8bc88, 0x94645a, 0x40304c);
      inlay(pen, stone, (piece) => {
        for (const [half, top] of tiers) piece.fillRect(cx - half, top, 2 * half, 240 - top);
        piece.fillRect(cx - 1.8, 15, 3.6, 40);
      });
      for (const [half, top] of tiers) {
        pen.fillStyle = 'rgba(50,22,40,0.6)';
        for (let x = 4.2; x < half - 2; x += 8.4) {
          for (const side of [-1, 1]) pen.fillRect(cx + side * x - 1.6, top + 6, 3.2, top > 140 ? 90 : 26);
        }
        pen.fillStyle = '#ffe9a8';
        pen.fillRect(cx - half, top, 2 * half, 2.6);
      }
      halo(pen, cx, 46, 30, 0xffe0a0, 0.8);
      washing(pen);
    },
  };
}

/** Two lines of shirts: the champion keeps a laundry. */
function washing(pen: Pen): void {
  pen.strokeStyle = '#f4e8d0';
  line(pen, 1.2, 'M54 160Q76 172 96 162M160 148Q180 164 204 150');
  const shirt = 'M-4 0L-11 4L-8 10L-5.5 8V19H5.5V8L8 10L11 4L4 0Q0 3 -4 0Z';
  for (const [x, y, colour] of [
    [66, 165, 0xf4f0e8],
    [84, 166, 0xe8584c],
    [172, 155, 0x58c0d0],
    [191, 156, 0xf4f0e8],
  ] as const) {
    aboutPoint(pen, x, y, 0, () => inlay(pen, colour, shirt, 0.8));
  }
}

function windows(pen: Pen, columns: readonly (readonly [x: number, y: number])[]): void {
  for (const [i, [x, y]] of columns.entries()) {
    for (let row = 0; row < 9; row++) {
      pen.fillStyle = (row * 5 + i * 3) % 7 < 4 ? '#ffd98a' : black(0.35);
      pen.fillRect(x, y + row * 9, 4.5, 5);
    }
  }
}

/** An old convertible on the sea front. */
function havana(): TourFace {
  return {
    surface: sky(621, [0x6cc4c4, 0xa8dccc, 0xffe2b0, 0xffb48a, 0x7c8c90], 0.2),
    overlay(pen) {
      halo(pen, 128, 92, 74, 0xfff0b0, 0.7);
      palm(pen, 50, 64);
      lighthouse(pen);
      inlay(pen, 0x2c2830, (piece) => {
        piece.fillRect(48, 176, 30, 40);
        piece.fillRect(178, 176, 30, 40);
      });
      inlay(
        pen,
        down(pen, 74, 122, 0xfff4dc, 0xd8c4a0),
        'M70 122C76 94 84 80 96 77H160C172 80 180 94 186 122Z',
      );
      pen.fillStyle = down(pen, 84, 118, 0x2c5c70, 0x9cd4d8);
      path(pen, 'M82 118C86 98 92 88 99 85H125V118ZM174 118C170 98 164 88 157 85H131V118Z');
      const lacquer = down(pen, 108, 196, 0x5cece0, 0x18b0ac, 0x0c6a74);
      inlay(
        pen,
        lacquer,
        'M36 194V148C36 122 52 112 70 112C84 106 172 106 186 112C204 112 220 122 220 148V194Z',
        4,
      );
      inlay(
        pen,
        down(pen, 104, 156, 0x9cfcf0, 0x20b4b0),
        'M92 156C92 120 100 106 128 104C156 106 164 120 164 156Z',
      );
      chromeFront(pen);
    },
  };
}

function lighthouse(pen: Pen): void {
  pen.fillStyle = 'rgba(255,250,210,0.55)';
  path(pen, 'M200 50L70 16V44ZM200 50L250 34V62Z');
  inlay(pen, across(pen, 186, 214, 0xffffff, 0xf0e0cc, 0xb09c94), 'M187 180L192 60H208L213 180Z');
  inlay(pen, 0xe85c48, 'M191 84H209L210 100H190ZM189.4 118H210.6L211.4 134H188.6Z', 0.8);
  inlay(pen, 0x3c5460, 'M189 62H211V58H207V44H193V58H189ZM192 44L200 33L208 44Z', 1);
  pen.fillStyle = '#fff4a8';
  pen.fillRect(196, 46, 8, 11);
}

function chromeFront(pen: Pen): void {
  const chrome = (from: number, to: number) =>
    down(pen, from, to, 0xffffff, 0xc8d4dc, 0x5c6874, 0xe8f0f4, 0x8c98a4);
  inlay(pen, chrome(150, 180), 'M84 150H172C190 150 190 180 172 180H84C66 180 66 150 84 150Z');
  pen.fillStyle = '#1c2a34';
  path(pen, 'M86 155H170C182 155 182 175 170 175H86C74 175 74 155 86 155Z');
  inlay(
    pen,
    chrome(154, 176),
    (piece) => {
      for (let x = 84; x <= 172; x += 11) piece.fillRect(x - 2.2, 155, 4.4, 20);
    },
    0.8,
  );
  mirrored(pen, () => {
    inlay(pen, chrome(118, 158), (piece) => fillDisc(piece, 62, 138, 19));
    inlay(pen, down(pen, 124, 152, 0xfffce8, 0xffe49a), (piece) => fillDisc(piece, 62, 138, 14), 1.4);
  });
  inlay(pen, chrome(184, 200), (piece) => {
    piece.beginPath();
    piece.roundRect(28, 184, 200, 14, 7);
    piece.fill();
    for (const x of [94, 162]) oval(piece, x, 190, 9, 12);
  });
  inlay(pen, chrome(98, 120), 'M128 94L134 118H122ZM108 106C120 108 136 108 148 106L128 114Z', 1);
}

function palm(pen: Pen, x: number, y: number): void {
  inlay(pen, 0x7a5238, (piece) => line(piece, 6, `M${x + 14} 190Q${x + 14} 110 ${x} ${y}`), 1.2);
  for (const [angle, length] of [
    [-2.9, 44],
    [-0.25, 44],
    [-2.3, 42],
    [-0.85, 42],
    [-1.6, 34],
    [2.75, 36],
    [0.4, 36],
  ] as const) {
    const [dx, dy] = [Math.cos(angle) * length, Math.sin(angle) * length * 0.8];
    const frond = `M${x} ${y}Q${x + dx * 0.6} ${y + dy - 6} ${x + dx} ${y + dy + 16}Q${x + dx * 0.45} ${y + dy * 0.55 + 8} ${x} ${y}Z`;
    inlay(pen, angle > -1 ? 0x1f6a44 : 0x3f9a54, frond, 0.9);
  }
}

/** A bandoneon drawn wide, and the rose that the dancer holds. */
function buenosAires(): TourFace {
  const middle = [cx, 256] as const;
  return {
    surface: sky(631, [0x2c7cc0, 0x6cb0dc, 0xd8ecf4, 0x6cb0dc, 0x1c5c98], 0.1),
    overlay(pen) {
      halo(pen, cx, 48, 70, 0xffe9a0, 0.6);
      inlay(
        pen,
        0xf0b83a,
        (piece) => {
          around(piece, [cx, 46], 16, (i) => {
            if (i % 2 === 0) path(piece, 'M-4.4 -13L0 -31L4.4 -13Z');
            else path(piece, 'M-3 -13C-6 -20 4 -22 0 -29C8 -22 0 -19 4 -13Z');
          });
          fillDisc(piece, cx, 46, 15);
        },
        1.4,
      );
      const pleats = 15;
      for (let i = 0; i < pleats; i++) {
        const [from, to] = [i, i + 1].map((at) => Math.PI * (1.315 + (0.37 * at) / pleats));
        const colours = i % 2 === 0 ? [0xf4f8f8, 0x8ca4b8] : [0xa82030, 0x4c0c18];
        const pleat = (piece: Pen) => {
          piece.beginPath();
          piece.arc(...middle, 166 + (i % 2) * 4, from, to + 0.01);
          piece.arc(...middle, 100, to + 0.01, from, true);
          piece.fill();
        };
        inlay(pen, down(pen, 84, 170, ...colours), pleat, 0.9);
      }
      mirrored(pen, () => {
        pen.translate(...middle);
        pen.rotate(-0.7);
        const wood = down(pen, -176, -92, 0xc87c48, 0x7c3c20, 0x4c2418);
        const box = (piece: Pen, inset: number) => {
          piece.beginPath();
          piece.roundRect(-20 + inset, -174 + inset, 36 - 2 * inset, 82 - 2 * inset, 5);
          piece.fill();
        };
        inlay(pen, wood, (piece) => box(piece, 0), 2.6);
        inlay(pen, 0x2c1814, (piece) => box(piece, 6), -1);
        const buttons = (piece: Pen) => {
          for (let i = 0; i < 5; i++) for (const x of [-7.5, 3.5]) fillDisc(piece, x, -160 + 13.5 * i, 4);
        };
        inlay(pen, 0xfcf6e4, buttons, 1);
      });
      mirrored(pen, () => {
        inlay(pen, 0x2c7a4a, 'M120 194C100 176 82 186 74 200C92 210 108 208 120 194Z', 1.4);
      });
      rose(pen, cx, 186, 30);
    },
  };
}

function rose(pen: Pen, x: number, y: number, size: number): void {
  for (const [reach, count, colour, turn] of [
    [1, 6, 0xb4122a, 0.2],
    [0.74, 5, 0xd81e38, 0.7],
    [0.48, 4, 0xf03a50, 0.1],
    [0.26, 3, 0xb8142c, 0.9],
  ] as const) {
    const petal = (piece: Pen) =>
      oval(piece, size * reach * 0.52, 0, size * reach * 0.5, size * reach * 0.62);
    around(pen, [x, y], count, () => inlay(pen, colour, petal, 1.2), turn);
  }
}

/** Sun and plumes of the carnival over the bay, the promenade's waves in front. */
function rio(): TourFace {
  const sun = [cx, 100] as const;
  const eyes = shape((pen) => {
    around(pen, sun, 17, () => oval(pen, 0, -82, 6, 10));
    fillDisc(pen, ...sun, 31);
  }, 0.6);
  const shore: Field = (_, y) => smooth(158, 154, y);
  return {
    accent: 0xe8b03c,
    surface: sky(641, [0xf0a02c, 0xffc850, 0xffe08a, 0xf0a040], 0.2),
    overlay(pen) {
      const colours = [0xf8b818, 0x1c9c58, 0xff7a1c, 0xf04a80];
      around(pen, sun, 17, (i) => {
        const plume = 'M0 -20C-10 -50 -20 -76 -13 -92C-8 -106 8 -106 13 -92C20 -76 10 -50 0 -20Z';
        inlay(pen, colours[i % 4], plume, 1.4);
        inlay(pen, 0xfff0b0, (piece) => oval(piece, 0, -82, 6.4, 10), 0.7);
        inlay(pen, colours[(i + 2) % 4], (piece) => oval(piece, 0, -80, 3.4, 6), 0.4);
      });
      inlay(pen, down(pen, 66, 134, 0xfffbe0, 0xffd850, 0xff9030), (piece) => fillDisc(piece, ...sun, 33), 2);
      inlay(
        pen,
        across(pen, 20, 236, 0xe8b050, 0x4c6c34, 0xf0b84c, 0x3c6c38, 0x143c30),
        (piece) => {
          path(piece, 'M16 170C30 146 44 134 62 132C84 130 96 146 112 166L116 180H16Z');
          path(piece, 'M118 180C134 150 138 76 172 72C204 70 206 140 240 172V180Z');
        },
        3,
      );
      pen.strokeStyle = '#2c1c14';
      line(pen, 1.6, 'M62 132Q120 118 170 73');
      inlay(
        pen,
        0xd8281e,
        (piece) => {
          piece.beginPath();
          piece.roundRect(105, 114, 20, 11, 4);
          piece.fill();
        },
        1,
      );
      promenade(pen);
      lifebuoy(pen, 84, 182, 21);
    },
    glow: (x, y) => eyes(x, y) * shore(x, y),
  };
}

function lifebuoy(pen: Pen, x: number, y: number, size: number): void {
  const ring = (piece: Pen, parts: number) => {
    piece.lineWidth = size * 0.42;
    piece.lineCap = 'butt';
    for (let i = 0; i < 4; i++) {
      piece.beginPath();
      piece.arc(x, y, size * 0.75, (i * Math.PI) / 2, ((i + parts) * Math.PI) / 2);
      piece.stroke();
    }
  };
  inlay(pen, 0xffffff, (piece) => ring(piece, 1), 2.4);
  inlay(pen, 0xe82c24, (piece) => ring(piece, 0.5), 0.8);
}

/** Black and white stones in waves. */
function promenade(pen: Pen): void {
  inlay(pen, 0xf6f0e2, (piece) => piece.fillRect(0, 168, 256, 80), 1.6);
  inlay(
    pen,
    0x1c1a1e,
    (piece) => {
      for (const y of [176, 196, 216]) {
        piece.beginPath();
        for (let x = 0; x <= 256; x += 4) piece.lineTo(x, y + 7 * Math.sin((x * Math.PI) / 32));
        for (let x = 256; x >= 0; x -= 4) piece.lineTo(x, y + 9 + 7 * Math.sin((x * Math.PI) / 32));
        piece.fill();
      }
    },
    0.6,
  );
}

export const tourAmericas: Record<string, () => TourFace> = {
  'paddle-tour-new-york': newYork,
  'paddle-tour-mexico-city': mexicoCity,
  'paddle-tour-havana': havana,
  'paddle-tour-buenos-aires': buenosAires,
  'paddle-tour-rio': rio,
};
