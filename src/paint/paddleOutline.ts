/**
 * The paddle's silhouette, seen face-on, in template pixels: x to the right, y down, the blade above the handle.
 * Textures, cut pictures, effect masks and thumbnails all share it.
 */

export const PADDLE_TEMPLATE = {
  width: 256,
  height: 360,
  cx: 128, // blade centre
  cy: 118,
  bw: 100, // blade half-width
  bh: 106, // blade half-height
  handle: {
    shoulderTop: 214,
    shoulderW: 30, // half-widths
    gripW: 19,
    buttW: 21,
    gripTop: 240,
    buttTop: 338,
    bottom: 346,
  },
  edge: [3, 4], // how far the blade's side edge peeks out, right and down
} as const;

export type Point = readonly [x: number, y: number];

/** The blade as pattern painters see it. */
export interface Blade {
  cx: number;
  cy: number;
  br: number; // half-width
  ry: number; // half-height
}

const bladePoints = 144;

/** The blade, shrunk by an inset: a superellipse that narrows and rounds off toward the handle. */
export function bladeOutline(inset = 0): Point[] {
  const { cx, cy, bw, bh } = PADDLE_TEMPLATE;
  return Array.from({ length: bladePoints }, (_, i) => {
    const angle = (2 * Math.PI * i) / bladePoints;
    const cos = Math.cos(angle);
    const sin = Math.sin(angle);
    const low = Math.max(0, sin); // 1 at the handle
    const power = 2 / (2.3 - 0.3 * low);
    const narrowing = 1 - 0.09 * low * low;
    return [
      cx + Math.sign(cos) * Math.abs(cos) ** power * (bw - inset) * narrowing,
      cy + Math.sign(sin) * Math.abs(sin) ** power * (bh - inset),
    ];
  });
}

/** Half the handle's width at a template row. */
export function handleHalfWidth(y: number): number {
  const { shoulderTop, shoulderW, gripW, buttW, gripTop, buttTop, bottom } = PADDLE_TEMPLATE.handle;
  const shoulderEnd = shoulderTop + 10;
  if (y <= shoulderEnd) return shoulderW;
  if (y <= gripTop) {
    const t = (y - shoulderEnd) / (gripTop - shoulderEnd);
    return gripW + (shoulderW - gripW) * (1 - t) ** 2.2;
  }
  if (y <= buttTop) return gripW + ((buttW - gripW) * (y - gripTop)) / (buttTop - gripTop);
  const round = Math.min(1, (y - buttTop) / (bottom - buttTop));
  return buttW * Math.sqrt(1 - round * round);
}

/** The handle, its rounded top tucked under the blade. */
export function handleOutline(): Point[] {
  const { cx } = PADDLE_TEMPLATE;
  const { shoulderTop, shoulderW, bottom } = PADDLE_TEMPLATE.handle;
  const shoulderEnd = shoulderTop + 10;
  const points: Point[] = [];
  for (let i = 0; i <= 16; i++) {
    const t = i / 16;
    points.push([cx - shoulderW + 2 * shoulderW * t, shoulderEnd - 2 * t * (1 - t) * 20]);
  }
  for (let y = shoulderEnd + 2; y < bottom; y += 2) points.push([cx + handleHalfWidth(y), y]);
  points.push([cx, bottom]);
  for (let y = bottom - 2; y > shoulderEnd; y -= 2) points.push([cx - handleHalfWidth(y), y]);
  return points;
}

function outlinePathText(points: readonly Point[], scale = 1): string {
  const corners = points.map(([x, y]) => `${(x * scale).toFixed(2)} ${(y * scale).toFixed(2)}`);
  return `M${corners.join('L')}Z`;
}

/** The three parts as SVG path data. */
export function paddlePathTexts(scale: number): { blade: string; edge: string; handle: string } {
  const [dx, dy] = PADDLE_TEMPLATE.edge;
  const blade = bladeOutline();
  const edge = blade.map(([x, y]): Point => [x + dx, y + dy]);
  return {
    blade: outlinePathText(blade, scale),
    edge: outlinePathText(edge, scale),
    handle: outlinePathText(handleOutline(), scale),
  };
}

export function outlinePath(points: readonly Point[]): Path2D {
  const path = new Path2D();
  for (const [x, y] of points) path.lineTo(x, y);
  path.closePath();
  return path;
}

/** Blade and handle as one area. */
export function silhouettePath(): Path2D {
  const path = outlinePath(bladeOutline());
  path.addPath(outlinePath(handleOutline()));
  return path;
}
