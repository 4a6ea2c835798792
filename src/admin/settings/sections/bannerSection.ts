import { adminSection, checkbox, dateTimeField, explained } from '#admin/kit/blocks';
import { formatDateTime } from '#admin/kit/times';
import { makeElement } from '#elements/makeElement';
import { buildServiceBanner } from '#elements/serviceBanner';
import type { ServiceBannerRecord } from '#wire/publicConfig';
import { activeBanner } from '#wire/serviceNotices';
import { longestBannerText } from '#wire/settingsRules';
import { field } from './field';

type Banner = Readonly<ServiceBannerRecord>;

const newBanner: Banner = { text: '', link: null, startsAt: null, endsAt: null };

/** `change` is handed the whole banner anew, null for none. */
export function bannerSection(
  banner: Banner | null,
  preview: HTMLElement,
  change: (banner: Banner | null) => void,
): HTMLElement {
  const section = adminSection(
    'Banner (main menu)',
    checkbox('Show a banner', 'admin-banner-on', banner !== null, (isOn) => {
      const next = isOn ? newBanner : null;
      change(next);
      const rebuilt = bannerSection(next, preview, change);
      section.replaceWith(rebuilt);
      rebuilt.querySelector('input')?.focus(); // the box that was just ticked
    }),
    ...(banner ? bannerFields(banner, change) : []),
    makeElement('div', { class: 'ops-field' }, makeElement('span', {}, 'Preview'), preview),
  );
  return section;
}

function bannerFields(saved: Banner, change: (banner: Banner) => void): HTMLElement[] {
  let banner = saved;
  const edit = (changes: Partial<ServiceBannerRecord>): void => {
    banner = { ...banner, ...changes };
    change(banner);
  };
  const text = makeElement('input', {
    maxlength: longestBannerText,
    placeholder: 'Season 2 is live!',
    testid: 'admin-banner-text',
  });
  text.value = saved.text;
  text.addEventListener('input', () => edit({ text: text.value }));
  const link = makeElement('input', {
    maxlength: 300,
    placeholder: 'https://… or /path (optional)',
    autocapitalize: 'off',
    spellcheck: 'false',
    testid: 'admin-banner-link',
  });
  link.value = saved.link ?? '';
  link.addEventListener('input', () => edit({ link: link.value.trim() || null }));
  return [
    field('Text', text),
    field('Link', link),
    makeElement(
      'div',
      { class: 'adm-row' },
      dateTimeField(saved.startsAt, (time) => edit({ startsAt: time }), 'admin-banner-starts', 'From'),
      dateTimeField(saved.endsAt, (time) => edit({ endsAt: time }), 'admin-banner-ends', 'Until'),
    ),
  ];
}

/** The banner as the main menu draws it, and when that is. */
export function drawBannerPreview(preview: HTMLElement, banner: Banner | null, now: number): void {
  if (!banner?.text.trim()) {
    preview.replaceChildren('No banner.');
    return;
  }
  const dismissed = () => drawBannerPreview(preview, banner, now);
  const frame = makeElement(
    'div',
    { class: 'ops-preview-frame' },
    buildServiceBanner(banner, { clicked: () => {}, dismissed }),
  );
  frame.addEventListener('click', (event) => event.preventDefault()); // its link would leave the console
  preview.replaceChildren(explained(bannerCaption(banner, now)), frame);
}

function bannerCaption(banner: Banner, now: number): string {
  if (activeBanner(banner, now)) return 'Shows now on the main menu:';
  const { startsAt } = banner;
  return startsAt !== null && startsAt > now
    ? `Scheduled: shows from ${formatDateTime(startsAt)}:`
    : 'Ended: not shown.';
}
