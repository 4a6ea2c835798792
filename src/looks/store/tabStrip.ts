/** A row of tabs, perhaps longer than its place: the open one stays in sight, and faded ends say that there is more. */

import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { tabKeyboardNav } from '#elements/stripKeys';

const marginPx = 24; // between the open tab and the ends

interface Tab {
  readonly label: string;
  readonly testId: string;
  readonly isOpen: boolean;
  open(): void;
}

export function tabStrip(name: string, tabs: readonly Tab[], scope: HTMLElement): HTMLElement {
  const strip = makeElement(
    'div',
    { class: 'tabs looks-tabs store-chips', 'aria-label': name },
    ...tabs.map(({ label, testId, isOpen, open }) => {
      const tab = makeButton(label, open, isOpen ? 'tab looks-tab active' : 'tab looks-tab', testId);
      tab.setAttribute('role', 'tab');
      tab.setAttribute('aria-selected', String(isOpen));
      return tab;
    }),
  );
  tabKeyboardNav(strip, scope);
  const fade = (): void => fadeEnds(strip);
  strip.addEventListener('scroll', fade, { passive: true });
  // Also tells when the strip has got its first place on the page.
  new ResizeObserver(() => {
    showOpenTab(strip);
    fade();
  }).observe(strip);
  return strip;
}

export function showOpenTab(strip: HTMLElement): void {
  const open = strip.querySelector<HTMLElement>('.active');
  if (!open) return;
  const start = open.offsetLeft - strip.offsetLeft - marginPx;
  const end = start + open.offsetWidth + 2 * marginPx;
  if (start < strip.scrollLeft) strip.scrollLeft = start;
  else if (end > strip.scrollLeft + strip.clientWidth) strip.scrollLeft = end - strip.clientWidth;
}

function fadeEnds(strip: HTMLElement): void {
  const { scrollLeft, scrollWidth, clientWidth } = strip;
  strip.classList.toggle('more-start', scrollLeft > 1);
  strip.classList.toggle('more-end', scrollWidth - clientWidth - scrollLeft > 1);
}
