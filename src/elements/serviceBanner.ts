/** The operators' message in the main menu, and the strip that tells why something can't be played. */

import './serviceBanner.css';
import type { ServiceBannerRecord } from '#wire/publicConfig';
import { bannerHash, safeBannerLink } from '#wire/serviceNotices';
import { makeButton } from './makeButton';
import { makeElement } from './makeElement';
import { makeIcon } from './makeIcon';

type Banner = Readonly<ServiceBannerRecord>;

const dismissedKey = 'brimvale.bannerDismissed'; // for as long as the browser tab lives

export function isBannerDismissed(hash: string): boolean {
  try {
    return sessionStorage.getItem(dismissedKey) === hash;
  } catch {
    return false;
  }
}

function rememberBannerDismissed(hash: string): void {
  try {
    sessionStorage.setItem(dismissedKey, hash);
  } catch {
    // The message shows again.
  }
}

interface BannerHandlers {
  readonly clicked: () => void;
  readonly dismissed: () => void;
}

export function buildServiceBanner(banner: Banner, { clicked, dismissed }: BannerHandlers): HTMLElement {
  const element = makeElement(
    'div',
    { class: 'service-banner', role: 'status', testid: 'service-banner' },
    makeIcon('star'),
    makeElement('span', { class: 'sn-text', testid: 'banner-text' }, banner.text),
    bannerLink(banner, clicked),
  );
  const dismiss = (): void => {
    rememberBannerDismissed(bannerHash(banner));
    element.remove();
    dismissed();
  };
  const close = makeButton('×', dismiss, 'sn-close', 'banner-dismiss');
  close.setAttribute('aria-label', 'Hide this message');
  element.append(close);
  return element;
}

function bannerLink({ link }: Banner, clicked: () => void): HTMLAnchorElement | null {
  const href = safeBannerLink(link);
  if (!href) return null;
  const elsewhere = !href.startsWith('/') && { target: '_blank', rel: 'noopener noreferrer' };
  const anchor = makeElement('a', { class: 'sn-link', testid: 'banner-link', href, ...elsewhere }, 'Open');
  anchor.addEventListener('click', clicked);
  return anchor;
}

/** A strip that tells why something can't be played: `bad` for a ban, `warn` for a pause. */
export function serviceNotice(text: string, testId: string, tone: 'warn' | 'bad' = 'warn'): HTMLElement {
  return makeElement(
    'div',
    { class: `service-notice ${tone}`, role: 'status', testid: testId },
    makeIcon(tone === 'bad' ? 'lockSimple' : 'hourglassHigh', 'ic ic-sm'),
    makeElement('span', {}, text),
  );
}
