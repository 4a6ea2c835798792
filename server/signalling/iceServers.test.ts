import { expect, it } from 'vitest';
import { iceServersFor } from './iceServers';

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
