/**
 * What the table top adds to its picture: a fine grain of paint, the sheen of a lamp and the court lines, and once the
 * room is lit, its reflection and soft shadows.
 *
 * The ball must stand out against every table. So all light added to the paint stops at a luminance that the table's
 * look declares (`uMaxLum`), and reflections approach what room is left rather than being cut off.
 *
 * Colours are linear light, lengths metres. `m` is the place on the top: x across from one side line, y along from one
 * end line. Casters are positions with a weight, 0 for none.
 */

export const vertexDeclarations = /* glsl */ `
varying vec3 vTablePoint;
varying vec2 vTableUv;
`;

/**
 * Has to come after three.js's begin_vertex, which declares `transformed`. The point is taken to
 * world space because the lamp, the casters and the camera are compared with it there. The uv is
 * passed on raw, so a repeat or offset set on the picture moves only the picture and not the court
 * lines. It has to run from 0 to 1 across the top: times `uSize` it gives metres, so u = 0.5 on a
 * table 1.525 wide lies at 0.7625, on the middle line.
 */
export const vertexCode = /* glsl */ `
vTablePoint = (modelMatrix * vec4(transformed, 1.0)).xyz;
vTableUv = uv;
`;

/**
 * `lineCover` measures how far a pixel and a line overlap, which keeps distant lines smooth: `off`
 * 0.01, half width 0.01 and pixel 0.04 give 0.02 / 0.04 = 0.5. Ball and paddle shadows join as 1 −
 * (1 − a)(1 − b), so two of 0.5 make 0.75 and the sum cannot pass 1. In `litTable` the added light
 * levels off at `room`: with room 0.1, light of 0.1 adds about 0.063. `plainTable` instead pulls
 * an overbright colour back toward the paint: painted 0.2, now 0.4 and limit 0.3 go halfway.
 */
export const fragmentDeclarations = /* glsl */ `
varying vec3 vTablePoint;
varying vec2 vTableUv;
uniform sampler2D uGrain;
uniform vec2 uSize;
uniform vec3 uLine;
uniform float uGrainK;
uniform float uSheenK;
uniform vec3 uLamp;
uniform vec3 uLampColor;
uniform float uMaxLum;
uniform float uNoLines;

float tableLum(vec3 light) {
  return dot(light, vec3(0.2126, 0.7152, 0.0722));
}

// How much of a pixel a line covers whose middle lies this far off.
float lineCover(float off, float halfWidth, float pixel) {
  float a = max(pixel, 1e-6);
  return clamp((min(off + halfWidth, a / 2.0) - max(off - halfWidth, -a / 2.0)) / a, 0.0, 1.0);
}

float courtLines(vec2 m) {
  vec2 pixel = fwidth(m) * 1.15;
  float sides = max(lineCover(m.x - 0.01, 0.01, pixel.x), lineCover(uSize.x - m.x - 0.01, 0.01, pixel.x));
  float ends = max(lineCover(m.y - 0.01, 0.01, pixel.y), lineCover(uSize.y - m.y - 0.01, 0.01, pixel.y));
  float middle = lineCover(m.x - uSize.x / 2.0, 0.0045, pixel.x);
  return max(max(sides, ends), middle) * (1.0 - uNoLines);
}

#ifdef TABLE_LIT

uniform float uTop;
uniform float uRough;
uniform float uRoughVar;
uniform float uPaint;
uniform float uLift;
uniform float uCeil;
uniform float uReflK;
uniform mat3 uEnvRot;
uniform vec3 uShadowLamp;
uniform vec4 uShadowK; // softness, strength, lean
uniform vec4 uBall;
uniform vec4 uPaddle0;
uniform vec4 uPaddle1;
uniform vec4 uNet; // darkness

const float netHeight = 0.1525;

float blob(vec2 centre, vec2 spread) {
  vec2 off = (vTablePoint.xz - centre) / spread;
  return exp(-0.5 * dot(off, off));
}

// Where the lamp throws the shadow of something at this height over the top.
vec2 shadowCentre(vec3 caster, float height) {
  vec2 away = caster.xz - uShadowLamp.xz;
  return caster.xz + away * height / max(uShadowLamp.y - caster.y, 0.4) * uShadowK.z;
}

float ballShadow() {
  float above = uBall.y - uTop;
  if (uBall.w == 0.0 || above < -0.005) return 0.0;
  float h = max(above, 0.0);
  vec2 centre = shadowCentre(uBall.xyz, h);
  float core = 0.5 * exp(-9.0 * h) * blob(centre, vec2(0.008 + 0.02 * h * uShadowK.x));
  float halo = 0.88 * exp(-0.85 * h) * blob(centre, vec2(0.013 + 0.06 * h * uShadowK.x));
  return uBall.w * (1.0 - (1.0 - core) * (1.0 - halo));
}

float paddleShadow(vec4 paddle) {
  if (paddle.w == 0.0 || paddle.y < uTop) return 0.0;
  float h = max(paddle.y - 0.05 - uTop, 0.0);
  vec2 spread = vec2(0.05 + 0.06 * h * uShadowK.x, 0.022 + 0.05 * h * uShadowK.x);
  return paddle.w * 0.5 * max(exp(-1.3 * h), 0.3) * blob(shadowCentre(paddle.xyz, h), spread);
}

// A soft band on the side away from the lamp, and a thin dark line right under the net.
float netShadow() {
  float away = -vTablePoint.z * sign(uShadowLamp.z);
  float width = netHeight * abs(uShadowLamp.z) / max(uShadowLamp.y - uTop - netHeight, 0.3);
  float band = step(0.0, away) * (1.0 - smoothstep(0.0, width + 0.03, away));
  return uNet.x * (0.55 * band + 0.6 * exp(-abs(vTablePoint.z) / 0.006));
}

float tableShade() {
  float paddles = max(paddleShadow(uPaddle0), paddleShadow(uPaddle1));
  float contact = 1.0 - (1.0 - ballShadow()) * (1.0 - paddles);
  return clamp(uShadowK.y * contact + netShadow(), 0.0, 0.95);
}

// Only what is brighter than the hall's ceiling shows in the paint.
vec3 tableReflection(vec3 view, vec3 mirrored, float rough) {
  vec3 env = textureLod(envMap, uEnvRot * mirrored, roughnessToMip(rough)).rgb;
  env = max(env - 0.45, 0.0);
  float fresnel = pow(1.0 - clamp(view.y, 0.001, 1.0), 5.0);
  return env / (1.0 + 0.3 * env) * (0.04 + 0.96 * fresnel * (1.0 - 0.7 * rough)) * uReflK;
}

vec3 litTable(vec3 surface, float painted, float limit, vec3 view, vec3 mirrored, float rough, float lit) {
  surface *= uPaint;
  float now = tableLum(surface);
  if (now > limit) {
    surface *= limit / now;
    now = limit;
  }
  vec3 added = tableReflection(view, mirrored, rough) * lit;
  float addedLum = tableLum(added);
  float room = max(min(min(limit, painted * uCeil) - now, now * uLift), 0.0);
  return surface + added * room * (1.0 - exp(-addedLum / max(room, 1e-4))) / max(addedLum, 1e-5);
}

#else

vec3 plainTable(vec3 surface, vec3 paint, float painted, float limit, vec3 view, vec3 mirrored) {
  float glint = pow(max(dot(mirrored, normalize(uLamp - vTablePoint)), 0.0), 10.0);
  float fresnel = pow(1.0 - clamp(view.y, 0.0, 1.0), 5.0);
  surface += uLampColor * uSheenK * (0.75 * glint + 0.25 * fresnel);
  float now = tableLum(surface);
  if (now <= limit) return surface;
  return paint + (surface - paint) * clamp((limit - painted) / max(now - painted, 1e-5), 0.0, 1.0);
}

#endif
`;

/**
 * The braces keep these names apart from the rest of main. `mirrored` is the view direction
 * reflected in a level surface, so the top has to lie flat. The limit is never below the paint
 * itself: paint of 0.3 with a `uMaxLum` of 0.2 gets a limit of 0.3. Grain changes the paint by at
 * most 8 % either way, half of 0.16, when `uGrainK` is 1. Court lines are mixed in after the
 * limit, so they may be brighter than it, but before the last product with `lit`, so shadows fall
 * across them too.
 */
export const fragmentCode = /* glsl */ `
{
  vec3 paint = diffuseColor.rgb;
  vec2 m = vTableUv * uSize;
  vec3 view = normalize(cameraPosition - vTablePoint);
  vec3 mirrored = vec3(-view.x, view.y, -view.z);
  float grain = texture2D(uGrain, m / 0.3).r - 0.5;
  vec3 surface = paint * (1.0 + 0.16 * grain * uGrainK);
  float painted = tableLum(paint);
  float limit = max(uMaxLum, painted);
  float lines = courtLines(m);
#ifdef TABLE_LIT
  float blotches = texture2D(uGrain, m / 2.4, 4.0).r - 0.5;
  float rough = clamp(uRough * (1.0 + uRoughVar * (0.35 * grain + 2.5 * blotches)), 0.12, 1.0);
  float lit = 1.0 - tableShade();
  surface = litTable(surface, painted, limit, view, mirrored, rough, lit);
  diffuseColor.rgb = mix(surface, uLine, lines) * lit;
#else
  surface = plainTable(surface, paint, painted, limit, view, mirrored);
  diffuseColor.rgb = mix(surface, uLine, lines);
#endif
}
`;
