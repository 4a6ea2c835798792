/** Where the pictures of looks are found: the game's own among its files, those of the catalogue on its server. */
import { apiBase } from '#buildSettings';
import { lookById } from '#core/catalogue/currentCatalogue';
import { builtInPaddleStyles, pictureTableColours } from './builtInStyles';
import type { TextureDetail } from './textureUpgrade';

export type PictureTier = 'high' | 'low';

/** Each has a WebP file a tier. */
const builtInPictureLooks: readonly string[] = [
  ...Object.keys(builtInPaddleStyles).filter((id) => builtInPaddleStyles[id].pattern === 'image'),
  ...Object.keys(pictureTableColours),
];

export function catalogFileUrl(name: string): string {
  return `${apiBase}/api/catalog/files/${name}`;
}

/** Null for a look that is painted by the game. */
export function lookImageUrl(id: string, tier: PictureTier): string | null {
  if (builtInPictureLooks.includes(id)) return `/assets/looks/${tier}/${id}.webp`;
  const art = lookById(id)?.art;
  return art?.kind === 'image' || art?.kind === 'ball-surface' ? catalogFileUrl(art.files[tier]) : null;
}

/** The mask of the parts that glow. */
export function lookGlowUrl(id: string): string | null {
  const art = lookById(id)?.art;
  return art?.kind === 'image' && art.files.glow ? catalogFileUrl(art.files.glow) : null;
}

export function ballRingUrl(id: string): string | null {
  const art = lookById(id)?.art;
  return art?.kind === 'ball-surface' && art.files.ring ? catalogFileUrl(art.files.ring) : null;
}

export function imageTier({ table }: TextureDetail): PictureTier {
  return table >= 1024 ? 'high' : 'low';
}
