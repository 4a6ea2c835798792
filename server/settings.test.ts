import { expect, test } from 'vitest';
import { readSettings } from './settings';

test('the proxy in front is named by address, network or "loopback", and by nothing that only looks like one', () => {
  const read = (TRUST_PROXY: string) => readSettings({ TRUST_PROXY }).trustProxy;
  expect(read('')).toEqual([]);
  expect(read('loopback, 10.0.0.0/8,::1')).toEqual(['loopback', '10.0.0.0/8', '::1']);
  for (const unfit of ['1', 'true', 'localhost', '10.0.0.0/40', 'loopback/8', '10.0.0.1,2']) {
    expect(() => read(unfit), unfit).toThrow(/^TRUST_PROXY must be "loopback" or .* not "/);
  }
});

test('links in mails begin with the address that the server is given, else with that of the build’s settings', () => {
  const built = { KESTROVA_SITE_URL: 'https://play.example/' };
  expect(readSettings(built).siteUrl).toBe('https://play.example');
  expect(readSettings({ ...built, SITE_URL: 'https://other.example' }).siteUrl).toBe('https://other.example');
  expect(readSettings({}).siteUrl).toBe('http://localhost:8080');
});
