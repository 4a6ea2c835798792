import { type IconName, iconShapes } from './iconShapes';

const svgNamespace = 'http://www.w3.org/2000/svg';

/** An icon in the colour of the text around it; hidden from assistive technology. */
export function makeIcon(name: IconName, className = 'ic'): SVGSVGElement {
  const icon = document.createElementNS(svgNamespace, 'svg');
  icon.setAttribute('viewBox', '0 0 256 256');
  icon.setAttribute('fill', 'currentColor');
  icon.setAttribute('aria-hidden', 'true');
  icon.setAttribute('class', className);
  const path = document.createElementNS(svgNamespace, 'path');
  path.setAttribute('d', iconShapes[name] ?? '');
  icon.append(path);
  return icon;
}
