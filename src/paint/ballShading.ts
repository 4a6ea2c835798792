/**
 * How light falls on a ball: one model, twice. The arena's ball is shaded on the graphics card, small pictures
 * of balls (icons, cards, trail ghosts) here on the processor; both must give the same colours.
 *
 * Colours are linear light. Normals are in view space: x right, y up, z toward the viewer.
 */
import type { WebGLProgramParametersWithUniforms } from 'three';
import { clientConfig } from '#clientConfig';
import type { BallRing, BallShading } from '#core/catalogue/lookTypes';
import {
  type LinearColour,
  linearToSrgbByte,
  mixLight,
  scaleLight,
  srgbByteToLinear,
  whiteLight,
} from './colours';

export const BALL_SHADE_CODES: Readonly<Record<'classic' | BallShading, number>> = {
  classic: 0,
  glossy: 0,
  matte: 1,
  emissive: 2,
};

const { shading, surface } = clientConfig.visuals.ball;
const [lightX, lightY, lightZ] = shading.light;

const clamp01 = (x: number): number => Math.min(1, Math.max(0, x));

function smoothstep(from: number, to: number, x: number): number {
  const t = clamp01((x - from) / (to - from));
  return t * t * (3 - 2 * t);
}

export function shadeBall(colour: LinearColour, [x, y, z]: LinearColour, mode: BallShading): LinearColour {
  const facing = x * lightX + y * lightY + z * lightZ;
  switch (mode) {
    case 'matte': {
      const { ambient, wrap } = surface.matte;
      return scaleLight(colour, ambient + (1 - ambient) * clamp01((facing + wrap) / (1 + wrap)));
    }
    case 'emissive': {
      const away = 1 - Math.max(z, 0);
      const [r, g, b] = surface.emissive.limb;
      return [colour[0] * (1 - r * away), colour[1] * (1 - g * away), colour[2] * (1 - b * away)];
    }
    case 'glossy': {
      const rim = 1 - clamp01(z);
      const shaded = scaleLight(colour, 1 + (shading.rimShade - 1) * smoothstep(0.35, 1, rim));
      const lit = Math.max(facing, 0);
      const shine = Math.min(1, shading.gloss * lit ** shading.glossPower + shading.sheen * lit ** 3);
      return mixLight(shaded, whiteLight, shine);
    }
  }
}

/** The same for sRGB channels of 0..255. */
export function shadeGlossySrgb([r, g, b]: LinearColour, normal: LinearColour): LinearColour {
  const light: LinearColour = [srgbByteToLinear(r), srgbByteToLinear(g), srgbByteToLinear(b)];
  const shaded = shadeBall(light, normal, 'glossy');
  return [linearToSrgbByte(shaded[0]), linearToSrgbByte(shaded[1]), linearToSrgbByte(shaded[2])];
}

const glsl = (value: number): string => value.toFixed(5);
const glslVec3 = (values: readonly number[]): string => `vec3(${values.map(glsl).join(', ')})`;

/** Gives an unlit material this shading; `shade` holds one of `BALL_SHADE_CODES` and may change at any time. */
export function ballShaderPatch(shader: WebGLProgramParametersWithUniforms, shade: { value: number }): void {
  const { ambient, wrap } = surface.matte;
  shader.uniforms.uBallShade = shade;
  shader.vertexShader = shader.vertexShader
    .replace('void main() {', 'varying vec3 vBallNormal;\nvoid main() {')
    .replace('#include <begin_vertex>', '#include <begin_vertex>\nvBallNormal = normalMatrix * normal;');
  shader.fragmentShader = shader.fragmentShader
    .replace('void main() {', 'varying vec3 vBallNormal;\nuniform float uBallShade;\nvoid main() {')
    .replace(
      '#include <map_fragment>',
      `#include <map_fragment>
{
  vec3 n = normalize(vBallNormal);
  float facing = dot(n, ${glslVec3(shading.light)});
  vec3 c = diffuseColor.rgb;
  if (uBallShade < 0.5) {
    float rim = 1.0 - clamp(n.z, 0.0, 1.0);
    c *= 1.0 + ${glsl(shading.rimShade - 1)} * smoothstep(0.35, 1.0, rim);
    float lit = max(facing, 0.0);
    float shine = ${glsl(shading.gloss)} * pow(lit, ${glsl(shading.glossPower)}) + ${glsl(shading.sheen)} * lit * lit * lit;
    c = mix(c, vec3(1.0), min(1.0, shine));
  } else if (uBallShade < 1.5) {
    c *= ${glsl(ambient)} + ${glsl(1 - ambient)} * clamp((facing + ${glsl(wrap)}) / ${glsl(1 + wrap)}, 0.0, 1.0);
  } else {
    c *= 1.0 - ${glslVec3(surface.emissive.limb)} * (1.0 - max(n.z, 0.0));
  }
  diffuseColor.rgb = c;
}`,
    );
}

/** How far a ball with its ring reaches, in ball radii. */
export function ballRingExtent(ring: Pick<BallRing, 'outer'> | null | undefined): number {
  return Math.max(1, ring?.outer ?? 1);
}

/** How the ring lies for the player at one end of the table, in radians. */
export function ballRingRotation(tiltDeg: number, viewSide: 0 | 1): { x: number; y: number } {
  return { x: ((tiltDeg - 90) * Math.PI) / 180, y: viewSide === 0 ? 0 : Math.PI };
}

/** The breathing of a pulsing ball. */
export function ballPulseScale(timeS: number): number {
  const { amount, periodS } = surface.pulse;
  return 1 + amount * Math.sin((2 * Math.PI * timeS) / periodS);
}
