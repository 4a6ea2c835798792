/** What was typed, as the server takes it. Null where it breaks a rule; then the form has said so. */

import { checkEmail, checkNewPassword, checkUsername } from '#wire/accountRules';
import type { AccountForm } from './AccountForm';

export function readUsername(form: AccountForm, testId: string): string | null {
  const name = form.text(testId).trim();
  return passes(form, testId, checkUsername(name)) ? name : null;
}

export function readEmail(form: AccountForm, testId: string): string | null {
  const address = form.text(testId).trim().toLowerCase();
  return passes(form, testId, checkEmail(address)) ? address : null;
}

/** Typed twice, since nobody can read it. */
export function readNewPassword(form: AccountForm, testId: string, repeatedId: string): string | null {
  const password = form.text(testId);
  const wrong = checkNewPassword(password, form.text(repeatedId));
  return passes(form, password ? repeatedId : testId, wrong) ? password : null;
}

function passes(form: AccountForm, testId: string, wrong: string | null): boolean {
  if (wrong) form.refuse(wrong, testId);
  return wrong === null;
}
