import './skyline.css';
import { makeElement } from '#elements/makeElement';
import { backdropBands } from '#tour/scenery/backdropBands';
import { backdropAddress } from '#tour/scenery/backdrops';

/** What stands behind a city's matches: their backdrop, from its barrier up. The match then has it already. */
export function buildSkyline(backdrop: string): HTMLElement | null {
  const address = backdropAddress(backdrop);
  if (!address) return null;
  const picture = makeElement('img', { src: address, alt: '', decoding: 'async' });
  picture.style.setProperty('--barrier', String(backdropBands[backdrop]?.barrier ?? 0));
  return makeElement('div', { class: 'tw-skyline' }, picture);
}
