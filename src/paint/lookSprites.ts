/** Small pictures that float about paddles and balls: the flaming ring, the ball's ghost in its trail, its halo. */
import type { Texture } from 'three';
import {
  aboutPoint,
  fillDisc,
  linearGradient,
  makeCanvas,
  radialGradient,
  type Stops,
  spriteCanvasTexture,
} from './canvas';
import { cssColour, darken, lighten, white } from './colours';
import type { BallStyle } from './lookStyles';
import { paintRandom } from './seeds';
import { textureDetail } from './textureUpgrade';

/** White, to be tinted: one for both paddles. */
export function auraRingTexture(): Texture {
  return spriteCanvasTexture(paintAuraRing);
}

/**
 * Paints a soft ring of light, then 22 flame tongues rooted on a circle at 0.385 of the canvas
 * size. Every length is a share of the size, so both resolutions show the same shapes.
 */
function paintAuraRing(): HTMLCanvasElement {
  const size = textureDetail().paddle >= 2 ? 512 : 256;
  const { canvas, context } = makeCanvas(size, size);
  const centre = size / 2;
  const radius = 0.385 * size;
  // At 256 px the gradient runs from radius 88.3 to 128 and peaks a quarter of the way, at 98.2,
  // almost on the tongues' root circle of 98.6. Inside the inner circle the first stop applies, so
  // the hole stays transparent.
  context.fillStyle = radialGradient(
    context,
    [centre, centre, radius - 0.04 * size, centre, centre, centre],
    [
      [0, white(0)],
      [0.25, white(0.9)],
      [0.6, white(0.3)],
      [1, white(0)],
    ],
  );
  context.fillRect(0, 0, size, size);

  const random = paintRandom(5);
  const halfWidth = (7 * size) / 256;
  const tongues = 22;
  for (let i = 0; i < tongues; i++) {
    const angle = (i / tongues) * 2 * Math.PI + random() * 0.15;
    // With random() between 0 and 1 a tongue is at most 0.11 of the size long; its tip then lies
    // at 0.495 and is not cut off by the canvas edge at 0.5.
    const length = size * (0.05 + random() * 0.06);
    const x = centre + radius * Math.cos(angle);
    const y = centre + radius * Math.sin(angle);
    // The extra quarter turn makes local up point away from the centre, so a tongue is drawn
    // towards negative y.
    aboutPoint(context, x, y, angle + Math.PI / 2, () => {
      const stops = [
        [0, white(0.85)],
        [1, white(0)],
      ] as const;
      context.fillStyle = linearGradient(context, [0, 0, 0, -length], stops);
      context.beginPath();
      context.moveTo(-halfWidth, 0);
      context.quadraticCurveTo((-3 / 7) * halfWidth, -0.6 * length, 0, -length);
      context.quadraticCurveTo((3 / 7) * halfWidth, -0.6 * length, halfWidth, 0);
      context.fill();
    });
  }
  return canvas;
}

export function ballGhostTexture(style: BallStyle): Texture {
  return spriteCanvasTexture(() => paintBallGhost(style));
}

function paintBallGhost({ color, seam, seamShape }: BallStyle): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(64, 64);
  context.fillStyle = radialGradient(
    context,
    [24, 22, 2, 32, 32, 31],
    [
      [0, '#ffffff'],
      [0.25, cssColour(lighten(color, 0.35))],
      [0.75, cssColour(color)],
      [1, cssColour(darken(color, 0.78))],
    ],
  );
  fillDisc(context, 32, 32, 30);

  context.strokeStyle = seam;
  context.fillStyle = seam;
  context.lineWidth = 3;
  context.lineCap = 'round';
  // Takes polar coordinates about the ball's centre. On an empty path the canvas treats the first
  // lineTo as a moveTo, so the seams need no separate start.
  const lineTo = (angle: number, radius: number) =>
    context.lineTo(32 + radius * Math.cos(angle), 32 + radius * Math.sin(angle));
  switch (seamShape) {
    case 'arc':
      for (const middle of [0, Math.PI]) {
        context.beginPath();
        context.arc(32, 32, 21, middle - 0.6, middle + 0.9);
        context.stroke();
      }
      break;
    case 'twister':
      for (const from of [0, Math.PI]) {
        // Each arm goes out along one side and back along the other. Its half width grows from 0.6
        // to 4 near t = 0.43 and is back at 0.6 from t = 0.87 on.
        const edgePoint = (t: number, side: number) =>
          lineTo(from + 3.3 * t, 3 + 24 * t + side * (0.6 + 3.4 * Math.sin(Math.PI * Math.min(1, 1.15 * t))));
        context.beginPath();
        for (let i = 0; i <= 32; i++) edgePoint(i / 32, 1);
        for (let i = 32; i >= 0; i--) edgePoint(i / 32, -1);
        context.fill();
      }
      // Covers the blunt inner ends of both arms, which start 3 px from the centre.
      fillDisc(context, 32, 32, 4);
      break;
    case 'spiral':
      context.beginPath();
      for (let i = 0; i <= 30; i++) lineTo(4.2 * (i / 30), 4 + 20 * (i / 30));
      context.stroke();
  }
  return canvas;
}

/** White, to be tinted: brightest just outside the ball, whose radius is this share of the halo's. */
export function ballGlowTexture(inner: number): Texture {
  return spriteCanvasTexture(() => paintBallGlow(inner));
}

function paintBallGlow(inner: number): HTMLCanvasElement {
  const { canvas, context } = makeCanvas(128, 128);
  const radius = 64 * 0.8;
  context.fillStyle = radialGradient(context, [64, 64, 0, 64, 64, radius], haloStops(inner));
  fillDisc(context, 64, 64, radius);
  return canvas;
}

/** A halo may be smaller than its ball; its stops must stay within the gradient all the same. */
export function haloStops(inner: number): Stops {
  // Canvas gradients throw on a stop beyond 1, hence the caps. An inner of 0.2 gives stops at 0,
  // 0.17, 0.21, 0.46 and 1; an inner of 2 gives 0 and then 1 four times. Once the rim passes 0.95,
  // Math.max keeps the fourth stop from falling before it.
  const rim = Math.min(1, 1.05 * inner);
  return [
    [0, white(0)],
    [Math.min(1, 0.85 * inner), white(0)],
    [rim, white(0.9)],
    [Math.max(rim, Math.min(0.95, rim + 0.25)), white(0.3)],
    [1, white(0)],
  ];
}
