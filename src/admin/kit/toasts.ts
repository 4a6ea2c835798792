import { makeElement } from '#elements/makeElement';

const shownMs = 4500;
const badShownMs = 9000;

let stack: HTMLElement | null = null;

/** A notice that goes by itself. */
export function adminToast(text: string, kind: 'ok' | 'bad' | 'info' = 'ok'): void {
  if (!stack?.isConnected) {
    stack = makeElement('div', { class: 'adm-toasts', 'aria-live': 'polite' });
    document.body.append(stack);
  }
  const role = kind === 'bad' ? 'alert' : 'status';
  const toast = makeElement('div', { class: `adm-toast ${kind}`, testid: 'admin-toast', role }, text);
  stack.append(toast);
  setTimeout(() => toast.remove(), kind === 'bad' ? badShownMs : shownMs);
}
