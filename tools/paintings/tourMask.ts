/** The paddle from Cairo, of a man who sees the city from his crane. Lengths are template pixels. */
import { fillDisc } from '#paint/canvas';
import { PADDLE_TEMPLATE } from '#paint/paddleOutline';
import { smooth } from './fields';
import { across, down, inlay, line, mirrored, path, sky } from './inlay';
import { oval, type Pen, shape } from './paddleBrush';
import type { TourFace } from './tourFaces';

const { cx } = PADDLE_TEMPLATE;

/** A king's mask of gold in a storm of sand. */
export function cairo(): TourFace {
  // This outline is both filled as the cloth and used to clip the stripes, so the stripes end at
  // its edge whatever its shape.
  const cloth =
    'M128 22C170 22 186 48 191 88C195 124 212 156 222 214H34C44 156 61 124 65 88C70 48 86 22 128 22Z';
  // A clip can only be narrowed, not widened, so it is set between save and restore. Otherwise
  // whatever is drawn next would be cut to the cloth too.
  const stripes = (pen: Pen) => {
    pen.save();
    pen.clip(new Path2D(cloth));
    // Arcs 15 apart and 6.2 wide, higher in the middle than at the sides: the first starts at 62
    // and passes the middle at 24.
    for (let i = 0; i < 14; i++) line(pen, 6.2, `M20 ${62 + 15 * i}Q128 ${-14 + 15 * i} 236 ${62 + 15 * i}`);
    pen.restore();
  };
  const bands = shape(stripes, 0.4);
  // Roughly the area of the face, used for the glow and not painted.
  const face = shape((pen) => oval(pen, cx, 112, 45, 60));
  return {
    accent: 0x2c54a8,
    surface: sky(691, [0x8c5420, 0xd8943c, 0xf4c878, 0xc07c34], 0.7),
    overlay(pen) {
      inlay(pen, across(pen, 0, 256, 0xe8b060, 0x8c5424), 'M-20 190L44 96L108 190ZM148 190L212 96L276 190Z');
      inlay(
        pen,
        0x4c2c18,
        (piece) => line(piece, 2.6, 'M207 130V48M178 58H234M207 48L184 58M207 48L232 58M222 58V84'),
        1,
      );
      inlay(pen, down(pen, 22, 214, 0xffe488, 0xf0b030, 0x9c6010), cloth, 4);
      inlay(pen, down(pen, 40, 214, 0x2c54a8, 0x14285c), stripes, 1);
      inlay(pen, 0xf8c848, 'M70 84C84 62 172 62 186 84L184 96C170 76 86 76 72 96Z', 1.6);
      mirrored(pen, () => inlay(pen, 0xe0a030, (piece) => oval(piece, 78, 112, 9, 15, 0.15), 1.6));
      const gold = across(pen, 84, 174, 0xfff4b0, 0xf8c848, 0xd08c20, 0x8c5410);
      // The face comes after cloth, stripes, brow band and ears, and covers their inner parts.
      inlay(pen, gold, 'M84 92C92 74 164 74 172 92C176 128 164 168 128 172C92 168 80 128 84 92Z', 4);
      inlay(pen, 0x1c3878, 'M119 168H137L141 214H115Z', 2);
      pen.strokeStyle = '#f0b840';
      line(pen, 2.2, 'M118 178H138M117 188H139M116 198H140M116 208H141');
      // The left eye, mirrored to the right. The dark outline follows the white and the pupil, so
      // it trims both.
      mirrored(pen, () => {
        pen.fillStyle = '#fffbe8';
        path(pen, 'M90 110C98 100 112 102 118 112C110 118 98 118 90 110Z');
        pen.fillStyle = '#14101c';
        fillDisc(pen, 105, 109.5, 6);
        pen.strokeStyle = '#142c6c';
        line(pen, 3.4, 'M118 112C112 102 98 100 90 110L78 110M90 110C98 119 112 118 118 112');
        line(pen, 4, 'M84 97C94 88 110 89 119 96');
      });
      pen.strokeStyle = 'rgba(110,58,8,0.75)';
      line(pen, 2.2, 'M123 108C122 124 118 130 118 135C122 140 134 140 138 135C138 130 134 124 133 108');
      pen.fillStyle = '#a8541c';
      path(pen, 'M111 150C120 145 125 147 128 148C131 147 136 145 145 150C136 158 120 158 111 150Z');
      inlay(pen, 0x2c54a8, 'M128 26C142 34 138 52 133 64L128 78L123 64C118 52 114 34 128 26Z', 2);
      inlay(pen, 0xffe070, 'M128 32C134 40 132 52 128 66C124 52 122 40 128 32Z', 1.2);
    },
    // The stripes of this field run on beneath the face, so they are taken out there: where `face`
    // is 1 the product is 0. The last factor lets the light fade between 200 and 212, just above
    // the hem at 214.
    glow: (x, y) => bands(x, y) * (1 - face(x, y)) * smooth(212, 200, y),
  };
}
