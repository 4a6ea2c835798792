/**
 * The soft keyboard covers half a phone, and no browser says that it is open.
 *
 * So the visible height is watched: once it falls far below the tallest one seen at this width, the keyboard is up.
 * The menus then keep to what is visible, and the field that is typed in is scrolled into it, with the button that
 * sends the form where there is room for both.
 */

import './softKeyboard.css';
import { isEditableTarget } from '#elements/keyTargets';

const keyboardMinPx = 120;

/** For as long as the page lives. Does nothing where the main pointer is no finger. */
export function watchSoftKeyboard(page: Document = document, view: Window = window): void {
  if (!view.matchMedia('(pointer: coarse)').matches) return;
  const root = page.documentElement;
  const visible = view.visualViewport;
  let width = view.innerWidth;
  let tallest = 0;

  const revealSoon = (field: EventTarget | null): void => {
    if (isEditableTarget(field)) view.requestAnimationFrame(() => reveal(field));
  };
  const fitMenus = (): void => {
    const { offsetTop = 0, height = view.innerHeight } = visible ?? {};
    root.style.setProperty('--visible-top', `${offsetTop}px`);
    root.style.setProperty('--visible-bottom', `${Math.max(0, view.innerHeight - offsetTop - height)}px`);
  };
  const update = (): void => {
    fitMenus();
    if (view.innerWidth !== width) {
      width = view.innerWidth;
      tallest = 0;
    }
    const height = visible?.height ?? view.innerHeight;
    tallest = Math.max(tallest, height);
    const isOpen = isKeyboardOpen(tallest, height);
    root.classList.toggle('kbd-open', isOpen);
    if (isOpen) revealSoon(page.activeElement);
  };
  update();
  (visible ?? view).addEventListener('resize', update);
  visible?.addEventListener('scroll', fitMenus); // some browsers push the page up under the keyboard
  page.addEventListener('focusin', ({ target }) => {
    if (root.classList.contains('kbd-open')) revealSoon(target);
  });
}

function isKeyboardOpen(tallest: number, height: number): boolean {
  return tallest - height >= keyboardMinPx;
}

/** The field wins where both can't be seen. A screen's own last row needs no help, it stays in sight. */
function reveal(field: HTMLElement): void {
  const button = (field.closest('form') ?? field.closest('.screen'))?.querySelector('.btn-primary');
  const isBelow = button && (field.compareDocumentPosition(button) & Node.DOCUMENT_POSITION_FOLLOWING) !== 0;
  if (isBelow && !button.closest('.screen > .row:last-child')) button.scrollIntoView({ block: 'end' });
  (field.closest('.field') ?? field).scrollIntoView({ block: 'nearest' });
}
