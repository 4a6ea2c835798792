/** What trails that are bands are made of. `vUv.x` runs from the ball to the end, `vUv.y` across. */
import {
  AdditiveBlending,
  type Blending,
  Color,
  DoubleSide,
  type IUniform,
  NormalBlending,
  ShaderMaterial,
  type Texture,
} from 'three';

const vertexShader = /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}
`;

function ribbonMaterial<Uniforms extends Record<string, IUniform>>(
  uniforms: Uniforms,
  blending: Blending,
  paint: string,
): { material: ShaderMaterial; uniforms: Uniforms } {
  const material = new ShaderMaterial({
    vertexShader,
    fragmentShader: `varying vec2 vUv;\n${paint}`,
    uniforms,
    transparent: true,
    depthWrite: false,
    side: DoubleSide,
    blending,
  });
  return { material, uniforms };
}

/** A full stroke with a darker rim, drying towards its end. */
export const inkMaterial = () =>
  ribbonMaterial(
    { uBody: { value: new Color() }, uEdge: { value: new Color() } },
    NormalBlending,
    /* glsl */ `
uniform vec3 uBody;
uniform vec3 uEdge;
void main() {
  float across = abs(2.0 * vUv.y - 1.0);
  float body = 1.0 - smoothstep(0.78, 1.0, across);
  vec3 colour = mix(uBody, uEdge, smoothstep(0.42, 0.8, across));
  gl_FragColor = vec4(colour, body * 0.9 * pow(max(0.0, 1.0 - vUv.x), 1.2));
  #include <colorspace_fragment>
}
`,
  );

/** Shining fibres that wander along the band. */
export const silkMaterial = (fibres: Texture) =>
  ribbonMaterial(
    {
      uFibres: { value: fibres },
      uColour: { value: new Color() },
      uOpacity: { value: 0 },
      uScroll: { value: 0 },
    },
    NormalBlending,
    /* glsl */ `
uniform sampler2D uFibres;
uniform vec3 uColour;
uniform float uOpacity;
uniform float uScroll;
void main() {
  float fibre = texture2D(uFibres, vec2(0.8 * vUv.x + uScroll, vUv.y)).r;
  float across = 1.0 - pow(abs(2.0 * vUv.y - 1.0), 1.6);
  float alpha = pow(max(0.0, 1.0 - vUv.x), 0.9) * across * uOpacity * (0.55 + 0.9 * fibre);
  gl_FragColor = vec4(uColour, alpha);
  #include <colorspace_fragment>
}
`,
  );

/** A drawn line: its light body takes the colour, its dark outline stays. */
export const swooshMaterial = (picture: Texture) =>
  ribbonMaterial(
    { uPicture: { value: picture }, uFill: { value: new Color() }, uOpacity: { value: 0 } },
    NormalBlending,
    /* glsl */ `
uniform sampler2D uPicture;
uniform vec3 uFill;
uniform float uOpacity;
void main() {
  vec4 texel = texture2D(uPicture, vUv);
  float brightness = (texel.r + texel.g + texel.b) / 3.0;
  vec3 colour = brightness >= 0.5 ? uFill * brightness : texel.rgb;
  gl_FragColor = vec4(colour, texel.a * uOpacity);
  #include <colorspace_fragment>
}
`,
  );

/** A thread of light. */
export const threadMaterial = () =>
  ribbonMaterial(
    { uColour: { value: new Color() } },
    AdditiveBlending,
    /* glsl */ `
uniform vec3 uColour;
void main() {
  gl_FragColor = vec4(uColour, 0.75 * pow(max(0.0, 1.0 - vUv.x), 1.6));
  #include <colorspace_fragment>
}
`,
  );
