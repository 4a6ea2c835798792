import { expect, it } from 'vitest';
import { realWorld } from '../World';
import { closedRelays, iceServersFor } from './iceServers';

it('a relay gets a name that ends in twelve hours, signed with the secret that it shares with us', () => {
  const world = { now: () => 1_800_000_000_000, randomBytes: (size: number) => Buffer.alloc(size, 11) };
  const iceServers = [{ urls: 'stun:a.example' }, { urls: ['turn:a.example', 'turns:a.example'] }];
  expect(iceServersFor({ iceServers, turnSecret: 'north' }, world)).toEqual([
    { urls: ['stun:a.example'] },
    {
      urls: ['turn:a.example', 'turns:a.example'],
      username: '1800043200:0b0b0b0b0b0b',
      credential: '0xF7lPz0qZ9SFy9HDNkLblDIjdo=',
    },
  ]);
});

it('without the secret, players do without the relays that need it: browsers would refuse the whole list', () => {
  const own = { urls: ['turn:b.example'], username: 'kestrova', credential: 'open' };
  const iceServers = [{ urls: ['stun:a.example', 'turn:a.example'] }, { urls: 'turns:a.example' }, own];
  const settings = { iceServers, turnSecret: null };
  expect(iceServersFor(settings, realWorld)).toEqual([{ urls: ['stun:a.example'] }, own]);
  expect(closedRelays(settings)).toEqual(['turn:a.example', 'turns:a.example']);
});
