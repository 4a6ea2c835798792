import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { backButton, buttonRow, mainButton, panelScreen, softLine } from '#elements/panelScreen';
import { friendMatchNote, guestMatchNote } from '#ui/online/pairing';
import { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { googleBlock } from './googleSignIn';
import { newAccountFields, newAccountRequest, signUpsOffNote } from './newAccount';

/** One stay on the screen that a friend's link opens. */
export interface InviteVisit {
  readonly code: string; // of the friend's room
  readonly form: AccountForm;
}

export function newInvite(code: string): InviteVisit {
  return { code, form: new AccountForm() };
}

/** Two ways into a friend's room: at once as a guest, or with a new account that earns XP there. */
export function drawInvite(accounts: AccountScreens, visit: InviteVisit): HTMLElement {
  const { code, form } = visit;
  const { host } = accounts;
  const join = (): void => host.actions.online({ kind: 'join', code });
  const joinAsGuest = (): void => host.actions.online({ kind: 'join', code, guest: true });
  const screen = panelScreen(
    'invite-signup',
    "You're invited to a match",
    makeElement(
      'div',
      { class: 'invite-ways' },
      makeElement(
        'section',
        { class: 'invite-guest' },
        mainButton('Join as guest', joinAsGuest, 'invite-guest', 'lightning'),
        note('casual-note', guestMatchNote),
      ),
      makeElement(
        'section',
        { class: 'invite-account' },
        makeElement('h3', { class: 'invite-or', testid: 'invite-earn' }, 'Sign in to earn XP'),
        softLine('Make a free account in a few seconds and go straight into the game.'),
        note('friendly-note', friendMatchNote),
        googleBlock(accounts, form, join, true),
        accountForm(accounts, visit, join),
      ),
    ),
    buttonRow(backButton('invite-back', () => host.main())),
  );
  screen.classList.add('wide');
  return screen;
}

const note = (testId: string, text: string): HTMLElement =>
  makeElement('p', { class: 'friendly-note', testid: testId }, text);

function accountForm(
  accounts: AccountScreens,
  { code, form }: InviteVisit,
  join: () => void,
): HTMLFormElement {
  const { host } = accounts;
  const signIn = makeButton(
    'I already have an account',
    () => accounts.signIn(join, () => accounts.invite(code)),
    'btn btn-ghost btn-small',
    'invite-signin',
  );
  const create = (): void => {
    const register = newAccountRequest(accounts, form, 'invite');
    if (register) void form.send(register, join);
  };
  const plan = { errorId: 'invite-error', submit: create };
  if (accounts.signUpsOff) return form.draw(plan, signUpsOffNote(), makeElement('div', {}, signIn));

  return form.draw(
    plan,
    ...newAccountFields(accounts, form, 'invite'),
    host.signupCountry(
      'invite',
      () => accounts.refreshInvite(),
      'You can change it in Settings and your name in your account later.',
    ),
    makeElement(
      'div',
      { class: 'menu-buttons' },
      form.submitButton('invite-submit', 'Create account and join', { icon: 'sword' }),
      signIn,
    ),
  );
}
