import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { verifyMatchDescriptor } from '#core/physics/physicsStamp';
import { type ClientMessage, signallingVersion } from '#wire/signalling';
import { mostSockets } from '../limits';
import { TestLobby, type TestPlayer } from './testLobby';

const second = 1000;
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const search: ClientMessage = { t: 'quick', region: 'Europe' };

let lobby: TestLobby;
beforeEach(() => {
  vi.useFakeTimers();
  lobby = new TestLobby();
});
afterEach(() => {
  vi.useRealTimers();
});

it.each([
  ['ranked', 'Anna 1200', 'Ben 1200'],
  ['guest', '', ''],
  ['friend', 'Anna 1200', 'Ben 1200'],
  ['casual', 'Anna 1200', ''],
  ['casual', '', 'Ben 1200'],
  ['casual', '', ''],
] as const)('both players accept the physics of a %s match (%s, %s)', async (kind, first, second) => {
  const players = [await lobby.enter(first), await lobby.enter(second)];
  const isPrivate = kind === 'friend' || kind === 'casual';
  const arcade = isPrivate ? { wind: true, bigBall: false, slowMo: true } : null;
  if (arcade) {
    players[0].say({ t: 'create', arcade });
    players[1].say({ t: 'join', code: players[0].last('room').code.toLowerCase() });
    await pass(0);
  } else {
    await lobby.search(...players);
  }
  for (const player of players) {
    const paired = player.last('paired');
    expect(paired.kind).toBe(kind);
    const own = paired.you?.rubber ?? 'inverted';
    const theirs = paired.opponent.rubber ?? 'inverted';
    const rubbers = paired.side === 0 ? ([own, theirs] as const) : ([theirs, own] as const);
    const verdict = verifyMatchDescriptor(paired.physics, paired.physicsHash, { kind, rubbers, arcade });
    expect(verdict).toMatchObject({ ok: true });
  }
});

it.each([
  ['on the connection that was kept', 0],
  ['by a search that was on', 60],
])('who was signed out meanwhile finds no opponent %s', async (_, searchedS) => {
  const anna = await lobby.enter('Anna 1200');
  if (searchedS > 0) anna.say(search);
  await pass(60 * second);
  lobby.signedOut.add('of Anna');
  await pass(11 * second);
  const [ben, carl] = [await lobby.enter('Ben 1200'), await lobby.enter('Carl 1200')];
  await lobby.search(anna, ben, carl);
  expect(anna.last('error').code).toBe('auth');
  expect(ben.last('paired').opponent.name).toBe('Carl');
});

it.each([
  ['ratings close enough, once both have had time to choose a friend instead', 1200, 1290, 'Europe', 4],
  ['ratings further apart once the window has grown', 1200, 1400, 'Europe', 10],
  ['anybody from anywhere after half a minute', 1200, 2400, 'Asia', 30],
  ['another region not before that', 1200, 1200, 'Asia', 30],
])('a ranked search accepts %s', async (_, rating, other, region, waitS) => {
  const anna = await lobby.enter(`Anna ${rating}`);
  const ben = await lobby.enter(`Ben ${other}`);
  anna.say(search);
  ben.say({ t: 'quick', region });
  await pass((waitS - 1) * second);
  expect(anna.news()).not.toContain('paired');
  await pass(second);
  expect(anna.news()).toContain('paired');
  expect(ben.last('paired').opponent.name).toBe('Anna');
});

it.each([
  ['accounts', ['Anna 1200', 'Ben 1200', 'Carl 1200']],
  ['guests of different households', ['', '', '']],
])('%s who didn’t reach each other meet others first', async (_, names) => {
  const enter = async (who: number) => {
    const player = await lobby.enter(names[who], `household ${who}`);
    player.say(search);
    return player;
  };
  const [anna, ben] = [await enter(0), await enter(1)];
  await pass(4 * second);
  anna.report([3, 0]); // as a page made by hand may claim
  ben.report([0, 0], 'connecting');
  await pass(20 * second);
  ben.say({ t: 'leave' });

  const again = [await enter(0), await enter(1)];
  const other = await enter(2);
  await pass(4 * second);
  expect(other.news()).toContain('paired');
  expect(again.map((player) => player.news().includes('paired'))).toEqual([true, false]);
  again[0].drop();
  await enter(0);
  await pass(4 * 60 * second);
  expect(again[1].news()).not.toContain('paired');
  await pass(60 * second);
  expect(again[1].news()).toContain('paired');
});

it('whoever looks elsewhere while searching is called, and plays once they look', async () => {
  const players = [
    await lobby.enter('Anna 1200'),
    await lobby.enter('Ben 1200'),
    await lobby.enter('Carl 1200'),
  ];
  const [anna, ben, carl] = players;
  anna.look(false);
  await lobby.search(anna, ben);
  expect([anna.last('call').on, ben.last('queue').calling]).toEqual([true, true]);
  await lobby.search(carl); // Ben isn't held
  expect(ben.last('paired').opponent.name).toBe('Carl');
  await pass(second);
  expect(anna.last('call').on).toBe(false);

  const dora = await lobby.enter('Dora 1200');
  await lobby.search(dora);
  await pass(10 * 60 * second);
  expect(dora.news()).not.toContain('paired');
  anna.look(true);
  await pass(second);
  expect(anna.last('paired').opponent.name).toBe('Dora');
});

it.each([
  ['looks elsewhere', 1, (player: TestPlayer) => player.look(false)],
  ['has lost the line', 15, (player: TestPlayer) => player.drop()],
  [
    'comes back to another tab',
    1,
    (player: TestPlayer) => {
      player.drop();
      lobby.connect().say({ t: 'resume', token: player.token, unseen: true });
    },
  ],
  ['sleeps, though the connection answers', 20, () => {}],
])('an opponent who %s when the match is to begin costs %i s, and may come later', async (_, wait, turn) => {
  const [anna, ben] = [await lobby.enter('Anna 1200'), await lobby.enter('Ben 1200')];
  await lobby.search(anna, ben);
  anna.report([0, 0], 'connecting');
  turn(ben);
  await pass(wait * second);
  expect(anna.last('opponent-left')).toMatchObject({ aborted: true, why: 'absent' });
  const again = [await lobby.enter('Anna 1200'), await lobby.enter('Ben 1200')];
  await lobby.search(...again);
  expect(again[0].last('paired').opponent.name).toBe('Ben');
  expect(lobby.recorded).toEqual([]);
});

it('two meet again at once after one has thought better of it', async () => {
  for (const time of ['first', 'second']) {
    const players = [await lobby.enter('Anna 1200'), await lobby.enter('Ben 1200')];
    await lobby.search(...players);
    expect(players[0].news(), time).toContain('paired');
    await pass(5 * second);
    players[0].say({ t: 'cancel' });
  }
});

it('a search tells how it goes, and offers the computer after a while', async () => {
  const guest = await lobby.enter();
  const anna = await lobby.enter('Anna 1200');
  guest.say(search);
  anna.say(search);
  await pass(9 * second);
  expect(guest.last('queue')).toMatchObject({ offerComputer: false, searching: 1, signedInSearching: 1 });
  await pass(2 * second);
  expect(guest.last('queue')).toMatchObject({ offerComputer: true, online: 2 });
  expect(anna.last('queue').offerComputer).toBe(false);
});

it('an account searches once, and never meets itself', async () => {
  const anna = await lobby.enter('Anna 1200');
  const elsewhere = await lobby.enter('Anna 1200');
  anna.say(search);
  elsewhere.say(search);
  await pass(60 * second);
  expect(anna.last('error').code).toBe('replaced');
  expect(elsewhere.last('queue').searching).toBe(1);

  elsewhere.say({ t: 'cancel' });
  anna.drop();
  const creator = await lobby.enter('Anna 1200');
  creator.say({ t: 'create' });
  const herself = await lobby.enter('Anna 1200');
  herself.say({ t: 'join', code: creator.last('room').code });
  await pass(0);
  expect(herself.last('error').code).toBe('own-room');
});

it('what the operators switch off begins no more, and what is played goes on', async () => {
  const [anna, ben] = await lobby.friends();
  const carl = await lobby.enter('Carl 1200');
  carl.say(search);
  lobby.config.disabled.ranked = true;
  lobby.config.disabled.friendRooms = true;
  await pass(second);
  expect(carl.last('error').message).toBe('Ranked play is paused right now.');
  const dora = await lobby.enter('Dora 1200');
  dora.say({ t: 'create' });
  expect(dora.last('error').message).toBe('Private games are paused right now.');

  lobby.config.maintenance.startsAt = Date.now();
  const guest = await lobby.enter();
  guest.say(search);
  expect(guest.last('error')).toMatchObject({ code: 'maintenance', message: 'Paused for maintenance.' });
  anna.say({ t: 'signal', data: { kind: 'restart' } });
  expect(ben.last('signal').data).toEqual({ kind: 'restart' });
});

it.each<[string, ClientMessage, string]>([
  ['a page of another version', { t: 'hello', v: 28, guest: true }, 'version'],
  ['a token that has ended', { t: 'hello', v: 29, token: 'old' }, 'auth'],
  ['nobody in particular', { t: 'hello', v: 29 }, 'auth'],
  ['a seat that does not exist', { t: 'resume', token: 'ABCDEF.nothing' }, 'bad-token'],
])('%s is refused', async (_, first, code) => {
  const visitor = lobby.connect();
  visitor.say(first);
  await pass(0);
  expect(visitor.last('error').code).toBe(code);
  visitor.say(search);
  expect(visitor.news()).toEqual(['error']);
});

it('who asks without end is heard five times a minute, and takes nothing from a neighbour', async () => {
  const visitor = await lobby.enter('Anna 1200');
  let heard = 0;
  for (let tries = 0; tries < 2400; tries++) {
    visitor.say({ t: 'join', code: 'AAAAAA' });
    if (visitor.last('error').code === 'no-room') heard++;
    await pass(25);
  }
  expect(heard).toBe(9);
  lobby.fillDisk();
  const neighbour = await lobby.enter('Ben 1200');
  neighbour.say(search);
  expect(neighbour.news()).toContain('queued');
});

it.each([
  ['behind a household that has used up its share', true],
  ['when one of the players hangs up before it is written', false],
])('an account plays 40 matches %s, and what it calls off costs nothing', async (_, isFull) => {
  if (isFull) lobby.fillDisk();
  const enter = async () => [await lobby.enter('Anna 1200'), await lobby.enter('Ben 1200')];
  for (let called = 0; called < 50; called++) {
    const [anna] = await enter();
    anna.say(search);
    anna.drop();
  }
  for (let match = 0; match < 50; match++) {
    const players = await enter();
    await lobby.search(...players);
    for (const player of players) {
      player.say({ t: 'result', winner: 0, score: [11, 4], hits: 90 });
      player.drop();
    }
    await pass(0);
  }
  expect(lobby.recorded).toHaveLength(40);
});

it('nobody can try all codes, and whoever signs in with the right one still joins', async () => {
  const anna = await lobby.enter('Anna 1200');
  anna.say({ t: 'create' });
  let heard = 0;
  for (let tries = 0; tries < 1000; tries++) {
    const visitor = await lobby.enter();
    visitor.say({ t: 'join', code: 'AAAAAA' });
    if (visitor.last('error').code === 'no-room') heard++;
  }
  expect(heard).toBe(300);
  const ben = await lobby.enter('Ben 1000');
  ben.say({ t: 'join', code: anna.last('room').code });
  await pass(0);
  expect(ben.news()).toContain('paired');
});

it('a household can leave only so many rooms behind, and shuts no neighbour’s', async () => {
  for (let index = 0; index < 1100; index++) {
    const creator = await lobby.enter();
    creator.say({ t: 'create' });
    const friend = await lobby.enter();
    if (index % 2 === 0) friend.say({ t: 'join', code: creator.last('room').code });
    await pass(0);
    for (const player of [creator, friend]) player.drop();
  }
  const anna = await lobby.enter('Anna 1200');
  anna.say({ t: 'create' });
  anna.drop();
  const back = lobby.comeBack(anna);
  expect(back.news()).toEqual(['welcome', 'room']);
  back.say({ t: 'cancel' });
  await pass(60 * second);
  expect(lobby.roomsKept()).toBe(1000);
});

it('one phone can take all places of a household’s guests, and none of those with a name', async () => {
  const create = async (who?: string) => {
    const player = await lobby.enter(who);
    player.say({ t: 'create' });
    return player;
  };
  const rooms = [await create()];
  while (rooms.at(-1)?.token) rooms.push(await create());
  expect(rooms.pop()?.last('error').message).toMatch(/^Too many guests on your network/);
  expect(rooms.length).toBeGreaterThan(1300); // a hall full of them plays on
  expect(mostSockets - rooms.length).toBeGreaterThan(300);

  const [left, silent] = rooms;
  left.drop();
  rooms.push(await create());
  expect(lobby.comeBack(left).isCutOff).toBe(true); // or it would have both places
  expect(lobby.comeBack(silent).news()).toEqual(['welcome', 'room']);

  const windows = await Promise.all(Array.from({ length: 12 }, () => create('Anna 1200')));
  expect(windows.filter(({ token }) => token).length).toBe(10);
  const ben = await lobby.enter('Ben 1000');
  ben.say(search);
  expect(ben.news()).toContain('queued');
});

it('when very many rooms are open, the server forgets the oldest match that both players have left', async () => {
  const enter = (household = 'here') => {
    const player = lobby.connect(household);
    player.say({ t: 'hello', v: signallingVersion, guest: true });
    return player;
  };
  const play = async () => {
    const players = [enter(), enter()];
    await lobby.search(...players);
    for (const player of players) player.say({ t: 'result', winner: 0, score: [11, 4], hits: 90 });
    players[0].drop();
    return players;
  };
  const matches = [await play(), await play(), await play()];
  for (const [, stayed] of matches.slice(1)) stayed.drop();
  for (let room = 3; room < 10_001; room++) enter(`household ${room}`).say({ t: 'create' });
  expect(lobby.roomsKept()).toBe(10_000);
  const answers = matches.map(([left]) => lobby.comeBack(left).news()[0]);
  expect(answers).toEqual(['welcome', 'error', 'welcome']);
});

it('a room that nobody joins closes after half an hour', async () => {
  const anna = await lobby.enter('Anna 1200');
  anna.say({ t: 'create' });
  await pass(30 * 60 * second);
  expect(anna.last('room-closed').reason).toBe('unjoined');
  expect(lobby.roomsKept()).toBe(0);
});

it('operators see who is online, and where', async () => {
  const carl = await lobby.enter('Carl 900');
  carl.say(search);
  const guest = await lobby.enter();
  guest.say({ t: 'create' });
  const [anna, ben] = await lobby.friends();
  anna.report([3, 7]);
  lobby.connect();
  await pass(5 * second);

  const { connections, rooms, queued, queue, matchmaking } = lobby.doors.look();
  const told = connections.map(({ state, player, opponent }) => [state, player?.name, opponent?.name]);
  expect(told).toEqual([
    ['queued', 'Carl', undefined],
    ['waiting', undefined, undefined],
    ['playing', 'Anna', 'Ben'],
    ['playing', 'Ben', 'Anna'],
    ['connecting', undefined, undefined],
  ]);
  expect(connections[2]).toMatchObject({ side: 0, room: anna.last('paired').code, ip: 'here' });
  expect(connections[2].report).toMatchObject({ score: [3, 7], phase: 'rally', at: Date.now() - 5 * second });
  expect(rooms).toMatchObject([
    { players: [{ name: 'Guest', connected: true }, null], pairedAt: null },
    { players: [{ name: 'Anna' }, { name: 'Ben' }], resultsReported: [false, false], recorded: false },
  ]);
  expect([queued, queue]).toMatchObject([1, [{ name: 'Carl', waitedMs: 5000, open: false, window: 150 }]]);
  expect(matchmaking).toMatchObject({ estimateMs: null, recentWaitsMs: [], config: { baseWindow: 100 } });

  ben.drop();
  expect(lobby.doors.look().rooms[1].players[1]).toMatchObject({ name: 'Ben', connected: false });
});

it('a dismissed account is out of the queue and of its rooms at once, on every connection', async () => {
  const searching = await lobby.enter('Anna 1200');
  searching.say(search);
  const creator = await lobby.enter('Anna 1200');
  creator.say({ t: 'create' });
  const { code } = creator.last('room');
  lobby.doors.dismiss('Anna');
  searching.say(search); // was under way
  const ben = await lobby.enter('Ben 1200');
  ben.say({ t: 'join', code });
  expect(ben.last('error').code).toBe('no-room');
  ben.say(search);
  await pass(60 * second);
  expect(ben.news()).not.toContain('paired');
  expect([searching.isCutOff, creator.isCutOff, ben.isCutOff]).toEqual([true, true, false]);
  expect(lobby.comeBack(creator).last('error').code).toBe('bad-token');
});

it('a player who is dismissed while being identified has to ask again', async () => {
  const anna = lobby.connect();
  anna.say({ t: 'hello', v: 29, token: 'Anna 1200' });
  lobby.doors.dismiss('Anna');
  await pass(0);
  expect([anna.isCutOff, anna.news()]).toEqual([true, []]);
});

it('a waiting room that an operator closes tells who is in it', async () => {
  const anna = await lobby.enter('Anna 1200');
  anna.say({ t: 'create' });
  expect(lobby.doors.closeRoom('AAAAAA')).toBe(false);
  expect(lobby.doors.closeRoom(anna.last('room').code)).toBe(true);
  expect([anna.last('room-closed').reason, lobby.roomsKept()]).toEqual(['left', 0]);
});

it('each search is counted, and whether it met an opponent', async () => {
  const players = [await lobby.enter('Anna 1200'), await lobby.enter('Ben 1200'), await lobby.enter()];
  await lobby.search(...players);
  expect(lobby.searches.toSorted()).toEqual([
    'search_joined guest',
    'search_joined ranked',
    'search_joined ranked',
    'search_paired ranked',
    'search_paired ranked',
  ]);
});
