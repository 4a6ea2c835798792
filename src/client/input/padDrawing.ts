/** The touch pad's picture: its panel with two cut corners, and in it the player's half of the table. */

import { basePhysicsConfig, derivedConstants } from '#core/physics/physicsConfig';
import type { PadLayout, PadRect } from './padLayout';
import { type PadZone, piecewiseLerp } from './padZone';

const cornerPx = 16;
const tickPx = 7;
const clipId = 'tp-clip';
const { halfWidth, halfLength } = derivedConstants(basePhysicsConfig);

type Point = readonly [x: number, y: number];

export function drawPad({ panel, area }: PadLayout, zone: PadZone): SVGSVGElement {
  const { width, height } = panel;
  const clip = shape('clipPath', { id: clipId }, shape('polygon', { points: outline(width, height, 1.5) }));
  const edge = outline(width, height, 0.5);
  const tick = points([
    [cornerPx, tickPx],
    [tickPx, cornerPx],
  ]);
  return shape(
    'svg',
    { viewBox: `0 0 ${width} ${height}`, width, height },
    shape('defs', {}, clip),
    shape('polygon', { class: 'tp-panel', points: edge }),
    shape('g', { 'clip-path': `url(#${clipId})` }, ...court(panel, area, zone)),
    shape('polygon', { class: 'tp-edge', points: edge }),
    shape('polyline', { class: 'tp-tick', points: tick }),
  );
}

function court(panel: PadRect, area: PadRect, zone: PadZone): SVGElement[] {
  const left = area.left - panel.left;
  const top = area.top - panel.top;
  const across = (share: number): number => left + share * area.width;
  const down = (share: number): number => top + share * area.height;
  const onTable = (x: number, depth: number): Point => [
    across(piecewiseLerp(x, zone.xs, zone.us)),
    down(piecewiseLerp(depth, zone.depths, zone.vs)),
  ];
  const half = points([
    onTable(-halfWidth, 0),
    onTable(-halfWidth, halfLength),
    onTable(halfWidth, halfLength),
    onTable(halfWidth, 0),
  ]);
  const core = {
    x: across(zone.us[1]),
    y: down(zone.vs[1]),
    width: (zone.us[2] - zone.us[1]) * area.width,
    height: (zone.vs[2] - zone.vs[1]) * area.height,
  };
  return [
    shape('rect', { class: 'tp-core', ...core }),
    shape('polygon', { class: 'tp-court-fill', points: half }),
    shape('polyline', { class: 'tp-court', points: half }),
    shape('polyline', { class: 'tp-centre', points: points([onTable(0, 0), onTable(0, halfLength)]) }),
  ];
}

/** The panel without its top left and bottom right corners. */
function outline(width: number, height: number, inset: number): string {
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

function shape<K extends keyof SVGElementTagNameMap>(
  tag: K,
  attributes: Readonly<Record<string, string | number>>,
  ...children: readonly SVGElement[]
): SVGElementTagNameMap[K] {
  const element = document.createElementNS('http://www.w3.org/2000/svg', tag);
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, String(value));
  element.append(...children);
  return element;
}
