import { clientConfig } from '#clientConfig';

const { fov, portraitMinHorizontalFov } = clientConfig.camera;
const maxPortraitFov = 95; // degrees

/** The vertical field of view, in degrees, that a narrow screen needs to still see the table's width. */
export function fovForAspect(aspect: number): number {
  const halfWidth = Math.tan((portraitMinHorizontalFov * Math.PI) / 360);
  const wanted = (2 * Math.atan(halfWidth / aspect) * 180) / Math.PI;
  return Math.max(fov, Math.min(wanted, maxPortraitFov));
}
