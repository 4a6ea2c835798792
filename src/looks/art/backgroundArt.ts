/*
 * Draws a room from the colours that the style resolver gives for an id. Parts are listed back to
 * front, as SVG paints later ones over earlier ones.
 */
import type { LookItem } from '#core/catalogue/lookTypes';
import { cssColour } from '#paint/colours';
import { resolveBackgroundStyle } from '#paint/lookStyles';
import { area, box, drawing, line, tinted } from './svg';

/** A brick wall, a floor and a small table. */
export function backgroundArt({ id }: LookItem): SVGElement {
  const { sky, wall, floor } = resolveBackgroundStyle(id);
  // The joints are painted after the sky strip, which spans y 8 to 16, so upright joints up there
  // would show across it.
  const topJoints = sky === null ? 'M18 8V16M40 8V16' : '';
  const joints = `M4 16H60M4 24H60M4 32H60${topJoints}M28 16V24M50 16V24M12 24V32M36 24V32M22 32V42M46 32V42`;
  return drawing([
    box(4, 8, 56, 34, tinted(wall, 0x8a5a44)),
    ...(sky === null ? [] : [box(4, 8, 56, 8, cssColour(sky))]),
    line(joints, tinted(wall, 0x5e3a2a), 1, { 'stroke-linecap': 'butt' }),
    box(4, 42, 56, 14, tinted(floor, 0x6b4a30)),
    area('M20 38H44L48 46H16Z', '#1d7a46'),
    box(16, 46, 32, 2, '#2a2a2a'),
  ]);
}
