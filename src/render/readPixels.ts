import type { WebGLRenderer } from 'three';

/** RGBA bytes of the picture just drawn, the lowest row first. Waits until the device has drawn it. */
export function readPixels(
  renderer: WebGLRenderer,
  x: number,
  y: number,
  width: number,
  height: number,
): Uint8Array {
  const gl = renderer.getContext();
  const pixels = new Uint8Array(width * height * 4);
  gl.readPixels(x, y, width, height, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  return pixels;
}
