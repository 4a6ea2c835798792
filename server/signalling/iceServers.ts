/**
 * How two devices find a way to each other: STUN servers tell them their public address, TURN servers relay for those
 * behind strict networks.
 *
 * A TURN server that shares a secret with us admits whoever shows a name with an expiry in it, signed with that secret.
 */

import { createHmac } from 'node:crypto';
import type { IceServer } from '#wire/signalling';
import type { ServerSettings } from '../settings';
import type { World } from '../World';

const validForS = 12 * 60 * 60; // friends may play a whole evening on one connection

export function iceServersFor(
  { iceServers, turnSecret }: Pick<ServerSettings, 'iceServers' | 'turnSecret'>,
  world: World,
): IceServer[] {
  return iceServers.map((server) => {
    const urls = [server.urls].flat();
    const isRelay = urls.some((url) => url.startsWith('turn'));
    if (!isRelay || !turnSecret) return { ...server, urls };
    const username = `${Math.floor(world.now() / 1000) + validForS}:${world.randomBytes(6).toString('hex')}`;
    const credential = createHmac('sha1', turnSecret).update(username).digest('base64');
    return { urls, username, credential };
  });
}
