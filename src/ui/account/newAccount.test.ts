import { expect, it, vi } from 'vitest';
import { newAccountRequest } from './newAccount';

it('whoever joins a friend without being asked about news gets none', async () => {
  const register = vi.fn(async () => {});
  const host = { actions: { register }, getSettings: () => ({ country: 'GB' }) };
  const typed = new Map([
    ['invite-username', 'Ben'],
    ['invite-email', 'Ben@example.com'],
    ['invite-password', ' correct horse '],
  ]);
  const form = { text: (field: string) => typed.get(field) ?? '', refuse: () => {} };
  await newAccountRequest({ emailAuth: true, host, mailSent: () => {} }, form, 'invite')?.();
  expect(register).toHaveBeenCalledWith('Ben', 'ben@example.com', ' correct horse ', 'GB', false);
});
