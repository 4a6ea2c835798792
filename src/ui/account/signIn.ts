import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { backButton, buttonRow, mainButton, panelScreen, slimScreen, softLine } from '#elements/panelScreen';
import { ApiError } from '#net/ApiError';
import { track } from '#net/usageEvents';
import { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { appleBlock } from './appleSignIn';
import { loginField, passwordField } from './formFields';
import { googleBlock } from './googleSignIn';
import { newAccountFields, newAccountRequest, signUpsOffNote } from './newAccount';

/** The account that the player is asked to sign in to. */
export interface KnownAccount {
  readonly username: string;
  readonly email: string;
}

/** One stay on the sign-in screen, however often the screen is drawn. */
export interface SignInVisit {
  readonly done: () => void; // where a signed-in player goes
  readonly back: () => void;
  readonly form: AccountForm;
  readonly known?: KnownAccount;
  registering: boolean;
  news: boolean;
}

export function newSignIn(done: () => void, back: () => void, known?: KnownAccount): SignInVisit {
  return { done, back, form: new AccountForm(), known, registering: false, news: false };
}

/** Signing in, or making an account: one form that turns from one into the other. */
export function drawSignIn(accounts: AccountScreens, visit: SignInVisit): HTMLElement {
  const { form, done, back } = visit;
  const drawBody = (): HTMLFormElement =>
    (visit.registering ? registerForm : loginForm)(accounts, visit, flip);
  const titleOf = (): string => (visit.registering ? 'Create account' : 'Sign in');
  const flip = (): void => {
    visit.registering = !visit.registering;
    form.forgive();
    title.textContent = titleOf();
    const next = drawBody();
    body.replaceWith(next);
    body = next;
    form.focus();
  };
  if (accounts.signUpsOff) visit.registering = false;
  let body = drawBody();
  const me = accounts.host.actions.getMe();
  const screen = panelScreen(
    'auth-menu',
    titleOf(),
    softLine(
      me
        ? `Sign in as ${me.username} once more. Until then you stay signed in.`
        : 'Play ranked and with friends, climb the leaderboard, earn XP and looks.',
    ),
    appleBlock(form),
    googleBlock(accounts, form, done),
    body,
    buttonRow(backButton('auth-back', back)),
  );
  const title = screen.querySelector('h2') ?? screen;
  title.setAttribute('data-testid', 'auth-title');
  return screen;
}

function loginForm(accounts: AccountScreens, visit: SignInVisit, flip: () => void): HTMLFormElement {
  const { form, done, back, known } = visit;
  const send = (): void => {
    const username = form.text('auth-username').trim();
    const password = form.text('auth-password');
    signInBy(accounts, visit, () => accounts.host.actions.login(username, password));
  };
  const forgot = (): void => {
    const typed = form.text('auth-username').trim();
    const address = typed.includes('@') ? typed : known?.email;
    accounts.forgot(address, () => accounts.signIn(done, back, known));
  };
  return form.draw(
    { errorId: 'auth-error', submit: send },
    form.field(loginField('auth-username'), known?.username),
    form.field(passwordField('auth-password', 'current-password')),
    makeElement(
      'div',
      { class: 'menu-buttons' },
      form.submitButton('auth-submit', 'Sign in', { waiting: 'Signing in…' }),
      accounts.signUpsOff
        ? signUpsOffNote()
        : makeButton('Create an account', flip, 'btn btn-ghost btn-small', 'auth-toggle'),
      accounts.emailAuth && makeButton('Forgot password?', forgot, 'btn-text', 'auth-forgot'),
    ),
  );
}

function registerForm(accounts: AccountScreens, visit: SignInVisit, flip: () => void): HTMLFormElement {
  const { form } = visit;
  const send = (): void => {
    const register = newAccountRequest(accounts, form, 'auth', accounts.emailAuth && visit.news);
    if (register) signInBy(accounts, visit, register);
  };
  return form.draw(
    { errorId: 'auth-error', submit: send },
    ...newAccountFields(accounts, form, 'auth'),
    accounts.emailAuth &&
      newsBox('auth-news', visit.news, ({ checked }) => {
        visit.news = checked;
      }),
    accounts.host.signupCountry('signup', () => accounts.refreshSignIn()),
    makeElement(
      'div',
      { class: 'menu-buttons' },
      form.submitButton('auth-submit', 'Create account', { waiting: 'Creating…' }),
      makeButton('I already have an account', flip, 'btn btn-ghost btn-small', 'auth-toggle'),
    ),
  );
}

function signInBy(accounts: AccountScreens, { form, done }: SignInVisit, request: () => Promise<void>): void {
  void form.send(
    request,
    () => {
      form.clear('auth-password');
      afterSignIn(accounts, () => accounts.goOn(done));
    },
    (error) => {
      if (error instanceof ApiError && error.code === 'banned') track('ban_shown', { kind: 'full' });
      form.refuseFor(error);
    },
  );
}

/** Whoever marked the account for deletion learns first that signing in has called it off. */
export function afterSignIn({ host }: AccountScreens, next: () => void): void {
  if (!host.actions.takeDeletionCancelled()) {
    next();
    return;
  }
  host.show(
    slimScreen(
      'deletion-cancelled',
      'Welcome back',
      makeElement('p', {}, 'Your deletion was cancelled because you signed in.'),
      buttonRow(mainButton('Continue', next, 'deletion-cancelled-ok')),
    ),
  );
}

export function newsBox(
  testId: string,
  ticked: boolean,
  onChange: (box: HTMLInputElement) => void,
): HTMLElement {
  const box = makeElement('input', { type: 'checkbox', testid: testId });
  box.checked = ticked;
  box.addEventListener('change', () => onChange(box));
  return makeElement('label', { class: 'toggle news-toggle' }, box, 'Send me Kestrova news (rarely)');
}
