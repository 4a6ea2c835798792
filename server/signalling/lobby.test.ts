import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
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
    for (const player of players) player.say(search);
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
  ['ratings close enough at once', 1200, 1290, 'Europe', 0],
  ['ratings further apart once the window has grown', 1200, 1400, 'Europe', 10],
  ['anybody from anywhere after half a minute', 1200, 2400, 'Asia', 30],
  ['another region not before that', 1200, 1200, 'Asia', 30],
])('a ranked search accepts %s', async (_, rating, other, region, waitS) => {
  const anna = await lobby.enter(`Anna ${rating}`);
  const ben = await lobby.enter(`Ben ${other}`);
  anna.say(search);
  ben.say({ t: 'quick', region });
  if (waitS > 0) {
    await pass((waitS - 1) * second);
    expect(anna.news()).not.toContain('paired');
    await pass(second);
  }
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
  anna.report([3, 0]); // as a page made by hand may claim
  await pass(20 * second);
  ben.say({ t: 'leave' });

  const again = [await enter(0), await enter(1)];
  const other = await enter(2);
  expect(other.news()).toContain('paired');
  expect(again.map((player) => player.news().includes('paired'))).toEqual([true, false]);
  again[0].drop();
  await enter(0);
  await pass(4 * 60 * second);
  expect(again[1].news()).not.toContain('paired');
  await pass(60 * second);
  expect(again[1].news()).toContain('paired');
});

it('two meet again at once after one has thought better of it', async () => {
  for (const time of ['first', 'second']) {
    const players = [await lobby.enter('Anna 1200'), await lobby.enter('Ben 1200')];
    for (const player of players) player.say(search);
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
    for (const player of players) player.say(search);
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
  for (const player of players) player.say(search);
  expect(lobby.searches.toSorted()).toEqual([
    'search_joined guest',
    'search_joined ranked',
    'search_joined ranked',
    'search_paired ranked',
    'search_paired ranked',
  ]);
});

describe('two friends meet', () => {
  const arcade = { wind: true, bigBall: false, slowMo: false };
  const ways: [string, (player: TestPlayer) => void][] = [
    ['is lost', (player) => player.drop()],
    [
      'is gone without a goodbye',
      (player) => {
        player.isGone = true;
      },
    ],
  ];

  async function made(): Promise<[TestPlayer, string]> {
    const anna = await lobby.enter('Anna 1200');
    anna.say({ t: 'create' });
    return [anna, anna.last('room').code];
  }

  async function join(code: string, name?: string): Promise<TestPlayer> {
    const friend = await lobby.enter(name);
    friend.say({ t: 'join', code });
    await pass(0);
    return friend;
  }

  async function create(name: string): Promise<TestPlayer> {
    const maker = await lobby.enter(name);
    maker.say({ t: 'create', arcade });
    await pass(0);
    return maker;
  }

  it.each(ways)('when the page that made the room %s while its player sends the link', async (_, end) => {
    let [anna, code] = await made();
    for (let reload = 0; reload < 10; reload++) {
      end(anna);
      anna = await create('Anna 1200');
      expect(anna.last('room').code).toBe(code);
    }
    const elsewhere = await create('Anna 1200'); // while that page waits
    expect(elsewhere.last('room').code).not.toBe(code);

    await pass(29 * 60 * second);
    const ben = await join(code, 'Ben 1200');
    expect(ben.last('paired')).toMatchObject({ side: 1, arcade, opponent: { name: 'Anna' } });
  });

  it.each(ways)('when that page %s and the friend is there first', async (_, end) => {
    const [anna, code] = await made();
    end(anna);
    const ben = await join(code);
    expect(ben.news()).toEqual(['welcome', 'room']);
    const back = await create('Anna 1200');
    expect([back.last('paired').side, ben.last('paired').opponent.name]).toEqual([0, 'Anna']);
    expect(lobby.comeBack(anna).last('error').code).toBe('elsewhere');
  });

  it('when the maker is away for ten minutes, and the friend waits on', async () => {
    const [anna, code] = await made();
    anna.drop();
    for (let minute = 0; minute < 10; minute++) {
      const ben = await join(code);
      await pass(60 * second);
      expect(ben.news()).toEqual(['welcome', 'room', 'error']);
      expect(ben.last('error').code).toBe('away');
      ben.drop();
    }
    const ben = await join(code);
    lobby.restart();
    const friend = lobby.comeBack(ben);
    expect(lobby.comeBack(anna).news()).toEqual(['welcome', 'paired']);
    expect(friend.last('paired').code).toBe(code);
  });

  it('when the maker opens the own link', async () => {
    const [anna, code] = await made();
    anna.drop();
    const ben = await join(code);
    const back = await join(code, 'Anna 1200');
    expect([back.last('paired').side, ben.last('paired').side]).toEqual([0, 1]);
    lobby.restart();
    expect(lobby.comeBack(back).news()).toContain('resumed');
  });

  describe.each([
    ['a guest', undefined],
    ['with an account', 'Ben 1200'],
  ])('when the friend, %s, goes on in another browser', (_, name) => {
    it.each(ways)('and the first one %s: the match begins anew', async (_, end) => {
      const [anna, code] = await made();
      const before = await join(code, name);
      for (const player of [anna, before]) player.report([1, 1]);
      anna.news();
      end(before);
      const ben = await join(code, name);
      // What a page does with these is in `OnlineMatch`: it lays the match aside, and begins the next one.
      expect(anna.news()).toEqual(['opponent-left', 'paired']);
      expect([anna.last('opponent-left').aborted, ben.last('paired').side]).toEqual([true, 1]);
      expect(lobby.comeBack(before).last('error').code).toBe('elsewhere');

      const missed = lobby.comeBack(anna); // whose line was down just then
      expect(missed.news()).toEqual(['welcome', 'opponent-left', 'paired']);
      expect(ben.news()).toEqual(['welcome', 'paired', 'opponent-left', 'paired']);
      expect(lobby.recorded).toEqual([]);
    });

    it.each([
      [0, 15],
      [1, 63],
    ])('later than a lost connection is waited for, at %i points', async (points, seconds) => {
      const [anna, code] = await made();
      const before = await join(code, name);
      if (points > 0) for (const player of [anna, before]) player.report([points, 0]);
      before.drop();
      await pass(seconds * second);
      expect(anna.last('room').code).toBe(code);
      await pass(10 * 60 * second);
      expect((await join(code, name)).last('paired').opponent.name).toBe('Anna');
      expect(lobby.recorded).toEqual([]);
    });
  });

  it('when both are away before the first points', async () => {
    const [anna, code] = await made();
    const before = await join(code);
    anna.drop();
    before.drop();
    await pass(5 * 60 * second);
    const ben = await join(code);
    expect(lobby.comeBack(anna).news()).toEqual(['welcome', 'opponent-left', 'paired']);
    expect(ben.news()).toEqual(['welcome', 'room', 'paired']);
  });

  it('when the friend calls it off and thinks better of it', async () => {
    const [anna, code] = await made();
    (await join(code)).say({ t: 'leave' });
    expect(anna.news()).toEqual(['welcome', 'room', 'paired', 'opponent-left', 'room']);
    expect((await join(code)).news()).toContain('paired');
  });

  it('and nobody else gets in, nor undoes a match', async () => {
    const [anna, code] = await made();
    const ben = await join(code, 'Ben 1200');
    expect((await join(code)).last('error').code).toBe('room-full');
    for (const player of [anna, ben]) player.report([0, 2]);
    ben.report([0, 0]);
    anna.report([2, 1]);
    ben.drop();
    expect((await join(code, 'Ben 1200')).last('error').code).toBe('room-full');
    expect((await create('Anna 1200')).last('room').code).not.toBe(code);
    lobby.restart();
    lobby.comeBack(ben).report([0, 0]); // before the other is back
    expect((await join(code, 'Ben 1200')).last('error').code).toBe('room-full');
    expect(lobby.comeBack(ben).last('resumed').opponent?.name).toBe('Anna');

    const ranked = [await lobby.enter('Carl 1200'), await lobby.enter('Dora 1200')];
    for (const player of ranked) player.say(search);
    ranked[0].drop();
    expect((await join(ranked[1].last('paired').code)).last('error').code).toBe('room-full');
  });
});
