import { expect, it } from 'vitest';
import type { ContextPolicy } from '#view/graphicsDiagnostics';
import {
  type ContextWishes,
  chooseContextPolicy,
  classifyGpu,
  frameMsBucket,
  gpuClassOverride,
  megapixelBucket,
  renderBudgetScale,
  resolutionScale,
} from './renderBudget';

it.each([
  ['ANGLE (Google, Vulkan 1.3.0 (SwiftShader Device (Subzero)), SwiftShader driver)', 'software'],
  ['Mesa/X.org, llvmpipe (LLVM 15.0.7, 256 bits)', 'software'],
  ['Adreno (TM) 740', 'mobile'],
  ['Mali-G78', 'mobile'],
  ['ANGLE (Intel, Intel(R) UHD Graphics 620 Direct3D11)', 'integrated'],
  ['ANGLE (Intel, Intel(R) Arc(TM) A770 Graphics Direct3D11)', 'discrete'],
  ['ANGLE (AMD, AMD Radeon(TM) Graphics Direct3D11)', 'integrated'],
  ['AMD Radeon Vega 8 Graphics', 'integrated'],
  ['AMD Radeon(TM) R5 Graphics', 'integrated'],
  ['AMD Radeon 780M', 'integrated'],
  ['AMD Radeon RX 6800 XT', 'discrete'],
  ['ANGLE (NVIDIA, NVIDIA GeForce RTX 3060 Direct3D11)', 'discrete'],
  ['ANGLE (Apple, ANGLE Metal Renderer: Apple M1, Unspecified Version)', 'unknown'],
  ['', 'unknown'],
])('%s is %s', (name, expected) => {
  expect(classifyGpu(name, false)).toBe(expected);
});

it('tells an Apple phone from an Apple computer by more than the name', () => {
  expect(classifyGpu('Apple GPU', true)).toBe('mobile');
  expect(classifyGpu('Apple GPU', false)).toBe('unknown');
});

it('believes a class in the address only while debugging', () => {
  expect(gpuClassOverride(new URLSearchParams('debug&gpu=integrated'))).toBe('integrated');
  expect(gpuClassOverride(new URLSearchParams('debug&gpu=fast'))).toBeNull();
  expect(gpuClassOverride(new URLSearchParams('gpu=integrated'))).toBeNull();
});

it('fits the picture of a weak device into its budget', () => {
  const software = renderBudgetScale('software', 1920, 1080);
  expect(software).toBeCloseTo(0.538, 3);
  expect(renderBudgetScale('software', 640, 360)).toBe(1);
  expect(renderBudgetScale('discrete', 7680, 4320)).toBe(1);
  expect(renderBudgetScale('integrated', 0, 1080)).toBe(1);

  expect(resolutionScale('auto', software)).toEqual({ scale: software, dynamic: true });
  expect(resolutionScale('sharp', software)).toEqual({ scale: 1, dynamic: false });
  expect(resolutionScale('balanced', 1)).toEqual({ scale: 0.75, dynamic: true });
  expect(resolutionScale('fast', 1)).toEqual({ scale: 0.5, dynamic: false });
});

const strong: ContextWishes = {
  gpuClass: 'discrete',
  pixelRatio: 1,
  loadScale: 1,
  query: new URLSearchParams(),
  android: false,
};

it.each<[Partial<ContextWishes>, Partial<ContextPolicy>]>([
  [
    { gpuClass: 'software', loadScale: 0.5 },
    { antialias: false, aaReason: 'budget' },
  ],
  [{ gpuClass: 'integrated' }, { antialias: true, lowLatency: false, latencyReason: 'gpu-class' }],
  [{ pixelRatio: 1.25 }, { antialias: true, lowLatency: true, latencyReason: 'default' }],
  [{ pixelRatio: 2 }, { antialias: false, aaReason: 'dpr' }],
  [
    { gpuClass: 'mobile', android: true },
    { lowLatency: false, latencyReason: 'android' },
  ],
  [
    { gpuClass: 'integrated', query: new URLSearchParams('lowlatency=1') },
    { lowLatency: true, latencyReason: 'url' },
  ],
  [{ query: new URLSearchParams('lowlatency=0') }, { lowLatency: false, latencyReason: 'url' }],
  [{ query: new URLSearchParams('lowlatency=yes') }, { lowLatency: true, latencyReason: 'default' }],
])('%o: the drawing context gets %o', (wishes, policy) => {
  expect(chooseContextPolicy({ ...strong, ...wishes })).toMatchObject(policy);
});

it('reports ranges, each without its upper end', () => {
  expect([null, Number.NaN, 9.9, 10, 17.5, 49, 50].map(frameMsBucket)).toEqual([
    'none',
    'none',
    '<10',
    '10-17',
    '17-25',
    '34-50',
    '50+',
  ]);
  expect([0, 1e6, 2e6, 4e6].map(megapixelBucket)).toEqual(['<1', '1-2', '2-4', '4+']);
});
