/** Smoke, fire or steam that rises from the edges of the table, and puffs when the ball bounces. */
import { type BufferGeometry, Mesh, type Scene, type ShaderMaterial } from 'three';
import { clientConfig } from '#clientConfig';
import { basePhysicsConfig, type Side } from '#core/physics/physicsConfig';
import { weatherColours } from '#looks/weather/weatherColours';
import { type HazeKind, hazeMaterial } from './hazeMaterial';
import { type Sheet, sheetGeometry } from './sheets';

const { width, length, height: tableTop } = basePhysicsConfig.table;
const { puff, ...looks } = clientConfig.visuals.looks.pictureFx.table.vapour;
const shapes = { smoke: { density: 1.25 }, fire: { width: 0.6 }, steam: { density: 1.2, width: 0.7 } };
const beside = 0.006; // m off the table's edge

export class TableVapour {
  private readonly mesh: Mesh<BufferGeometry, ShaderMaterial>;

  constructor(scene: Scene, kind: Exclude<HazeKind, 'fog'>, accent?: number) {
    const look = looks[kind];
    const [colour] = weatherColours(kind, accent);
    this.mesh = new Mesh(
      sheetGeometry(edges(look.height)),
      hazeMaterial(kind, colour, { ...look, ...shapes[kind] }),
    );
    this.mesh.renderOrder = 1.4;
    scene.add(this.mesh);
  }

  update(timeS: number, sinceBounceS: number, viewSide: Side): void {
    const { uTime, uBoost } = this.mesh.material.uniforms;
    uTime.value = timeS % 3600;
    uBoost.value = puffAfter(sinceBounceS);
    this.mesh.rotation.y = viewSide === 0 ? 0 : Math.PI; // the far edge is drawn first
  }

  dispose(): void {
    this.mesh.removeFromParent();
    this.mesh.geometry.dispose();
    this.mesh.material.dispose();
  }
}

/** The far end, both sides, the near end. */
function edges(height: number): Sheet[] {
  const x = width / 2 + beside;
  const z = length / 2 + beside;
  const end = width / 2 + 0.04;
  const lines = [
    [-end, -z, end, -z],
    [-x, -length / 2, -x, length / 2],
    [x, -length / 2, x, length / 2],
    [-end, z, end, z],
  ];
  return lines.map(([x0, z0, x1, z1]) => ({
    feet: [
      { x: x0, z: z0 },
      { x: x1, z: z1 },
    ],
    bottom: tableTop,
    height,
  }));
}

/** How much a bounce thickens it. */
export function puffAfter(sinceBounceS: number): number {
  const fadedMs = Math.max(0, 1000 * sinceBounceS - puff.holdMs);
  return puff.amount * Math.max(0, 1 - fadedMs / puff.fadeMs);
}
