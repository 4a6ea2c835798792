import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { memoryStorage } from '#device/memoryStorage';
import { keepLinkConditions, loadLinkConditions } from './linkConditions';

beforeEach(() => vi.stubGlobal('sessionStorage', memoryStorage()));
afterEach(() => void vi.unstubAllGlobals());

it.each([
  ['?debug', null],
  ['?lag=100', { delayMs: 100, jitterMs: 0, loss: 0 }],
  ['?jitter=20&loss=7', { delayMs: 0, jitterMs: 20, loss: 1 }],
  ['?lag=much&loss=-1', { delayMs: 0, jitterMs: 0, loss: 0 }],
])('%s', (query, conditions) => expect(loadLinkConditions(query)).toEqual(conditions));

it('what the lobby has set holds for the visit, behind the address', () => {
  const slow = { delayMs: 80, jitterMs: 5, loss: 0.1 };
  keepLinkConditions(slow);
  expect([loadLinkConditions(''), loadLinkConditions('?lag=9')?.delayMs]).toEqual([slow, 9]);
  keepLinkConditions(null);
  expect(loadLinkConditions('')).toBeNull();
  sessionStorage.setItem('brimvale.simnet.v1', '{');
  expect(loadLinkConditions('')).toBeNull();
});
