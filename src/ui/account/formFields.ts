/** The fields that the account's forms are made of, with what password managers and soft keyboards need to know. */

import { type Attributes, makeElement } from '#elements/makeElement';
import { accountLimits } from '#wire/accountRules';

export interface FormField {
  readonly testId: string;
  readonly label: string;
  readonly attributes: Attributes;
  readonly hint?: (input: HTMLInputElement) => HTMLElement;
  readonly errorId?: string; // test id of what is said about this field, where it has one of its own
  readonly codes?: readonly string[]; // the server's refusals that are about it
}

const longestTyped = 64; // more than a name may have, so that the hint can say how much too long it is
const asTyped = { autocapitalize: 'off', spellcheck: 'false' };

/** A name for the game. Below it stands what a name may be. */
export function usernameField(testId: string, hintId: string, label = 'Username'): FormField {
  return {
    testId,
    label,
    hint: (input) => usernameCounter(input, hintId),
    codes: ['invalid-username', 'username-taken', 'rename-too-soon'],
    attributes: {
      ...asTyped,
      type: 'text',
      autocomplete: 'username',
      maxlength: longestTyped,
      placeholder: label,
    },
  };
}

/** Signing in goes by name or by address. */
export function loginField(testId: string): FormField {
  const label = 'Username or email';
  return {
    testId,
    label,
    attributes: {
      ...asTyped,
      type: 'text',
      autocomplete: 'username',
      maxlength: accountLimits.email,
      placeholder: label,
    },
  };
}

export function emailField(testId: string, label = 'Email'): FormField {
  return {
    testId,
    label,
    codes: ['invalid-email', 'email-taken'],
    attributes: {
      ...asTyped,
      type: 'email',
      inputmode: 'email',
      autocomplete: 'email',
      maxlength: accountLimits.email,
      placeholder: 'you@example.com',
    },
  };
}

export function passwordField(
  testId: string,
  kind: 'current-password' | 'new-password',
  label = 'Password',
): FormField {
  return {
    testId,
    label,
    codes: kind === 'new-password' ? ['weak-password'] : ['wrong-password'],
    attributes: {
      type: 'password',
      autocomplete: kind,
      maxlength: accountLimits.password,
      placeholder: label,
    },
  };
}

/** Tells password managers whose password is asked for. */
export function passwordOwner(username: string): HTMLElement {
  return makeElement('input', {
    type: 'text',
    autocomplete: 'username',
    value: username,
    readonly: '',
    hidden: '',
  });
}

/** What a typed name still lacks. */
export function usernameHint(name: string): { text: string; over: boolean } {
  const { length } = name.trim();
  const over = length > accountLimits.username;
  return {
    text: over
      ? `Too long: ${length} of ${accountLimits.username} characters.`
      : '3–16 letters A–Z, digits or _.',
    over,
  };
}

function usernameCounter(input: HTMLInputElement, testId: string): HTMLElement {
  const line = makeElement('p', { class: 'field-hint', testid: testId });
  const count = (): void => {
    const { text, over } = usernameHint(input.value);
    line.textContent = text;
    line.classList.toggle('error-text', over);
  };
  count();
  input.addEventListener('input', count);
  return line;
}
