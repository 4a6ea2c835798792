import { expect, it } from 'vitest';
import { parseRoute, routeHash } from './routes';

const tabs = ['live', 'players', 'flags'];
const live = { tab: 'live', id: '' };

it.each([
  ['', live],
  ['#live/', live],
  ['#players', { tab: 'players', id: '' }],
  ['#players/abc/def', { tab: 'players', id: 'abc' }],
  ['#flags/store.new_layout', { tab: 'flags', id: 'store.new_layout' }],
  ['#team', live],
  ['#players/abc%2Fdef', live],
  ['#players/..', live],
  ['#players/%E0', live],
  [`#players/${'a'.repeat(65)}`, live],
])('the address %s', (hash, route) => expect(parseRoute(hash, tabs)).toEqual(route));

it('leads back to where it came from', () => {
  const route = { tab: 'players', id: 'a b:c' };
  expect(parseRoute(routeHash(route), tabs)).toEqual(route);
});
