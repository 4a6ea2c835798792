/** What hangs in the sky over a city. Only a phone, held upright, shows the upper half of it. */
import { fillDisc, radialGradient } from '#paint/canvas';
import { cssColour, cssFaded, darken } from '#paint/colours';
import { glow, type Pen } from '../scenery';
import type { Mason } from './oldTowns';

type Point = readonly [x: number, y: number];

/**
 * The glow goes down first, so that the disc covers its middle. The gradient starts 0.3 of the
 * radius up and to the left of the centre, which puts the brightest spot there and the darker tone
 * at the rim.
 */
export function moon(pen: Pen, [x, y]: Point, radius: number, colour: number): void {
  glow(pen, x, y, radius * 5, colour, 0.4);
  pen.fillStyle = radialGradient(
    pen,
    [x - radius * 0.3, y - radius * 0.3, 0, x, y, radius],
    [
      [0, cssColour(colour)],
      [1, cssColour(darken(colour, 0.72))],
    ],
  );
  fillDisc(pen, x, y, radius);
  pen.fillStyle = cssFaded(darken(colour, 0.45), 0.35);
  // Offsets and sizes are shares of the radius. Each spot ends inside the disc (the first reaches
  // 0.46 + 0.26 = 0.72), so nothing has to be clipped.
  for (const [dx, dy, size] of [
    [-0.35, -0.3, 0.26],
    [0.1, -0.42, 0.2],
    [0.3, 0.05, 0.3],
    [-0.2, 0.4, 0.18],
  ])
    fillDisc(pen, x + dx * radius, y + dy * radius, size * radius);
}

export function gulls(
  pen: Pen,
  colour: string,
  flock: readonly (readonly [x: number, y: number, size: number])[],
): void {
  pen.strokeStyle = colour;
  pen.lineWidth = 2;
  for (const [x, y, size] of flock) {
    // Smaller y is higher here: for size 10 the tips lie 3 above the body, and the curves bend
    // towards points 7 above it.
    const [wrist, tip] = [y - size * 0.7, y - size * 0.3];
    pen.stroke(
      new Path2D(
        `M${x - size} ${tip}Q${x - size * 0.4} ${wrist} ${x} ${y}Q${x + size * 0.4} ${wrist} ${x + size} ${tip}`,
      ),
    );
  }
}

/** A balloon with gores of two colours, 66 high from the basket up. */
export function balloon(mason: Mason, colours: readonly [number, number]): void {
  const { pen } = mason;
  const envelope = new Path2D('M-5 12C-12 22 -23 28 -23 44C-23 58 -12 66 0 66S23 58 23 44C23 28 12 22 5 12z');
  pen.fillStyle = mason.shaded(-23, 23, colours[0], 1);
  pen.fill(envelope);
  pen.save();
  pen.clip(envelope);
  pen.fillStyle = mason.shaded(-23, 23, colours[1], 1);
  pen.fill(
    new Path2D('M-5 12C-16 30 -18 52 0 66C-12 52 -10 30 -1.7 12zM1.7 12C10 30 12 52 0 66C18 52 16 30 5 12z'),
  );
  // Lifts the clip before ropes and basket are drawn: they lie below 12, where the envelope ends,
  // and would vanish.
  pen.restore();
  pen.strokeStyle = 'rgba(50,36,50,0.8)';
  pen.lineWidth = 0.8;
  pen.stroke(new Path2D('M-5 12L-3 5M5 12L3 5'));
  mason.wall(0, 3.6, [0, 5.5], 0x7c5038);
}
