/**
 * Prints the figures that we watch, one file of this folder each. Machines differ and are noisy: compare
 * ratios, not single times. `npm run bench core` runs one file.
 */
import { readdirSync } from 'node:fs';

export interface Figure {
  name: string;
  value: number;
  unit: string;
  limit?: number;
}

const wanted = process.argv.slice(2);
const here = new URL('.', import.meta.url);

for (const file of readdirSync(here).filter((name) => name.endsWith('.ts') && name !== 'run.ts')) {
  const topic = file.replace(/\.ts$/, '');
  if (wanted.length > 0 && !wanted.includes(topic)) continue;
  console.info(`\n${topic}`);
  const { run }: { run(): Promise<Figure[]> } = await import(new URL(file, here).href);
  for (const { name, value, unit, limit } of await run()) {
    const shown = value.toLocaleString('en', { maximumSignificantDigits: 3 });
    const verdict = limit === undefined ? '' : `   limit ${limit} ${unit}${value > limit ? '   OVER' : ''}`;
    console.info(`  ${name.padEnd(54)}${shown.padStart(9)} ${unit}${verdict}`);
  }
}
