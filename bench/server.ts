/**
 * What one server process answers, on each database, to players of the same machine: they take their share of it. Every
 * answer is for a signed-in player; results and purchases are on the disk before it.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { openDatabase } from '../server/database/openDatabase';
import { findPostgres, startCluster } from '../server/database/testCluster';
import type { Figure } from './run';

const players = 40;
const each = 50; // requests of a player, one after the other
const port = 20_000 + (process.pid % 20_000);
const address = `http://127.0.0.1:${port}`;

/** One player's requests. Each comes from an address of its own, so that no limit slows the crowd. */
class Player {
  private token = '';

  constructor(private readonly index: number) {}

  async call<T>(method: string, path: string, body?: object): Promise<T> {
    const reply = await fetch(address + path, {
      method,
      headers: {
        authorization: `Bearer ${this.token}`,
        'x-forwarded-for': `10.0.0.${this.index}`,
        ...(body && { 'content-type': 'application/json' }),
      },
      body: body && JSON.stringify(body),
    });
    if (!reply.ok) throw new Error(`${method} ${path}: ${await reply.text()}`);
    return reply.json();
  }

  async signUp(): Promise<void> {
    const form = { username: `player_${this.index}`, password: 'correct horse', country: 'GB' };
    ({ token: this.token } = await this.call<{ token: string }>('POST', '/api/auth/register', form));
    await this.call('GET', '/api/store'); // opens the wallet
  }
}

async function perSecond(crowd: Player[], request: (player: Player, turn: number) => Promise<unknown>) {
  const startedAt = performance.now();
  await Promise.all(
    crowd.map(async (player) => {
      for (let turn = 0; turn < each; turn++) await request(player, turn);
    }),
  );
  return (crowd.length * each * 1000) / (performance.now() - startedAt);
}

async function firstAnswer(server: ChildProcess): Promise<void> {
  while (server.exitCode === null) {
    if (await fetch(`${address}/api/config`).catch(() => null)) return;
    await wait(2);
  }
  throw new Error('The server ended before it answered.');
}

async function measure(name: string, database: string, dataDir: string): Promise<Figure[]> {
  const startedAt = performance.now();
  const server = spawn(process.execPath, ['dist/server/main.js'], {
    env: {
      ...process.env,
      HOST: '127.0.0.1',
      PORT: String(port),
      DATA_DIR: dataDir,
      DATABASE_URL: database,
      TRUST_PROXY: '127.0.0.1',
    },
    stdio: ['ignore', 'ignore', 'inherit'],
  });
  const ended = new Promise((resolve) => server.once('exit', resolve));
  try {
    await firstAnswer(server);
    const startMs = performance.now() - startedAt;
    const crowd = Array.from({ length: players }, (_, index) => new Player(index + 1));
    await Promise.all(crowd.map((player) => player.signUp()));
    const opened = await openDatabase(database, console.error);
    await opened.db.updateTable('wallets').set({ bolts: 1_000_000 }).execute();
    await opened.close();

    const reads = await perSecond(crowd, (player) => player.call('GET', '/api/me'));
    const results = await perSecond(crowd, (player, turn) => {
      const match = { won: false, scoreFor: turn % 10, scoreAgainst: 11, durationS: 60 + turn };
      return player.call('POST', '/api/me/results', { mode: 'quick', difficulty: 'hard', ...match });
    });
    const { prices } = await crowd[0].call<{ prices: object }>('GET', '/api/store');
    const looks = Object.keys(prices);
    const purchases = await perSecond(crowd, (player, turn) =>
      player.call('POST', '/api/store/buy', { lookId: looks[turn] }),
    );
    return [
      { name: `${name}: from start to the first answer`, value: startMs, unit: 'ms' },
      { name: `${name}: signed-in reads`, value: reads, unit: '/s' },
      { name: `${name}: results`, value: results, unit: '/s' },
      { name: `${name}: purchases`, value: purchases, unit: '/s' },
    ];
  } finally {
    server.kill('SIGTERM');
    await ended;
  }
}

export async function run(): Promise<Figure[]> {
  const dataDir = mkdtempSync(join(tmpdir(), 'kestrova-'));
  const programs = findPostgres();
  const cluster = programs ? await startCluster(programs) : null;
  try {
    return [
      ...(await measure('file', join(dataDir, 'kestrova.db'), dataDir)),
      ...(cluster ? await measure('PostgreSQL', cluster.address('postgres'), dataDir) : []),
    ];
  } finally {
    await cluster?.stop();
    rmSync(dataDir, { recursive: true });
  }
}
