/** A server for tests. */

import type { AccountUser } from '#wire/account';

interface Answer {
  status?: number;
  body?: unknown; // text goes out as it is, anything else as JSON
}

/** The least that the server knows of a player. */
export const testUser = (id: string, more: Partial<AccountUser> = {}): AccountUser => ({
  id,
  username: id,
  country: 'RO',
  role: 'player',
  stats: { rating: 1000, online: { wins: 0, losses: 0 }, single: { played: 0 } },
  xp: 0,
  ...more,
});

/** Its answers wait until the test gives them; of equal requests the oldest is answered first. */
export function slowServer() {
  const waiting: { route: string; take: (answer: Answer) => void }[] = [];
  const sent: { route: string; init: RequestInit }[] = [];
  const send: typeof fetch = (url, init = {}) => {
    const route = `${init.method ?? 'GET'} ${url}`;
    sent.push({ route, init });
    return new Promise((resolve, reject) => {
      init.signal?.addEventListener('abort', () => reject(new Error('aborted')));
      const take = ({ status = 200, body = null }: Answer) => {
        const text = typeof body === 'string' ? body : JSON.stringify(body);
        resolve(new Response([204, 304].includes(status) ? null : text, { status }));
      };
      waiting.push({ route, take });
    });
  };
  const answer = (route: string, reply: Answer): void => {
    const oldest = waiting.findIndex((request) => request.route === route);
    if (oldest >= 0) waiting.splice(oldest, 1)[0].take(reply);
  };
  return { send, sent, answer };
}
