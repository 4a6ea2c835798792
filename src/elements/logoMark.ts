import { makeSvg } from './makeSvg';

/** The sign of the game, on a square of 64 units: a whirlwind that ends in a ball. */
export const logoMarkMarkup = [
  ['M7 8Q32 15 57 7', 6],
  ['M13 18Q34 25 54 17', 5.5],
  ['M16 28Q33 34 48 26.5', 5],
  ['M17 37Q29 42 40 35.5', 4.5],
  ['M18 45Q25 48 32 44', 4],
]
  .map(
    ([path, width]) =>
      `<path d="${path}" fill="none" stroke="var(--steel-bright, #cfe3ff)" stroke-width="${width}" stroke-linecap="round"/>`,
  )
  .concat('<circle cx="22" cy="58" r="5" fill="var(--gold, #ffd60a)"/>')
  .join('');

export function makeLogoMark(): SVGSVGElement {
  const mark = makeSvg('svg', { viewBox: '0 0 64 64', 'aria-hidden': 'true', class: 'logo-mark' });
  mark.innerHTML = logoMarkMarkup;
  return mark;
}
