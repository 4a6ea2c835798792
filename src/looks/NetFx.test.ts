import { MeshBasicMaterial } from 'three';
import { expect, test } from 'vitest';
import { flashAfter, NetFx } from './NetFx';

test('each effect compiles what it needs, once', () => {
  const cords = new MeshBasicMaterial();
  const tape = new MeshBasicMaterial();
  const fx = new NetFx({ cords, tape });
  const switches = () => [cords, tape].map(({ defines }) => Object.keys(defines ?? {}));
  fx.set('led-chase', 0xff0000);
  expect(switches()).toEqual([[], ['NET_LEDS']]);
  fx.set('ripple', 0xff0000);
  expect(switches()).toEqual([['NET_RIPPLE'], ['NET_RIPPLE', 'NET_FLASH']]);
  const { version } = cords;
  fx.set('ripple', 0x00ff00);
  expect(cords.version).toBe(version);
  fx.set('none', 0);
  expect(switches()).toEqual([[], []]);
});

test('a touch lights the net up, and the light fades', () => {
  const flash = { mix: 0.8, ms: 400 };
  expect([0, 0.2, 0.4, Number.POSITIVE_INFINITY].map((s) => flashAfter(s, flash))).toEqual([0.8, 0.2, 0, 0]);
});
