/**
 * A sign-in also lies in the browser's cookies, since some browsers delete what a page has stored after a week without
 * a visit. What a page writes into cookies goes as well, so the server writes these.
 *
 * Each of the two holds one half of the token, which is worth nothing alone. No script can read the first, and only one
 * route is ever sent it. The second tells the page that there is a sign-in to ask for, and the page deletes it when the
 * player signs out, also without a network. No other site's request brings them.
 */

import type { FastifyInstance, FastifyRequest } from 'fastify';
import { isRecord } from '#core/maths/canonicalJson';
import { rememberedName, returnPath } from '#wire/signInCookie';
import type { Services } from '../services';
import type { ServerSettings } from '../settings';
import { readUser } from './readUser';
import { signedOut, tokenOf, unusedSessionMs } from './Sessions';

const hiddenName = 'kestrova-sign-in';
const hiddenLength = 22; // of the token's 43 characters

export function signInCookieRoutes(app: FastifyInstance, services: Services): void {
  const { sessions, settings } = services;

  app.addHook('preSerialization', async (request, reply, answer) => {
    const token = isRecord(answer) && answer.user ? (answer.token ?? tokenOfVisit(request)) : null;
    if (typeof token === 'string') reply.header('set-cookie', cookiesOf(token, request, settings));
    return answer;
  });

  app.get(returnPath, async (request) => {
    const token = readCookie(request, hiddenName) + readCookie(request, rememberedName);
    const signedIn = await sessions.ofToken(token);
    if (!signedIn) throw signedOut();
    return { token, user: await readUser(services, signedIn.account.id) };
  });
}

/** Of a player who opens the game. Not if somebody else has signed in since, in another tab. */
function tokenOfVisit(request: FastifyRequest): string | undefined {
  const token = tokenOf(request);
  const isVisit = request.method === 'GET' && request.routeOptions.url === '/api/me';
  return isVisit && token?.endsWith(readCookie(request, rememberedName)) ? token : undefined;
}

function cookiesOf(token: string, { protocol }: FastifyRequest, { siteUrl }: ServerSettings): string[] {
  const isSecure = protocol === 'https' || siteUrl.startsWith('https:'); // not every proxy tells
  const kept = `Max-Age=${unusedSessionMs / 1000}; SameSite=Strict${isSecure ? '; Secure' : ''}`;
  return [
    `${hiddenName}=${token.slice(0, hiddenLength)}; Path=${returnPath}; HttpOnly; ${kept}`,
    `${rememberedName}=${token.slice(hiddenLength)}; Path=/; ${kept}`,
  ];
}

function readCookie({ headers }: FastifyRequest, name: string): string {
  return new RegExp(`(?:^|; )${name}=([\\w-]+)`).exec(headers.cookie ?? '')?.[1] ?? '';
}
