/** Fog, smoke, fire or steam along the backdrop, in one draw call. */
import { BufferGeometry, Mesh, type Scene, type ShaderMaterial } from 'three';
import { type Airspace, nearestInset } from '#looks/weather/Airspace';
import { weatherColours } from '#looks/weather/weatherColours';
import { surroundPoint } from '#view/surround';
import { type HazeKind, type HazeLook, hazeMaterial } from './hazeMaterial';
import { sheetGeometry } from './sheets';

const looks: Readonly<Record<HazeKind, HazeLook & { height: number }>> = {
  fog: { height: 2, rise: 0.09, scale: 2, width: 2.2, opacity: 0.8, density: 1.35, calm: 0.3 },
  smoke: { height: 2.2, rise: 0.25, scale: 1.8, opacity: 0.95, density: 1.4, bottomFade: 0.3, calm: 0.5 },
  fire: {
    height: 1.5,
    rise: 2,
    scale: 2.3,
    width: 0.6,
    opacity: 0.8,
    density: 1.18,
    bottomFade: 0.12,
    calm: 0.5,
  },
  steam: {
    height: 2,
    rise: 0.6,
    scale: 2,
    width: 0.5,
    opacity: 1,
    density: 1.35,
    bottomFade: 0.3,
    calm: 0.3,
  },
};
const pieces = 32; // of a bent sheet

export class WallHaze {
  private readonly mesh: Mesh<BufferGeometry, ShaderMaterial>;

  constructor(
    scene: Scene,
    private readonly air: Airspace,
    private readonly kind: HazeKind,
    accent: number | undefined,
    isLow: boolean,
  ) {
    const [colour] = weatherColours(kind, accent);
    // The low picture tier sums three layers of noise instead of four, which spares the fragment
    // shader work.
    const material = hazeMaterial(kind, colour, { ...looks[kind], octaves: isLow ? 3 : 4 });
    // Empty until the first `layout`, which has to come before anything can be seen.
    this.mesh = new Mesh(new BufferGeometry(), material);
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = -9; // right after the backdrop
    scene.add(this.mesh);
  }

  /**
   * Reads the air's bounds, so the air must be laid out first. With air from 1.1 to 2.39 the foot
   * is at 0.65, and smoke is cut from 2.2 to 2.14 high, while fog keeps its 2.
   */
  layout(): void {
    const { halfSpan, bottom, top } = this.air;
    const foot = Math.max(0.6, bottom - 0.45);
    const height = Math.max(0.6, Math.min(looks[this.kind].height, top + 0.4 - foot));
    const feet = Array.from({ length: pieces + 1 }, (_, i) =>
      surroundPoint(halfSpan * ((2 * i) / pieces - 1), nearestInset + 0.1),
    );
    // Three.js does not free a replaced geometry's GPU buffers by itself, so each new layout would
    // otherwise leave the old ones behind.
    this.mesh.geometry.dispose();
    this.mesh.geometry = sheetGeometry([{ feet, bottom: foot, height }]);
  }

  step(dtS: number, viewSign: 1 | -1): void {
    const { uTime } = this.mesh.material.uniforms;
    // Wrapping each hour keeps the number small enough for the shader's floats.
    uTime.value = (uTime.value + dtS) % 3600;
    // Half a turn about the vertical axis puts the sheet at the other end, opposite the player on
    // that side.
    this.mesh.rotation.y = viewSign === 1 ? 0 : Math.PI;
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
  }
}
