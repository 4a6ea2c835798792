/** The touch pad's picture: its panel with two cut corners, and in it the player's half of the table. */

import { basePhysicsConfig, derivedConstants } from '#core/physics/physicsConfig';
import { makeSvg } from '#elements/makeSvg';
import type { PadLayout, PadRect } from './padLayout';
import { type PadZone, piecewiseLerp } from './padZone';

const cornerPx = 16;
const tickPx = 7;
const clipId = 'tp-clip';
const { halfWidth, halfLength } = derivedConstants(basePhysicsConfig);

type Point = readonly [x: number, y: number];

export function drawPad({ panel, area }: PadLayout, zone: PadZone): SVGSVGElement {
  const { width, height } = panel;
  // Inset one pixel further than the edge line, so the court ends just inside it.
  const clip = makeSvg(
    'clipPath',
    { id: clipId },
    makeSvg('polygon', { points: outline(width, height, 1.5) }),
  );
  const edge = outline(width, height, 0.5);
  // A short stroke from (16, 7) to (7, 16), parallel to the cut at the top left and a little
  // inside it.
  const tick = points([
    [cornerPx, tickPx],
    [tickPx, cornerPx],
  ]);
  // SVG paints in document order: the panel's fill, the court on it, then the edge and the tick on
  // top.
  return makeSvg(
    'svg',
    { viewBox: `0 0 ${width} ${height}`, width, height },
    makeSvg('defs', {}, clip),
    makeSvg('polygon', { class: 'tp-panel', points: edge }),
    makeSvg('g', { 'clip-path': `url(#${clipId})` }, ...court(panel, area, zone)),
    makeSvg('polygon', { class: 'tp-edge', points: edge }),
    makeSvg('polyline', { class: 'tp-tick', points: tick }),
  );
}

function court(panel: PadRect, area: PadRect, zone: PadZone): SVGElement[] {
  // The area is given in screen px, but the picture's origin is the panel's corner.
  const left = area.left - panel.left;
  const top = area.top - panel.top;
  const across = (share: number): number => left + share * area.width;
  const down = (share: number): number => top + share * area.height;
  // Metres go through the zone's breakpoints to a share of the area and then to px, so the lines
  // follow the zone's uneven scale instead of a plain one.
  const onTable = (x: number, depth: number): Point => [
    across(piecewiseLerp(x, zone.xs, zone.us)),
    down(piecewiseLerp(depth, zone.depths, zone.vs)),
  ];
  // Begins and ends at the net, depth 0. The polygon closes itself for the fill, while the
  // polyline made of the same points leaves the net side open.
  const half = points([
    onTable(-halfWidth, 0),
    onTable(-halfWidth, halfLength),
    onTable(halfWidth, halfLength),
    onTable(halfWidth, 0),
  ]);
  // The part between the second and third breakpoints in both directions.
  const core = {
    x: across(zone.us[1]),
    y: down(zone.vs[1]),
    width: (zone.us[2] - zone.us[1]) * area.width,
    height: (zone.vs[2] - zone.vs[1]) * area.height,
  };
  return [
    makeSvg('rect', { class: 'tp-core', ...core }),
    makeSvg('polygon', { class: 'tp-court-fill', points: half }),
    makeSvg('polyline', { class: 'tp-court', points: half }),
    makeSvg('polyline', { class: 'tp-centre', points: points([onTable(0, 0), onTable(0, halfLength)]) }),
  ];
}

/** The panel without its top left and bottom right corners. */
function outline(width: number, height: number, inset: number): string {
  // For 376 by 240 with an inset of 0.5 the outline starts at (16.5, 0.5), runs to x 375.5 and
  // leaves out the corner before y 239.5.
  const right = width - inset;
  const bottom = height - inset;
  return points([
    [inset + cornerPx, inset],
    [right, inset],
    [right, bottom - cornerPx],
    [right - cornerPx, bottom],
    [inset, bottom],
    [inset, inset + cornerPx],
  ]);
}

const points = (list: readonly Point[]): string => list.map(([x, y]) => `${px(x)},${px(y)}`).join(' ');
const px = (value: number): number => Math.round(value * 100) / 100;
