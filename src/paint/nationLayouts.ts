/** Bands of a country's colours over the rubber: the paddles of World Tour opponents. */
import { aboutPoint } from './canvas';
import { cssColour } from './colours';
import type { NationPaddleDesign, PaddleLayout } from './opponentStyling';
import { type Blade, bladeOutline, outlinePath } from './paddleOutline';

type LayoutPainter = (context: CanvasRenderingContext2D, blade: Blade, design: NationPaddleDesign) => void;

/** The drawing is clipped to the blade. */
export const paintNationLayout: LayoutPainter = (context, blade, design) =>
  layouts[design.layout](context, blade, design);

/**
 * Shapes are sized by the blade's br and ry and often reach past its edge, so these painters rely
 * on the caller's clip.
 */
const layouts: Record<PaddleLayout, LayoutPainter> = {
  // The band covers the middle 0.5 br of a trim bar 0.68 br high, which leaves 0.09 br of trim on
  // either side. The sign of `lean` picks the direction of the tilt.
  diagonal(context, { cx, cy, br }, { band, trim, lean }) {
    aboutPoint(context, cx, cy, -0.62 * lean, () => {
      context.fillStyle = cssColour(trim);
      context.fillRect(-1.6 * br, -0.34 * br, 3.2 * br, 0.68 * br);
      context.fillStyle = cssColour(band);
      context.fillRect(-1.6 * br, -0.25 * br, 3.2 * br, 0.5 * br);
    });
  },

  band(context, { cx, cy, br, ry }, { band, trim }) {
    const top = cy + 0.12 * ry;
    context.fillStyle = cssColour(trim);
    // The trim lies directly above the band, not under it.
    context.fillRect(cx - br, top - 0.1 * ry, 2 * br, 0.1 * ry);
    context.fillStyle = cssColour(band);
    context.fillRect(cx - br, top, 2 * br, ry);
  },

  chevron(context, { cx, cy, br, ry }, { band, trim }) {
    // Draws a V that points down: along the upper edge, then back along the same points moved down
    // by `height`. reverse() changes `edge` in place, which does no harm because each call builds
    // its own.
    const chevron = (colour: number, down: number, height: number) => {
      const edge = [
        [-1.2 * br, -0.25 * ry],
        [0, 0.62 * ry],
        [1.2 * br, -0.25 * ry],
      ];
      context.fillStyle = cssColour(colour);
      context.beginPath();
      for (const [x, y] of edge) context.lineTo(cx + x, cy + y + down);
      for (const [x, y] of edge.reverse()) context.lineTo(cx + x, cy + y + down + height);
      context.fill();
    };
    chevron(trim, 0, 0.62 * ry);
    // Starts 0.08 ry lower and ends 0.1 ry higher than the trim, so trim shows on both edges.
    chevron(band, 0.08 * ry, 0.44 * ry);
  },

  // Uses only br; the position comes from bladeOutline, so cx and cy have no influence here.
  edge(context, { br }, { band, trim }) {
    context.strokeStyle = cssColour(band);
    context.lineWidth = 0.36 * br;
    context.stroke(outlinePath(bladeOutline(0.02 * br)));
    context.strokeStyle = cssColour(trim);
    context.lineWidth = 0.07 * br;
    context.stroke(outlinePath(bladeOutline(0.24 * br)));
  },

  split(context, { cx, cy, br, ry }, { band, trim, lean }) {
    aboutPoint(context, cx, cy, 0.35 * lean, () => {
      context.fillStyle = cssColour(trim);
      // Starts 0.12 ry above the band, and that strip is all that stays visible of the trim.
      context.fillRect(-1.6 * br, -0.06 * ry, 3.2 * br, 1.8 * ry);
      context.fillStyle = cssColour(band);
      context.fillRect(-1.6 * br, 0.06 * ry, 3.2 * br, 1.8 * ry);
    });
  },
};
