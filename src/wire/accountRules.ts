/** What an account may be called and how it is guarded. Each check gives a sentence for the player, or null. */

export const accountLimits = {
  username: 16,
  email: 254,
  password: 128,
} as const;

export const shortestPassword = 8;

/** The name without spaces around it. */
export function checkUsername(name: string, bannedWords: readonly string[] = []): string | null {
  if (!/^[A-Za-z0-9_]{3,16}$/.test(name)) return 'Username must be 3–16 letters A–Z, digits or _.';
  const lowered = name.toLowerCase();
  const isBanned = bannedWords.some((word) => lowered.includes(word.toLowerCase()));
  return isBanned ? 'That name is not allowed.' : null;
}

/** The address in lower case, without spaces around it. */
export function checkEmail(address: string): string | null {
  if (address === '') return 'Enter your email.';
  const isAddress = address.length <= accountLimits.email && /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(address);
  return isAddress ? null : 'Enter a valid email address.';
}

/** The server's rule. Forms leave it to the server, and show its sentence. */
export function checkPassword(password: string): string | null {
  if (password.length < shortestPassword) return `Use at least ${shortestPassword} characters.`;
  if (password.length > accountLimits.password) return `Use at most ${accountLimits.password} characters.`;
  return null;
}

export function checkNewPassword(password: string, repeated: string): string | null {
  if (password === '') return 'Enter a new password.';
  return password === repeated ? null : 'The two passwords are different.';
}
