/**
 * The surround: a round wall behind the table that carries a picture of the place.
 *
 * Metres; the table stands at the origin, +z is the near end. A place on the wall is an arc length, 0 at the far
 * point and positive to the right, and an inset toward the middle of the circle.
 */
import { clientConfig } from '#clientConfig';
import type { PictureBands } from '#core/catalogue/lookTypes';
import { clamp } from '#core/maths/detMath';

export type TourTuning = typeof clientConfig.visuals.tour;

const { camera } = clientConfig;
const sceneTuning = clientConfig.visuals.tour;
const { radius, centerZ, arcDeg } = sceneTuning.surround;

export const DEFAULT_BACKDROP_BANDS: Readonly<PictureBands> = { aspect: 1.5, floor: 0.15, barrier: 0.45 };

/** How a picture lies on the wall. */
export interface BackdropPainting {
  width: number;
  height: number;
  bottom: number; // of the picture, above the floor
  repeat: [u: number, v: number]; // with `offset`: from the wall's own 0..1 to the picture's
  offset: [u: number, v: number];
}

interface BackdropView {
  fovDeg: number; // vertical
  planeZ: number; // where the wall is farthest
  planeW: number; // the whole wall
  planeH: number;
  landWidth: number; // what the picture's width should fill
  bands?: Readonly<PictureBands>;
  cfg?: TourTuning;
}

/** The height at which the top edge of the view meets an upright plane across the table. */
export function viewTopOnPlane(fovDeg: number, planeZ: number): number {
  const { height, distance, lookAtY, lookAtZ } = camera;
  const pitch = Math.atan2(height - lookAtY, distance - lookAtZ);
  return height + (distance - planeZ) * Math.tan((fovDeg * Math.PI) / 360 - pitch);
}

/**
 * Fits a picture to the view. Its barrier stands at the wall's foot; a tall view sees more of the wall, so the
 * picture shrinks there and its barrier rises, but never so far that its floor would climb the wall.
 */
export function backdropSizing(view: BackdropView): BackdropPainting {
  const { fovDeg, planeZ, planeW, planeH, landWidth } = view;
  const { bands = DEFAULT_BACKDROP_BANDS, cfg = sceneTuning } = view;
  const { aspect, floor, barrier } = bands;
  const viewTop = viewTopOnPlane(fovDeg, planeZ);
  const lift = clamp((viewTop - cfg.liftFromM) * cfg.liftRate, 0, 1);
  const barrierTop = cfg.barrierTopM * lift;

  const fitHeight = (landWidth * cfg.squash) / aspect;
  const needHeight = (viewTop + cfg.topMarginM - barrierTop) / Math.max(0.1, 1 - barrier);
  const tallHeight = Math.min(fitHeight, Math.max(cfg.minHeightM, needHeight));
  const height = Math.min(cfg.maxHeightM, fitHeight + (tallHeight - fitHeight) * lift);

  const bottom = Math.min(barrierTop, Math.max(0, barrier - floor) * height) - barrier * height;
  const width = (height * aspect) / cfg.squash;
  return {
    width,
    height,
    bottom,
    repeat: [planeW / width, planeH / height],
    offset: [0.5 - planeW / 2 / width, -bottom / height],
  };
}

/** A place on the wall; whatever stands there with this yaw faces the middle of the circle. */
export function surroundPoint(arc: number, inset = 0): { x: number; z: number; yaw: number } {
  const angle = arc / radius;
  return {
    x: (radius - inset) * Math.sin(angle),
    z: centerZ - (radius - inset) * Math.cos(angle),
    yaw: -angle,
  };
}

/** The length of the whole wall, and its farthest point. */
export function surroundSpan(): { arc: number; farZ: number } {
  return { arc: (radius * arcDeg * Math.PI) / 180, farZ: centerZ - radius };
}
