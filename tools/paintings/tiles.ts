import { clamp01 } from './fields';

/** Distance to the wall of the hexagon round a point, and which hexagon it is. */
export function hexagonAt(x: number, y: number, size: number): { toEdge: number; id: number } {
  const high = size * Math.sqrt(3);
  const middle = (shift: number): [number, number] => [
    (Math.round(x / high - shift) + shift) * high,
    (Math.round(y / (3 * size) - shift) + shift) * 3 * size,
  ];
  const [even, odd] = [middle(0), middle(0.5)];
  const apart = (at: [number, number]) => Math.hypot(x - at[0], y - at[1]);
  const [mx, my] = apart(even) < apart(odd) ? even : odd;
  const [dx, dy] = [Math.abs(x - mx), Math.abs(y - my)];
  const toEdge = high / 2 - Math.max(dx, dx / 2 + (dy * Math.sqrt(3)) / 2);
  return { toEdge, id: Math.abs((Math.sin(mx * 12.99 + my * 78.2) * 43758.5) % 1) };
}

interface Scale {
  out: number; // 0 in its middle to 1 at its rim
  along: number; // 0 at its root to 1 at its tip
  id: number; // 0 to 1, another for every scale
}

/** The scale on top at a point, where each row covers the roots of the next. */
export function scaleAt(x: number, y: number, wide: number, high: number): Scale {
  const first = Math.floor(y / high) - 2;
  for (let row = first; row <= first + 4; row++) {
    const shift = row % 2 === 0 ? 0 : wide / 2;
    const middle = Math.round((x - shift) / wide) * wide + shift;
    const dx = (x - middle) / (wide * 0.54);
    const dy = (y - row * high) / (high * 1.75);
    const out = dy < 0 ? Math.abs(dx) : Math.hypot(dx, dy);
    if (out < 1 && dy < 1) {
      return { out, along: clamp01(dy), id: Math.abs((Math.sin(row * 12.9 + middle * 0.78) * 43758.5) % 1) };
    }
  }
  return { out: 1, along: 1, id: 0 };
}
