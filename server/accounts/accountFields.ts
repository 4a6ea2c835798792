import { checkEmail, checkPassword, checkUsername } from '#wire/accountRules';
import type { Fields } from '../http/Fields';
import { badRequest, Refusal } from '../http/Refusal';

// What players type into forms may be any length: they read the rule, not that the request was wrong.
const longestTyped = 1000;

export function readNewName(fields: Fields, bannedWords: readonly string[]): string {
  const username = fields.text('username', longestTyped);
  const fault = checkUsername(username, bannedWords);
  if (fault) throw new Refusal(400, 'invalid-username', fault);
  return username;
}

export function readNewPassword(fields: Fields): string {
  const password = fields.text('password', longestTyped);
  const fault = checkPassword(password);
  if (fault) throw new Refusal(400, 'weak-password', fault);
  return password;
}

export function readEmail(fields: Fields): string {
  const email = fields.text('email', longestTyped).trim().toLowerCase();
  const fault = checkEmail(email);
  if (fault) throw new Refusal(400, 'invalid-email', fault);
  return email;
}

export function readCountry(fields: Fields): string {
  const country = fields.text('country', 2);
  if (!/^[A-Z]{2}$/.test(country)) throw badRequest();
  return country;
}
