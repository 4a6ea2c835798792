/**
 * Paints the paddle that the arena shows: the blade face-on, its side edge peeking out below and to the right,
 * and the handle. All lengths are template pixels. Three steps, so that a large repaint can pause in between.
 */
import type { Texture } from 'three';
import type { RubberKind } from '#core/match/matchRules';
import { type Canvas, canvasTexture, clipped, linearGradient, makeCanvas, type Stops } from './canvas';
import { black, colourLuminance, cssColour, darken, lighten, white } from './colours';
import type { PaddleStyle } from './lookStyles';
import { paintNationLayout } from './nationLayouts';
import type { NationPaddleDesign } from './opponentStyling';
import {
  type Blade,
  bladeOutline,
  handleHalfWidth,
  handleOutline,
  outlinePath,
  PADDLE_TEMPLATE,
} from './paddleOutline';
import { paintLookPattern } from './paddlePatterns';
import { fillTile, noiseTile, paintRubberSurface, type RubberSurface } from './rubberTiles';
import { paintRandom } from './seeds';
import { queueTextureJob, runToEnd, textureDetail } from './textureUpgrade';

/**
 * What the three painting steps read. An absent accent changes more than a colour: the side edge
 * then shows wood plies, the ring and the handle band are left out, and the badge takes the
 * rubber's colour.
 */
interface PaddlePaintSpec {
  rubber: number;
  handle: number;
  seed: number; // of the handle's grain
  surface?: RubberSurface; // absent: inverted rubber
  accent?: number; // side edge, ring, badge and a band on the handle
  noRing?: boolean;
  pattern?: (context: CanvasRenderingContext2D, blade: Blade) => void; // artwork on the rubber
}

/** How glossy each rubber is. */
const SURFACE_SHEEN: Readonly<Record<RubberKind, number>> = {
  inverted: 1,
  shortPips: 0.7,
  longPips: 0.6,
  anti: 0.2,
};

const { cx, cy, bw, bh } = PADDLE_TEMPLATE;
const blade: Blade = { cx, cy, br: bw, ry: bh };

/**
 * Each yield is a point where a queued repaint can pause. The order matters: the handle comes last
 * because its top, at row 214, overlaps the blade, which reaches down to row 224.
 */
function* paintPaddleSteps(spec: PaddlePaintSpec, scale: number): Generator<void, HTMLCanvasElement> {
  const { canvas, context } = templateCanvas(scale);
  paintFace(context, spec);
  yield;
  paintRubber(context, spec, scale);
  yield;
  paintHandle(context, spec, scale);
  return canvas;
}

export function paintPaddle(spec: PaddlePaintSpec, scale: number): HTMLCanvasElement {
  return runToEnd(paintPaddleSteps(spec, scale));
}

/** A transparent canvas that is drawn on in template pixels. */
export function templateCanvas(scale: number): Canvas {
  const made = makeCanvas(
    Math.round(PADDLE_TEMPLATE.width * scale),
    Math.round(PADDLE_TEMPLATE.height * scale),
  );
  // The canvas is sized in real pixels, 256 by 360 at scale 1, and this transform lets the
  // painters keep to template pixels at any scale.
  made.context.scale(scale, scale);
  made.context.imageSmoothingEnabled = true;
  made.context.imageSmoothingQuality = 'high';
  return made;
}

/** The side edge, from the farthest layer to the nearest: each copy of the blade leaves a sliver of the last. */
function edgeLayers({ rubber, handle, accent }: PaddlePaintSpec): [share: number, colour: number][] {
  // A share is the part of the template's edge offset (3 right, 4 down) by which a layer is moved,
  // so 0.3 puts it 0.9 right and 1.2 down. Shares must fall from entry to entry, or a layer would
  // hide the ones before it.
  const rubberSheet: [number, number][] = [
    [0.3, darken(rubber, 0.55)],
    [0.16, darken(rubber, 0.72)],
  ];
  if (accent !== undefined) {
    return [
      [1, darken(accent, 0.62)],
      [0.72, darken(accent, 0.8)],
      [0.5, lighten(accent, 0.18)],
      [0.36, darken(accent, 0.8)],
      ...rubberSheet,
    ];
  }
  const glue = darken(handle, 0.55);
  // Five plies, each with a thin line of glue showing beyond it. The pairs run 0.8 and 0.775, 0.7
  // and 0.675, down to 0.4 and 0.375, which stays above the rubber sheet's 0.3. With an offset 5
  // pixels long, a glue line is about 0.125 wide and a ply about 0.375.
  const plies = [
    lighten(handle, 0.3),
    darken(handle, 0.9),
    lighten(handle, 0.42),
    darken(handle, 0.92),
    lighten(handle, 0.32),
  ].flatMap((ply, i): [number, number][] => [
    [0.8 - 0.1 * i, glue],
    [0.775 - 0.1 * i, ply],
  ]);
  return [[1, 0x161616], [0.88, 0x2a2a2a], ...plies, ...rubberSheet];
}

function paintFace(context: CanvasRenderingContext2D, spec: PaddlePaintSpec): void {
  const outline = outlinePath(bladeOutline());
  const [dx, dy] = PADDLE_TEMPLATE.edge;
  for (const [share, colour] of edgeLayers(spec)) {
    // Saved and restored for each layer, as the shifts would otherwise add up.
    context.save();
    context.translate(dx * share, dy * share);
    context.fillStyle = cssColour(colour);
    context.fill(outline);
    context.restore();
  }
  // The face goes on unshifted after all edge layers, so that only their slivers at the lower
  // right remain visible.
  context.fillStyle = cssColour(spec.rubber);
  context.fill(outline);
  clipped(context, outline, () => spec.pattern?.(context, blade));
}

function paintRubber(context: CanvasRenderingContext2D, spec: PaddlePaintSpec, scale: number): void {
  const outline = outlinePath(bladeOutline());
  const dark = colourLuminance(spec.rubber) < 0.06;
  clipped(context, outline, () => {
    paintRubberSurface(context, spec.surface, scale, dark);
    paintSheen(context, outline, SURFACE_SHEEN[spec.surface ?? 'inverted']);
  });
  // This stroke is not clipped. Centred 0.45 inside the edge and 0.9 wide, it ends about at the
  // outline instead of spilling over the side edge.
  strokeInset(context, 0.45, black(0.4), 0.9);
  if (spec.accent !== undefined && !spec.noRing) paintAccentRing(context, spec.accent);
}

function paintSheen(context: CanvasRenderingContext2D, outline: Path2D, strength: number): void {
  // Fills the blade's bounding box and relies on the caller's clip to cut it to the outline.
  const fillBlade = (line: readonly [number, number, number, number], stops: Stops) => {
    context.fillStyle = linearGradient(context, line, stops);
    context.fillRect(cx - bw, cy - bh, 2 * bw, 2 * bh);
  };
  fillBlade(
    [cx - bw, cy - bh, cx + bw, cy + bh],
    [
      [0, white(0.07)],
      [0.5, white(0)],
      [1, black(0.16)],
    ],
  );
  // The rubber's gloss scales the diagonal streak alone: its peak of 0.08 drops to 0.016 on anti
  // rubber. The alpha must be back at 1 before the rim strokes, which are the same for every
  // rubber.
  context.globalAlpha = strength;
  fillBlade(
    [cx - 0.7 * bw, cy + 0.7 * bh, cx + 0.7 * bw, cy - 0.7 * bh],
    [
      [0.3, white(0)],
      [0.46, white(0.08)],
      [0.54, white(0.08)],
      [0.7, white(0)],
    ],
  );
  context.globalAlpha = 1;
  context.strokeStyle = black(0.16);
  context.lineWidth = 7;
  // The clip drops the outer half of this stroke, which leaves a shadow 3.5 pixels wide along the
  // inside of the rim.
  context.stroke(outline);
  const lit = linearGradient(
    context,
    [cx - bw, cy - bh, cx + 0.4 * bw, cy + 0.4 * bh],
    [
      [0, white(0.34)],
      [0.5, white(0)],
    ],
  );
  strokeInset(context, 1, lit, 2.4);
}

/**
 * Three strokes make a raised ring. The coloured one covers about 0.5 to 6.5 pixels in from the
 * edge, the bevel lies on its outer part from 1.6 to 3.6, and the dark line closes its inner side
 * at 6.2 to 7.
 */
function paintAccentRing(context: CanvasRenderingContext2D, accent: number): void {
  strokeInset(context, 3.5, cssColour(accent), 6);
  const bevel = linearGradient(
    context,
    [cx - bw, cy - bh, cx + bw, cy + bh],
    [
      [0, white(0.45)],
      [0.45, white(0)],
      [0.55, black(0)],
      [1, black(0.3)],
    ],
  );
  strokeInset(context, 2.6, bevel, 2);
  strokeInset(context, 6.6, black(0.35), 0.8);
}

/**
 * The inset places the middle of the line, so the paint covers the inset plus and minus half the
 * width.
 */
function strokeInset(
  context: CanvasRenderingContext2D,
  inset: number,
  style: string | CanvasGradient,
  width: number,
): void {
  context.strokeStyle = style;
  context.lineWidth = width;
  context.stroke(outlinePath(bladeOutline(inset)));
}

function paintHandle(context: CanvasRenderingContext2D, spec: PaddlePaintSpec, scale: number): void {
  const outline = outlinePath(handleOutline());
  const dark = colourLuminance(spec.handle) < 0.12;
  // The handle's shadow is clipped to the blade, so none of it lands on the transparent ground
  // beside the handle. It has to come before the handle, which then covers all but the shifted
  // rim.
  clipped(context, outlinePath(bladeOutline()), () => {
    context.translate(2.2, 3);
    context.fillStyle = black(0.38);
    context.fill(outline);
  });
  clipped(context, outline, () => {
    band(context, 194, 156, cssColour(spec.handle));
    paintGrain(context, spec.seed, dark);
    // Only the seed's low byte picks the noise, which limits the handles to 256 different tile
    // seeds.
    fillTile(context, noiseTile(64, 40, spec.seed & 255), scale, dark ? 0.12 : 0.18, 'overlay');
    paintBadge(context, spec.accent ?? spec.rubber);
    if (spec.accent !== undefined) {
      band(context, 274, 11, cssColour(spec.accent));
      band(context, 274, 1.4, white(0.3));
      band(context, 284, 1, black(0.3));
    }
    band(context, 332, 4, cssColour(darken(spec.handle, 0.45)));
    band(context, 332, 1, white(0.22));
    // A dark handle gets a lighter butt and any other a darker one, so the end stands out either
    // way. The stripe runs to row 350, and the clip ends it at 346.
    band(context, 336, 14, cssColour(dark ? lighten(spec.handle, 0.22) : darken(spec.handle, 0.7)));
    // Shading follows the badge and the stripes so that they take on the handle's roundness too.
    shadeHandle(context);
  });
  context.strokeStyle = black(0.6);
  context.lineWidth = 1.6;
  context.stroke(outline);
}

/** A stripe across the whole handle. */
function band(context: CanvasRenderingContext2D, y: number, height: number, style: string): void {
  context.fillStyle = style;
  // The stripe is 60 wide because the shoulder, the widest part, has a half-width of 30. A wider
  // shoulder in the template would need a wider stripe here.
  context.fillRect(cx - 30, y, 60, height);
}

/** Fibres that run down the handle and follow its width. */
function paintGrain(context: CanvasRenderingContext2D, seed: number, dark: boolean): void {
  // The changed seed keeps the grain from starting on the same sequence as the rubber's artwork,
  // which uses the plain seed.
  const random = paintRandom(seed ^ 0x9e3779b9);
  context.lineCap = 'round';
  // A fibre takes seven random draws whichever colour is chosen, so a dark and a light handle with
  // the same seed get fibres of the same shape.
  for (let i = 0; i < 30; i++) {
    const across = random() * 2 - 1;
    const amplitude = 0.4 + random() * 1.2;
    const frequency = 0.02 + random() * 0.05;
    const phase = random() * 6;
    context.strokeStyle =
      random() < 0.35
        ? `rgba(255,240,215,${(dark ? 0.05 : 0.1) + random() * 0.1})`
        : `rgba(60,30,10,${(dark ? 0.18 : 0.1) + random() * 0.16})`;
    context.lineWidth = 0.35 + random() * 0.8;
    context.beginPath();
    for (let y = 210; y <= 350; y += 3) {
      // The fibre keeps its share of the half-width from top to bottom. At row 300 the half-width
      // is about 20.2, so a share of 0.5 gives x = 128 + 0.5 * 20.2 * 0.96, about 137.7, before
      // the sine adds its waver.
      const x = cx + across * handleHalfWidth(Math.max(y, 224)) * 0.96;
      context.lineTo(x + Math.sin(y * frequency + phase) * amplitude, y);
    }
    context.stroke();
  }
}

function paintBadge(context: CanvasRenderingContext2D, colour: number): void {
  context.beginPath();
  context.roundRect(116, 220, 24, 10, 3);
  context.fillStyle = cssColour(darken(colour, 0.85));
  context.fill();
  context.strokeStyle = white(0.45);
  context.lineWidth = 1;
  context.stroke();
  context.fillStyle = white(0.22);
  context.fillRect(118, 222, 20, 2.4);
}

function shadeHandle(context: CanvasRenderingContext2D): void {
  const { buttW } = PADDLE_TEMPLATE.handle;
  // The gradient spans the butt's width, 107 to 149. Beyond its ends a canvas gradient keeps the
  // end colours, so the wider shoulder is darkest at its sides.
  context.fillStyle = linearGradient(
    context,
    [cx - buttW, 0, cx + buttW, 0],
    [
      [0, black(0.42)],
      [0.22, black(0.08)],
      [0.36, white(0.2)],
      [0.5, white(0.05)],
      [0.78, black(0.16)],
      [1, black(0.46)],
    ],
  );
  context.fillRect(77, 210, 102, 140);
  context.fillStyle = linearGradient(
    context,
    [86, 214, 170, 240],
    [
      [0, white(0.16)],
      [0.55, white(0)],
      [1, black(0.24)],
    ],
  );
  context.fillRect(78, 212, 100, 30);
}

/** A paddle that shows at once, and is repainted in the detail of the screen on quiet frames. */
export function paddleTexture(spec: PaddlePaintSpec): Texture {
  // This first painting is at template size; the queued job below may later supply a sharper one.
  const texture = canvasTexture(() => paintPaddle(spec, 1));
  texture.anisotropy = 4;
  queueTextureJob({ tex: texture, work: repaint(spec) });
  return texture;
}

function* repaint(spec: PaddlePaintSpec): Generator<void, HTMLCanvasElement | null> {
  // Read when the job starts, not when it is queued, because a generator's body waits for the
  // first step. At a scale of 1 or less it returns null, as the first painting already has that
  // detail.
  const scale = textureDetail().paddle;
  return scale > 1 ? yield* paintPaddleSteps(spec, scale) : null;
}

export function classicPaddleTexture(rubber: number, handle: number): Texture {
  // The fixed seed gives all classic paddles the same handle grain.
  return paddleTexture({ rubber, handle, seed: 1 });
}

/** Inverted rubber is the plain one: painters take no surface for it. */
export function surfaceOf(kind: RubberKind): { surface?: RubberSurface } {
  return kind === 'inverted' ? {} : { surface: kind };
}

export function paddlePatternSpec(style: PaddleStyle, seed: number, surface: RubberKind): PaddlePaintSpec {
  const { rubber, handle, pattern, accent } = style;
  return {
    rubber,
    handle,
    seed,
    ...surfaceOf(surface),
    ...(accent !== undefined && { accent }),
    ...(pattern === 'blossom' && { noRing: true }),
    // The random source is created inside the callback, so every painting starts the sequence
    // afresh. Created outside, it would run on into the sharper repaint, and the artwork would
    // jump to other positions.
    pattern: (context, blade) =>
      paintLookPattern(pattern, {
        context,
        blade,
        rubber,
        accent: accent ?? rubber,
        random: paintRandom(seed),
      }),
  };
}

export function patternedPaddleTexture(style: PaddleStyle, seed: number, surface: RubberKind): Texture {
  return paddleTexture(paddlePatternSpec(style, seed, surface));
}

/** The paddle of a tour opponent, in the colours of a country. */
function nationPaintSpec(design: NationPaddleDesign, surface: RubberKind): PaddlePaintSpec {
  // The trim serves as accent, so these paddles have a ring and a coloured side edge. The seed
  // comes from the colours alone, so designs with equal rubber and band share their grain.
  return {
    rubber: design.rubber,
    handle: design.handle,
    accent: design.trim,
    seed: design.rubber ^ design.band,
    ...surfaceOf(surface),
    pattern: (context, blade) => paintNationLayout(context, blade, design),
  };
}

export function nationPaddleTexture(design: NationPaddleDesign, surface: RubberKind): Texture {
  return paddleTexture(nationPaintSpec(design, surface));
}
