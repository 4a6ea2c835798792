/*
 * Opens a WebGL 2 context on the given canvas with the policy's attributes and wraps it in a
 * three.js renderer that writes sRGB colours.
 */
import { SRGBColorSpace, WebGLRenderer } from 'three';
import type { ContextPolicy } from '#view/graphicsDiagnostics';

/** Throws when the browser gives no 3D context. */
export function makeRenderer(
  canvas: HTMLCanvasElement,
  { antialias, lowLatency }: ContextPolicy,
): WebGLRenderer {
  const attributes: WebGLContextAttributes = {
    antialias,
    alpha: false,
    desynchronized: lowLatency,
    powerPreference: 'high-performance',
  };
  const context = canvas.getContext('webgl2', attributes);
  // Without a context from above, three.js asks for one itself and throws if that fails too.
  const renderer = new WebGLRenderer({ ...attributes, canvas, context: context ?? undefined });
  renderer.outputColorSpace = SRGBColorSpace;
  return renderer;
}
