/** The pictures of the cities: which one this device shows, and the last few that it fetched. */
import { dataSaverOn } from '#device/dataSaving';
import { imageTier } from '#paint/lookPictures';
import { fetchBackdropPicture } from '#paint/pictureFetch';
import { textureDetail } from '#paint/textureUpgrade';

const addresses = import.meta.glob<string>('./backdrops/*/*.webp', {
  eager: true,
  query: '?url',
  import: 'default',
});
const kept = 3;
const fetched = new Map<string, Promise<Blob>>(); // by address, the oldest first

/** Null for a place without a picture. */
export function backdropAddress(backdrop: string): string | null {
  const tier = dataSaverOn() ? 'low' : imageTier(textureDetail());
  return addresses[`./backdrops/${backdrop}/${tier}.webp`] ?? null;
}

/** A city's rounds share one fetch; one that failed is tried again. */
export function fetchCityPicture(address: string): Promise<Blob> {
  const known = fetched.get(address);
  if (known) return known;
  const picture = fetchBackdropPicture(address);
  fetched.set(address, picture);
  picture.catch(() => fetched.delete(address));
  for (const oldest of fetched.keys()) {
    if (fetched.size <= kept) break;
    fetched.delete(oldest);
  }
  return picture;
}

/** It can't be shown: the next visit asks for it anew. */
export function forgetCityPicture(address: string): void {
  fetched.delete(address);
}

/** Ahead of a match. Whether it came shows when the city does. */
export function preloadCityScene(backdrop: string): void {
  const address = backdropAddress(backdrop);
  if (address) void fetchCityPicture(address).catch(() => {});
}
