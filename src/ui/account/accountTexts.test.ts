import { expect, it } from 'vitest';
import { providerNames } from '#elements/providerNames';
import { maskEmail } from './emailNotices';
import { emailStatus } from './emailPanel';
import { usernameHint } from './formFields';
import { formatLongDate, renamePolicy } from './renamePolicy';

it.each([
  ['anna@example.com', 'a•••@example.com'],
  ['@example.com', '•••@example.com'],
  ['"a@b"@example.com', '"•••@example.com'],
  ['anna', 'a•••'],
])('shows %s as %s', (address, masked) => {
  expect(maskEmail(address)).toBe(masked);
});

it.each([
  [['google', 'x'], 'Google and X'],
  [['constructor'], 'constructor'],
  [[], 'Google'],
  [undefined, 'Google'],
])('names the providers %j %s', (ids, named) => {
  expect(providerNames(ids)).toBe(named);
});

it('counts a name without the spaces around it', () => {
  expect(usernameHint(`  ${'a'.repeat(16)} `).over).toBe(false);
  expect(usernameHint('a'.repeat(17))).toEqual({ text: 'Too long: 17 of 16 characters.', over: true });
});

const now = Date.UTC(2026, 9, 17, 12);

it.each([
  [{}, true, 'First change is free. After that, once every 30 days.'],
  [{ renames: 1, nextRenameAt: now - 1 }, true, 'You can change your name once every 30 days.'],
  [{ renames: 1, nextRenameAt: now + 1 }, false, `You can change your name again on ${formatLongDate(now)}.`],
])('lets a player with %j rename: %s', (me, allowed, text) => {
  expect(renamePolicy(me, now)).toEqual({ allowed, text });
});

it('calls an address confirmed only while no other one waits', () => {
  const email = 'a@example.com';
  expect(emailStatus({ email })?.text).toBe('Confirmed');
  expect(emailStatus({ email, pendingEmail: 'b@example.com' })?.text).toBe('Not confirmed');
  expect(emailStatus({ email: null })).toBeNull();
});
