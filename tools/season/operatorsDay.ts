/*
 * Plays a day of administration against the real server, in one process. operatorsDay logs the
 * three operators in, keeps their tokens by name, then sends the calls that callsOf lists, one
 * after another and each with its operator's token. The clock belongs to the caller and is changed
 * in place, so whatever else reads it moves on too. The first refused request throws and ends the
 * day.
 */
import type { FlagBody } from '#wire/flagModel';
import { createServer } from '../../server/createServer';
import type { Services } from '../../server/services';

const operators = ['owner', 'superadmin', 'admin'] as const;

/**
 * Who asks, how, the path below /api/admin, and the body.
 */
type Call = readonly [(typeof operators)[number], 'POST' | 'PUT', string, object];

const flag: FlagBody = {
  kind: 'boolean',
  description: '',
  enabled: true,
  default: false,
  rules: [],
  rolloutBp: 0,
  serve: true,
  salt: 'season',
  owner: 'superadmin',
  expiresAt: null,
  serverOnly: false,
};
const half: FlagBody = {
  ...flag,
  rolloutBp: 5000,
  description: 'The Store shows looks on a stage of their own',
};
const newcomers: FlagBody = {
  ...flag,
  description: 'One big door for those who never played',
  rules: [{ id: 'guests', name: 'Not signed in', when: { signedIn: false }, serve: true }],
};

const hourMs = 60 * 60 * 1000;

/** Some players of the season, by their account ids. */
interface Cast {
  cheat: string;
  match: string; // that the cheat won
  loud: string;
  leaver: string;
  unlucky: string;
  helper: string;
}

/**
 * The order is the order of sending, an hour apart. The cheat's ban comes before the voided match,
 * whose reason points to it. Thirteen calls move the clock by thirteen hours.
 */
function callsOf({ cheat, match, loud, leaver, unlucky, helper }: Cast): Call[] {
  const gift = { kind: 'gift', title: 'Sorry', body: 'For the match that you lost to a program.', bolts: 50 };
  const letter = { kind: 'notice', title: 'Thank you', body: 'Your report helped us to find a fault.' };
  return [
    [
      'admin',
      'POST',
      `/players/${loud}/notes`,
      { text: 'Wrote to us twice about lost points. Was right once.' },
    ],
    ['admin', 'POST', `/players/${loud}/must-rename`, { on: true, reason: 'Reported by three players' }],
    ['admin', 'POST', `/players/${loud}/messages`, { ...letter, opId: 'letter', reason: 'Thanks' }],
    ['admin', 'POST', `/players/${leaver}/bans`, { kind: 'online', reason: 'Left too often.', days: 3 }],
    ['admin', 'POST', `/players/${cheat}/bans`, { kind: 'full', reason: 'Played with a program.', days: 30 }],
    ['superadmin', 'POST', `/players/${unlucky}/messages`, { ...gift, opId: 'gift', reason: 'Cheated' }],
    ['admin', 'PUT', `/players/${helper}/stats`, { on: true }],
    ['superadmin', 'POST', `/matches/${match}/void`, { opId: 'void', reverse: true, reason: 'See the ban' }],
    [
      'superadmin',
      'POST',
      `/players/${loud}/wallet/adjust`,
      { opId: 'refund', delta: 100, reason: 'A refund' },
    ],
    ['superadmin', 'PUT', '/config', { patch: { xp: { onlineWin: 120 } }, note: 'A week of more XP' }],
    ['superadmin', 'POST', '/flags', { key: 'store.showcase_phone', body: half, note: 'The first half' }],
    ['superadmin', 'POST', '/flags', { key: 'menu.play_now', body: newcomers }],
    ['owner', 'POST', `/players/${helper}/role`, { role: 'admin', reason: 'Helps on weekends' }],
  ];
}

/**
 * What operators do on a day, asked for as their console asks: so it also stands in the audit log. `clock` moves on by an
 * hour each time. Ends the services.
 */
export async function operatorsDay(
  services: Services,
  clock: { now: number },
  password: string,
  cast: Cast,
): Promise<void> {
  // Requests go in through inject, so no port is opened, yet they pass through the server's routes
  // like others.
  const app = await createServer(services, null);
  const call = async (method: 'POST' | 'PUT', url: string, payload: object, token = '') => {
    const headers = { authorization: `Bearer ${token}` };
    const reply = await app.inject({ method, url, payload, headers });
    // Logins come through here as well, so a wrong password stops with the server's answer and not
    // later with a missing token.
    if (reply.statusCode >= 400) throw new Error(`${method} ${url}: ${reply.body}`);
    return reply;
  };
  const tokens = new Map<string, string>();
  // All logins happen before the clock moves, so the last call uses a token that is twelve hours
  // old by that clock.
  for (const username of operators) {
    const reply = await call('POST', '/api/auth/login', { username, password });
    tokens.set(username, reply.json().token);
  }
  for (const [operator, method, path, change] of callsOf(cast)) {
    await call(method, `/api/admin${path}`, change, tokens.get(operator));
    clock.now += hourMs;
  }
  await app.close();
}
