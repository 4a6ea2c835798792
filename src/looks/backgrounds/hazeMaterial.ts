/** Fog, smoke, fire and steam on upright sheets: noise that moves on, bent by more noise. */
import { AdditiveBlending, Color, DoubleSide, NormalBlending, ShaderMaterial, Vector2 } from 'three';

export type HazeKind = 'fog' | 'smoke' | 'fire' | 'steam';

export interface HazeLook {
  readonly opacity: number;
  readonly scale: number; // billows from the foot to the top
  readonly width?: number; // of a billow, in heights of it
  readonly rise: number; // billows a second
  readonly density?: number;
  readonly bottomFade?: number; // share of the height over which it sets in
  readonly octaves?: number; // of noise
  readonly calm?: number; // share that it lacks in the middle, where the ball is seen against it
}

const vertexShader = /* glsl */ `
attribute float along;
varying vec2 vUv;
varying float vAlong;

void main() {
  vUv = uv;
  vAlong = along;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}
`;

const noise = /* glsl */ `
float corner(vec2 q) {
  vec2 b = fract(mod(q, 289.0) * vec2(123.34, 456.21)); // large numbers would lose their fractions
  b += dot(b, b + 45.32);
  return fract(b.x * b.y);
}

float noise(vec2 p) {
  vec2 q = floor(p);
  vec2 f = fract(p);
  f *= f * (3.0 - 2.0 * f);
  float below = mix(corner(q), corner(q + vec2(1.0, 0.0)), f.x);
  float above = mix(corner(q + vec2(0.0, 1.0)), corner(q + vec2(1.0, 1.0)), f.x);
  return mix(below, above, f.y);
}

float billows(vec2 p) {
  float sum = 0.0;
  float share = 0.5;
  for (int i = 0; i < OCTAVES; i++) {
    sum += share * noise(p);
    p = 2.1 * mat2(0.8, 0.6, -0.6, 0.8) * p + vec2(17.3, 9.1);
    share *= 0.5;
  }
  return sum;
}
`;

/** Each sets `alpha` and `shade` from the density, the height `v` and `plume`, which thins out toward the top. */
const looks: Readonly<Record<HazeKind, string>> = {
  fog: /* glsl */ `
  alpha = smoothstep(0.3, 0.7, density) * smoothstep(0.0, 0.4, v) * (1.0 - smoothstep(0.5, 1.0, v));
  shade = uSecond;`,
  smoke: /* glsl */ `
  alpha = smoothstep(0.3, 0.68, density) * pow(plume, 1.3);
  shade = mix(uFirst, uSecond, smoothstep(0.35, 0.85, density + 0.35 * v));`,
  fire: /* glsl */ `
  float heat = density - 0.85 * v;
  alpha = smoothstep(0.05, 0.4, heat) * plume;
  shade = mix(uFirst, uSecond, smoothstep(0.08, 0.4, heat));
  shade = mix(shade, uThird, smoothstep(0.36, 0.62, heat));`,
  steam: /* glsl */ `
  alpha = smoothstep(0.38, 0.74, density) * pow(plume, 1.3);
  shade = mix(uFirst, uSecond, v);`,
};

const fragmentShader = (kind: HazeKind) => /* glsl */ `
uniform float uTime;
uniform float uBoost;
uniform float uOpacity;
uniform vec2 uScale;
uniform vec2 uPace;
uniform float uDensity;
uniform float uBottomFade;
uniform float uCalm;
uniform vec3 uFirst;
uniform vec3 uSecond;
uniform vec3 uThird;
varying vec2 vUv;
varying float vAlong;
${noise}
void main() {
  float v = vUv.y;
  vec2 p = vec2(vAlong, v) * uScale - uTime * uPace;
  vec2 warp = vec2(billows(0.6 * p + 0.05 * uTime), billows(0.6 * p + vec2(5.2, 1.3) - 0.04 * uTime));
  float density = billows(p + 1.6 * (warp - 0.5)) * (0.85 * uDensity + 0.6 * uBoost);
  density += 0.12 * (uBoost + uDensity - 1.0);

  float plume = (1.0 - v) * smoothstep(0.0, uBottomFade, v);
  float ends = smoothstep(0.0, 0.1, vUv.x) * (1.0 - smoothstep(0.9, 1.0, vUv.x));
  vec3 shade;
  float alpha;
  ${looks[kind]}
  alpha *= ends * uOpacity * (1.0 - uCalm * (1.0 - smoothstep(0.12, 0.32, abs(vUv.x - 0.5))));
  if (alpha < 0.003) discard;
  gl_FragColor = vec4(shade, alpha);
  #include <colorspace_fragment>
}
`;

const white = new Color(0xffffff);

/** From the thin or cool parts to the dense or hot ones. */
function shades(kind: HazeKind, colour: Color): readonly [Color, Color, Color] {
  const towardWhite = (share: number) => colour.clone().lerp(white, share);
  if (kind === 'fog') return [colour, colour, colour];
  if (kind === 'smoke') return [colour.clone().multiplyScalar(0.22), towardWhite(0.55), white];
  if (kind === 'fire') return [new Color(0x6e1200), colour, towardWhite(0.35)];
  return [towardWhite(0.3).multiplyScalar(0.85), white, white];
}

/** Moves with `uTime`, in seconds; `uBoost` thickens it. */
export function hazeMaterial(kind: HazeKind, colour: Color, look: HazeLook): ShaderMaterial {
  const { opacity, scale, width = 1, rise, density = 1, bottomFade = 0.001, octaves = 4, calm = 0 } = look;
  const [first, second, third] = shades(kind, colour);
  return new ShaderMaterial({
    vertexShader,
    fragmentShader: fragmentShader(kind),
    defines: { OCTAVES: octaves },
    uniforms: {
      uTime: { value: 0 },
      uBoost: { value: 0 },
      uOpacity: { value: opacity },
      uScale: { value: new Vector2(scale / width, scale) },
      uPace: { value: kind === 'fog' ? new Vector2(rise, 0) : new Vector2(0, rise) },
      uDensity: { value: density },
      uBottomFade: { value: bottomFade },
      uCalm: { value: calm },
      uFirst: { value: first },
      uSecond: { value: second },
      uThird: { value: third },
    },
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    blending: kind === 'fire' ? AdditiveBlending : NormalBlending,
  });
}
