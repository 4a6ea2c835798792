/** A phoenix with spread wings, rising from its own glow: the artwork of one paddle. */
import { aboutPoint, fillDisc, linearGradient, radialGradient } from './canvas';
import { cssColour, cssFaded, darken } from './colours';
import type { PatternBrush } from './paddlePatterns';

/** Of the right wing, from the outermost feather to the innermost; offsets from the blade's centre. */
const wingTips = [
  [104, -86],
  [96, -58],
  [90, -34],
  [78, -12],
  [60, 6],
  [38, 18],
] as const;

/**
 * Layers go from back to front: glow, tail, wings, body, crest, head, beak, eye. Each later part
 * hides the outlines and roots of those it overlaps, so the order of calls matters.
 */
export function feathers({ context, blade, rubber, accent }: PatternBrush): void {
  const { cx, cy, br, ry } = blade;
  const outline = cssColour(darken(rubber, 0.35));
  aboutPoint(context, cx, cy, 0, () => {
    context.fillStyle = radialGradient(
      context,
      [0, ry, 10, 0, 0.4 * ry, 1.3 * ry],
      [
        [0, 'rgba(255,190,60,0.8)'],
        [0.5, 'rgba(255,100,20,0.35)'],
        [1, cssFaded(rubber, 0)],
      ],
    );
    context.fillRect(-br, -ry, 2 * br, 2 * ry);

    // Set in the bird's own coordinates and shared by its plumage parts, so the colour runs on
    // from one to the next. It varies only with height, so mirroring a wing leaves it unchanged.
    const plumage = linearGradient(
      context,
      [0, -80, 0, 100],
      [
        [0, '#fff3c0'],
        [0.45, cssColour(accent)],
        [1, '#ff8a1e'],
      ],
    );
    context.lineJoin = 'round';
    context.lineCap = 'round';
    // The fill comes after the stroke and covers its inner half, so 2.5 of the 5 units show as
    // outline. A trace only adds segments, since the path is begun and closed here.
    const part = (fill: string | CanvasGradient, trace: () => void) => {
      context.beginPath();
      trace();
      context.closePath();
      context.strokeStyle = outline;
      context.lineWidth = 5;
      context.stroke();
      context.fillStyle = fill;
      context.fill();
    };

    for (const side of [-1, 0, 1]) part(plumage, () => traceTailFeather(context, side));
    for (const side of [-1, 1]) {
      // The wing is traced for the right side and mirrored for -1. Without the restore the
      // mirroring would carry over, and both wings would land on the left.
      context.save();
      context.scale(side, 1);
      part(plumage, () => traceWing(context));
      strokeQuills(context);
      context.restore();
    }
    part(plumage, () => {
      context.moveTo(2, -30);
      context.bezierCurveTo(24, -22, 20, 14, 0, 32);
      context.bezierCurveTo(-18, 14, -20, -20, 2, -30);
    });
    for (const plume of [0, 1, 2]) part(plumage, () => traceCrestPlume(context, plume));
    part(plumage, () => {
      context.moveTo(-8, -22);
      context.quadraticCurveTo(-10, -48, 2, -62);
      // Runs clockwise over the top of the head; the canvas joins it to the curve before with a
      // short straight line.
      context.arc(8, -56, 14, 1.2 * Math.PI, 0.35 * Math.PI);
      context.quadraticCurveTo(12, -38, 14, -22);
    });
    part('#ffe9a0', () => {
      context.moveTo(19, -62);
      context.quadraticCurveTo(36, -62, 40, -49);
      context.quadraticCurveTo(31, -54, 20, -50);
    });
    context.fillStyle = outline;
    fillDisc(context, 12, -59, 3);
  });
}

function traceTailFeather(context: CanvasRenderingContext2D, side: number): void {
  context.moveTo(-7, 22);
  context.bezierCurveTo(-10 + 26 * side, 52, 52 * side, 70, 40 * side - 4, 104);
  context.quadraticCurveTo(30 * side + 14, 82, 8 * side + 7, 50);
  context.quadraticCurveTo(6, 36, 7, 22);
}

/**
 * The leading edge ends on the first entry of wingTips, so the loop starts at 1. Each turn bulges
 * out to just past the next tip, then hooks back inwards: for (96, -58) it reaches (100, -54) and
 * returns to (84, -64).
 */
function traceWing(context: CanvasRenderingContext2D): void {
  context.moveTo(10, -18);
  context.bezierCurveTo(30, -62, 70, -88, 104, -86);
  for (let i = 1; i < wingTips.length; i++) {
    const [lastX, lastY] = wingTips[i - 1];
    const [x, y] = wingTips[i];
    context.quadraticCurveTo(lastX + 6, (lastY + y) / 2 + 6, x + 4, y + 4);
    context.quadraticCurveTo(x - 6, y - 2, x - 12, y - 6);
  }
  context.quadraticCurveTo(22, 14, 10, 10);
}

function strokeQuills(context: CanvasRenderingContext2D): void {
  context.strokeStyle = cssFaded(0x9a3a10, 0.55);
  context.lineWidth = 2;
  for (const [x, y] of wingTips) {
    context.beginPath();
    context.moveTo(16, -6);
    context.quadraticCurveTo(0.45 * x, 0.25 * y - 14, x - 8, y);
    context.stroke();
  }
}

/**
 * The tips fan out backwards: (-20, -78), (-29, -79) and (-38, -72) for k from 0 to 2.
 */
function traceCrestPlume(context: CanvasRenderingContext2D, k: number): void {
  context.moveTo(4, -66 + 4 * k);
  context.quadraticCurveTo(-6 - 4 * k, -74 - 2 * k, -20 - 9 * k, -78 - 5 * k + 4 * k * k);
  context.quadraticCurveTo(-6 - 3 * k, -64 + k, 2, -58 + 4 * k);
}
