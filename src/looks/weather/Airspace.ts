/**
 * Where weather may be: a strip in front of the backdrop, above its barrier, beyond the table, and up to the top of
 * what the camera sees.
 *
 * Metres. A place on the wall is an arc length, 0 at the far point and positive to the right, a height above the floor
 * and an inset toward the table. All of it turns with the view, so that the player always looks at the far point.
 */
import { type PerspectiveCamera, Vector3 } from 'three';
import { clientConfig } from '#clientConfig';
import type { PictureBands } from '#core/catalogue/lookTypes';
import type { Vec3 } from '#core/maths/vec3';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import { type BackdropPainting, surroundSpan, viewTopOnPlane } from '#view/surround';

export const nearestInset = 0.12;
export const farthestInset = 0.6;

const { camera, visuals } = clientConfig;
const { radius, centerZ, height: wallHeight } = visuals.tour.surround;
const { arc: wallArc, farZ } = surroundSpan();
const followRate = 4; // 1/s

/** How far to each side it stays beyond the table's far end. */
const clearSpan =
  radius * Math.acos((centerZ + basePhysicsConfig.table.length / 2 + 0.2) / (radius - farthestInset));

/** How far to each side the wall is in sight. */
function seenSpan(fovDeg: number, aspect: number): number {
  const angle = Math.min(1.5, Math.atan(Math.tan((fovDeg * Math.PI) / 360) * aspect));
  const behind = camera.distance - centerZ;
  const across = behind * Math.sin(angle);
  const reach = behind * Math.cos(angle) + Math.sqrt(radius ** 2 - across ** 2);
  return radius * Math.atan2(reach * Math.sin(angle), reach * Math.cos(angle) - behind);
}

/** The plane through the camera and the upper edge of its picture: y = rise + slopeX x + slopeZ z. */
interface ViewTop {
  rise: number;
  slopeX: number;
  slopeZ: number;
}

export class Airspace {
  halfSpan = 1; // arc length to each side
  bottom = 1;
  top = 2;

  private ceiling = wallHeight; // of the picture and the wall
  private readonly viewTop: ViewTop = { rise: 2, slopeX: 0, slopeZ: 0 };
  private follows = false; // has seen the camera

  /** After a change of the picture's place or of the view. */
  layout(painting: BackdropPainting, { barrier }: PictureBands, fovDeg: number, aspect: number): void {
    const { width, height, bottom } = painting;
    const widest = Math.min(width / 2, wallArc / 2, clearSpan, seenSpan(fovDeg, aspect) + 0.6);
    this.halfSpan = Math.max(0.25, widest);
    this.bottom = Math.max(1.1, bottom + Math.max(0.4, barrier) * height);
    this.ceiling = Math.min(bottom + height, wallHeight);
    this.follows = false;
    this.raiseTo(viewTopOnPlane(fovDeg, farZ));
  }

  /** The camera sways and zooms; the weather follows it softly. */
  follow(view: PerspectiveCamera, viewSign: 1 | -1, dtS: number): void {
    if (!measureViewTop(view, viewSign, measured)) return;
    const share = this.follows ? Math.min(1, dtS * followRate) : 1;
    const { viewTop } = this;
    viewTop.rise += (measured.rise - viewTop.rise) * share;
    viewTop.slopeX += (measured.slopeX - viewTop.slopeX) * share;
    viewTop.slopeZ += (measured.slopeZ - viewTop.slopeZ) * share;
    this.follows = true;
    this.raiseTo(viewTop.rise + viewTop.slopeZ * farZ);
  }

  private raiseTo(viewTop: number): void {
    this.top = Math.max(this.bottom + 0.8, Math.min(this.ceiling, viewTop + 0.25));
  }

  /** The highest place there that the player sees. */
  topAt(arc: number, inset: number): number {
    if (!this.follows) return this.top;
    placeOnWall(arc, 0, inset, 1, place);
    const { rise, slopeX, slopeZ } = this.viewTop;
    const seen = rise + slopeX * place.x + slopeZ * place.z;
    return Math.min(this.top, Math.max(this.bottom + 0.4, seen));
  }
}

export function placeOnWall(arc: number, y: number, inset: number, viewSign: 1 | -1, out: Vec3): void {
  const angle = arc / radius;
  out.x = viewSign * (radius - inset) * Math.sin(angle);
  out.y = y;
  out.z = viewSign * (centerZ - (radius - inset) * Math.cos(angle));
}

/** False when the upper edge of the picture is upright, so that nothing lies under it. */
function measureViewTop(view: PerspectiveCamera, viewSign: 1 | -1, out: ViewTop): boolean {
  const { position } = view;
  left.set(-1, 1, 0.5).unproject(view).sub(position);
  right.set(1, 1, 0.5).unproject(view).sub(position);
  const normal = left.cross(right);
  if (Math.abs(normal.y) < 1e-6 * normal.length()) return false;
  const slopeX = -normal.x / normal.y;
  const slopeZ = -normal.z / normal.y;
  out.rise = position.y - slopeX * position.x - slopeZ * position.z;
  out.slopeX = viewSign * slopeX;
  out.slopeZ = viewSign * slopeZ;
  return true;
}

const measured: ViewTop = { rise: 0, slopeX: 0, slopeZ: 0 };
const left = new Vector3();
const right = new Vector3();
const place = new Vector3();
