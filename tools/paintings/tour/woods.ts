/** Trees from afar: crowns that run together, and the light on single ones. */
import { fillDisc } from '#paint/canvas';
import { cssFaded } from '#paint/colours';
import type { Random } from '#paint/seeds';
import type { Pen } from '../scenery';

/** A row of crowns along the top of whatever `crest` describes; fill the ground below it yourself. */
export function treeLine(
  pen: Pen,
  random: Random,
  [from, to]: readonly [number, number],
  size: number,
  crest: (x: number) => number,
): void {
  for (let x = from; x < to; x += size * 1.1)
    fillDisc(pen, x, crest(x) - random() * size * 0.4, size * (0.8 + 0.5 * random()));
}

/** For the details of a wooded slope: crowns that catch the light, and the shadows between them. */
export function foliage(
  pen: Pen,
  random: Random,
  [left, top, right, bottom]: readonly [number, number, number, number],
  { count, size, light, shadow }: { count: number; size: number; light: number; shadow: number },
): void {
  for (let i = 0; i < count; i++) {
    pen.fillStyle = i % 2 === 0 ? cssFaded(light, 0.2) : cssFaded(shadow, 0.26);
    const [x, y] = [left + random() * (right - left), top + random() * (bottom - top)];
    fillDisc(pen, x, y, size * (0.6 + 0.7 * random()));
  }
}
