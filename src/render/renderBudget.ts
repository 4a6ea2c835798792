/**
 * What graphics device this is, and how many pixels it may draw.
 *
 * Nothing tells a page how fast a device is. Its name tells enough to start with: a software rasteriser and a chip that
 * shares the processor's memory get a budget of pixels, all others draw at full scale until frames come too slowly.
 */
import { clientConfig } from '#clientConfig';
import {
  type ContextPolicy,
  type GpuClass,
  type GraphicsDeviceInfo,
  gpuClasses,
  type ResolutionMode,
} from '#view/graphicsDiagnostics';

const { renderBudget } = clientConfig.visuals;

type AnyContext = WebGLRenderingContext | WebGL2RenderingContext;

const softwareNames = /swiftshader|llvmpipe|softpipe|software rasterizer|microsoft basic render/i;
const mobileNames = /adreno|\bmali\b|immortalis|powervr|xclipse/i;
const radeonGraphics = /radeon(\(tm\))?\s+((vega|r\d)\s+)?\d*\s*graphics/i; // built into a processor, as the next
const radeonMobile = /radeon(\(tm\))?\s+\d{3}m\b/i;
const discreteNames = /nvidia|geforce|quadro|\b[rg]tx\b|radeon|firepro/i;

export function classifyGpu(name: string, appleMobile: boolean): GpuClass {
  if (softwareNames.test(name)) return 'software';
  if (mobileNames.test(name)) return 'mobile';
  if (/\bapple gpu\b/i.test(name)) return appleMobile ? 'mobile' : 'unknown';
  if (/\bintel\b/i.test(name)) return /\barc\b/i.test(name) ? 'discrete' : 'integrated';
  if (radeonGraphics.test(name) || radeonMobile.test(name)) return 'integrated';
  return discreteNames.test(name) ? 'discrete' : 'unknown';
}

/** `gpu=` in the address of a page opened for debugging. */
export function gpuClassOverride(query: URLSearchParams): GpuClass | null {
  if (!query.has('debug')) return null;
  return gpuClasses.find((known) => known === query.get('gpu')) ?? null;
}

export function isAndroidAgent(): boolean {
  return /android/i.test(navigator.userAgent);
}

/** Tablets may call themselves a Macintosh; only their touch screen gives them away. */
export function isAppleMobile(): boolean {
  const { userAgent, maxTouchPoints } = navigator;
  return /iPhone|iPad|iPod/.test(userAgent) || (userAgent.includes('Macintosh') && maxTouchPoints > 1);
}

/** Browsers that guard their users' privacy refuse some of these questions, and a lost context all of them. */
function ask<T>(question: () => T): T | null {
  try {
    return question();
  } catch {
    return null;
  }
}

export function readGraphicsDevice(context: AnyContext): GraphicsDeviceInfo {
  const text = (name: number): string | null =>
    ask(() => {
      const value: unknown = context.getParameter(name);
      return typeof value === 'string' && value.trim() !== '' ? value : null;
    });
  const naming = ask(() => context.getExtension('WEBGL_debug_renderer_info'));
  const realName = naming && text(naming.UNMASKED_RENDERER_WEBGL);
  return {
    gpu: realName ?? text(context.RENDERER) ?? 'Unavailable',
    unmasked: realName !== null,
    software: realName === null ? null : softwareNames.test(realName),
    antialias: ask(() => context.getContextAttributes()?.antialias) ?? null,
    vendor: text(context.VENDOR) ?? 'Unavailable',
    version: text(context.VERSION) ?? 'Unavailable',
  };
}

/** Reads the device through a context of its own, before the real one is asked for. */
export function probeGraphicsDevice(): GraphicsDeviceInfo | null {
  return ask(() => {
    const canvas = document.createElement('canvas');
    canvas.width = 1;
    canvas.height = 1;
    const hints: WebGLContextAttributes = { antialias: false };
    const context = canvas.getContext('webgl2', hints) ?? canvas.getContext('webgl', hints);
    if (!context) return null;
    const device = readGraphicsDevice(context);
    context.getExtension('WEBGL_lose_context')?.loseContext();
    return device;
  });
}

export function normalizeResolution(value: string): ResolutionMode {
  return value === 'sharp' || value === 'balanced' || value === 'fast' ? value : 'auto';
}

/** The share of the full resolution that the device can afford, along each axis. */
export function renderBudgetScale(gpuClass: GpuClass, widthPx: number, heightPx: number): number {
  const budgets: Partial<Record<GpuClass, number>> = renderBudget.budgetMp;
  const megapixels = budgets[gpuClass];
  const pixels = widthPx * heightPx;
  if (megapixels === undefined || pixels <= 0) return 1;
  return Math.min(1, Math.sqrt((megapixels * 1e6) / pixels));
}

export function resolutionScale(mode: ResolutionMode, budget: number): { scale: number; dynamic: boolean } {
  switch (mode) {
    case 'sharp':
      return { scale: 1, dynamic: false };
    case 'balanced':
      return { scale: Math.min(budget, renderBudget.balanced), dynamic: true };
    case 'fast':
      return { scale: Math.min(budget, renderBudget.fast), dynamic: false };
    case 'auto':
      return { scale: budget, dynamic: true };
  }
}

export interface ContextWishes {
  gpuClass: GpuClass;
  pixelRatio: number; // of the screen
  loadScale: number; // that drawing starts with
  query: URLSearchParams;
  android: boolean;
}

export function chooseContextPolicy(wishes: ContextWishes): ContextPolicy {
  const { gpuClass, pixelRatio, loadScale, query, android } = wishes;
  const weakClass = gpuClass === 'software' || gpuClass === 'integrated';
  const overBudget = weakClass && loadScale < 1;
  const forced = query.get('lowlatency');
  const latencyReason =
    forced === '0' || forced === '1' ? 'url' : weakClass ? 'gpu-class' : android ? 'android' : 'default';
  return {
    antialias: !overBudget && pixelRatio < 1.5,
    aaReason: overBudget ? 'budget' : 'dpr',
    lowLatency: latencyReason === 'url' ? forced === '1' : latencyReason === 'default',
    latencyReason,
  };
}

const frameMsBuckets = [
  [10, '<10'],
  [17.5, '10-17'],
  [25, '17-25'],
  [34, '25-34'],
  [50, '34-50'],
] as const;

const megapixelBuckets = [
  [1e6, '<1'],
  [2e6, '1-2'],
  [4e6, '2-4'],
] as const;

/** Ranges, so that reports of many devices can be counted. */
export function frameMsBucket(ms: number | null): string {
  if (ms === null || !Number.isFinite(ms)) return 'none';
  return frameMsBuckets.find(([end]) => ms < end)?.[1] ?? '50+';
}

export function megapixelBucket(pixels: number): string {
  return megapixelBuckets.find(([end]) => pixels < end)?.[1] ?? '4+';
}
