import { expect, it } from 'vitest';
import { type AnalyticsClient, AnalyticsFacade } from './AnalyticsFacade';
import { filterProps, reducedAddress, scrubProps } from './analyticsPrivacy';

function recorder() {
  const calls: unknown[][] = [];
  const log =
    (name: string) =>
    (...values: unknown[]): void =>
      void calls.push([name, ...values]);
  const client: AnalyticsClient = {
    capture: log('capture'),
    register: log('register'),
    identify: log('identify'),
    reset: log('reset'),
  };
  return { calls, client };
}

it('keeps the order of what was said before the client was there', () => {
  const { calls, client } = recorder();
  const facade = new AnalyticsFacade({ origin: 'https://k.example' });
  facade.session({ sid: 's', id: 'x' });
  facade.landing('?ref=mail');
  facade.screen('main-menu');
  facade.screen('main-menu');
  facade.attach(client);
  facade.account('ann');
  facade.account(null);
  expect(calls).toEqual([
    ['register', { sid: 's' }],
    [
      'capture',
      '$pageview',
      { $current_url: 'https://k.example/?ref=mail', $pathname: '/', title: 'Kestrova' },
    ],
    [
      'capture',
      '$pageview',
      {
        $current_url: 'https://k.example/screen/main-menu',
        $pathname: '/screen/main-menu',
        title: 'Kestrova · main-menu',
      },
    ],
    ['identify', 'ann'],
    ['reset'],
    ['register', { sid: 's' }],
  ]);
});

it('sends sixty records a page, two errors among them, and nothing once stopped', () => {
  const { calls, client } = recorder();
  const facade = new AnalyticsFacade({ origin: '' });
  facade.attach(client);
  for (let index = 0; index < 4; index += 1) facade.event('client_error');
  for (let index = 0; index < 70; index += 1) facade.event('login');
  facade.session({ rank: 'Pro' });
  expect(calls.filter(([name]) => name === 'capture')).toHaveLength(60);
  expect(calls.filter(([, event]) => event === 'client_error')).toHaveLength(2);
  expect(calls.at(-1)).toEqual(['register', { rank: 'Pro' }]);
  facade.stop();
  const { length } = calls;
  facade.session({ rank: 'Pro' });
  facade.attach(client);
  expect(calls).toHaveLength(length);
});

it('lets nothing personal out', () => {
  const props = { roomCode: 'ABC', Email: 'a@b.c', client_ip: '1.2.3.4', $ip: '1', ipad: true, ship: 3 };
  expect(filterProps({ ...props, list: [1], long: 'x'.repeat(99), no: Number.NaN })).toEqual({
    ipad: true,
    ship: 3,
    long: 'x'.repeat(80),
  });
  expect(scrubProps({ $current_url: 'https://k.example/p?b=1&utm_source=mail', $set: props })).toEqual({
    $current_url: 'https://k.example/p?utm_source=mail',
    $set: { ipad: true, ship: 3 },
  });
  expect(reducedAddress('https://k.example/?join=ABC234&reset=secret#x')).toBe('https://k.example/?join=1');
});
