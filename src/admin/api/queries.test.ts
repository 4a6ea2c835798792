import { expect, it } from 'vitest';
import { playersQuery, withQuery } from './queries';

it('asks for players as plainly as it can', () => {
  expect(String(playersQuery({ q: 'bob' }, 'active'))).toBe('q=bob&sort=active');
  expect(String(playersQuery({ boltsOver: 500, banned: false, google: false }, 'bolts'))).toBe(
    'q=&sort=bolts&banned=0&bolts=%3E500',
  );
});

it('leaves out what is not set', () => {
  expect(withQuery('/matches', { mode: '', voided: true, from: 0, cursor: null })).toBe(
    '/matches?voided=1&from=0',
  );
  expect(withQuery('/matches', { cursor: null })).toBe('/matches');
});
