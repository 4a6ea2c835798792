/*
 * Checks which address `homeUrl` offers to other devices in the home, given made-up network cards,
 * and when it offers none. Settings come from `readSettings`, so its defaults take part in the
 * result.
 */
import type { NetworkInterfaceInfo } from 'node:os';
import { expect, test } from 'vitest';
import { homeUrl } from './homeUrl';
import { readSettings } from './settings';

/**
 * Each card also has an IPv6 address, which must not be the one chosen.
 */
const card = (address: string, internal = false): NetworkInterfaceInfo[] => [
  { address, internal, family: 'IPv4', netmask: '', mac: '', cidr: null },
  { address: 'fe80::1', internal, family: 'IPv6', netmask: '', mac: '', cidr: null, scopeid: 1 },
];
const lo = card('127.0.0.1', true);
const home = { HOST: '0.0.0.0' };

test.each([
  [
    'docker0, a tunnel and the Wi-Fi',
    { docker0: card('172.17.0.1'), tun0: card('10.8.0.2'), wlan0: card('192.168.1.20') },
    '192.168.1.20',
  ],
  [
    'the Wi-Fi after a virtual switch',
    { 'vEthernet (WSL)': card('172.20.0.1'), 'Wi-Fi': card('10.0.0.7') },
    '10.0.0.7',
  ],
  [
    'virtual machines alone',
    { virbr0: card('192.168.122.1'), 'VMware Network Adapter VMnet1': card('192.168.9.1') },
    null,
  ],
  ['a cable that leads nowhere', { eth0: card('169.254.7.7') }, null],
])('of %s, other devices of the home are told what they can open', (_, cards, address) => {
  // A null address stays null, which is then the expected result. `home` names no port, so 8080 is
  // the default.
  const url = address && `http://${address}:8080`;
  expect(homeUrl(readSettings(home), { lo, ...cards })).toBe(url);
});

// The Wi-Fi card alone would do, so it is the settings that rule an address out: no `HOST`, a
// `SITE_URL`, or a proxy in front.
test.each([{}, { ...home, SITE_URL: 'https://play.example' }, { ...home, TRUST_PROXY: 'loopback' }])(
  'a server with %j has no address for a home',
  (env) => expect(homeUrl(readSettings(env), { wlan0: card('192.168.1.20') })).toBeNull(),
);
