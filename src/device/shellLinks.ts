/**
 * Links in the app. The web view shows one page, the game; anything else must open elsewhere, or the player could not
 * come back.
 */

import { readAddress } from '#wire/readAddress';
import { siteBase } from './platform';
import { withPlugins } from './shellPlugins';

type LinkRoute =
  | { kind: 'stay' }
  | { kind: 'browser'; url: string } // the app's own browser window
  | { kind: 'system'; url: string }; // mail, telephone, another app

const stay: LinkRoute = { kind: 'stay' };

/**
 * Decides where a link goes, from the first rule that fits. Empty, in-page, script and unreadable
 * addresses stay with the page. Relative ones are resolved against the page before hosts are
 * compared.
 */
export function routeLink(href: string, pageHref: string, base: string, newWindow = false): LinkRoute {
  const address = href.trim();
  if (address === '' || address.startsWith('#') || /^javascript:/i.test(address)) return stay;
  const url = readAddress(address, pageHref);
  if (!url) return stay;
  const page = new URL(pageHref);
  if (url.protocol === page.protocol && url.host === page.host) {
    if (isGamePath(url.pathname) && !newWindow) return stay;
    // The page's own host may exist only inside the app, so another page of the game is opened
    // under the site's base: "/help?a=1" becomes the base followed by "/help?a=1".
    return { kind: 'browser', url: base + url.pathname + url.search + url.hash };
  }
  if (url.protocol === 'http:' || url.protocol === 'https:') return { kind: 'browser', url: url.href };
  if (['about:', 'blob:', 'data:'].includes(url.protocol)) return stay;
  return { kind: 'system', url: url.href };
}

export function isGamePath(path: string): boolean {
  // Slashes at the end don't count: "/" becomes "" and is the game, while "/help/" becomes "/help"
  // and isn't.
  return ['', '/index.html'].includes(path.replace(/\/+$/, ''));
}

let opening: string | null = null; // by the app's browser, which may ask the page to open it

function openRouted(route: LinkRoute): void {
  if (route.kind === 'system') location.href = route.url;
  if (route.kind !== 'browser') return;
  const { url } = route;
  // Set before the browser is called, because the call may come back through window.open at once.
  opening = url;
  void withPlugins(({ browser }) => browser.open(url)).then(() => {
    // A second link may have been opened meanwhile; its mark must stay.
    if (opening === url) opening = null;
  });
}

export function interceptLinks(
  { document: doc, window: win }: { document: Document; window: Window },
  open: (route: LinkRoute) => void = openRouted,
): void {
  // Keeps the real window.open, bound to its window, before it is replaced below. Calling win.open
  // there would call the replacement again.
  const openPage = win.open.bind(win);
  const routeOf = (href: string, newWindow: boolean): LinkRoute =>
    routeLink(href, win.location.href, siteBase(), newWindow);

  doc.addEventListener(
    'click',
    (event) => {
      if (event.defaultPrevented || event.button !== 0 || !(event.target instanceof Element)) return;
      const link = event.target.closest('a[href]');
      const route =
        link && routeOf(link.getAttribute('href') ?? '', link.getAttribute('target') === '_blank');
      if (!route || route.kind === 'stay') return;
      event.preventDefault();
      open(route);
    },
    { capture: true },
  );

  win.open = (address, target, features) => {
    const href = String(address ?? '');
    // The app's browser is asking the page to open the address it was just given. It is let
    // through once; routing it again would send it back to the browser in a circle.
    if (href === opening) {
      opening = null;
      return openPage(address, target, features);
    }
    // Counts as a new window, so even the game's own address goes to the browser and doesn't stay.
    const route = routeOf(href, true);
    if (route.kind === 'stay') return openPage(address, target, features);
    open(route);
    // The page opened elsewhere, so the caller gets no window to work with.
    return null;
  };
}
