import { takeFocus } from '#elements/coverPage';
import { makeButton } from '#elements/makeButton';
import { ApiError } from '#net/ApiError';
import type { AccountScreens } from './AccountScreens';

interface WayOn {
  readonly signedIn: () => void;
  readonly back?: () => void;
  readonly testId: string;
}

/** When the server refused a new address because the sign-in is too long ago, the form's button leads to a fresh one. */
export function offerSignIn(
  accounts: AccountScreens,
  error: unknown,
  submit: HTMLButtonElement,
  { signedIn, back, testId }: WayOn,
): void {
  if (!(error instanceof ApiError && error.code === 'reauth-required')) return;
  const signInAgain = (): void => {
    accounts.host.actions.logout();
    accounts.signInFor({ from: 'reauth' }, signedIn, back);
  };
  const button = makeButton('Sign in again', signInAgain, submit.className, testId);
  const hadFocus = document.activeElement === submit;
  submit.replaceWith(button);
  if (hadFocus) takeFocus(button);
}
