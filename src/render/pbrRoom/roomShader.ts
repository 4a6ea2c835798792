/**
 * The light of the hall, on top of what its surroundings give.
 *
 * Lamps hang over the table: a pool of light lies around it, and the room falls off to all sides. Where floor and wall
 * meet it gets darker. Tone mapping happens here as well, because the arena's unlit materials must not get any.
 */
import { MeshStandardMaterial, type MeshStandardMaterialParameters } from 'three';
import { clientConfig } from '#clientConfig';

const { poolRadius, poolEdge, cornerAo, exposure } = clientConfig.visuals.room;

const glsl = (value: number) => value.toFixed(4);

const declarations = /* glsl */ `
varying vec3 vRoomPoint;
`;

const fragmentDeclarations = /* glsl */ `
varying vec3 vRoomPoint;
uniform float uWallDistance;

// Khronos PBR Neutral: true colours below the highlights, which bend toward white.
vec3 neutralTone(vec3 colour) {
  const float start = 0.76;
  float low = min(colour.r, min(colour.g, colour.b));
  colour -= low < 0.08 ? low - 6.25 * low * low : 0.04;
  float peak = max(colour.r, max(colour.g, colour.b));
  if (peak < start) return colour;
  float bent = 1.0 - (1.0 - start) * (1.0 - start) / (peak + 1.0 - 2.0 * start);
  float whitening = 1.0 - 1.0 / (0.15 * (peak - bent) + 1.0);
  return mix(colour * bent / peak, vec3(bent), whitening);
}
`;

const toneCode = /* glsl */ `
{
  vec3 q = vRoomPoint * vec3(${poolRadius.map((radius) => glsl(1 / radius)).join(', ')});
  float pool = mix(${glsl(poolEdge)}, 1.0, exp(-dot(q, q)));
  float fromCorner = max(vRoomPoint.y, uWallDistance - abs(vRoomPoint.z));
  float corner = mix(${glsl(cornerAo)}, 1.0, smoothstep(0.0, 1.2, fromCorner));
  gl_FragColor.rgb = neutralTone(gl_FragColor.rgb * pool * corner * ${glsl(exposure)});
}
`;

export function makeRoomMaterial(
  params: MeshStandardMaterialParameters,
  wallDistance: number, // from the middle of the room, m
): MeshStandardMaterial {
  const material = new MeshStandardMaterial(params);
  material.onBeforeCompile = (shader) => {
    shader.uniforms.uWallDistance = { value: wallDistance };
    shader.vertexShader = shader.vertexShader
      .replace('void main() {', `${declarations}void main() {`)
      .replace(
        '#include <begin_vertex>',
        '#include <begin_vertex>\nvRoomPoint = (modelMatrix * vec4(transformed, 1.0)).xyz;',
      );
    shader.fragmentShader = shader.fragmentShader
      .replace('void main() {', `${fragmentDeclarations}void main() {`)
      .replace('#include <tonemapping_fragment>', toneCode);
  };
  material.customProgramCacheKey = () => 'kestrova-room';
  return material;
}
