/**
 * Draws icons as filled paths out of strokes.
 *
 * An icon is one path filled with the text colour, so a line has to be an outline. Every stroke here is a shape
 * with round ends, drawn clockwise; under the non-zero fill rule clockwise shapes simply melt together, and an
 * anticlockwise one cuts a hole. Angles are degrees, clockwise from three o'clock.
 */

type Point = readonly [x: number, y: number];

const strokeWidth = 24;

const num = (value: number): string => String(Math.round(value * 10) / 10);
const at = ([x, y]: Point): string => `${num(x)} ${num(y)}`;
const onCircle = (cx: number, cy: number, radius: number, degrees: number): Point => {
  const angle = (degrees * Math.PI) / 180;
  return [cx + radius * Math.cos(angle), cy + radius * Math.sin(angle)];
};

function capsule([ax, ay]: Point, [bx, by]: Point, width: number): string {
  const half = width / 2;
  const length = Math.hypot(bx - ax, by - ay);
  const nx = (-(by - ay) / length) * half;
  const ny = ((bx - ax) / length) * half;
  const turn = `A${num(half)} ${num(half)} 0 0 1 `;
  return `M${at([ax - nx, ay - ny])}L${at([bx - nx, by - ny])}${turn}${at([bx + nx, by + ny])}L${at([ax + nx, ay + ny])}${turn}${at([ax - nx, ay - ny])}Z`;
}

/** Strokes from point to point. */
export function line(points: readonly Point[], width = strokeWidth): string {
  return points
    .slice(1)
    .map((point, index) => capsule(points[index] ?? point, point, width))
    .join('');
}

/** Strokes around a shape. */
export function outline(points: readonly Point[], width = strokeWidth): string {
  return line([...points, ...points.slice(0, 1)], width);
}

/** A filled shape with softly rounded corners. */
export function solid(points: readonly Point[], rounding = 12): string {
  let area = 0;
  for (const [index, [x, y]] of points.entries()) {
    const [nextX, nextY] = points[(index + 1) % points.length] ?? [x, y];
    area += x * nextY - nextX * y;
  }
  const clockwise = area > 0 ? points : points.toReversed();
  return `M${clockwise.map(at).join('L')}Z${outline(clockwise, rounding)}`;
}

/** A stroke along a circle, clockwise from one angle to the other. */
export function arc(cx: number, cy: number, radius: number, from: number, to: number): string {
  const half = strokeWidth / 2;
  const outer = radius + half;
  const inner = radius - half;
  const large = to - from > 180 ? 1 : 0;
  const start = at(onCircle(cx, cy, outer, from));
  return (
    `M${start}A${num(outer)} ${num(outer)} 0 ${large} 1 ${at(onCircle(cx, cy, outer, to))}` +
    `A${half} ${half} 0 0 1 ${at(onCircle(cx, cy, inner, to))}` +
    `A${num(inner)} ${num(inner)} 0 ${large} 0 ${at(onCircle(cx, cy, inner, from))}A${half} ${half} 0 0 1 ${start}Z`
  );
}

export function disc(cx: number, cy: number, radius: number): string {
  const turn = `a${radius} ${radius} 0 1 1 `;
  return `M${cx - radius} ${cy}${turn}${2 * radius} 0${turn}${-2 * radius} 0Z`;
}

function hole(cx: number, cy: number, radius: number): string {
  const turn = `a${radius} ${radius} 0 1 0 `;
  return `M${cx - radius} ${cy}${turn}${2 * radius} 0${turn}${-2 * radius} 0Z`;
}

export function ring(cx: number, cy: number, radius: number, width = strokeWidth): string {
  return disc(cx, cy, radius + width / 2) + hole(cx, cy, radius - width / 2);
}
