import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';

interface Drawer {
  readonly title: string | Element;
  readonly testid: string;
  readonly body: readonly Child[];
  readonly onClose: () => void; // paints the page without it
}

/** Stands at the right edge, beside the list that it belongs to. */
export function sideDrawer({ title, testid, body, onClose }: Drawer): HTMLElement {
  const close = makeButton('✕', onClose, 'adm-btn adm-btn-small', `${testid}-close`);
  close.setAttribute('aria-label', 'Close');
  const drawer = makeElement(
    'aside',
    { class: 'adm-drawer', testid, role: 'dialog' },
    makeElement('header', { class: 'adm-drawer-head' }, makeElement('h2', {}, title), close),
    makeElement('div', { class: 'adm-drawer-body', testid: `${testid}-body` }, ...body),
  );
  drawer.addEventListener('keydown', (event) => {
    if (event.key === 'Escape') onClose();
  });
  return drawer;
}
