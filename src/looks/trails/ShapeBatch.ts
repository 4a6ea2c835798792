/**
 * Many copies of one flat shape in one draw call, each with a place, a colour and an opacity of its own. A shape can
 * run into a second colour and bend into a second form. Nothing of it shows under the table top.
 */
import {
  AdditiveBlending,
  BufferGeometry,
  type Color,
  DoubleSide,
  DynamicDrawUsage,
  Float32BufferAttribute,
  InstancedBufferAttribute,
  InstancedMesh,
  type Matrix4,
  NormalBlending,
  type Scene,
  ShaderMaterial,
} from 'three';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import type { Shape } from './shapes';

/**
 * Packs per-copy data into flat arrays that two small shaders read, so the corners are uploaded
 * once and the copies anew each frame. A frame goes begin, then add for each copy, then end, which
 * sets how many are drawn and marks the arrays for upload. Everything is allocated at full
 * capacity in the constructor, and the count alone tells which slots hold data of this frame.
 */
interface ShapeLook {
  readonly order: number; // of drawing
  readonly additive?: boolean;
  readonly whiter?: number; // share of white in every colour
}

const { width, length, height } = basePhysicsConfig.table;
/**
 * GLSL needs a decimal point in a float, and toFixed keeps one even for whole numbers: 1 becomes
 * 1.00000.
 */
const glsl = (value: number) => value.toFixed(5);

/**
 * The bend is added before the instance matrix, so it turns and scales with the copy. The world
 * position goes on to the fragment shader for the table test.
 */
const vertexShader = /* glsl */ `
attribute vec3 bent; // from the corner's place to that in the second form
attribute vec2 finish; // brightness, share of the second colour
attribute vec4 light; // colour, opacity
attribute vec4 second; // colour, share of the second form
varying vec4 vLight;
varying vec3 vWorld;

void main() {
  vec4 world = modelMatrix * instanceMatrix * vec4(position + bent * second.w, 1.0);
  gl_Position = projectionMatrix * viewMatrix * world;
  vWorld = world.xyz;
  vLight = vec4(mix(light.rgb, second.rgb, finish.y) * finish.x, light.a);
}
`;

/**
 * Only points inside the table's outline are dropped below its top; beside the table the shape
 * shows at any height.
 */
const fragmentShader = /* glsl */ `
uniform float uWhiter;
varying vec4 vLight;
varying vec3 vWorld;

void main() {
  bool overTable = abs(vWorld.x) < ${glsl(width / 2)} && abs(vWorld.z) < ${glsl(length / 2)};
  if (overTable && vWorld.y < ${glsl(height + 0.0005)}) discard;
  gl_FragColor = vec4(mix(vLight.rgb, vec3(1.0), uWhiter), vLight.a);
  #include <colorspace_fragment>
}
`;

export class ShapeBatch {
  private readonly lights: InstancedBufferAttribute;
  private readonly seconds: InstancedBufferAttribute;
  private readonly attributes: readonly InstancedBufferAttribute[];
  private readonly mesh: InstancedMesh<BufferGeometry, ShaderMaterial>;
  private count = 0;

  constructor(
    scene: Scene,
    private readonly capacity: number,
    shape: Shape,
    { order, additive = false, whiter = 0 }: ShapeLook,
  ) {
    // Four floats for each copy: three for a colour, the fourth for opacity in one array and for
    // the bend in the other.
    const attribute = () =>
      new InstancedBufferAttribute(new Float32Array(4 * capacity), 4).setUsage(DynamicDrawUsage);
    this.lights = attribute();
    this.seconds = attribute();
    const geometry = new BufferGeometry();
    const corners = (values: number[], size: number) => new Float32BufferAttribute(values, size);
    geometry.setAttribute(
      'position',
      corners(
        shape.flatMap(({ at }) => [...at]),
        3,
      ),
    );
    // Stores differences, so a bend of 0 leaves the first form and 1 gives the second. A corner at
    // x = 1 with bentTo at x = 3 stores 2, and a bend of 0.5 puts it at x = 2. Without bentTo the
    // difference is 0.
    geometry.setAttribute(
      'bent',
      corners(
        shape.flatMap(({ at, bentTo = at }) => bentTo.map((v, i) => v - at[i])),
        3,
      ),
    );
    geometry.setAttribute(
      'finish',
      corners(
        shape.flatMap(({ shade, tone = 0 }) => [shade, tone]),
        2,
      ),
    );
    geometry.setAttribute('light', this.lights);
    geometry.setAttribute('second', this.seconds);
    const material = new ShaderMaterial({
      vertexShader,
      fragmentShader,
      uniforms: { uWhiter: { value: whiter } },
      transparent: true,
      depthWrite: false,
      side: DoubleSide,
      blending: additive ? AdditiveBlending : NormalBlending,
    });
    this.mesh = new InstancedMesh(geometry, material, capacity);
    this.mesh.instanceMatrix.setUsage(DynamicDrawUsage);
    this.attributes = [this.mesh.instanceMatrix, this.lights, this.seconds];
    // The copies move each frame, so bounds worked out once would go stale and could hide copies
    // that are in view.
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = order;
    this.mesh.visible = false;
    scene.add(this.mesh);
  }

  begin(): void {
    this.count = 0;
  }

  /** What a full batch can't hold is left out. */
  add(
    place: Readonly<Matrix4>,
    colour: Readonly<Color>,
    opacity: number,
    second: Readonly<Color> = colour,
    bent = 0,
  ): void {
    // A copy too faint to see takes no slot, so it isn't in the count that end returns either.
    if (this.count === this.capacity || opacity <= 0.004) return;
    const i = this.count++;
    // A matrix fills 16 floats, so the third copy, i = 2, starts at element 32.
    place.toArray(this.mesh.instanceMatrix.array, 16 * i);
    this.lights.setXYZW(i, colour.r, colour.g, colour.b, Math.min(1, opacity));
    this.seconds.setXYZW(i, second.r, second.g, second.b, bent);
  }

  /**
   * Slots past the count keep old data but aren't drawn. An empty batch is hidden and uploads
   * nothing.
   */
  end(): number {
    this.mesh.visible = this.count > 0;
    this.mesh.count = this.count;
    if (this.mesh.visible) for (const attribute of this.attributes) attribute.needsUpdate = true;
    return this.count;
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
    this.mesh.dispose();
  }
}
