import { type IconName, iconShapes } from './iconShapes';
import { makeSvg } from './makeSvg';

/** An icon in the colour of the text around it; hidden from assistive technology. */
export function makeIcon(name: IconName, className = 'ic'): SVGSVGElement {
  return makeSvg(
    'svg',
    { viewBox: '0 0 256 256', fill: 'currentColor', 'aria-hidden': 'true', class: className },
    makeSvg('path', { d: iconShapes[name] ?? '' }),
  );
}
