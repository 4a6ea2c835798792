import type { LookItem } from '#core/catalogue/lookTypes';
import { makeElement } from '#elements/makeElement';
import { cssColour } from '#paint/colours';
import { resolveTableStyle } from '#paint/lookStyles';
import { pictureArt } from './pictureArt';
import { area, box, drawing, line } from './svg';

export function tableArt({ id }: LookItem): SVGElement {
  const { surface, line: lines, apron, pattern, accents, marks } = resolveTableStyle(id);
  // Accents win over marks. With neither, both names are undefined and the zone and the grid are
  // left out.
  const [far, across] = accents ?? marks ?? [];
  return drawing([
    area('M17 14H47L59 48H5Z', cssColour(surface)),
    box(5, 48, 54, 5, cssColour(apron)),
    ...(far === undefined ? [] : [area('M20 22H44L47 31H17Z', cssColour(far), 0.55)]),
    ...(pattern === 'grid' && across !== undefined
      ? [line('M11 38H53M14 30H50', cssColour(across), 1, { opacity: 0.8 })]
      : []),
    line('M17 14H47L59 48H5ZM32 14V48M11 31H53', cssColour(lines), 1.4),
  ]);
}

/** The picture lies on a table top that is tilted back. */
export function tablePictureArt(look: LookItem, url: string, effect: readonly Element[]): HTMLElement {
  const { surface } = resolveTableStyle(look.id);
  const style = `background:${cssColour(surface)}`;
  // Order matters: the drawing lies lowest, then the top with the picture, then the effect over
  // both.
  return pictureArt('table', url, (image) => [
    tableArt(look),
    makeElement('span', { class: 'look-top', style }, image),
    ...effect,
  ]);
}
