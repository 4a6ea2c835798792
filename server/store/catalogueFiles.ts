/** The catalogue's pictures. They lie beside the sources: this module and the built server are both two folders down. */

import { readFileSync } from 'node:fs';
import type {
  BackgroundPictureArt,
  BallSurfaceArt,
  PaddlePictureArt,
  PictureNetArt,
  TablePictureArt,
} from '#core/catalogue/lookTypes';

export const picturesFolder = new URL('../../server/store/pictures/', import.meta.url);

/** What `index.json` holds under the ids of each type. */
interface PicturesOf {
  paddle: Pick<PaddlePictureArt, 'files' | 'colors'>;
  table: Pick<TablePictureArt, 'files' | 'colors'>;
  background: Pick<BackgroundPictureArt, 'files' | 'colors' | 'bands'>;
  ball: { files: BallSurfaceArt['files']; colors: { color: number; shadow: number } };
  net: { files: PictureNetArt['files']; colors: { accent: number } };
}

export function readPictures(): <T extends keyof PicturesOf>(type: T, id: string) => PicturesOf[T] {
  const index = JSON.parse(readFileSync(new URL('index.json', picturesFolder), 'utf8'));
  return (_type, id) => index[id];
}
