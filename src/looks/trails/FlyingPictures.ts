/** Small pictures that are thrown, slow down, fall and bounce off the table while they grow and fade. */
import { Color, Vector3 } from 'three';
import type { Vec3 } from '#core/maths/vec3';
import { isOverTable } from '#core/physics/physicsConfig';
import { facing, PictureBatch, type PictureLook } from '#looks/PictureBatch';
import { tableTop } from './space';

interface Flight {
  lifeS: number;
  from: number; // size in metres
  to: number;
  opacity: number;
  fade: number; // the higher, the sooner it pales
  gravity: number; // m/s², up
  drag: number; // 1/s
  bounce: number; // share of the speed; 0: the table doesn't stop it
  turn: number; // radians
  spin: number; // rad/s
  cell: number;
}

const still: Flight = {
  lifeS: 0,
  from: 0,
  to: 0,
  opacity: 1,
  fade: 1,
  gravity: 0,
  drag: 0,
  bounce: 0,
  turn: 0,
  spin: 0,
  cell: 0,
};

interface Flying extends Flight {
  ageS: number;
  readonly pos: Vector3;
  readonly vel: Vector3;
  readonly colour: Color;
}

export class FlyingPictures {
  private readonly items: readonly Flying[];
  private readonly batch: PictureBatch;

  constructor(scene: ConstructorParameters<typeof PictureBatch>[0], count: number, look: PictureLook) {
    this.batch = new PictureBatch(scene, count, look);
    this.items = Array.from({ length: count }, () => ({
      ...still,
      ageS: 0,
      pos: new Vector3(),
      vel: new Vector3(),
      colour: new Color(),
    }));
  }

  /** Left out when all are in the air. */
  launch(
    from: Readonly<Vec3>,
    vel: Readonly<Vec3>,
    colour: Readonly<Color>,
    flight: Pick<Flight, 'lifeS' | 'from'> & Partial<Flight>,
  ): void {
    const item = this.items.find(({ ageS, lifeS }) => ageS >= lifeS);
    if (!item) return;
    Object.assign(item, still, { to: flight.from }, flight);
    item.ageS = 0;
    item.pos.copy(from);
    item.vel.copy(vel);
    item.colour.copy(colour);
  }

  /** How many are in the air. */
  update(dtS: number): number {
    this.batch.begin();
    for (const item of this.items) {
      item.ageS += dtS;
      if (item.ageS >= item.lifeS) continue;
      move(item, dtS);
      const left = 1 - item.ageS / item.lifeS;
      const size = item.to + (item.from - item.to) * left * left;
      const opacity = item.opacity * left ** item.fade;
      this.batch.add(item.pos, size, size, item.turn, item.colour, opacity, facing, item.cell);
    }
    return this.batch.end();
  }

  dispose(): void {
    this.batch.dispose();
  }
}

function move(item: Flying, dtS: number): void {
  const { pos, vel, bounce } = item;
  vel.y += item.gravity * dtS;
  vel.multiplyScalar(Math.exp(-item.drag * dtS));
  pos.addScaledVector(vel, dtS);
  const floor = tableTop + 0.003;
  if (bounce > 0 && pos.y < floor && vel.y < 0 && isOverTable(pos.x, pos.z)) {
    pos.y = floor;
    vel.set(0.7 * vel.x, -bounce * vel.y, 0.7 * vel.z);
    item.spin *= 0.6;
  }
  item.turn += item.spin * dtS;
}
