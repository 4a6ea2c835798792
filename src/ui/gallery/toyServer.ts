/**
 * Just enough of a server to try the account's screens by hand. It refuses the password "wrong", the name "taken"
 * and the end of the news, wants proof for the address "new@example.com", takes "Somebody" for another player, doesn't
 * know the Google credential "stranger", nor "forgetful", whose address another account has given, and holds its answers
 * back from the window's event `hold` to `release`. The console tells what it is asked.
 */

import { isRecord } from '#core/maths/canonicalJson';
import type { AccountUser } from '#wire/account';
import type { InboxMessage } from '#wire/inbox';

export const samplePlayer: AccountUser = {
  id: 'me',
  username: 'Marguerite_2nd',
  country: 'BR',
  role: 'player',
  stats: {
    rating: 1284,
    online: { wins: 2, losses: 1 },
    friend: { wins: 12, losses: 9 },
    single: { played: 40 },
  },
  level: 50,
  resets: 1,
  xp: 71_300,
  looks: { owned: [], equipped: {} },
  email: 'marguerite@example.com',
  emailConfirmed: true,
  hasPassword: true,
  newsOptIn: false,
  renames: 1,
  nextRenameAt: null,
};

const hour = 3_600_000;

export const sampleMessages: readonly InboxMessage[] = [
  {
    id: 1,
    kind: 'gift',
    title: 'Thank you for the bug report',
    body: 'The net no longer eats serves. Enjoy!',
    bolts: 1500,
    looks: ['paddle-ember'],
    createdAt: 1,
    seenAt: null,
  },
  {
    id: 2,
    kind: 'warning',
    title: '',
    body: 'Please leave the game only when it is over.',
    bolts: 0,
    looks: [],
    createdAt: 2,
    seenAt: null,
  },
];

const names = ['Ayu_Lestari', 'Bartholomew_1999', 'Marguerite_2nd', 'xX_spin_Xx', 'Jun', 'Oksana', 'Piet_H'];

const players = names.map((username, at) => ({
  id: username === samplePlayer.username ? 'me' : username,
  username,
  country: ['ID', 'GB', 'BR', 'US', 'JP', 'UA', 'NL'][at] ?? 'RO',
  level: 60 - at * 7,
  resets: at === 0 ? 3 : 0,
  stats: { rating: 1710 - at * 95, online: { wins: 120 - at * 15, losses: 40 + at } },
}));

let released: Promise<void> = Promise.resolve();
addEventListener('hold', () => {
  released = new Promise((resolve) => addEventListener('release', () => resolve(), { once: true }));
});

/** In place of `fetch`. */
export async function toyServer(input: RequestInfo | URL, init?: RequestInit): Promise<Response> {
  const path = new URL(String(input), location.href).pathname;
  const sent: unknown = typeof init?.body === 'string' ? JSON.parse(init.body) : {};
  console.info(init?.method, path, JSON.stringify(sent));
  await released;
  return answer(path, isRecord(sent) ? sent : {});
}

function answer(path: string, sent: Readonly<Record<string, unknown>>): Response {
  const { username, email, password, current, optIn } = sent;
  if (password === 'wrong' || current === 'wrong') {
    return refuse('wrong-password', 'Wrong username or password.');
  }
  if (username === 'taken') return refuse('username-taken', 'That name is taken.');
  if (optIn === false) return refuse('busy', 'Try again later.');
  if (email === 'new@example.com' && path.endsWith('/email') && !password) {
    return refuse('reauth-required', 'For your safety, sign in again to change your email.');
  }
  if (path.endsWith('/leaderboard')) return Response.json({ players });
  if (path.endsWith('/resend') || path.endsWith('/forgot')) return new Response(null, { status: 204 });
  if (sent.credential === 'stranger' && !username) return Response.json({ suggested: 'Stranger_7' });
  if (sent.credential === 'forgetful' && !username) {
    return Response.json({ suggested: 'Stranger_7', waiting: ['Marguerite_2nd'], email: samplePlayer.email });
  }
  const user = {
    ...samplePlayer,
    ...(typeof username === 'string' && { username, id: username === 'Somebody' ? 'other' : 'me' }),
    ...(typeof email === 'string' && { pendingEmail: email, emailConfirmed: false }),
    ...(typeof optIn === 'boolean' && { newsOptIn: optIn }),
  };
  return Response.json({ token: 'toy', user, eraseAt: Date.now() + 30 * 24 * hour });
}

const refuse = (error: string, message: string): Response =>
  Response.json({ error, message }, { status: 403 });
