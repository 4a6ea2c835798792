import { isIos, isNative } from '#device/platform';
import { nativeAppleSignIn } from '#device/shellSignIn';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { exposeFlag, flagValue } from '#net/FlagsClient';
import { nativeSignInEvent } from '#net/productAnalytics';
import type { AccountForm } from './AccountForm';
import { failureName } from './googleSignIn';
import { messageOf } from './messageOf';

/** For the iOS app, whose native side doesn't answer yet: pressing it says so. */
export function appleBlock(form: AccountForm): HTMLElement | null {
  if (!isNative || !isIos() || !flagValue('auth.apple_ios')) return null;
  exposeFlag('auth.apple_ios', 'auth');
  const open = async (): Promise<void> => {
    form.forgive();
    nativeSignInEvent('apple', null);
    await nativeAppleSignIn().catch((error: unknown) => {
      nativeSignInEvent('apple', failureName(error));
      form.refuse(messageOf(error, 'Sign in with Apple failed.'), 'apple');
    });
  };
  const block = makeElement(
    'div',
    { class: 'apple-signin', testid: 'apple-signin-block' },
    makeButton('Sign in with Apple', () => void open(), 'btn apple-signin-btn', 'apple-signin'),
  );
  form.addPlace('apple', block, 'apple-error');
  return block;
}
