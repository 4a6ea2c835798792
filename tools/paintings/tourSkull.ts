/** The paddle from Mexico City, of a dentist who likes sugar. Lengths are template pixels. */
import { fillDisc } from '#paint/canvas';
import { around, down, inlay, line, mirrored, path, sky } from './inlay';
import { oval, type Pen, sparkle } from './paddleBrush';
import type { TourFace } from './tourFaces';

/** A sugar skull in a wreath of marigolds. */
export function mexicoCity(): TourFace {
  return {
    surface: sky(611, [0xb42c70, 0x7c164e, 0x4c0e3c], 0.25),
    // The flags hang at the back, then come skull, eyes, nose and teeth. The marigolds are laid
    // last over the edge of the skull, the largest in the middle on top of its neighbours.
    overlay(pen) {
      paperFlags(pen);
      const sugar = down(pen, 40, 210, 0xfff8e8, 0xf6e2c4, 0xd8b08c);
      inlay(
        pen,
        sugar,
        'M128 40C182 40 202 78 198 116C196 136 186 144 176 150C172 158 172 172 168 188C164 204 92 204 88 188C84 172 84 158 80 150C70 144 60 136 58 116C54 78 74 40 128 40Z',
        4,
      );
      // The left eye from the outside in, mirrored to the right. The petals reach 21 + 7 = 28 and
      // the dark disc covers them up to 20, so a scalloped rim of 8 remains.
      mirrored(pen, () => {
        pen.fillStyle = '#1fa69a';
        around(pen, [96, 116], 10, () => oval(pen, 0, -21, 6.4, 7));
        pen.fillStyle = '#22101c';
        fillDisc(pen, 96, 116, 20);
        pen.fillStyle = '#f03c78';
        around(pen, [96, 116], 6, () => oval(pen, 0, -6.6, 3.6, 5.6));
        pen.fillStyle = '#ffd23f';
        fillDisc(pen, 96, 116, 3.8);
        pen.strokeStyle = '#c8307a';
        line(pen, 3, 'M74 152C80 158 85 166 85 174M82 158C86 154 92 154 94 158C96 163 90 166 88 163');
      });
      pen.fillStyle = '#22101c';
      path(
        pen,
        'M128 132C136 140 142 152 136 156C132 158 130 154 128 152C126 154 124 158 120 156C114 152 120 140 128 132Z',
      );
      teeth(pen);
      for (const [x, y, size] of [
        [62, 76, 18],
        [194, 76, 18],
        [91, 54, 21],
        [165, 54, 21],
        [128, 45, 24],
      ] as const)
        marigold(pen, x, y, size);
    },
  };
}

/** All in good order, one of them gold. */
function teeth(pen: Pen): void {
  pen.fillStyle = '#22101c';
  path(pen, 'M86 170C106 178 150 178 170 170C168 196 150 200 128 200C106 200 88 196 86 170Z');
  // Two rows of six teeth 9.6 wide at steps of 11.2, which leaves gaps of 1.6. The sine bends a
  // row like a smile: it lowers the outer teeth by 0.6 and the middle ones by 2.3.
  for (const row of [0, 1]) {
    for (let i = 0; i < 6; i++) {
      const x = 95 + 11.2 * i + (row === 0 ? 0 : 1);
      const y = (row === 0 ? 174 : 187) + 2.4 * Math.sin((Math.PI * (i + 0.5)) / 6);
      const tooth = (piece: Pen) => {
        piece.beginPath();
        piece.roundRect(x, y, 9.6, row === 0 ? 11.4 : 9, 3);
        piece.fill();
      };
      inlay(pen, row === 0 && i === 4 ? 0xffc020 : 0xfffcf0, tooth, 0.8);
    }
  }
  // The spark sits on the upper right corner of the gold tooth, which spans 139.8 to 149.4 and
  // starts near 175.7. It does not follow if the tooth is moved.
  sparkle(pen, 148, 176, 8);
}

/** A string of cut paper behind the skull. */
function paperFlags(pen: Pen): void {
  // Colours and places are matched by index, so both lists need the same length. The flags hang at
  // 122, 128, 134, 134, 128 and 122, as on a sagging string.
  for (const [i, colour] of [0x2fa39a, 0xe8a82a, 0xf0609a, 0xf0609a, 0xe8a82a, 0x2fa39a].entries()) {
    const x = [26, 50, 74, 156, 180, 204][i];
    const y = 122 + 6 * Math.min(i, 5 - i);
    inlay(
      pen,
      colour,
      (piece) => {
        // The six steps of the zigzag add up to the width of 22, so the closing line is upright.
        path(piece, `M${x} ${y}h22v44l-3.7 7l-3.6 -7l-3.7 7l-3.7 -7l-3.6 7l-3.7 -7z`);
        // From here on drawing takes paint away, which cuts the holes. The flag must be filled
        // before this, and whatever is drawn after it on `piece` cuts as well.
        piece.globalCompositeOperation = 'destination-out';
        around(piece, [x + 11, y + 18], 4, () => oval(piece, 0, -6, 2, 3.6));
        for (const shift of [5, 11, 17]) fillDisc(piece, x + shift, y + 36, 2);
      },
      1,
    );
  }
}

function marigold(pen: Pen, x: number, y: number, size: number): void {
  // Rings from the outside in, as share of the size, number of petals and colour; inner rings
  // cover the feet of the outer ones. At size 24 the outer petals are centred 17.3 out and end
  // near 26.5, a little beyond `size`. The start turn `reach` * 7 differs from ring to ring, so
  // the petals do not line up.
  for (const [reach, count, colour] of [
    [1, 13, 0xe8680c],
    [0.76, 11, 0xff8e14],
    [0.5, 9, 0xffb42a],
    [0.26, 6, 0xffd65a],
  ] as const) {
    const petals = (piece: Pen) =>
      around(
        piece,
        [x, y],
        count,
        () => oval(piece, 0, -reach * size * 0.72, size * 0.24, size * 0.3 * reach + 2),
        reach * 7,
      );
    inlay(pen, colour, petals, 0.9);
  }
}
