/** Two friends meet, whatever phones, chats and tabs do to their pages. */

import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { TestLobby, type TestPlayer } from './testLobby';

const second = 1000;
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

let lobby: TestLobby;
beforeEach(() => {
  vi.useFakeTimers();
  lobby = new TestLobby();
});
afterEach(() => {
  vi.useRealTimers();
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

  it('once both look at the game, and whoever is in the chat is called', async () => {
    const [anna, code] = await made();
    anna.look(false);
    (await join(code)).drop();
    expect(anna.hear().filter(({ t }) => t === 'call')).toMatchObject([{ on: true }, { on: false }]);
    const ben = await join(code);
    await pass(29 * 60 * second);
    expect([anna.last('call').on, ben.news()]).toEqual([true, ['welcome', 'room']]);
    anna.look(true);
    expect(ben.news()).toEqual(['paired']);

    ben.look(false); // before the first serve
    await pass(second);
    expect([anna.news().slice(-2), ben.last('call').on]).toEqual([['opponent-left', 'room'], true]);
    ben.look(true);
    expect([anna.news(), ben.news().at(-1)]).toEqual([['opponent-left', 'paired'], 'paired']);
  });

  it('when a page sleeps that never says so', async () => {
    const [anna, code] = await made();
    const ben = await join(code);
    for (let waited = 0; waited < 10 * 60; waited += 5) {
      ben.report([0, 0], 'connecting');
      await pass(5 * second);
    }
    anna.report([0, 0], 'connecting');
    expect(anna.last('paired').code).toBe(ben.last('paired').code);
    expect(ben.news().at(-1)).toBe('paired');
  });

  it('when the maker is away for ten minutes, and the friend waits on', async () => {
    const [anna, code] = await made();
    anna.drop();
    const ben = await join(code);
    await pass(10 * 60 * second);
    expect(ben.news()).toEqual(['welcome', 'room']);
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

  it.each([
    ['signed in', 'Ben 1200'],
    ['as a guest again', undefined],
  ])(
    'when the chat opens the link in a browser of its own, and the friend goes on beside it %s',
    async (_, name) => {
      const [anna, code] = await made();
      anna.look(false);
      const before = await join(code);
      before.look(false);
      const ben = await join(code, name);
      anna.look(true);
      expect([ben.last('paired').opponent.name, before.last('error').code]).toEqual(['Anna', 'elsewhere']);
    },
  );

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

  it.each([
    ['the friend', 1, 'before the first serve', false],
    ['the friend', 1, 'at 0:0', true],
    ['the maker', 0, 'before the first serve', false],
    ['the maker', 0, 'at 0:0', true],
  ])('when %s leaves by the menu (%i) %s, and comes again by the link', async (_, side, __, isOn) => {
    const [anna, code] = await made();
    const players = [anna, await join(code, 'Ben 1200')];
    if (isOn) for (const player of players) player.report([0, 0]);
    const [leaver, other] = side === 0 ? players : players.toReversed();
    other.news();
    leaver.say({ t: 'leave' });
    leaver.drop();
    expect(other.news()).toEqual(['opponent-left', 'room']);
    await pass(20 * 60 * second);
    const back = await join(code, ['Anna 1200', 'Ben 1200'][side]);
    expect([back.last('paired').side, other.news()]).toEqual([side, ['opponent-left', 'paired']]);
    expect(lobby.recorded).toEqual([]);
  });

  it.each([
    ['the friend', 'Ben 1200', 'Ben 1200', 'elsewhere', 'resumed'],
    ['a guest in another browser of the household', undefined, undefined, 'here', 'paired'],
    ['and not another account', 'Ben 1200', 'Carl 1200', 'here', 'error'],
    ['and not a guest of another household', undefined, undefined, 'elsewhere', 'error'],
  ])(
    'while the line of one is down in the first points: %s',
    async (_, name, newcomer, household, answer) => {
      const [anna, code] = await made();
      const ben = await join(code, name);
      for (const player of [anna, ben]) player.report([1, 1]);
      ben.drop();
      await pass(14 * second);
      const third = await lobby.enter(newcomer, household);
      third.say({ t: 'join', code });
      await pass(0);
      expect(third.news().at(-1)).toBe(answer);
      expect(lobby.comeBack(ben).news().at(-1)).toBe(answer === 'error' ? 'resumed' : 'error');
    },
  );

  it.each([
    ['the friend', 'Ben 1200', 'Ben 1200', 'resumed'],
    ['whoever signs in next there', 'Ben 1200', 'Carl 1200', 'room-full'],
    ['a guest there', 'Ben 1200', undefined, 'room-full'],
    ['a friend who is a guest', undefined, undefined, 'resumed'],
    ['whoever signs in there after a guest', undefined, 'Carl 1200', 'room-full'],
  ])('by the link in the middle of a match: %s', async (_, name, newcomer, answer) => {
    const [anna, code] = await made();
    const ben = await join(code, name);
    for (const player of [anna, ben]) player.report([4, 3]);
    const { token } = ben;
    const back = await lobby.enter(newcomer);
    back.say({ t: 'join', code, token }); // as the browser has kept it
    await pass(0);
    if (answer === 'resumed') {
      expect(back.last('resumed').soFar).toEqual({ points: [4, 3], hits: 40 });
      expect([ben.last('error').code, lobby.comeBack(ben).last('error').code]).toEqual([
        'elsewhere',
        'elsewhere',
      ]);
      expect(lobby.comeBack(back).news()).toEqual(['welcome', 'resumed']);
    } else {
      expect(back.last('error').code).toBe(answer);
    }
  });

  const tellNothing = () => {};
  const turns: [string, (player: TestPlayer) => void][] = [
    ['is hidden', (player) => player.look(false)],
    ['is hidden, but too old to tell', tellNothing],
    ...ways,
  ];
  const named = (who: number) => ['Anna 1200', 'Ben 1200'][who];
  it.each(
    turns.flatMap(([one, turn]) =>
      turns.map(([other, otherTurn]) => [one, other, [turn, otherTurn]] as const),
    ),
  )(
    'when each has made a link and opened the other’s: on the pages opened last. The first of one %s, the other’s %s',
    async (_, __, turnOf) => {
      const orders = [0, 1].flatMap((first) => [true, false].map((isEarly) => ({ first, isEarly })));
      // A guest is known by the household, and taken from no page that seems to be looked at.
      const guests = turnOf.includes(tellNothing) ? [[]] : [[], [0], [1], [0, 1]];
      for (const { first, isEarly, guest } of orders.flatMap((order) =>
        guests.map((guest) => ({ ...order, guest })),
      )) {
        lobby = new TestLobby();
        const makers = [await lobby.enter(named(0), 'hers'), await lobby.enter(named(1), 'his')];
        for (const maker of makers) maker.say({ t: 'create' });
        const friends: TestPlayer[] = [];
        for (const who of [first, 1 - first]) {
          await pass(second);
          if (isEarly) turnOf[who](makers[who]);
          friends[who] = await lobby.enter(
            guest.includes(who) ? undefined : named(who),
            ['hers', 'his'][who],
          );
          friends[who].say({ t: 'join', code: makers[1 - who].last('room').code });
          await pass(second);
          if (!isEarly) turnOf[who](makers[who]);
        }
        for (const maker of makers) if (maker.news().includes('error')) maker.drop(); // it goes on elsewhere
        const playing = lobby.doors.look().connections.filter(({ state }) => state === 'playing');
        expect(new Set(playing.map(({ id }) => id))).toEqual(new Set(friends.map(({ id }) => id)));
      }
    },
  );

  it.each([
    ['two homes, where all look at the game', 2, true],
    ['two schools', 20, false],
  ])('and not each other’s friends, though all are guests of %s', async (_, count, seen) => {
    const homes = ['hers', 'his'];
    const makers: TestPlayer[] = [];
    for (let made = 0; made < count; made++) {
      makers.push(await lobby.enter(undefined, homes[made % 2]));
      makers[made].say({ t: 'create' });
      await pass(second);
    }
    const friends: TestPlayer[] = [];
    for (const [made, maker] of makers.entries()) {
      maker.look(seen);
      friends.push(await lobby.enter(undefined, homes[1 - (made % 2)]));
      friends[made].say({ t: 'join', code: maker.last('room').code });
      await pass(second);
      for (const player of [maker, friends[made]]) player.report([0, 0]);
    }
    for (const [made, maker] of makers.entries()) {
      maker.look(true);
      expect(friends[made].last('paired').code).toBe(maker.last('room').code);
      expect([...maker.news(), ...friends[made].news()]).not.toContain('error');
    }
  });

  it('whenever the server starts anew meanwhile', async () => {
    for (let restartAt = 0; restartAt < 6; restartAt++) {
      lobby = new TestLobby();
      let [anna, code] = await made();
      let ben: TestPlayer | null = null;
      const report = (score: [number, number]) => {
        for (const player of [anna, ben]) player?.report(score);
      };
      const steps = [
        () => anna.look(false),
        async () => {
          ben = await join(code, 'Ben 1200');
        },
        () => anna.look(true),
        () => report([0, 0]),
        () => report([3, 4]),
        async () => {
          ben?.drop();
          ben = await join(code, 'Ben 1200');
        },
      ];
      for (const [step, act] of steps.entries()) {
        await act();
        if (step !== restartAt) continue;
        lobby.restart();
        await pass(20 * second);
        if (ben) ben = lobby.comeBack(ben);
        anna = lobby.comeBack(anna);
      }
      const { connections } = lobby.doors.look();
      expect(connections.filter(({ state }) => state === 'playing').length, `step ${restartAt}`).toBe(2);
      expect(lobby.recorded).toEqual([]);
    }
  });

  it('and no match that an older server has kept is undone', async () => {
    const [anna, code] = await made();
    const ben = await join(code, 'Ben 1200');
    for (const player of [anna, ben]) player.report([0, 0]);
    lobby.restart((room) => room.replace('"stands":false,', ''));
    await pass(20 * second);
    expect((await join(code, 'Carl 1200')).last('error').code).toBe('room-full');
    expect(lobby.comeBack(ben).news()).toContain('resumed');
  });

  it('and nobody else gets in, nor undoes a match', async () => {
    const [anna, code] = await made();
    const ben = await join(code, 'Ben 1200');
    expect((await join(code)).last('error').code).toBe('room-full');
    for (const player of [anna, ben]) player.report([0, 2]);
    ben.report([0, 0]);
    anna.report([2, 1]);
    ben.drop();
    expect((await join(code, 'Ben 1200')).news()).toEqual(['welcome', 'room', 'resumed']);
    expect((await create('Anna 1200')).last('room').code).not.toBe(code);
    lobby.restart();
    const back = await join(code, 'Ben 1200');
    back.report([0, 0]); // before the other is back
    expect((await join(code)).last('error').code).toBe('room-full');
    expect(lobby.comeBack(back).last('resumed').opponent?.name).toBe('Anna');

    const ranked = [await lobby.enter('Carl 1200'), await lobby.enter('Dora 1200')];
    await lobby.search(...ranked);
    ranked[0].drop();
    expect((await join(ranked[1].last('paired').code)).last('error').code).toBe('room-full');
  });
});
