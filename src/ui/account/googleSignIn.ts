import { isAndroid, isNative } from '#device/platform';
import { PlatformError, SignInCancelled } from '#device/shellErrors';
import { nativeGoogleSignIn } from '#device/shellSignIn';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { backButton, buttonRow, panelScreen, softLine } from '#elements/panelScreen';
import type { GoogleNewcomer } from '#net/ApiClient';
import { exposeFlag, flagValue } from '#net/FlagsClient';
import { nativeSignInEvent } from '#net/productAnalytics';
import { AccountForm } from './AccountForm';
import type { AccountScreens } from './AccountScreens';
import { usernameField } from './formFields';
import { renderGoogleButton } from './googleScript';
import { messageOf } from './messageOf';
import { signUpsOffNote } from './newAccount';
import { readUsername } from './readFields';

const place = 'google'; // where the form tells what went wrong here

/**
 * Signing in with Google, above the form of a screen; null where it isn't offered. With `quick` a player who is new
 * gets an account at once, under a proposed name.
 */
export function googleBlock(
  accounts: AccountScreens,
  form: AccountForm,
  done: () => void,
  quick = false,
): HTMLElement | null {
  const config = accounts.host.actions.serviceConfig();
  const clientId = config?.googleClientId;
  if (!clientId || config.disabled.google) return null;
  if (isNative && !(isAndroid() && flagValue('auth.google_native'))) return null;

  const takeCredential = (credential: string): void => {
    if (form.isShown) exchange(accounts, form, credential, done, quick);
  };
  const button = isNative
    ? nativeButton(form, clientId, takeCredential)
    : webButton(clientId, takeCredential);
  const block = makeElement(
    'div',
    { class: 'google-signin', testid: 'google-signin' },
    button,
    makeElement('p', { class: 'muted auth-or' }, 'or'),
  );
  form.addPlace(place, block, 'google-error');
  return block;
}

function webButton(clientId: string, takeCredential: (credential: string) => void): HTMLElement {
  const container = makeElement('div', { class: 'google-button' });
  void renderGoogleButton(container, clientId, takeCredential).then((isOffered) => {
    if (!isOffered) container.parentElement?.remove();
  });
  return container;
}

function nativeButton(
  form: AccountForm,
  clientId: string,
  takeCredential: (credential: string) => void,
): HTMLElement {
  exposeFlag('auth.google_native', 'auth');
  const open = async (): Promise<void> => {
    form.forgive();
    button.disabled = true;
    nativeSignInEvent('google', null);
    try {
      const credential = await nativeGoogleSignIn(clientId);
      nativeSignInEvent('google', 'ok');
      takeCredential(credential);
    } catch (error) {
      nativeSignInEvent('google', failureName(error));
      if (!(error instanceof SignInCancelled)) {
        form.refuse(messageOf(error, 'Google sign-in did not work.'), place);
      }
    }
    button.disabled = false;
  };
  const button = makeButton(
    'Sign in with Google',
    () => void open(),
    'btn google-native-btn',
    'google-native-signin',
  );
  return button;
}

/** How a phone's own sign-in ended, for the statistics. */
export function failureName(error: unknown): string {
  if (error instanceof SignInCancelled) return 'cancelled';
  return error instanceof PlatformError ? 'not-available' : 'error';
}

/** The server knows the player by Google's word, or asks for a name first. */
function exchange(
  accounts: AccountScreens,
  form: AccountForm,
  credential: string,
  done: () => void,
  quick: boolean,
): void {
  const { actions } = accounts.host;
  void form.send(
    () => (quick ? actions.googleQuickSignUp(credential) : actions.googleSignIn(credential)),
    (answer) => {
      if (answer.kind === 'signed-in') accounts.afterSignIn(done);
      else showGoogleName(accounts, credential, answer, done);
    },
    (error) => form.refuse(messageOf(error), place),
  );
}

/** A name for a new account. Who may have forgotten an older one is asked about it first. */
function showGoogleName(
  accounts: AccountScreens,
  credential: string,
  { suggested, waiting, email }: GoogleNewcomer,
  done: () => void,
): void {
  const { host, lastSignIn } = accounts;
  const form = new AccountForm();
  const isSecond = waiting.length > 0;
  const cameFrom = lastSignIn?.done === done ? lastSignIn.back : undefined;
  const back = (): void => accounts.signIn(done, cameFrom);
  const older = (username: string): HTMLElement =>
    makeButton(
      `Sign in as ${username}`,
      () => accounts.signIn(done, draw, { username, email }),
      username === waiting[0] ? 'btn btn-primary' : 'btn',
      'google-older',
    );
  const create = (): void => {
    const username = readUsername(form, 'google-username');
    if (username === null) return;
    void form.send(
      () => host.actions.googleSignIn(credential, { username, country: host.getSettings().country }),
      ({ kind }) => {
        if (kind === 'signed-in') done();
        else form.refuse(messageOf(null));
      },
    );
  };
  const newAccount = (): HTMLElement[] => [
    ...(isSecond ? [makeElement('h3', {}, 'Or make a second account')] : []),
    softLine(
      isSecond
        ? 'It starts from zero. Pick the name other players see.'
        : 'This is the name other players see.',
    ),
    form.draw(
      { errorId: 'google-name-error', submit: create },
      form.field(usernameField('google-username', 'google-username-limit'), suggested),
      host.signupCountry('google', draw),
      makeElement(
        'div',
        { class: 'menu-buttons' },
        form.submitButton('google-name-submit', isSecond ? 'Create second account' : 'Create account', {
          waiting: 'Creating…',
          className: isSecond ? 'btn' : undefined,
        }),
      ),
    ),
  ];
  const draw = (): void => {
    host.redraw(
      panelScreen(
        'google-name-menu',
        isSecond ? 'Welcome back?' : 'Choose your name',
        isSecond && makeElement('p', {}, 'Your email was used to sign up here before. Was that you?'),
        isSecond && makeElement('div', { class: 'menu-buttons' }, ...waiting.map(older)),
        ...(accounts.signUpsOff ? [signUpsOffNote()] : newAccount()),
        buttonRow(backButton('google-name-back', back)),
      ),
    );
    if (!isSecond) form.focus(); // or a quick Enter would make the second account
  };
  draw();
}
