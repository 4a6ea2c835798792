/**
 * Kills the server a hundred times while players buy, tell results, play each other and get mail. Afterwards all that
 * it had answered for must stand, and every account must add up.
 *
 * npm run build && npx tsx tools/trials/kills.ts [times]
 */

import { mkdirSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { SignalingSocket } from '#net/SignalingSocket';
import { sendMessage } from '../../server/messages/sendMessage';
import { closeServices, openServices } from '../../server/services';
import { readSettings } from '../../server/settings';
import { faultsIn } from './addsUp';
import { GameServer } from './GameServer';
import { onEachDatabase, type Place } from './onEachDatabase';
import { openLine } from './openLine';

const times = Number(process.argv[2] ?? 100);
const players = 12;

const pick = <T>(choices: readonly T[]): T | undefined => choices[Math.floor(Math.random() * choices.length)];

/** A player who never waits. What the server answered is remembered. */
class Player {
  readonly bought: string[] = [];
  readonly invited: string[] = []; // addresses that a mail was promised to
  results = 0;
  matches = 0;
  cutShort = 0; // matches that had just begun: the server knew nothing of them any more
  id = '';
  token = '';
  private looks: string[] = [];
  private turn = 0;
  private calls = 0;

  constructor(
    private readonly server: GameServer,
    private readonly index: number,
  ) {}

  /** Always another address, so that no limit slows the player. */
  private get from(): string {
    this.calls += 1;
    return `10.${this.index}.${Math.floor(this.calls / 250) % 250}.${this.calls % 250}`;
  }

  /** Null when the server gave no answer, or refused. */
  private async call(method: string, path: string, body?: object) {
    const reply = await fetch(this.server.address + path, {
      method,
      headers: {
        'x-forwarded-for': this.from,
        ...(this.token && { authorization: `Bearer ${this.token}` }),
        ...(body && { 'content-type': 'application/json' }),
      },
      body: body && JSON.stringify(body),
    }).catch(() => null);
    if (!reply) await wait(20);
    return reply?.ok ? reply.json().catch(() => null) : null;
  }

  async signUp(): Promise<void> {
    const form = { username: `player_${this.index}`, password: 'correct horse', country: 'GB' };
    const { token, user } = await this.call('POST', '/api/auth/register', form);
    this.token = token;
    this.id = user.id;
    const store = await this.call('GET', '/api/store');
    this.looks = Object.keys(store.prices);
  }

  /** Buys, tells results and brings friends, one after the other. */
  async act(isOver: () => boolean): Promise<void> {
    for (; !isOver(); this.turn += 1) {
      const lookId = pick(this.looks);
      const purchase = await this.call('POST', '/api/store/buy', { lookId });
      if (purchase) this.bought.push(...purchase.bought);

      const won = this.turn % 3 > 0;
      const points = this.turn % 9;
      const score = won ? { scoreFor: 11, scoreAgainst: points } : { scoreFor: points, scoreAgainst: 11 };
      const told = { mode: 'quick', difficulty: 'hard', won, durationS: 0, ...score };
      // Until it is answered: the same result again is the same match.
      let isTold = false;
      while (!isTold && !isOver()) isTold = Boolean(await this.call('POST', '/api/me/results', told));
      if (isTold) this.results += 1;

      if (this.turn % 10 > 0) continue;
      const username = `f_${this.index}_${this.turn}`;
      const email = `${username}@play.example`;
      const form = { username, email, password: 'correct horse', country: 'GB' };
      if (await this.call('POST', '/api/auth/register', form)) this.invited.push(email);
    }
  }

  async playOnline(isOver: () => boolean): Promise<void> {
    while (!isOver()) if (await this.playMatch(isOver)) this.matches += 1;
  }

  /** As the page does it: the seat is taken up after each break, and the result told until it is written down. */
  private playMatch(isOver: () => boolean): Promise<boolean> {
    const socket = new SignalingSocket({ token: this.token }, () => openLine(this.server.address, this.from));
    const tellResult = () => socket.send({ t: 'result', winner: 0, score: [11, 6], hits: 50 });
    const isRecorded = new Promise<boolean>((end) => {
      socket.onMessage = (message) => {
        switch (message.t) {
          case 'welcome':
            if (socket.token === null) socket.send({ t: 'quick', region: null });
            break;
          case 'queue':
            if (isOver()) end(false);
            break;
          case 'paired':
            socket.token = message.token;
            socket.send({ t: 'report', score: [10, 6], route: 'host', rttMs: 9, phase: 'rally' });
            setTimeout(tellResult, Math.random() * 300);
            break;
          case 'resumed':
            tellResult();
            break;
          case 'recorded':
            end(true);
            break;
          case 'opponent-left':
          case 'error':
            if (socket.token !== null) this.cutShort += 1;
            end(false);
            break;
        }
      };
    });
    return isRecorded.finally(() => socket.close());
  }
}

async function trial({ name, database, dataDir }: Place): Promise<boolean> {
  const outbox = join(dataDir, `mails ${name}`);
  mkdirSync(outbox);
  const env = { DATA_DIR: dataDir, DATABASE_URL: database, MAIL_OUTBOX: outbox };
  const services = await openServices(readSettings(env));
  const { gameSettings, database: opened, world } = services;
  await gameSettings.change(opened.db, {
    matchmaking: { openAfterMs: 0 },
    xp: { minMatchMs: 0, sameOpponentDailyLimit: 1000, aiDailyCap: 100_000 },
  });

  const server = new GameServer(env);
  await server.start();
  const crowd = Array.from({ length: players }, (_, index) => new Player(server, index));
  for (const player of crowd) {
    await player.signUp();
    const gift = { kind: 'gift', title: 'Welcome', body: '', bolts: 20_000 } as const;
    await sendMessage(opened.db, world, player.id, gift);
  }
  await opened.db.updateTable('accounts').set({ emailExempt: 1 }).execute();

  let isOver = false;
  const busy = crowd.flatMap((player) => [player.act(() => isOver), player.playOnline(() => isOver)]);
  for (let kill = 0; kill < times; kill += 1) {
    await wait(100 + Math.random() ** 2 * 1500);
    await server.end('SIGKILL');
    await server.start();
  }
  isOver = true;
  await Promise.all(busy);
  await server.end(); // once the last mails are out

  const faults = await faultsIn(opened.db);
  const mails = readdirSync(outbox).map((file) => readFileSync(join(outbox, file), 'utf8'));
  for (const { id, bought, invited, results, matches } of crowd) {
    const owned = await opened.db
      .selectFrom('ownedLooks')
      .where('accountId', '=', id)
      .select('lookId')
      .execute();
    const isMissing = (lookId: string) => !owned.some((look) => look.lookId === lookId);
    faults.push(...bought.filter(isMissing).map((lookId) => `${lookId} was paid for and is gone`));
    const isUnsent = (email: string) => !mails.some((mail) => mail.startsWith(`To: ${email}\n`));
    faults.push(...invited.filter(isUnsent).map((email) => `${email} got no mail`));
    const written = await opened.db
      .selectFrom('matches')
      .where((match) => match.or([match('a', '=', id), match('b', '=', id)]))
      .select('mode')
      .execute();
    const alone = written.filter(({ mode }) => mode === 'single').length;
    if (alone < results) faults.push(`${results} results were answered, ${alone} are written`);
    if (written.length - alone < matches)
      faults.push(`of ${matches} matches, ${written.length - alone} are written`);
  }
  await closeServices(services);

  const sum = (figure: (player: Player) => number) =>
    crowd.reduce((total, player) => total + figure(player), 0);
  console.info(
    `${name}: ${times} kills among ${sum(({ bought }) => bought.length)} purchases,`,
    `${sum(({ results }) => results)} results, ${sum(({ matches }) => matches) / 2} matches`,
    `(and ${sum(({ cutShort }) => cutShort) / 2} cut short) and ${sum(({ invited }) => invited.length)} mails:`,
    `${faults.length} faults`,
  );
  for (const fault of faults) console.info(`  ${fault}`);
  return faults.length === 0;
}

const isSound = await onEachDatabase(trial);
process.exitCode = isSound.every(Boolean) ? 0 : 1;
