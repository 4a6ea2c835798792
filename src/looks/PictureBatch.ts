/**
 * Many small pictures in one draw call: each faces the camera, or lies flat on the table, and is turned in its plane.
 *
 * `begin`, `add` for each picture of this frame, `end`.
 */
import {
  AdditiveBlending,
  type Color,
  DoubleSide,
  DynamicDrawUsage,
  Float32BufferAttribute,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  NormalBlending,
  type Scene,
  ShaderMaterial,
  type Texture,
} from 'three';
import type { Vec3 } from '#core/maths/vec3';

export interface PictureLook {
  readonly picture: Texture;
  readonly order: number; // of drawing
  readonly additive: boolean;
  /** Above 0, the picture's brightness, so many times, shades the colour; else its own colours are tinted. */
  readonly gain?: number;
  readonly cells?: number; // across and down the picture
}

export const facing = 0;
export const leftHalf = 1; // faces the camera, and only its left half is there
export const lying = 2;
export type Pose = typeof facing | typeof leftHalf | typeof lying;

const vertexShader = /* glsl */ `
attribute vec4 place; // centre, turn
attribute vec4 shape; // width, height, pose, cell
attribute vec4 light; // colour, opacity
uniform float uCells;
varying vec2 vUv;
varying vec4 vLight;
varying float vCut;

void main() {
  float c = cos(place.w);
  float s = sin(place.w);
  vec2 q = position.xy * shape.xy;
  q = vec2(q.x * c - q.y * s, q.x * s + q.y * c);
  vec4 view = shape.z > 1.5
    ? viewMatrix * vec4(place.xyz + vec3(q.x, 0.0, -q.y), 1.0)
    : viewMatrix * vec4(place.xyz, 1.0) + vec4(q, 0.0, 0.0);
  gl_Position = projectionMatrix * view;
  float row = floor((shape.w + 0.5) / uCells);
  vec2 corner = vec2(shape.w - row * uCells, uCells - 1.0 - row);
  vUv = (corner + position.xy + 0.5) / uCells;
  vLight = light;
  vCut = shape.z > 0.5 && shape.z < 1.5 ? position.x : -1.0;
}
`;

const fragmentShader = /* glsl */ `
uniform sampler2D uPicture;
uniform float uGain;
varying vec2 vUv;
varying vec4 vLight;
varying float vCut;

void main() {
  if (vCut > 0.0) discard;
  vec4 texel = texture2D(uPicture, vUv);
  float brightness = (texel.r + texel.g + texel.b) / 3.0;
  vec3 shade = uGain > 0.0 ? vec3((0.35 + 0.9 * brightness) * uGain) : texel.rgb;
  gl_FragColor = vec4(vLight.rgb * shade, texel.a * vLight.a);
  #include <colorspace_fragment>
}
`;

/** A texture without its picture would draw as a black square. */
export const hasPicture = (texture: Texture) => texture.version > 0;

export class PictureBatch {
  private count = 0;
  private readonly places: InstancedBufferAttribute;
  private readonly shapes: InstancedBufferAttribute;
  private readonly lights: InstancedBufferAttribute;
  private readonly attributes: readonly InstancedBufferAttribute[];
  private readonly mesh: Mesh<InstancedBufferGeometry, ShaderMaterial>;

  constructor(
    scene: Scene,
    private readonly capacity: number,
    private readonly look: PictureLook,
  ) {
    const attribute = () =>
      new InstancedBufferAttribute(new Float32Array(4 * capacity), 4).setUsage(DynamicDrawUsage);
    this.places = attribute();
    this.shapes = attribute();
    this.lights = attribute();
    this.attributes = [this.places, this.shapes, this.lights];
    const geometry = new InstancedBufferGeometry();
    const square = [-0.5, -0.5, 0, 0.5, -0.5, 0, 0.5, 0.5, 0, -0.5, 0.5, 0];
    geometry.setAttribute('position', new Float32BufferAttribute(square, 3));
    geometry.setIndex([0, 1, 2, 0, 2, 3]);
    geometry.setAttribute('place', this.places);
    geometry.setAttribute('shape', this.shapes);
    geometry.setAttribute('light', this.lights);
    const material = new ShaderMaterial({
      vertexShader,
      fragmentShader,
      uniforms: {
        uPicture: { value: look.picture },
        uGain: { value: look.gain ?? 0 },
        uCells: { value: look.cells ?? 1 },
      },
      transparent: true,
      depthWrite: false,
      side: DoubleSide,
      blending: look.additive ? AdditiveBlending : NormalBlending,
    });
    this.mesh = new Mesh(geometry, material);
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = look.order;
    this.mesh.visible = false;
    scene.add(this.mesh);
  }

  begin(): void {
    this.count = 0;
  }

  /** Sizes in metres, the turn in radians. What a full batch can't hold is left out. */
  add(
    at: Readonly<Vec3>,
    width: number,
    height: number,
    turn: number,
    colour: Readonly<Color>,
    opacity: number,
    pose: Pose = facing,
    cell = 0,
  ): void {
    if (this.count === this.capacity || opacity <= 0 || width <= 0) return;
    const i = this.count++;
    this.places.setXYZW(i, at.x, at.y, at.z, turn);
    this.shapes.setXYZW(i, width, height, pose, cell);
    this.lights.setXYZW(i, colour.r, colour.g, colour.b, opacity);
  }

  end(): number {
    this.mesh.visible = this.count > 0 && hasPicture(this.look.picture);
    this.mesh.geometry.instanceCount = this.count;
    if (this.mesh.visible) for (const attribute of this.attributes) attribute.needsUpdate = true;
    return this.count;
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
  }
}
