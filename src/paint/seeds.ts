/** Chance for painters: a seed, a look id or a city name always gives the same picture. */
import { Rng } from '#core/maths/Rng';

/** A number in [0, 1) at every call. */
export type Random = () => number;

export function paintRandom(seed: number): Random {
  const rng = new Rng(seed);
  return () => rng.next();
}

/** 32-bit FNV-1a over the text's code units. */
export function textHash32(text: string): number {
  let hash = 0x811c9dc5;
  for (let i = 0; i < text.length; i++) hash = Math.imul(hash ^ text.charCodeAt(i), 0x01000193);
  return hash >>> 0;
}

/** The generator that lays out a city: keyed by text. */
export function seededRandom(text: string): Random {
  let state = textHash32(text);
  return () => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return state / 4294967296;
  };
}
