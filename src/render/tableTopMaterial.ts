/** The playing surface: one unlit material with shading of its own, in a plain room and in a lit one. */
import {
  Color,
  Matrix3,
  MeshBasicMaterial,
  type Texture,
  Vector2,
  Vector3,
  Vector4,
  type WebGLProgramParametersWithUniforms,
} from 'three';
import { clientConfig } from '#clientConfig';
import type { Vec3 } from '#core/maths/vec3';
import { noiseNormalMap } from '#paint/arenaTextures';
import { colourLuminance } from '#paint/colours';
import { type TableTopParams, tableTopParams } from '#paint/lookStyles';
import type { TableDims } from './bakedSolids';
import { fragmentCode, fragmentDeclarations, vertexCode, vertexDeclarations } from './tableTopShader';

const { tableSheen, tableLight } = clientConfig.visuals;

/** What may throw a shadow on the table top. */
interface TableCasters {
  viewSign: number; // of the camera's z
  /**
   * In world space, like the pixel position the shader compares it with; null throws no shadow.
   */
  ball: Readonly<Vec3> | null;
  /**
   * Their order does not matter, as the shader keeps the darker of the two shadows.
   */
  paddles: readonly [Readonly<Vec3> | null, Readonly<Vec3> | null];
}

type TableUniforms = ReturnType<typeof makeUniforms>;

let sharedGrain: Texture | null = null;

/**
 * The uniforms from `uTop` on are declared in the shader only under TABLE_LIT. Config numbers are
 * copied here once, except sheen strength, shadow lamp and yaw, which the functions below read
 * when they run.
 */
function makeUniforms({ width, length, top }: TableDims) {
  sharedGrain ??= noiseNormalMap();
  const { shadowSoftness, shadowStrength, shadowLean } = tableLight;
  return {
    uGrain: { value: sharedGrain },
    uSize: { value: new Vector2(width, length) },
    uLine: { value: new Color(0xffffff) },
    uGrainK: { value: 1 },
    uSheenK: { value: 1 },
    uLamp: { value: new Vector3(...tableSheen.lamp) },
    uLampColor: { value: new Color(tableSheen.color) },
    uMaxLum: { value: 1 },
    uNoLines: { value: 0 }, // 1 hides the court lines
    uTop: { value: top },
    uRough: { value: tableLight.roughness },
    uRoughVar: { value: tableLight.roughnessVariation },
    uPaint: { value: tableLight.paint },
    uLift: { value: tableLight.lift },
    uCeil: { value: tableLight.ceiling },
    uReflK: { value: tableLight.reflection },
    uEnvRot: { value: new Matrix3() },
    uShadowLamp: { value: new Vector3() },
    uShadowK: { value: new Vector4(shadowSoftness, shadowStrength, shadowLean, 0) },
    uBall: { value: new Vector4() },
    uPaddle0: { value: new Vector4() },
    uPaddle1: { value: new Vector4() },
    uNet: { value: new Vector4(tableLight.netShadow, 0, 0, 0) },
  };
}

/** Debug tools find the uniforms in the material's user data, and may set `envYaw` there. */
export function makeTableTopMaterial(texture: Texture, dims: TableDims): MeshBasicMaterial {
  const material = new MeshBasicMaterial({ map: texture });
  const tableUniforms = makeUniforms(dims);
  material.userData = { tableUniforms, lit: false, tableLook: null };
  material.onBeforeCompile = (shader) => patchTableShader(shader, tableUniforms);
  // One key serves plain and lit tops, because three.js counts the defines in its program key as
  // well and the patch itself is the same.
  material.customProgramCacheKey = () => 'kestrova-table-top';
  return material;
}

function patchTableShader(shader: WebGLProgramParametersWithUniforms, uniforms: TableUniforms): void {
  // Copies references to the `{ value }` holders, so a later change of `.value` reaches the
  // program without compiling. Replacing a holder in the user data would cut that tie.
  Object.assign(shader.uniforms, uniforms);
  shader.vertexShader = shader.vertexShader
    .replace('void main() {', `${vertexDeclarations}void main() {`)
    .replace('#include <begin_vertex>', `#include <begin_vertex>${vertexCode}`);
  // The code goes in after the map chunk because it works on `diffuseColor` once the picture is in
  // it. A replace whose marker is not found changes nothing and raises no error.
  shader.fragmentShader = shader.fragmentShader
    .replace('void main() {', `${fragmentDeclarations}void main() {`)
    .replace('#include <map_fragment>', `#include <map_fragment>${fragmentCode}`);
}

export function isTableTopLit(material: MeshBasicMaterial): boolean {
  return material.userData.lit === true;
}

/** With the room's prefiltered environment the top is lit; without one it is plain. */
export function setTableTopEnvironment(material: MeshBasicMaterial, environment: Texture | null): void {
  const lit = environment !== null;
  if (lit === isTableTopLit(material) && environment === material.envMap) return;
  material.userData.lit = lit;
  material.envMap = environment;
  material.defines = lit ? { TABLE_LIT: '' } : undefined;
  // TABLE_LIT is settled at compile time, so a changed define has no effect until this is set.
  material.needsUpdate = true;
}

/** Follows the table's look, which comes with its picture. */
export function syncTableTopLook(material: MeshBasicMaterial): void {
  if (!material.map) return;
  const look: TableTopParams = tableTopParams(material.map);
  // Compared by identity: the same look object skips the work, and one edited in place goes
  // unnoticed.
  if (look === material.userData.tableLook) return;
  material.userData.tableLook = look;
  const uniforms: TableUniforms = material.userData.tableUniforms;
  uniforms.uLine.value.set(look.line);
  uniforms.uGrainK.value = look.grain;
  uniforms.uSheenK.value = look.sheen * tableSheen.strength;
  uniforms.uMaxLum.value = colourLuminance(look.highlight);
}

/** Lamp and room turn with the viewer, so that both ends of the table look alike. */
export function updateTableTopShadows(material: MeshBasicMaterial, casters: TableCasters): void {
  // The plain shader has no shadows. Their values go stale while the top is plain, so this has to
  // run after the top is lit and before the frame is drawn.
  if (!isTableTopLit(material)) return;
  const uniforms: TableUniforms = material.userData.tableUniforms;
  const end = casters.viewSign >= 0 ? 1 : -1;
  const [lampX, lampY, lampZ] = tableLight.shadowLamp;
  uniforms.uShadowLamp.value.set(lampX * end, lampY, lampZ * end);
  const envYaw: number = material.userData.envYaw ?? tableLight.envYaw;
  const cos = Math.cos((envYaw * Math.PI) / 180) * end;
  const sin = Math.sin((envYaw * Math.PI) / 180) * end;
  // A turn about the vertical axis. With `end` −1 both cos and sin change sign, which adds a half
  // turn: at yaw 0, x becomes −x and z becomes −z while y stays.
  uniforms.uEnvRot.value.set(cos, 0, sin, 0, 1, 0, -sin, 0, cos);
  placeCaster(uniforms.uBall.value, casters.ball);
  placeCaster(uniforms.uPaddle0.value, casters.paddles[0]);
  placeCaster(uniforms.uPaddle1.value, casters.paddles[1]);
}

/**
 * The fourth number is the weight by which the shader multiplies the shadow; 0 makes it skip the
 * caster.
 */
function placeCaster(out: Vector4, caster: Readonly<Vec3> | null): void {
  if (caster) out.set(caster.x, caster.y, caster.z, 1);
  else out.set(0, -10, 0, 0);
}
