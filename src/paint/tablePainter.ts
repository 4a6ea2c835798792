/**
 * Paints the playing surface of patterned tables.
 *
 * Lengths are table units: 512 across the table, x across and y along it. A small picture shows at once, the full one
 * is painted in steps on quiet frames. Court lines are drawn by the table top's material, not here.
 */
import type { Texture } from 'three';
import type { TablePattern } from '#core/catalogue/lookTypes';
import { canvasTexture, makeCanvas, radialGradient } from './canvas';
import { black, cssColour, cssFaded } from './colours';
import { attachTableTopParams, type TableStyle } from './lookStyles';
import { paintRandom } from './seeds';
import { stormSteps } from './stormPattern';
import { paintTablePattern, type TableBrush } from './tablePatterns';
import { queueTextureJob, runToEnd, textureDetail } from './textureUpgrade';

const unitsAcross = 512;
const grains: Partial<Record<TablePattern, number>> = { plain: 1, wood: 0.8 };
const sheens: Partial<Record<TablePattern, number>> = { grid: 0.6, aurora: 0.6 };

/** Width and length in metres. */
export function tableTexture(style: TableStyle, width: number, length: number): Texture {
  const { pattern, line, highlight } = style;
  const firstPx = pattern === 'storm' ? 96 : 256;
  const texture = canvasTexture(() => runToEnd(paintTable(style, width, length, firstPx)));
  attachTableTopParams(texture, {
    line,
    highlight,
    grain: grains[pattern] ?? 0.45,
    sheen: sheens[pattern] ?? 1,
  });
  if (pattern !== 'plain') queueTextureJob({ tex: texture, work: repaint(style, width, length) });
  return texture;
}

/** Asks for the screen's detail when it begins, not when it is queued. */
function* repaint(style: TableStyle, width: number, length: number): Generator<void, HTMLCanvasElement> {
  return yield* paintTable(style, width, length, textureDetail().table);
}

function* paintTable(
  style: TableStyle,
  width: number,
  length: number,
  widthPx: number,
): Generator<void, HTMLCanvasElement> {
  const unitsAlong = Math.round((unitsAcross * length) / width);
  const scale = widthPx / unitsAcross;
  const { canvas, context } = makeCanvas(widthPx, Math.round(unitsAlong * scale));
  context.scale(scale, scale);
  const brush: TableBrush = {
    context,
    style,
    length: unitsAlong,
    perM: unitsAcross / width,
    fine: scale > 1,
    random: paintRandom(17),
  };
  context.fillStyle = cssColour(style.surface);
  context.fillRect(0, 0, unitsAcross, unitsAlong);
  yield;
  if (style.pattern === 'storm') yield* stormSteps(brush);
  else paintTablePattern(brush);
  yield;
  yield* highlight(brush, Math.max(1, Math.round(4 * scale)));
  paintBorders(brush);
  return canvas;
}

/** A lamp over the table, in bands: one large gradient would take too long for one step. */
function* highlight({ context, style, length }: TableBrush, bands: number): Generator<void, void> {
  const strength = style.pattern === 'plain' ? 0.55 : 0.18;
  const light = radialGradient(
    context,
    [0.42 * unitsAcross, 0.55 * length, 20, unitsAcross / 2, 0.5 * length, 0.62 * length],
    [
      [0, cssFaded(style.highlight, strength)],
      [1, black(0.16)],
    ],
  );
  for (let band = 0; band < bands; band++) {
    const top = Math.floor((band * length) / bands);
    context.fillStyle = light;
    context.fillRect(0, top, unitsAcross, Math.floor(((band + 1) * length) / bands) - top);
    yield;
  }
}

/** The coloured edge and centre line of the tables that have them, under the white lines of the court. */
function paintBorders({ context, style, length, perM }: TableBrush): void {
  const accent = style.accents?.[1];
  const lineWidth = 0.02 * perM;
  let edge: number;
  let centre: number;
  if (style.pattern === 'grid') {
    context.fillStyle = cssFaded(accent ?? 0x2ee6ff, 0.45);
    edge = 2.2 * lineWidth;
    centre = 10;
  } else if (style.pattern === 'storm') {
    context.fillStyle = cssFaded(accent ?? 0x2c3a50, 0.7);
    edge = lineWidth + 3;
    centre = 8;
  } else return;
  context.fillRect(0, 0, unitsAcross, edge);
  context.fillRect(0, length - edge, unitsAcross, edge);
  context.fillRect(0, edge, edge, length - 2 * edge);
  context.fillRect(unitsAcross - edge, edge, edge, length - 2 * edge);
  context.fillRect((unitsAcross - centre) / 2, edge, centre, length - 2 * edge);
}
