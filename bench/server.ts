/**
 * What one server process answers, on each database, to players of the same machine: they take their share of it. Every
 * answer is for a signed-in player; results and purchases are on the disk before it. Then how it fares with 10,000
 * players who are in a match. Last, what a built file costs it: a crowd that follows one link asks for all of them at once.
 */
import { GameSettings } from '../server/config/GameSettings';
import { openDatabase } from '../server/database/openDatabase';
import { realWorld } from '../server/World';
import { holdCrowd } from '../tools/trials/crowd';
import { fileCosts } from '../tools/trials/fileCosts';
import { GameServer } from '../tools/trials/GameServer';
import { onEachDatabase, type Place } from '../tools/trials/onEachDatabase';
import type { Figure } from './run';

const players = 40;
const each = 50; // requests of a player, one after the other
const sockets = 10_000;
const crowdSeconds = 10;

/** One player's requests. Each comes from an address of its own, so that no limit slows the crowd. */
class Player {
  private token = '';

  constructor(
    private readonly address: string,
    private readonly index: number,
  ) {}

  async call<T>(method: string, path: string, body?: object): Promise<T> {
    const reply = await fetch(this.address + path, {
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

/** Else results that come faster than anybody plays would be refused, which costs less than counting them. */
async function countAnyMatch(address: string): Promise<void> {
  const database = await openDatabase(address, console.error);
  const settings = new GameSettings(database.db, realWorld);
  await database.transaction((tx) => settings.change(tx, { xp: { minMatchMs: 0 } }));
  await database.close();
}

async function measure({ name, database, dataDir }: Place): Promise<Figure[]> {
  await countAnyMatch(database);
  const server = new GameServer({ DATA_DIR: dataDir, DATABASE_URL: database });
  const startMs = await server.start();
  try {
    const crowd = Array.from({ length: players }, (_, index) => new Player(server.address, index + 1));
    await Promise.all(crowd.map((player) => player.signUp()));
    const opened = await openDatabase(database, console.error);
    await opened.db.updateTable('wallets').set({ bolts: 1_000_000 }).execute();
    await opened.close();

    const reads = await perSecond(crowd, (player) => player.call('GET', '/api/me'));
    const results = await perSecond(crowd, (player, turn) => {
      const match = { won: false, scoreFor: turn % 9, scoreAgainst: 11, durationS: 0 };
      return player.call('POST', '/api/me/results', { mode: 'quick', difficulty: 'hard', ...match });
    });
    const { prices } = await crowd[0].call<{ prices: object }>('GET', '/api/store');
    const looks = Object.keys(prices);
    const purchases = await perSecond(crowd, (player, turn) =>
      player.call('POST', '/api/store/buy', { lookId: looks[turn] }),
    );
    const { matches, slowestMs } = await holdCrowd(server, sockets, crowdSeconds);
    return [
      { name: `${name}: from start to the first answer`, value: startMs, unit: 'ms' },
      { name: `${name}: signed-in reads`, value: reads, unit: '/s' },
      { name: `${name}: results`, value: results, unit: '/s' },
      { name: `${name}: purchases`, value: purchases, unit: '/s' },
      { name: `${name}: matches held, of ${sockets / 2}`, value: matches, unit: '' },
      { name: `${name}: the longest wait of a newcomer then`, value: slowestMs, unit: 'ms' },
    ];
  } finally {
    await server.end();
  }
}

export async function run(): Promise<Figure[]> {
  const figures = await onEachDatabase(measure);
  const files = (await fileCosts()).map(({ name, ratio }) => ({
    name: `a ${name}, of what a bare server needs for it`,
    value: ratio,
    unit: '×',
    limit: 2,
  }));
  return [...figures.flat(), ...files];
}
