/**
 * What nets do: a light that runs along the tape, a flash where the ball touches, swaying, a ripple. And dyed cords: the
 * arena's own are painted black, which no colour would lighten.
 *
 * Added to the shaders of the arena's own net, in the coordinates of its two parts: metres from the middle of each,
 * x along the net.
 */
import { Color, type MeshBasicMaterial, Vector2 } from 'three';
import { clientConfig } from '#clientConfig';
import type { NetPictureFx } from '#core/catalogue/lookTypes';
import { basePhysicsConfig } from '#core/physics/physicsConfig';

type Part = 'cords' | 'tape';
type Fx = NetPictureFx | 'dyed';

const { flash, leds, sway, ripple } = clientConfig.visuals.looks.netPicture;
const { table, net } = basePhysicsConfig;
const width = table.width + 2 * net.overhang;
const cordsHeight = net.height - net.tapeDepth;

const switches: Readonly<Record<Part, Partial<Record<Fx, readonly string[]>>>> = {
  cords: {
    sway: ['NET_SWAY'],
    'glow-on-touch': ['NET_FLASH'],
    ripple: ['NET_RIPPLE'],
    dyed: ['NET_DYED'],
  },
  tape: {
    sway: ['NET_SWAY'],
    'glow-on-touch': ['NET_FLASH'],
    ripple: ['NET_RIPPLE', 'NET_FLASH'],
    'led-chase': ['NET_LEDS'],
  },
};

export class NetFx {
  private fx: Fx = 'none';
  private timeS = 0;
  private touchedAt = Number.NEGATIVE_INFINITY;
  private readonly uniforms = {
    uNetAccent: { value: new Color() },
    uNetSway: { value: 0 }, // radians
    uNetChase: { value: 0 }, // share of the net's width that the light has run
    uNetFlash: { value: 0 }, // share of the accent
    uNetRipple: { value: new Vector2() }, // where the ball touched, and how many seconds ago
  };

  constructor(private readonly materials: Readonly<Record<Part, MeshBasicMaterial>>) {
    this.patch('cords');
    this.patch('tape');
  }

  set(fx: Fx, accent: number): void {
    this.uniforms.uNetAccent.value.set(accent);
    if (fx === this.fx) return;
    this.fx = fx;
    for (const part of ['cords', 'tape'] as const) {
      const material = this.materials[part];
      const names = switches[part][fx] ?? [];
      material.defines = Object.fromEntries(names.map((name) => [name, '']));
      material.needsUpdate = true;
    }
  }

  touch(x: number): void {
    this.touchedAt = this.timeS;
    this.uniforms.uNetRipple.value.x = Number.isFinite(x) ? x : 0;
  }

  update(timeS: number): void {
    const { fx, uniforms } = this;
    this.timeS = timeS;
    if (fx === 'none') return;
    const sinceS = timeS - this.touchedAt;
    uniforms.uNetSway.value = 2 * Math.PI * ((timeS * sway.hz) % 1);
    uniforms.uNetChase.value = (timeS / leds.periodS) % 1;
    uniforms.uNetFlash.value = flashAfter(sinceS, fx === 'ripple' ? ripple.flash : flash);
    uniforms.uNetRipple.value.y = Math.min(sinceS, 1000);
  }

  /** After what the arena's own net does there. */
  private patch(part: Part): void {
    const material = this.materials[part];
    const { onBeforeCompile } = material;
    const key = `${material.customProgramCacheKey()}|looks-${part}`;
    material.onBeforeCompile = (shader, renderer) => {
      onBeforeCompile.call(material, shader, renderer);
      Object.assign(shader.uniforms, this.uniforms);
      shader.vertexShader = (declarations + shader.vertexShader).replace(
        '#include <begin_vertex>',
        `#include <begin_vertex>\n${vertexCode(part)}`,
      );
      shader.fragmentShader = (declarations + shader.fragmentShader).replace(
        '#include <opaque_fragment>',
        `${fragmentCode}\n#include <opaque_fragment>`,
      );
    };
    material.customProgramCacheKey = () => key;
  }
}

/** Full at the touch, gone soon after. */
export function flashAfter(sinceS: number, { mix, ms }: typeof flash): number {
  const age = (1000 * sinceS) / ms;
  return age >= 0 && age < 1 ? mix * (1 - age) ** 2 : 0;
}

const glsl = (value: number): string => value.toFixed(5);

const declarations = /* glsl */ `
uniform vec3 uNetAccent;
uniform float uNetSway;
uniform float uNetChase;
uniform float uNetFlash;
uniform vec2 uNetRipple;
#ifdef NET_LEDS
  varying vec2 vOnTape;
#endif
`;

/** The cords hang from the tape and are still at their foot; the posts hold both ends. */
const vertexCode = (part: Part) => /* glsl */ `
{
  float high = ${part === 'tape' ? '1.0' : `clamp(position.y / ${glsl(cordsHeight)} + 0.5, 0.0, 1.0)`};
  #ifdef NET_LEDS
    vOnTape = position.xy;
  #endif
  #ifdef NET_SWAY
    float held = cos(1.5707963 * clamp(position.x / ${glsl(width / 2)}, -1.0, 1.0));
    float reach = ${glsl(sway.amplitude)} * held * (0.4 + 0.6 * high);
    transformed.z += reach * sin(uNetSway + 1.7 * position.x);
    transformed.x += reach * ${glsl(sway.sideways)} * cos(uNetSway);
  #endif
  #ifdef NET_RIPPLE
    float behind = uNetRipple.y * ${glsl(ripple.speed)} - abs(position.x - uNetRipple.x); // the front of the wave
    float left = max(0.0, 1.0 - uNetRipple.y / ${glsl(ripple.ms / 1000)});
    if (behind > 0.0 && left > 0.0) {
      float fade = exp(-behind / ${glsl(ripple.packet * ripple.wavelength)});
      float taper = clamp((${glsl(width / 2)} - abs(position.x)) / 0.04, 0.0, 1.0);
      float wave = sin(6.2831853 * behind / ${glsl(ripple.wavelength)});
      transformed.y += ${glsl(ripple.amplitude)} * left * left * fade * wave * taper * high;
    }
  #endif
}
`;

const fragmentCode = /* glsl */ `
#ifdef NET_DYED
  outgoingLight = uNetAccent * (0.8 + 4.0 * outgoingLight);
#endif
#ifdef NET_FLASH
  outgoingLight = mix(outgoingLight, uNetAccent, uNetFlash);
#endif
#ifdef NET_LEDS
{
  float along = ${glsl(leds.count)} * (vOnTape.x / ${glsl(width)} + 0.5);
  vec2 off = vec2((fract(along) - 0.5) * ${glsl(width / leds.count)}, vOnTape.y); // from the bulb's middle
  float level = mix(${glsl(leds.base)}, 1.0, exp(-${glsl(leds.tail)} * fract(uNetChase - floor(along) / ${glsl(leds.count)})));
  float bulb = 1.0 - smoothstep(${glsl(0.55 * leds.radius)}, ${glsl(leds.radius)}, length(off));
  float halo = 1.0 - smoothstep(0.0, ${glsl(3 * leds.radius)}, length(off));
  outgoingLight = mix(outgoingLight, uNetAccent * mix(0.3, 1.6, level), bulb);
  outgoingLight += uNetAccent * halo * level * level * 0.6;
}
#endif
`;
