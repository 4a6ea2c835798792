import { groupedNumber } from '#elements/boltsTexts';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';

/** A price in Bolts, beside the full one when it is reduced. */
export function boltPrice(price: number, fullPrice: number | null = null, className = ''): HTMLElement {
  return makeElement(
    'span',
    { class: `bolt-price ${className}`.trimEnd() },
    makeIcon('lightningFill', 'ic ic-xs'),
    makeElement('span', { class: 'bp-n' }, groupedNumber(price)),
    fullPrice !== null &&
      fullPrice > price &&
      makeElement('s', { class: 'bp-full' }, groupedNumber(fullPrice)),
  );
}

export const largePrice = (price: number, fullPrice: number | null = null): HTMLElement =>
  boltPrice(price, fullPrice, 'bolt-price-lg');
