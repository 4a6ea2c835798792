import { siteLink } from '#device/platform';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { withIcon } from '#elements/widgets';
import type { OnlineScreens } from './OnlineScreens';

const ownMachine = /^http:\/\/(localhost|127[\d.]+|\[::1\])(:\d+)?/; // opens nothing on the friend's device

/** Copies the link into a room. Where the browser lets nobody copy, the link is shown, selected. */
export function copyInvite(online: OnlineScreens, code: string): HTMLButtonElement {
  const shown = makeElement('p', { class: 'invite-link', testid: 'invite-link' });
  const copy = async (): Promise<void> => {
    const home = online.host.actions.serviceConfig()?.homeUrl;
    const own = siteLink(`?join=${code}`);
    const link = home ? own.replace(ownMachine, home) : own;
    try {
      await navigator.clipboard.writeText(link);
    } catch {
      shown.textContent = link;
      button.after(shown);
      getSelection()?.selectAllChildren(shown);
      const isCopied = document.execCommand('copy'); // all that a page at a plain http address can do
      (isCopied ? shown : button).remove();
      if (!isCopied) return;
    }
    button.textContent = 'Copied!';
    withIcon(button, 'check');
  };
  const button = withIcon(
    makeButton('Copy invite link', () => void copy(), 'btn btn-small', 'copy-invite'),
    'copy',
  );
  return button;
}
