import { expect, it } from 'vitest';
import { type AppLink, AppLinkGate, appLinkRoute, parseAppLink } from './appLinks';
import { routeLink } from './shellLinks';

const site = 'https://kestrova.example';
const token = 'x'.repeat(512);

it.each<[string, Partial<AppLink> | null, string]>([
  ['kestrova://join/abc234', { join: 'ABC234', via: 'scheme' }, 'join'],
  ['Kestrova:?join=abc234', { join: 'ABC234' }, 'join'],
  ['kestrova://join/ABCO12', { join: null }, 'home'],
  ['kestrova://join/%E0%A4%A', { join: null }, 'home'],
  ['kestrova://confirm/one%20two/three', { confirm: 'one two' }, 'confirm'],
  ['kestrova://confirm/path?confirm=query', { confirm: 'query' }, 'confirm'],
  ['kestrova://privacy', { privacy: true }, 'privacy'],
  [`${site}/?reset=${token}&join=ABC234`, { reset: token, join: 'ABC234', via: 'https' }, 'reset'],
  [`${site}/?confirm=${token}x`, { confirm: null }, 'home'],
  ['https://www.kestrova.example/?confirm=t1', { confirm: 't1' }, 'confirm'],
  [`${site}/privacy.html?confirm=t1`, { confirm: null }, 'home'],
  ['http://kestrova.example/?confirm=t1', null, ''],
  ['https://elsewhere.example/?confirm=t1', null, ''],
])('%s', (url, fields, route) => {
  const link = parseAppLink(url, site);
  if (fields === null) expect(link).toBeNull();
  else expect(link).toMatchObject(fields);
  expect(link ? appLinkRoute(link) : '').toBe(route);
});

it('lets a link through once, keeps the launch link out after a reload, and stores no token', () => {
  const stored: string[] = [];
  let now = 0;
  const seen = { read: () => stored.at(-1) ?? null, write: (mark: string) => void stored.push(mark) };
  const reset = 'kestrova://reset/secret-token';
  const openPage = () => new AppLinkGate(site, seen, () => now);

  const first = openPage();
  expect(first.accept(reset, true)?.reset).toBe('secret-token');
  now = 1999;
  expect(first.accept(reset, false)).toBeNull();
  now = 2000;
  expect(first.accept(reset, false)).not.toBeNull();
  expect(stored.join()).not.toContain('secret');

  const reloaded = openPage();
  expect(reloaded.accept(reset, true)).toBeNull();
  expect(reloaded.accept(reset, false)).not.toBeNull();
});

const page = 'https://localhost/index.html';

it.each([
  ['#rules', false, { kind: 'stay' }],
  [' JavaScript:void 0', false, { kind: 'stay' }],
  ['/?join=ABC234', false, { kind: 'stay' }],
  ['/?join=ABC234', true, { kind: 'browser', url: `${site}/?join=ABC234` }],
  ['/privacy.html#data', false, { kind: 'browser', url: `${site}/privacy.html#data` }],
  ['https://elsewhere.example/a', false, { kind: 'browser', url: 'https://elsewhere.example/a' }],
  ['mailto:help@kestrova.example', false, { kind: 'system', url: 'mailto:help@kestrova.example' }],
  ['blob:https://localhost/1', false, { kind: 'stay' }],
])('a link to %s in the app (new window: %s)', (href, newWindow, route) => {
  expect(routeLink(href, page, site, newWindow)).toEqual(route);
});
