/**
 * Colour arithmetic of every painter. Colours are 24-bit sRGB integers; darkening, mixing and luminance work
 * in linear light, as the 3D renderer does, so that a painted shade and a lit one agree.
 */

export type LinearColour = readonly [r: number, g: number, b: number];

export const whiteLight: LinearColour = [1, 1, 1];

/** A channel of 0..255, whole or not, as linear light. */
export function srgbByteToLinear(byte: number): number {
  const v = byte / 255;
  return v <= 0.04045 ? v / 12.92 : ((v + 0.055) / 1.055) ** 2.4;
}

/** Linear light as the nearest channel value; the caller keeps it within 0..1. */
export function linearToSrgbByte(value: number): number {
  const v = value <= 0.0031308 ? value * 12.92 : 1.055 * value ** (1 / 2.4) - 0.055;
  return Math.round(v * 255);
}

export function colourBytes(colour: number): [r: number, g: number, b: number] {
  return [(colour >> 16) & 255, (colour >> 8) & 255, colour & 255];
}

export function colourFromBytes(r: number, g: number, b: number): number {
  return (r << 16) | (g << 8) | b;
}

export function srgbToLinear(colour: number): LinearColour {
  const [r, g, b] = colourBytes(colour);
  return [srgbByteToLinear(r), srgbByteToLinear(g), srgbByteToLinear(b)];
}

export function linearToSrgb([r, g, b]: LinearColour): number {
  const byte = (v: number) => linearToSrgbByte(Math.min(1, Math.max(0, v)));
  return colourFromBytes(byte(r), byte(g), byte(b));
}

export function mixLight(from: LinearColour, to: LinearColour, share: number): LinearColour {
  return [
    from[0] + (to[0] - from[0]) * share,
    from[1] + (to[1] - from[1]) * share,
    from[2] + (to[2] - from[2]) * share,
  ];
}

export function scaleLight([r, g, b]: LinearColour, factor: number): LinearColour {
  return [r * factor, g * factor, b * factor];
}

export function filterLight(light: LinearColour, filter: LinearColour): LinearColour {
  return [light[0] * filter[0], light[1] * filter[1], light[2] * filter[2]];
}

export function darken(colour: number, factor: number): number {
  return linearToSrgb(scaleLight(srgbToLinear(colour), factor));
}

/** Moves a colour toward white by a share. */
export function lighten(colour: number, share: number): number {
  return linearToSrgb(mixLight(srgbToLinear(colour), whiteLight, share));
}

/** Relative luminance, 0 black to 1 white. */
export function colourLuminance(colour: number): number {
  const [r, g, b] = srgbToLinear(colour);
  return 0.2126 * r + 0.7152 * g + 0.0722 * b;
}

/** "#rrggbb" */
export function cssColour(colour: number): string {
  return `#${colour.toString(16).padStart(6, '0')}`;
}

export function cssFaded(colour: number, opacity: number): string {
  return `rgba(${colourBytes(colour).join(',')},${opacity})`;
}

export const black = (opacity: number): string => `rgba(0,0,0,${opacity})`;
export const white = (opacity: number): string => `rgba(255,255,255,${opacity})`;
