/** What it costs to give out a built file, as a multiple of what a bare server needs that only reads and sends it. */

import { mkdtempSync, readdirSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { GameServer } from './GameServer';

const visitors = 20;
const each = 100; // requests of a visitor, one after the other
const rounds = 3; // in turn, since the machine has other work at times

interface FileCost {
  name: string;
  ratio: number;
}

/** Processor time of one answer, ms. */
async function costOf(server: GameServer, path: string): Promise<number> {
  const before = await server.cpuMs();
  await Promise.all(
    Array.from({ length: visitors }, async () => {
      for (let turn = 0; turn < each; turn++) await (await fetch(server.address + path)).arrayBuffer();
    }),
  );
  return ((await server.cpuMs()) - before) / (visitors * each);
}

export async function fileCosts(): Promise<FileCost[]> {
  const dataDir = mkdtempSync(join(tmpdir(), 'kestrova-'));
  const game = new GameServer({ DATA_DIR: dataDir });
  const bare = new GameServer({}, 'tools/trials/bareServer.mjs');
  const bySize = readdirSync('dist/site/assets')
    .map((name) => ({ name, size: statSync(`dist/site/assets/${name}`).size }))
    .toSorted((a, b) => a.size - b.size);
  const scripts = bySize.filter(({ name }) => name.endsWith('.js.gz'));
  const pictures = bySize.filter(({ name }) => name.endsWith('.webp'));
  const files = { 'small script': scripts[0], 'big script': scripts.at(-1), picture: pictures.at(-1) };
  try {
    await Promise.all([game.start(), bare.start()]);
    const costs: FileCost[] = [];
    for (const [name, file] of Object.entries(files)) {
      const sent = `/assets/${file?.name}`;
      const asked = sent.replace(/\.gz$/, ''); // by a browser, which gets the compressed one
      const ratios: number[] = [];
      for (let round = 0; round < rounds; round++) {
        ratios.push((await costOf(game, asked)) / (await costOf(bare, sent)));
      }
      costs.push({ name, ratio: ratios.toSorted((a, b) => a - b)[rounds >> 1] });
    }
    return costs;
  } finally {
    await Promise.all([game.end(), bare.end()]);
    rmSync(dataDir, { recursive: true });
  }
}
