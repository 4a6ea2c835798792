/**
 * All light effects of the arena in two draw calls: what lies flat is drawn under the player's own paddle, what flies over
 * it.
 *
 * A speck is written once, when it is launched; from then on the graphics card moves, sizes and fades it. When more
 * are launched than there is room for, the oldest go first.
 */
import {
  AdditiveBlending,
  Color,
  DoubleSide,
  DynamicDrawUsage,
  Float32BufferAttribute,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  type PerspectiveCamera,
  ShaderMaterial,
  Vector2,
  type WebGLRenderer,
} from 'three';
import type { Vec3 } from '#core/maths/vec3';
import { SlotRing } from './SlotRing';
import { speckFragmentShader, speckVertexShader } from './speckShader';

/** How one sort of speck looks and flies. */
export interface SpeckKind {
  readonly code: 0 | 1 | 2 | 3;
  readonly streakS: number; // how long ago a spark was where its tail is
  readonly gravity: number; // m/s²
  readonly drag: number; // 1/s
}

const unmoved = { streakS: 0, gravity: 0, drag: 0 };

export const glow: SpeckKind = { code: 1, ...unmoved };
export const flatRing: SpeckKind = { code: 2, ...unmoved };
export const flatPool: SpeckKind = { code: 3, ...unmoved };

export function spark(streakS: number, gravity: number, drag: number): SpeckKind {
  return { code: 0, streakS, gravity, drag };
}

const longAgo = -1e9;
const clockLimit = 600; // s; a 32-bit float still tells milliseconds apart

type SpeckMesh = Mesh<InstancedBufferGeometry, ShaderMaterial>;

export class LightSpecks {
  readonly mesh: SpeckMesh;
  readonly colour = new Color(); // of the specks that are launched next
  readonly slots: SlotRing;
  time = 0; // s
  until = -1; // the time at which the last speck has gone

  private readonly lying: SpeckMesh;
  private readonly launches: InstancedBufferAttribute; // place and time
  private readonly flights: InstancedBufferAttribute; // velocity and life
  private readonly lights: InstancedBufferAttribute; // colour and opacity
  private readonly kinds: InstancedBufferAttribute; // kind, size, streak time, gravity
  private readonly drags: InstancedBufferAttribute;
  private readonly attributes: readonly InstancedBufferAttribute[];
  private readonly uniforms = {
    uTime: { value: 0 },
    uScale: { value: 1 },
    uViewport: { value: new Vector2(1, 1) },
  };

  constructor(capacity: number) {
    this.slots = new SlotRing(capacity);
    const attribute = (size: number) =>
      new InstancedBufferAttribute(new Float32Array(capacity * size), size).setUsage(DynamicDrawUsage);
    this.launches = attribute(4);
    this.flights = attribute(4);
    this.lights = attribute(4);
    this.kinds = attribute(4);
    this.drags = attribute(1);
    this.attributes = [this.launches, this.flights, this.lights, this.kinds, this.drags];
    this.forgetAll();

    const geometry = new InstancedBufferGeometry();
    geometry.setAttribute(
      'position',
      new Float32BufferAttribute([-1, -1, 0, 1, -1, 0, 1, 1, 0, -1, 1, 0], 3),
    );
    geometry.setIndex([0, 1, 2, 0, 2, 3]);
    geometry.setAttribute('iA', this.launches);
    geometry.setAttribute('iB', this.flights);
    geometry.setAttribute('iC', this.lights);
    geometry.setAttribute('iD', this.kinds);
    geometry.setAttribute('iE', this.drags);
    geometry.instanceCount = capacity;

    this.mesh = this.layer(geometry, 9.5, false);
    this.lying = this.layer(geometry, 8.5, true);
    this.mesh.add(this.lying);
    this.mesh.visible = false;
  }

  private layer(geometry: InstancedBufferGeometry, renderOrder: number, flat: boolean): SpeckMesh {
    const material = new ShaderMaterial({
      vertexShader: speckVertexShader,
      fragmentShader: speckFragmentShader,
      uniforms: { ...this.uniforms, uFlat: { value: flat } },
      transparent: true,
      depthWrite: false,
      blending: AdditiveBlending,
      side: DoubleSide,
    });
    const mesh = new Mesh(geometry, material);
    mesh.frustumCulled = false;
    mesh.renderOrder = renderOrder;
    return mesh;
  }

  get alive(): boolean {
    return this.time < this.until;
  }

  spawn(
    kind: SpeckKind,
    at: Readonly<Vec3>,
    velocity: Readonly<Vec3>,
    lifeS: number,
    size: number,
    opacity: number,
  ): void {
    const { r, g, b } = this.colour;
    const slot = this.slots.take();
    this.launches.setXYZW(slot, at.x, at.y, at.z, this.time);
    this.flights.setXYZW(slot, velocity.x, velocity.y, velocity.z, lifeS);
    this.lights.setXYZW(slot, r, g, b, opacity);
    this.kinds.setXYZW(slot, kind.code, size, kind.streakS, kind.gravity);
    this.drags.setX(slot, kind.drag);
    this.until = Math.max(this.until, this.time + lifeS);
  }

  /** Once a frame, before drawing. */
  update(
    stepS: number,
    renderer: Pick<WebGLRenderer, 'getDrawingBufferSize'>,
    camera: PerspectiveCamera,
  ): void {
    this.time += stepS;
    if (this.time > clockLimit && this.time > this.until + 1) this.restartClock();
    const changed = this.slots.flush();
    if (changed) {
      for (const attribute of this.attributes) {
        attribute.addUpdateRange(changed.first * attribute.itemSize, changed.count * attribute.itemSize);
        attribute.needsUpdate = true;
      }
    }
    this.mesh.visible = this.alive;
    if (!this.alive) return;
    const viewport = renderer.getDrawingBufferSize(this.uniforms.uViewport.value);
    this.uniforms.uTime.value = this.time;
    this.uniforms.uScale.value = (viewport.y / 2) * camera.projectionMatrix.elements[5];
  }

  clear(): void {
    this.until = -1;
    this.mesh.visible = false;
  }

  private restartClock(): void {
    this.until -= this.time;
    this.time = 0;
    this.forgetAll();
  }

  private forgetAll(): void {
    const { launches } = this;
    for (let slot = 0; slot < launches.count; slot++) launches.setW(slot, longAgo);
    launches.addUpdateRange(0, launches.array.length);
    launches.needsUpdate = true;
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
    this.lying.material.dispose();
  }
}
