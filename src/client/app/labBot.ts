import { clamp } from '#core/maths/detMath';

/** For test runs: with `debug` and `labbot` an automatic player takes the drills, with that error rate. */
export function labBotFromUrl(query: string): number | undefined {
  const params = new URLSearchParams(query);
  const rate = params.get('labbot');
  if (rate === null || !params.has('debug')) return undefined;
  return clamp(Number(rate) || 0, 0, 1);
}
