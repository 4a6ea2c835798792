/**
 * Draws one speck of light from how it was launched and how old it is: a spark as a streak on the screen, a glow that
 * faces the camera, or a ring or pool that lies flat.
 *
 * iA: launch place, launch time · iB: launch velocity, life · iC: colour, opacity · iD: kind, size, streak time,
 * gravity · iE: drag. `uScale`: pixels that a metre measures at a distance of one metre.
 */

export const speckVertexShader = /* glsl */ `
attribute vec4 iA;
attribute vec4 iB;
attribute vec4 iC;
attribute vec4 iD;
attribute float iE;
uniform float uTime;
uniform float uScale;
uniform vec2 uViewport;
uniform bool uFlat; // draws what lies flat, else what flies
varying vec2 vQ;
varying vec4 vLight;
varying float vKind;
varying float vAge;

vec3 placeAt(float t) {
  float travel = iE > 0.0 ? (1.0 - exp(-iE * t)) / iE : t;
  return iA.xyz + iB.xyz * travel - vec3(0.0, 0.5 * iD.w * t * t, 0.0);
}

vec2 toPixels(vec4 clip) {
  return clip.xy / clip.w * uViewport * 0.5;
}

vec4 streakCorner(vec2 q, float age, float k) {
  vec4 headView = viewMatrix * vec4(placeAt(age), 1.0);
  vec4 head = projectionMatrix * headView;
  vec4 tail = projectionMatrix * viewMatrix * vec4(placeAt(max(0.0, age - iD.z)), 1.0);
  vec2 along = toPixels(head) - toPixels(tail);
  float size = length(along);
  along = size < 0.001 ? vec2(1.0, 0.0) : along / size;
  float width = max(1.3, iD.y * uScale / max(0.05, -headView.z)) * (1.0 - 0.45 * k);
  vec4 end = q.x > 0.0 ? head : tail;
  vec2 offset = (vec2(-along.y, along.x) * q.y + along * q.x) * width;
  end.xy += offset / (uViewport * 0.5) * end.w;
  return end;
}

void main() {
  vec2 q = position.xy;
  float age = uTime - iA.w;
  float k = age / iB.w;
  vQ = q;
  vLight = iC;
  vKind = iD.x;
  vAge = k;
  if (age < 0.0 || age >= iB.w || (vKind > 1.5) != uFlat) {
    gl_Position = vec4(2.0, 2.0, 2.0, 1.0); // out of the picture
    return;
  }
  float swell = iD.y * (0.85 + 0.15 * sqrt(k));
  if (vKind < 0.5) {
    gl_Position = streakCorner(q, age, k);
  } else if (vKind < 1.5) {
    vec4 view = viewMatrix * vec4(iA.xyz, 1.0);
    view.xy += q * swell;
    gl_Position = projectionMatrix * view;
  } else {
    float left = 1.0 - k;
    float radius = vKind < 2.5 ? iD.y * (0.3 + 0.7 * (1.0 - left * left * left)) : swell;
    gl_Position = projectionMatrix * viewMatrix * vec4(iA.xyz + vec3(q.x, 0.0, q.y) * radius, 1.0);
  }
}
`;

export const speckFragmentShader = /* glsl */ `
varying vec2 vQ;
varying vec4 vLight;
varying float vKind;
varying float vAge;

void main() {
  float left = 1.0 - vAge;
  float fromMiddle = length(vQ);
  float alpha;
  float white = 0.0;
  if (vKind < 0.5) {
    float across = 1.0 - vQ.y * vQ.y;
    float along = clamp(vQ.x / 2.0 + 0.5, 0.0, 1.0);
    alpha = across * across * mix(0.12, 1.0, along) * pow(left, 1.2);
    white = 0.35 * across * along;
  } else if (fromMiddle > 1.0) {
    discard;
  } else if (vKind > 1.5 && vKind < 2.5) {
    float band = smoothstep(0.66, 0.84, fromMiddle) * (1.0 - smoothstep(0.88, 1.0, fromMiddle));
    alpha = (band + 0.1 * (1.0 - fromMiddle)) * pow(left, 1.5);
  } else {
    alpha = pow(1.0 - fromMiddle, 1.5) * left * left;
    white = exp(-12.0 * fromMiddle * fromMiddle);
  }
  gl_FragColor = vec4(mix(vLight.rgb, vec3(1.0), white), vLight.a * alpha);
  #include <colorspace_fragment>
}
`;
