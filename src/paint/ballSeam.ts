/**
 * The markings of a ball: a drawing on its face (+z), a thin band round it and a spot at its back, so that its
 * spin can be seen from every side. Directions are unit vectors in the ball's own frame.
 */
import type { SeamShape } from '#core/catalogue/lookTypes';
import { colourBytes, type LinearColour } from './colours';
import type { BallStyle } from './lookStyles';

/** A point of a stroke on the face, in ball radii, y up; the stroke is this thick here. */
interface SeamPoint {
  x: number;
  y: number;
  half: number; // half-width
}

/** A single point is a dot. */
type SeamStroke = readonly SeamPoint[];

const bandAxis = [0, 0.5, 0.866] as const; // the band runs below the drawing
const bandHalfWidth = 0.03; // rad
const capRadius = 0.2; // rad, about -z
const quietShare = 0.5; // strength of band and spot against the drawing

const clamp01 = (x: number): number => Math.min(1, Math.max(0, x));

/** A stroke round the middle of the face: angles clockwise from the right, lengths in 1/30 ball radius. */
function stroke(
  points: number,
  at: (t: number) => { angle: number; radius: number; half: number },
): SeamStroke {
  return Array.from({ length: points }, (_, i) => {
    const { angle, radius, half } = at(i / (points - 1));
    return { x: (radius * Math.cos(angle)) / 30, y: (-radius * Math.sin(angle)) / 30, half: half / 30 };
  });
}

const arc = (from: number) => stroke(17, (t) => ({ angle: from + 1.5 * t, radius: 21, half: 2.2 }));

const twisterArm = (from: number) =>
  stroke(33, (t) => ({
    angle: from + 3.3 * t,
    radius: 3 + 24 * t,
    half: 0.6 + 3.4 * Math.sin(Math.PI * Math.min(1, 1.15 * t)),
  }));

export function ballSeamShapes(shape: SeamShape): SeamStroke[] {
  switch (shape) {
    case 'arc':
      return [arc(-0.6), arc(Math.PI - 0.6)];
    case 'spiral':
      return [stroke(31, (t) => ({ angle: 4.2 * t, radius: 4 + 20 * t, half: 2 }))];
    default:
      return [twisterArm(0), twisterArm(Math.PI), [{ x: 0, y: 0, half: 4 / 30 }]];
  }
}

/** How much of a point on the face is covered, 0 to 1, with an edge `soft` wide. */
export function seamCoverage(strokes: readonly SeamStroke[], x: number, y: number, soft: number): number {
  let depth = Number.NEGATIVE_INFINITY;
  for (const points of strokes) {
    const last = Math.max(1, points.length - 1);
    for (let i = 0; i < last; i++) {
      depth = Math.max(depth, segmentDepth(points[i], points[i + 1] ?? points[i], x, y));
    }
  }
  return clamp01(depth / soft + 0.5);
}

function segmentDepth(from: SeamPoint, to: SeamPoint, x: number, y: number): number {
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  const along = clamp01(((x - from.x) * dx + (y - from.y) * dy) / (dx * dx + dy * dy || 1));
  const offX = x - from.x - dx * along;
  const offY = y - from.y - dy * along;
  const distance = Math.sqrt(offX * offX + offY * offY);
  return from.half + (to.half - from.half) * along - distance;
}

/** Channels of 0..255 and an opacity of 0..1; a half-strength grey for text in any other form. */
export function parseCssRgba(text: string): [r: number, g: number, b: number, alpha: number] {
  const match = /^rgba?\(([\d.]+),([\d.]+),([\d.]+)(?:,([\d.]+))?\)$/.exec(text.replace(/\s/g, ''));
  if (!match) return [128, 128, 128, 0.5];
  const [, r, g, b, alpha = '1'] = match;
  return [Number(r), Number(g), Number(b), Number(alpha)];
}

/** The distances from the middle of the face between which the drawing lies: most of a ball is outside them. */
function drawnRing(strokes: readonly SeamStroke[]): { inner: number; outer: number } {
  const points = strokes.flat().map(({ x, y, half }) => ({ radius: Math.sqrt(x * x + y * y), half }));
  return {
    inner: Math.min(...points.map(({ radius, half }) => radius - half)),
    outer: Math.max(...points.map(({ radius, half }) => radius + half)),
  };
}

interface BallColorSampler {
  /** Channels of 0..255, not rounded, at a direction; edges blend over `soft` radians. */
  at(x: number, y: number, z: number, soft?: number): LinearColour;
}

export function ballColorSampler({ color, seam, seamShape }: BallStyle): BallColorSampler {
  const [r, g, b] = colourBytes(color);
  const [seamR, seamG, seamB, alpha] = parseCssRgba(seam);
  const strokes = ballSeamShapes(seamShape);
  const { inner, outer } = drawnRing(strokes);
  const [ax, ay, az] = bandAxis;
  return {
    at(x, y, z, soft = 0.02) {
      const offBand = Math.asin(Math.min(1, Math.abs(x * ax + y * ay + z * az)));
      const offCap = Math.acos(Math.min(1, Math.max(-1, -z)));
      const band = clamp01((bandHalfWidth - offBand) / soft + 0.5);
      const cap = clamp01((capRadius - offCap) / soft + 0.5);
      const fromMiddle = Math.sqrt(x * x + y * y);
      const onDrawing = z > 0.2 && fromMiddle > inner - soft && fromMiddle < outer + soft;
      const drawing = onDrawing ? seamCoverage(strokes, x, y, soft) : 0;
      // Each marking takes its share of the ball's own colour that is still left.
      const own = (1 - band * alpha * quietShare) * (1 - cap * alpha * quietShare) * (1 - drawing * alpha);
      return [seamR + (r - seamR) * own, seamG + (g - seamG) * own, seamB + (b - seamB) * own];
    },
  };
}
