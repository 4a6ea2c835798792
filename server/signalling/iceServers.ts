/**
 * How two devices find a way to each other: STUN servers tell them their public address, TURN servers relay for those
 * behind strict networks.
 *
 * A TURN server that shares a secret with us admits whoever shows a name with an expiry in it, signed with that secret.
 * Without the secret it is left out: browsers would refuse the whole list, and no match come about.
 */

import { createHmac } from 'node:crypto';
import type { IceServer } from '#wire/signalling';
import type { ServerSettings } from '../settings';
import type { World } from '../World';

const validForS = 12 * 60 * 60; // friends may play a whole evening on one connection

type IceSettings = Pick<ServerSettings, 'iceServers' | 'turnSecret'>;

const isRelay = (url: string): boolean => url.startsWith('turn');

/** The relays that are left out. One with a name and a credential of its own stays. */
export function closedRelays({ iceServers, turnSecret }: IceSettings): string[] {
  if (turnSecret) return [];
  const closed = iceServers.filter(({ username, credential }) => !username || !credential);
  return closed.flatMap(({ urls }) => urls).filter(isRelay);
}

export function iceServersFor({ iceServers, turnSecret }: IceSettings, world: World): IceServer[] {
  return iceServers.flatMap((server) => {
    const closed = closedRelays({ iceServers: [server], turnSecret });
    const urls = [server.urls].flat().filter((url) => !closed.includes(url));
    if (urls.length === 0) return [];
    if (!turnSecret || !urls.some(isRelay)) return { ...server, urls };
    const username = `${Math.floor(world.now() / 1000) + validForS}:${world.randomBytes(6).toString('hex')}`;
    const credential = createHmac('sha1', turnSecret).update(username).digest('base64');
    return { urls, username, credential };
  });
}
