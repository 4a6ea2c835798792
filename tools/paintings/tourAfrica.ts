/** The paddles of the bosses of Africa and the Middle East. Lengths are template pixels. */
import { fillDisc } from '#paint/canvas';
import { mixLight, scaleLight } from '#paint/colours';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { clouds, light, type Surface, smooth } from './fields';
import { across, around, down, halo, inlay, line, mirrored, path, sky } from './inlay';
import { oval, type Pen } from './paddleBrush';
import type { TourFace } from './tourFaces';
import { cairo } from './tourMask';

const { cx, cy } = PADDLE_TEMPLATE;

/** A talking drum on printed cloth. */
function lagos(): TourFace {
  const weave = clouds(651, 9, 2);
  const dyes = [0xe8842c, 0x24347c, 0xe8d8b0, 0x8c2018].map(light);
  return {
    surface: {
      colour(x, y) {
        const row = Math.floor(y / 44);
        const along = x + (row % 2) * 26;
        const out = Math.hypot((along % 52) - 26, (y % 44) - 22);
        const ring = Math.floor(out / 6.4);
        const cloth = ring > 3 ? light(0x145038) : dyes[(ring + row + Math.floor(along / 52)) % 4];
        return scaleLight(cloth, (0.72 + 0.5 * weave(x, y)) * (1 - 0.5 * smooth(1.6, 0.4, out % 6.4)));
      },
    },
    overlay(pen) {
      pen.translate(cx, cy);
      pen.rotate(0.3);
      pen.translate(-cx, -cy);
      inlay(
        pen,
        across(pen, 66, 190, 0xd8742c, 0x9c3c1c, 0x4c1810),
        'M66 44C72 88 104 98 104 118C104 138 72 148 66 192H190C184 148 152 138 152 118C152 98 184 88 190 44Z',
        4,
      );
      inlay(
        pen,
        0xf8e4b8,
        (piece) => {
          for (let i = -6; i <= 6; i++) {
            const [wide, narrow] = [cx + 10 * i, cx + 3.7 * i];
            line(piece, 2.4, `M${wide} 46Q${cx + 7.4 * i} 92 ${narrow} 118Q${cx + 7.4 * i} 144 ${wide} 190`);
          }
        },
        0.8,
      );
      inlay(pen, 0xc81e2c, (piece) => piece.fillRect(102, 110, 52, 16), 1.6);
      inlay(pen, 0xf8c02c, (piece) => line(piece, 3, 'M104 118H152'), 0.8);
      inlay(pen, down(pen, 176, 206, 0xc87c34, 0x5c2814), (piece) => oval(piece, cx, 192, 66, 13), 2.4);
      inlay(pen, down(pen, 26, 62, 0xb86428, 0x6c3018), (piece) => oval(piece, cx, 44, 67, 19), 2.4);
      inlay(pen, down(pen, 28, 60, 0xfff6dc, 0xe8cc98), (piece) => oval(piece, cx, 42, 57, 14), 1.4);
      inlay(
        pen,
        0xffd070,
        (piece) => {
          line(piece, 7, 'M214 128C196 112 182 84 160 62');
          line(piece, 10, 'M160 62C154 56 148 50 148 42');
        },
        1.8,
      );
    },
  };
}

/** A painted wall: black lines, clear colours, gold in the middle. */
function johannesburg(): TourFace {
  const plaster = clouds(661, 30, 4);
  const field = (pen: Pen, colour: number, area: string) => {
    const outlined = (piece: Pen) => {
      path(piece, area);
      line(piece, 4.4, area);
    };
    inlay(pen, 0x16141a, outlined, 0.7);
    inlay(pen, colour, area, 1);
  };
  return {
    surface: { colour: (x, y) => scaleLight(light(0xfffaf2), 0.94 + 0.12 * plaster(x, y)) },
    overlay(pen) {
      mirrored(pen, () => {
        field(pen, 0x2c6cc0, 'M20 98H42V108H53V128H42V138H20Z');
        field(pen, 0xf8f4ea, 'M20 110H36V126H20Z');
        field(pen, 0xe03c34, 'M54 74H82V46Z');
        field(pen, 0x2c9c5c, 'M54 162H82V190Z');
        field(pen, 0xf49ab8, 'M106 10V32L128 10Z');
        field(pen, 0x2c6cc0, 'M106 226V204L128 226Z');
      });
      field(pen, 0xbfe4f8, 'M128 34L200 118L128 202L56 118Z');
      field(pen, 0xe03c34, 'M128 54L140 68H116Z');
      field(pen, 0x2c9c5c, 'M128 182L140 168H116Z');
      field(pen, 0xfff4c8, 'M128 72L166 118L128 164L90 118Z');
      mirrored(pen, () => field(pen, 0x2c6cc0, 'M66 118L80 102V134Z'));
      const stepped = 'M116 91H140V100H146V106H155V130H146V136H140V145H116V136H110V130H101V106H110V100H116Z';
      inlay(pen, 0x16141a, (piece) => line(piece, 8, stepped), 1);
      inlay(pen, down(pen, 78, 158, 0xfff0a0, 0xf8c030, 0xb87410), stepped, 3);
    },
  };
}

/** Tiles cut by hand, round an arch that looks out on the night. */
function casablanca(): TourFace {
  const glaze = clouds(671, 12, 3);
  const size = 34;
  const tiles: Surface = {
    colour(x, y) {
      const [column, row] = [Math.floor(x / size), Math.floor(y / size)];
      const [u, v] = [Math.abs((x % size) - size / 2), Math.abs((y % size) - size / 2)];
      const star = Math.min(Math.max(u, v), (u + v) / Math.SQRT2) - 10.4;
      const knot = Math.min(Math.max(u, v), (u + v) / Math.SQRT2) - 4.6;
      const joint = Math.min(Math.abs(star), Math.abs(knot), Math.abs(u - v) + (star > 0 ? 0 : 9));
      const body = (column + row) % 2 === 0 ? 0x1c8c68 : 0x2460a8;
      const colour = knot < 0 ? 0xf0b83c : star < 0 ? body : u > v ? 0xf4ead0 : 0xd86c3c;
      return scaleLight(
        mixLight(light(0x2c2420), light(colour), smooth(0.4, 1.1, joint)),
        0.7 + 0.5 * glaze(x, y),
      );
    },
    height: (x, y) => 1.5 * glaze(x, y),
    gloss: () => 0.5,
  };
  const arch = 'M78 240V132C62 116 56 60 128 34C200 60 194 116 178 132V240Z';
  return {
    surface: tiles,
    overlay(pen) {
      inlay(
        pen,
        0xf4e4c4,
        (piece) => {
          path(piece, arch);
          line(piece, 22, arch);
        },
        3,
      );
      pen.fillStyle = down(pen, 34, 220, 0x0c1638, 0x24386c, 0x9c5c60, 0xf0a060);
      path(pen, arch);
      pen.save();
      pen.clip(new Path2D(arch));
      halo(pen, 158, 78, 40, 0xfff0c0, 0.7);
      pen.fillStyle = '#fff4d0';
      fillDisc(pen, 158, 78, 11);
      halo(pen, 116, 84, 50, 0x7cffc0, 0.35);
      const stone = across(pen, 96, 136, 0xffe8bc, 0xc88c5c, 0x6c3c38);
      inlay(pen, stone, (piece) => {
        path(piece, 'M98 240V92H134V240ZM107 94V68H125V94Z');
        path(piece, 'M106 68L116 56L126 68ZM114.6 60H117.4V44H114.6Z');
      });
      pen.fillStyle = '#168c64';
      pen.fillRect(100, 98, 32, 26);
      pen.strokeStyle = '#f0dca0';
      for (let x = 100; x <= 124; x += 8)
        line(pen, 1.6, `M${x} 98L${x + 8} 111L${x} 124M${x + 8} 98L${x} 111L${x + 8} 124`);
      pen.fillStyle = '#3c2038';
      for (const y of [136, 168]) {
        for (const x of [106, 118])
          path(pen, `M${x} ${y + 20}V${y + 6}A4 5 0 0 1 ${x + 8} ${y + 6}V${y + 20}Z`);
      }
      inlay(pen, 0x2c2444, 'M60 240V186H88V176H98V240ZM134 240V180H152V190H200V240Z', 1.4);
      books(pen);
      pen.restore();
      inlay(pen, 0xc8883c, (piece) => line(piece, 3.4, arch), 1.2);
    },
  };
}

/** On the sill of the reading room. */
function books(pen: Pen): void {
  const colours = [0xc8382c, 0x2c8c74, 0xe8b040, 0x3c64b0, 0xf0e0c0, 0x8c3c6c];
  for (let i = 0; i < 12; i++) {
    const [x, high] = [80 + 8.2 * i, 24 + ((i * 37) % 11)];
    inlay(pen, colours[(i * 5) % 6], (piece) => piece.fillRect(x, 216 - high, 7.4, high), 1);
    pen.fillStyle = 'rgba(255,236,190,0.8)';
    pen.fillRect(x + 1, 222 - high, 5.4, 2);
  }
}

/** A crocus and its three threads of saffron, before a tiled dome. The heart of it takes a key. */
function tehran(): TourFace {
  return {
    surface: sky(681, [0x145c68, 0x1c7c80, 0x145c68], 0.3),
    overlay(pen) {
      const middle = [cx, cy] as const;
      const ring = (count: number, colour: number, draw: (piece: Pen) => void, turn = 0) =>
        inlay(pen, colour, (piece) => around(piece, middle, count, () => draw(piece), turn), 1.1);
      const half = Math.PI / 16;
      ring(16, 0x1c3478, (piece) => path(piece, 'M0 -62C-22 -82 -19 -100 0 -122C19 -100 22 -82 0 -62Z'));
      ring(16, 0xe8dcb4, (piece) => line(piece, 2, 'M0 -62C-22 -82 -19 -100 0 -122C19 -100 22 -82 0 -62Z'));
      ring(16, 0x38b8b0, (piece) => path(piece, 'M0 -76C-9 -86 -8 -96 0 -106C8 -96 9 -86 0 -76Z'));
      ring(16, 0xf0c048, (piece) => fillDisc(piece, 0, -98, 3.4), half);
      ring(16, 0xe8dcb4, (piece) => path(piece, 'M0 -52L-9 -68L0 -78L9 -68Z'), half);
      for (const [turn, size, bright, deep] of [
        [Math.PI / 3, 1, 0xa884e0, 0x4c2c94],
        [0, 1.02, 0xd0b4f8, 0x6c44b8],
      ] as const) {
        around(
          pen,
          middle,
          3,
          () => {
            pen.scale(size, size);
            inlay(pen, down(pen, -84, 0, bright, deep), 'M0 6C-30 -14 -36 -58 0 -86C36 -58 30 -14 0 6Z', 2.6);
            pen.strokeStyle = 'rgba(70,30,130,0.5)';
            line(pen, 1.3, 'M0 -8V-74M-5 -10C-14 -30 -15 -48 -9 -66M5 -10C14 -30 15 -48 9 -66');
          },
          turn,
        );
      }
      around(
        pen,
        middle,
        3,
        () => inlay(pen, 0xffd84a, (piece) => oval(piece, 0, -22, 4.4, 13), 1),
        Math.PI / 3,
      );
      around(
        pen,
        middle,
        3,
        () => {
          inlay(
            pen,
            down(pen, -62, 0, 0xff3c14, 0xff9c1c),
            'M-2.6 2C-4 -20 -14 -40 -9 -58C-4 -64 6 -64 10 -57C13 -40 4 -20 2.6 2Z',
            1.6,
          );
        },
        0.2,
      );
      inlay(pen, 0xf8c840, (piece) => fillDisc(piece, ...middle, 13), 1.8);
      pen.fillStyle = '#1c1420';
      path(pen, 'M128 109A4.6 4.6 0 0 1 130.6 117.4L132.4 126H123.6L125.4 117.4A4.6 4.6 0 0 1 128 109Z');
    },
  };
}

export const tourAfrica: Record<string, () => TourFace> = {
  'paddle-tour-lagos': lagos,
  'paddle-tour-johannesburg': johannesburg,
  'paddle-tour-casablanca': casablanca,
  'paddle-tour-tehran': tehran,
  'paddle-tour-cairo': cairo,
};
