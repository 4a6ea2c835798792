/** Bands that run along paths and face the camera, a few of them in one draw call. Along each, u goes from 0 at the ball to 1. */
import {
  BufferGeometry,
  DynamicDrawUsage,
  Float32BufferAttribute,
  Mesh,
  type Scene,
  type ShaderMaterial,
  Vector3,
} from 'three';
import type { TimedPath } from './TimedPath';
import type { TrailTargets } from './trail';

interface RibbonShape {
  /** Full width in metres, at `u` of the band, where the ball was `ageS` ago. */
  width(u: number, ageS: number, strip: number): number;
  /** May move the middle of the band there; `side` runs across it. */
  bend?(middle: Vector3, side: Readonly<Vector3>, ageS: number, strip: number): void;
}

interface RibbonSpan {
  now: number;
  delayS: number; // how long ago the ball was where the band begins
  lengthS: number;
  leastLength: number; // m; a shorter band isn't drawn
}

const tangent = new Vector3();
const side = new Vector3();
const edge = new Vector3();

export class Ribbons {
  private readonly mesh: Mesh<BufferGeometry, ShaderMaterial>;
  private readonly places: Float32BufferAttribute;
  private readonly middles: readonly Vector3[];
  private readonly camera: TrailTargets['camera'];

  constructor(
    { scene, camera }: { scene: Scene; camera: TrailTargets['camera'] },
    strips: number,
    private readonly sections: number,
    private readonly shape: RibbonShape,
    private readonly material: ShaderMaterial,
    order = 5,
  ) {
    this.camera = camera;
    this.middles = Array.from({ length: sections }, () => new Vector3());
    const uvs: number[] = [];
    const triangles: number[] = [];
    for (let strip = 0; strip < strips; strip++) {
      for (let i = 0; i < sections; i++) {
        const u = i / (sections - 1);
        uvs.push(u, 1, u, 0);
        const first = 2 * (strip * sections + i);
        if (i < sections - 1) triangles.push(first, first + 1, first + 2, first + 1, first + 3, first + 2);
      }
    }
    const geometry = new BufferGeometry();
    this.places = new Float32BufferAttribute(3 * 2 * sections * strips, 3).setUsage(DynamicDrawUsage);
    geometry.setAttribute('position', this.places);
    geometry.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
    geometry.setIndex(triangles);
    this.mesh = new Mesh(geometry, material);
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = order;
    this.mesh.visible = false;
    scene.add(this.mesh);
  }

  /** Lays a band along the path; false when there isn't enough of it to see. */
  build(strip: number, path: TimedPath, span: Readonly<RibbonSpan>): boolean {
    const known = this.sample(path, span);
    if (known === 0) {
      this.hide(strip);
      return false;
    }
    for (let i = 0; i < this.sections; i++) this.layAcross(strip, i, Math.min(i, known - 1), known, span);
    this.places.needsUpdate = true;
    return true;
  }

  private hide(strip: number): void {
    const size = 6 * this.sections;
    this.places.array.fill(0, strip * size, (strip + 1) * size);
    this.places.needsUpdate = true;
  }

  set visible(visible: boolean) {
    this.mesh.visible = visible;
  }

  /** How many places along the band are known; 0 when they are too few or too close. */
  private sample(path: TimedPath, { now, delayS, lengthS, leastLength }: Readonly<RibbonSpan>): number {
    let known = 0;
    let length = 0;
    while (known < this.sections) {
      const ageS = delayS + (known / (this.sections - 1)) * lengthS;
      if (!path.at(now - ageS, this.middles[known])) break;
      if (known > 0) length += this.middles[known].distanceTo(this.middles[known - 1]);
      known++;
    }
    return known < 3 || length < leastLength ? 0 : known;
  }

  private layAcross(
    strip: number,
    section: number,
    at: number,
    known: number,
    span: Readonly<RibbonSpan>,
  ): void {
    const { middles, shape, camera } = this;
    tangent.subVectors(middles[Math.max(0, at - 1)], middles[Math.min(known - 1, at + 1)]);
    if (tangent.lengthSq() < 1e-10) tangent.set(0, 0, 1);
    sideways(tangent, middles[at], camera, side);
    const ageS = span.delayS + (at / (this.sections - 1)) * span.lengthS;
    edge.copy(middles[at]);
    shape.bend?.(edge, side, ageS, strip);
    const half = shape.width(section / (this.sections - 1), ageS, strip) / 2;
    const vertex = 2 * (strip * this.sections + section);
    edge.addScaledVector(side, half);
    this.places.setXYZ(vertex, edge.x, edge.y, edge.z);
    edge.addScaledVector(side, -2 * half);
    this.places.setXYZ(vertex + 1, edge.x, edge.y, edge.z);
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.material.dispose();
  }
}

const toCamera = new Vector3();

/** Across a direction, as the camera sees it from that place. */
export function sideways(
  direction: Readonly<Vector3>,
  place: Readonly<Vector3>,
  camera: TrailTargets['camera'],
  out: Vector3,
): Vector3 {
  toCamera.subVectors(camera.position, place);
  out.crossVectors(direction, toCamera);
  return out.lengthSq() < 1e-10 ? out.set(1, 0, 0) : out.normalize();
}
