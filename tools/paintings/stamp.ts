/** The sign of the game in one colour: a whirlwind that ends in a ball. */
import { logoMarkMarkup } from '#elements/logoMark';

const strokes = [...logoMarkMarkup.matchAll(/d="([^"]+)"[^>]*stroke-width="([\d.]+)"/g)].map(
  ([, path, width]) => ({ path, width: Number(width) }),
);

/** About the point where the pen stands; `size` is the edge of its square. */
export function stampMark(pen: CanvasRenderingContext2D, size: number): void {
  pen.save();
  pen.scale(size / 64, size / 64);
  pen.translate(-32, -32);
  pen.lineCap = 'round';
  for (const { path, width } of strokes) {
    pen.lineWidth = width;
    pen.stroke(new Path2D(path));
  }
  pen.beginPath();
  pen.arc(22, 58, 5, 0, 2 * Math.PI);
  pen.fill();
  pen.restore();
}
