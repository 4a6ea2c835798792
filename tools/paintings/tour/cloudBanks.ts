/** Clouds with a lit and a dark side: heaps for a bright day, long bars for the evening. */
import type { Random } from '#paint/seeds';
import type { Pen } from '../scenery';
import { type Light, mist, solid } from './kit';

export interface Cloud {
  x: number;
  foot: number;
  half: number; // from its middle to its end
  light: Light;
  air: number; // colour of the sky, into which its foot dissolves
}

/** Heaped up on a flat foot. */
export function heapedCloud(pen: Pen, random: Random, { x, foot, half, light, air }: Cloud): void {
  const peak = (random() - 0.5) * 0.7;
  solid(
    pen,
    [x - half, x + half * 1.3],
    light,
    (p) => {
      p.beginPath();
      for (let at = -1; at <= 1.001; at += 0.13) {
        const high = Math.max(0, 1 - Math.abs(at - peak) / (1 + Math.abs(peak))) ** 0.8;
        const puff = half * (0.07 + 0.13 * high + 0.05 * random());
        const y = foot - puff * 0.5 - half * 0.3 * high * (0.6 + 0.5 * random());
        p.roundRect(x + at * half * 0.9 - puff, y - puff, 2 * puff, foot - y + puff, puff);
      }
      p.fill();
    },
    (p) => mist(p, foot - half * 0.42, foot, air, 0.85),
  );
}

/** Long and thin, one bar over the other; `strength` is how much of the sky they cover. */
export function barredCloud(
  pen: Pen,
  random: Random,
  { x, foot, half, light, air }: Cloud,
  strength: number,
): void {
  pen.save();
  pen.globalAlpha = strength;
  solid(
    pen,
    [x - half, x + half],
    light,
    (p) => {
      p.beginPath();
      for (let bar = 0; bar < 6; bar++) {
        const long = half * (0.3 + 0.45 * random());
        const [middle, y] = [x + (2 * random() - 1) * (half - long), foot - half * 0.05 * bar];
        p.moveTo(middle + long, y);
        p.ellipse(middle, y, long, half * (0.022 + 0.016 * random()), 0, 0, 2 * Math.PI);
      }
      p.fill();
    },
    (p) => mist(p, foot - half * 0.3, foot + half * 0.04, air, 0.6),
  );
  pen.restore();
}
