/** Table tops, nets and glow masks from pictures. A stand-in in the look's colours shows until the picture has come. */
import { ClampToEdgeWrapping, LinearFilter, SRGBColorSpace, Texture } from 'three';
import { clientConfig } from '#clientConfig';
import { basePhysicsConfig } from '#core/physics/physicsConfig';
import { canvasTexture, flatCanvas } from './canvas';
import { black, cssColour, cssFaded } from './colours';
import { loadLookImage, loadLookPictures } from './lookPictureLoading';
import { catalogFileUrl } from './lookPictures';
import { attachTableTopParams, type TableStyle } from './lookStyles';
import { fitPaddlePicture } from './paddlePictures';

const { imageTable, netPicture } = clientConfig.visuals.looks;
const { table, net } = basePhysicsConfig;

export function imageTableTexture(id: string, { surface, line, highlight }: TableStyle): Texture {
  const texture = canvasTexture(() => flatCanvas(4, 4, cssColour(surface)));
  attachTableTopParams(texture, { line, highlight, ...imageTable });
  loadLookPictures(texture, id);
  return texture;
}

/** White where a look glows, black elsewhere; a paddle's is cut like its picture. */
export function glowPictureTexture(url: string, paddle: boolean): Texture {
  const texture = new Texture(flatCanvas(2, 2, black(1)));
  texture.anisotropy = 4;
  texture.colorSpace = SRGBColorSpace;
  texture.needsUpdate = true;
  loadLookImage(texture, () => [url], paddle ? (picture) => fitPaddlePicture(picture, {}) : undefined);
  return texture;
}

/** The picture repeats along the net and fills the part's height. */
const netParts = {
  mesh: {
    height: net.height - net.tapeDepth,
    aspect: netPicture.meshAspect,
    standIn: netPicture.standInAlpha,
  },
  tape: { height: net.tapeDepth, aspect: netPicture.tapeAspect, standIn: 1 },
} as const;

export function netPictureTexture(file: string, part: keyof typeof netParts, accent: number): Texture {
  const { height, aspect, standIn } = netParts[part];
  const length = table.width + 2 * net.overhang;
  const texture = canvasTexture(
    () => flatCanvas(4, 4, cssFaded(accent, standIn)),
    [length / (height * aspect), 1],
  );
  texture.wrapT = ClampToEdgeWrapping;
  texture.magFilter = LinearFilter;
  texture.anisotropy = netPicture.anisotropy;
  loadLookImage(texture, () => [catalogFileUrl(file)]);
  return texture;
}
