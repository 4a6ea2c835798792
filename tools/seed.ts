/**
 * Something to look at: a season of play in an empty database, made by the server's own code.
 *
 * The clock walks through 60 days, and ends now. Everybody has the password in SEED_PASSWORD; `owner`, `superadmin`
 * and `admin` may open the operators' console.
 */

import { randomBytes } from 'node:crypto';
import { mkdir } from 'node:fs/promises';
import { Rng } from '#core/maths/Rng';
import { aiLevels } from '#core/opponent/aiProfile';
import { banPlayer } from '../server/accounts/bans';
import { createAccount } from '../server/accounts/createAccount';
import { nameOwner } from '../server/admin/nameOwner';
import { sendMessage } from '../server/messages/sendMessage';
import { recordMatch } from '../server/play/recordMatch';
import { recordResult } from '../server/play/recordResult';
import { closeServices, openServices } from '../server/services';
import { readSettings } from '../server/settings';
import { buy } from '../server/store/buy';
import { offersFor, ownedLooks } from '../server/store/offers';
import { publishRelease } from '../server/store/publishCatalogue';
import { dayMs } from '../server/utcDay';
import { visitEvents } from './seedVisits';

const seasonMs = 60 * dayMs;
const players = 120;
const matches = 200;
const firstNames = 'Ana Bela Chen Dora Emil Fatma Goran Hana Ivo June Kofi Lena'.split(' ');
const countries = ['RO', 'GB', 'SE', 'CN', 'DE', 'JP', 'BR'];
const operators = ['owner', 'superadmin', 'admin'];
const names = [
  ...operators,
  ...Array.from({ length: players - operators.length }, (_, i) => `${firstNames[i % 12]}_${100 + i}`),
];

const password = process.env.SEED_PASSWORD;
if (!password) throw new Error('Name a password for all accounts with SEED_PASSWORD.');

const rng = new Rng(7);
const pick = <T>(list: readonly T[]): T => list[Math.floor(rng.next() * list.length)];
const upTo = (most: number): number => Math.floor(rng.next() * (most + 1));

const end = Date.now();
let clock = end - seasonMs;
const world = { now: () => Math.floor(clock), randomBytes };
const settings = { ...readSettings(process.env), smtpUrl: null, mailOutbox: null }; // these addresses are nobody's
await mkdir(settings.dataDir, { recursive: true, mode: 0o700 });
const services = await openServices(settings, world);
const { database, reports } = services;
const { db } = database;
if (await db.selectFrom('accounts').select('id').limit(1).executeTakeFirst()) {
  await closeServices(services);
  throw new Error(
    'This database has players: a season is made in an empty one. Name a new folder with DATA_DIR.',
  );
}
await publishRelease(services);
const passwordHash = await services.passwords.hash(password); // once: it is slow on purpose

const ids: string[] = [];
while (ids.length < 40) await join();
await nameOwner(services, 'owner');
for (const role of ['superadmin', 'admin'] as const) {
  await db.updateTable('accounts').set({ role }).where('username', '=', role).execute();
}

for (let index = 0; index < matches; index += 1) {
  clock += seasonMs / (matches + 1);
  if (ids.length < players && index % 2 === 0) await join();
  const one = pick(ids);
  const other = pick(ids);
  for (let visit = upTo(4); visit >= 0; visit -= 1) {
    reports.addEvents(visitEvents(rng, visit === 0 ? one : null, world.now()));
  }
  if (index % 3 === 0 || one === other) await playComputer(one, index);
  else await playOnline(one, other, index);
  if (index % 10 === 0) await buyOne(one);
  if (index % 25 === 0) reportError(index);
}

clock = end - dayMs;
await database.transaction(async (tx) => {
  const gift = { kind: 'gift', title: 'Sorry', body: 'For the trouble.', bolts: 50 } as const;
  await sendMessage(tx, world, ids[5], gift, ids[0]);
  const ban = { kind: 'online', reason: 'Left too often.', days: 3, note: 'Third time' } as const;
  await banPlayer(tx, world, ids[6], ban, ids[1]);
});
await reports.write();
await printCounts();
await closeServices(services);

async function join(): Promise<void> {
  const account = { username: names[ids.length], country: pick(countries), newsOptIn: rng.next() < 0.3 };
  const { id } = await database.transaction((tx) => createAccount(tx, world, { ...account, passwordHash }));
  ids.push(id);
}

async function playComputer(player: string, index: number): Promise<void> {
  const won = rng.next() < 0.6;
  const [scoreFor, scoreAgainst] = won ? [11, upTo(9)] : [upTo(9), 11];
  await recordResult(services, player, {
    difficulty: pick(aiLevels),
    won,
    scoreFor,
    scoreAgainst,
    durationMs: 90_000 + index * 1000,
    tour: index % 2 === 0 ? null : { stageId: 'new-york-r1', challenge: won },
  });
}

async function playOnline(one: string, other: string, index: number): Promise<void> {
  const winner = rng.next() < 0.5 ? 0 : 1;
  const lost = upTo(9);
  await recordMatch(services, {
    id: randomBytes(10).toString('hex'),
    kind: index % 5 === 0 ? 'friend' : 'ranked',
    players: [one, other],
    winner,
    score: winner === 0 ? [11, lost] : [lost, 11],
    hits: 40 + upTo(80),
    durationMs: 120_000 + upTo(180_000),
    forfeit: index % 17 === 0 ? 'left' : null,
    notCounted: index % 23 === 0 ? 'short' : null,
    waitMs: 4000 + upTo(20_000),
    ratingGap: upTo(150),
  });
}

/** The dearest look that the player can pay. */
async function buyOne(player: string): Promise<void> {
  await database.transaction(async (tx) => {
    const wallet = await tx
      .selectFrom('wallets')
      .where('accountId', '=', player)
      .select('bolts')
      .executeTakeFirst();
    const { prices } = offersFor(player, await ownedLooks(tx, player), world.now());
    const payable = Object.entries(prices).filter(([, price]) => price <= (wallet?.bolts ?? 0));
    const [dearest] = payable.toSorted(([, a], [, b]) => b - a);
    if (dearest) await buy(services, tx, player, { lookId: dearest[0] }, null);
  });
}

function reportError(index: number): void {
  const isServer = index % 2 === 0;
  reports.addError({
    source: isServer ? 'server' : 'client',
    message: isServer ? 'The mail server refused an address.' : `x${index % 4} is not a function`,
    detail: JSON.stringify({ url: isServer ? 'mail' : '/', stack: 'at hit (/assets/index.js:1:1)' }),
    release: '0.1.0',
    at: world.now(),
  });
}

async function printCounts(): Promise<void> {
  for (const table of [
    'accounts',
    'matches',
    'ledger',
    'ownedLooks',
    'events',
    'errors',
    'bans',
    'messages',
  ] as const) {
    const { count } = await db
      .selectFrom(table)
      .select((row) => row.fn.countAll<number>().as('count'))
      .executeTakeFirstOrThrow();
    console.info(`${table}: ${count}`);
  }
}
