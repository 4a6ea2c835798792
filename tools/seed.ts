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
import { createAccount } from '../server/accounts/createAccount';
import { writeLink } from '../server/accounts/mailLinks';
import { nameOwner } from '../server/admin/nameOwner';
import { recordMatch } from '../server/play/recordMatch';
import { recordResult } from '../server/play/recordResult';
import { closeServices, openServices } from '../server/services';
import { readSettings } from '../server/settings';
import { buy } from '../server/store/buy';
import { offersFor, ownedLooks } from '../server/store/offers';
import { publishRelease } from '../server/store/publishCatalogue';
import { dayMs } from '../server/utcDay';
import { operatorsDay } from './season/operatorsDay';
import { visitEvents } from './season/visits';

const seasonMs = 60 * dayMs;
const players = 120;
const matches = 200;
const firstNames = 'Ana Bela Chen Dora Emil Fatma Goran Hana Ivo June Kofi Lena'.split(' ');
const countries = ['RO', 'GB', 'SE', 'CN', 'DE', 'JP', 'BR'];
const operators = ['owner', 'superadmin', 'admin'];
/**
 * Operators come first, which the slice that picks the cast relies on. The running number keeps
 * names apart when the twelve first names repeat.
 */
const names = [
  ...operators,
  ...Array.from({ length: players - operators.length }, (_, i) => `${firstNames[i % 12]}_${100 + i}`),
];

const password = process.env.SEED_PASSWORD;
if (!password) throw new Error('Name a password for all accounts with SEED_PASSWORD.');

/**
 * A fixed seed, from which all choices are drawn in order. An extra draw anywhere changes
 * everything after it. Ids from randomBytes and the times still differ between runs.
 */
const rng = new Rng(7);
const pick = <T>(list: readonly T[]): T => list[Math.floor(rng.next() * list.length)];
/**
 * Includes the upper end: upTo(9) gives 0 to 9.
 */
const upTo = (most: number): number => Math.floor(rng.next() * (most + 1));

const end = Date.now();
/**
 * One object for the whole run: world.now reads it, the loop below and operatorsDay move it.
 * Replacing it, rather than changing its now, would leave the services in the past.
 */
const clock = { now: end - seasonMs };
const world = { now: () => Math.floor(clock.now), randomBytes };
const settings = { ...readSettings(process.env), smtpUrl: null, mailOutbox: null }; // these addresses are nobody's
// Only the folder's owner may enter it, if it is created here.
await mkdir(settings.dataDir, { recursive: true, mode: 0o700 });
const services = await openServices(settings, world);
const { database, mailer, reports } = services;
const { db } = database;
// Asked before anything is written. The services are closed first, then the error ends the run.
if (await db.selectFrom('accounts').select('id').limit(1).executeTakeFirst()) {
  await closeServices(services);
  throw new Error(
    'This database has players: a season is made in an empty one. Name a new folder with DATA_DIR.',
  );
}
await publishRelease(services);
const passwordHash = await services.passwords.hash(password); // once: it is slow on purpose

const ids: string[] = [];
// One at a time, because join takes its name from the number of ids so far. Two at once would take
// the same name.
while (ids.length < 40) await join();
await nameOwner(services, 'owner');
// Roles are set straight in the table, after the joins above have made these accounts.
for (const role of ['superadmin', 'admin'] as const) {
  await db.updateTable('accounts').set({ role }).where('username', '=', role).execute();
}

// Starts at 1 and so makes 199 matches; the cheat's match after the loop is the 200th.
for (let index = 1; index < matches; index += 1) {
  // 199 steps of 59/200 of a day come to about 58.7 days, which leaves room for the operators'
  // thirteen hours before the end.
  clock.now += (seasonMs - dayMs) / matches; // the last day is the operators'
  // From 40 players, one more joins at each even index, so all 120 are there at index 160.
  if (ids.length < players && index % 2 === 0) await join();
  const one = pick(rng.next() < 0.5 ? ids.slice(-15) : ids); // newcomers play most
  const other = pick(ids);
  // One to five visits, of which only the last belongs to the player. The others are anonymous.
  for (let visit = upTo(4); visit >= 0; visit -= 1) {
    reports.addEvents(visitEvents(rng, visit === 0 ? one : null, world.now()));
  }
  // Both picks can fall on the same player, who cannot be paired with themselves and so meets the
  // computer.
  if (index % 3 === 0 || one === other) await playComputer(one, index);
  else await playOnline(one, other, index);
  if (index % 10 === 0) await buyOne(one);
  if (index % 25 === 0) reportError(index);
}

const [cheat, unlucky, loud, leaver, helper] = ids.slice(operators.length);
/**
 * The 0 makes the cheat the winner, as the cast requires. Index 1 avoids the special cases in
 * playOnline: it is ranked, has enough hits and is not forfeited.
 */
const match = await playOnline(cheat, unlucky, 1, 0); // the last one
await operatorsDay(services, clock, password, { cheat, match, unlucky, loud, leaver, helper });
console.info(`${players} players and ${matches} matches are in ${settings.dataDir}.`);

async function join(): Promise<void> {
  const username = names[ids.length];
  const address = `${username.toLowerCase()}@mail.example`;
  const isConfirmed = operators.includes(username) || rng.next() < 0.5;
  // Of the unconfirmed players, about three in ten have an address that waits for its link; the
  // others have none.
  const pendingEmail = !isConfirmed && rng.next() < 0.3 ? address : null;
  const mail = await database.transaction(async (tx) => {
    const account = await createAccount(tx, world, {
      username,
      country: pick(countries),
      passwordHash,
      email: isConfirmed ? address : null,
      pendingEmail,
      newsOptIn: isConfirmed && rng.next() < 0.5,
    });
    ids.push(account.id);
    return pendingEmail ? writeLink(services, tx, 'confirm', account, pendingEmail) : null;
  });
  // Sent only once the transaction is through, so no link goes out for an account that was rolled
  // back.
  if (mail) mailer.send(mail);
}

async function playComputer(player: string, index: number): Promise<void> {
  const won = rng.next() < 0.6;
  // The winner has 11 and the loser at most 9, so the score agrees with won and the margin is at
  // least two.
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

/** Gives the match's id. */
async function playOnline(
  one: string,
  other: string,
  index: number,
  winner: 0 | 1 = rng.next() < 0.5 ? 0 : 1,
): Promise<string> {
  const id = randomBytes(10).toString('hex');
  const lost = upTo(9);
  // The index spreads the rare cases: 25 gives a match between friends with only 4 hits, 17 one
  // that ends because somebody left.
  await recordMatch(services, {
    id,
    kind: index % 5 === 0 ? 'friend' : 'ranked',
    players: [one, other],
    pairedAt: world.now(),
    winner,
    score: winner === 0 ? [11, lost] : [lost, 11],
    hits: index % 23 === 2 ? 4 : 40 + upTo(80), // too few to count
    durationMs: 120_000 + upTo(180_000),
    forfeit: index % 17 === 0 ? 'left' : null,
    notCounted: null,
    waitMs: 4000 + upTo(20_000),
    ratingGap: upTo(150),
  });
  return id;
}

/** The dearest look that the player can pay. */
async function buyOne(player: string): Promise<void> {
  // Balance, owned looks and purchase share one transaction, so the price is checked against the
  // same state that pays it.
  await database.transaction(async (tx) => {
    const wallet = await tx
      .selectFrom('wallets')
      .where('accountId', '=', player)
      .select('bolts')
      .executeTakeFirst();
    const { prices } = offersFor(player, await ownedLooks(tx, player), world.now());
    // A player without a wallet counts as having 0 bolts.
    const payable = Object.entries(prices).filter(([, price]) => price <= (wallet?.bolts ?? 0));
    // Sorted from dear to cheap. If nothing is payable, dearest is undefined and nothing is
    // bought.
    const [dearest] = payable.toSorted(([, a], [, b]) => b - a);
    if (dearest) await buy(services, tx, player, { lookId: dearest[0] }, null);
  });
}

function reportError(index: number): void {
  // Called at multiples of 25: 50, 100 and 150 become server errors, the odd ones client errors.
  // Their remainder by 4 is 1 or 3, so the client reports come in two messages that repeat.
  const isServer = index % 2 === 0;
  reports.addError({
    source: isServer ? 'server' : 'client',
    message: isServer ? 'The mail server refused an address.' : `x${index % 4} is not a function`,
    detail: JSON.stringify({ url: isServer ? 'mail' : '/', stack: 'at hit (/assets/index.js:1:1)' }),
    release: '0.1.0',
    at: world.now(),
  });
}
