import { deafAtFirst } from '#elements/deafAtFirst';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { hasLevel } from '#net/accountFacts';
import { xpMeter } from '#ui/menus/xpMeter';
import type { AccountUser } from '#wire/account';
import { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';

const resetLevel = 50;
const mostResets = 100;

/** The player's level, and from level 50 on the offer to begin anew for a reset. */
export function levelPanel(accounts: AccountScreens, me: Readonly<AccountUser>): HTMLElement | null {
  if (!hasLevel(me)) return null;
  const { level = 1, resets = 0 } = me;
  const panel = makeElement('div', { class: 'level-panel', testid: 'level-panel' }, xpMeter(me));
  if (level < resetLevel) return panel;
  if (resets >= mostResets) {
    panel.append(makeElement('p', { class: 'muted' }, `You have the maximum ${mostResets} resets.`));
    return panel;
  }
  const slot = makeElement('div', { class: 'reset-slot' });
  const offer = (): void =>
    slot.replaceChildren(makeButton('Reset to level 1 (+1 reset)', ask, 'btn btn-small', 'reset-level'));
  const ask = (): void => {
    slot.replaceChildren(confirmation(accounts, offer));
  };
  offer();
  panel.append(slot);
  return panel;
}

function confirmation(accounts: AccountScreens, cancel: () => void): HTMLElement {
  const form = new AccountForm();
  const reset = (): void =>
    void form.send(
      () => accounts.host.actions.resetLevel(),
      () => accounts.profile(),
      (error) => form.refuseFor(error, 'Could not reset.'),
    );
  const element = form.draw(
    { className: 'reset-confirm', errorId: 'reset-level-error', submit: reset },
    makeElement(
      'p',
      {},
      'Your level goes back to 1 and you gain a reset. XP past level 50 carries over. Resets are capped at 100.',
    ),
    deafAtFirst(
      makeElement(
        'div',
        { class: 'row' },
        makeButton('Cancel', cancel, 'btn btn-small', 'reset-cancel'),
        form.submitButton('reset-confirm', 'Reset', { className: 'btn btn-small btn-primary' }),
      ),
    ),
  );
  element.dataset.testid = 'reset-confirm-box';
  return element;
}
