import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { buttonRow, panelScreen, softLine } from '#elements/panelScreen';
import { withIcon } from '#elements/widgets';
import { track } from '#net/usageEvents';
import { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { usernameField } from './formFields';
import { readUsername } from './readFields';

let reported = false; // once a page

/** Stands before the game while the operators want another name for the player. */
export function showRenameWall(accounts: AccountScreens, done: () => void): void {
  const { host } = accounts;
  if (!reported) track('rename_forced', { done: false });
  reported = true;
  const form = new AccountForm();
  const save = (): void => {
    const name = readUsername(form, 'rename-wall-input');
    if (name === null) return;
    if (name.toLowerCase() === host.actions.getMe()?.username.toLowerCase()) {
      form.refuse('Choose a different name.', 'rename-wall-input');
      return;
    }
    void form.send(
      () => host.actions.rename(name),
      () => {
        track('rename_forced', { done: true });
        done();
      },
      (error) => form.refuseFor(error, 'Could not change your name.'),
    );
  };
  const field = usernameField('rename-wall-input', 'rename-wall-limit');
  const signOut = makeButton(
    'Sign out',
    () => accounts.signOut(() => host.main()),
    'btn btn-ghost',
    'rename-wall-signout',
  );
  host.show(
    panelScreen(
      'rename-wall',
      'Choose a new name',
      softLine(
        'Our team asked you to change your username. Pick a new one to keep playing; it does not use up your free rename.',
      ),
      form.draw(
        { errorId: 'rename-wall-error', submit: save },
        form.field({ ...field, attributes: { ...field.attributes, placeholder: 'New username' } }),
        makeElement('div', { class: 'menu-buttons' }, form.submitButton('rename-wall-submit', 'Save')),
      ),
      buttonRow(withIcon(signOut, 'signOut')),
    ),
  );
  form.focus();
}
