import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { otherSide, type Side } from '#core/physics/physicsConfig';
import { TestLobby, type TestPlayer } from './testLobby';

const second = 1000;
const minute = 60 * second;
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

let lobby: TestLobby;
beforeEach(() => {
  vi.useFakeTimers();
  lobby = new TestLobby();
});
afterEach(() => {
  vi.useRealTimers();
});

/** Two friends, a minute into their match. */
async function playing(): Promise<[TestPlayer, TestPlayer]> {
  const [anna, ben] = await lobby.friends();
  for (const player of [anna, ben]) player.report([0, 0]);
  await pass(minute);
  for (const player of [anna, ben]) {
    player.report([10, 4]);
    player.news();
  }
  return [anna, ben];
}

async function rankedToTheEnd(): Promise<TestPlayer[]> {
  const players = [await lobby.enter('Anna 1200'), await lobby.enter('Ben 1250')];
  await lobby.search(...players);
  for (const player of players) player.report([10, 4]);
  await pass(minute);
  for (const player of players) tellEnd(player);
  await pass(0);
  return players;
}

const tellEnd = (player: TestPlayer) => player.say({ t: 'result', winner: 0, score: [11, 4], hits: 90 });

describe('a lost connection', () => {
  it('is not missed when it is back within three seconds', async () => {
    const [anna, ben] = await playing();
    anna.drop();
    await pass(2.9 * second);
    const back = lobby.comeBack(anna);
    expect(back.news()).toEqual(['welcome', 'resumed']);
    expect(back.last('resumed').pauses).toEqual([2, 2]);
    back.report([10, 4]);
    await pass(5 * minute);
    expect(ben.news()).toEqual([]);
  });

  it('costs a pause and allows a minute, and fifteen seconds once there are no pauses left', async () => {
    let [anna, ben] = await playing();
    for (const [allowed, left] of [
      [60, 1],
      [60, 0],
      [15, 0],
    ]) {
      anna.drop();
      await pass(3 * second);
      expect(ben.last('opponent-disconnected').graceMs).toBe(allowed * second);
      await pass((allowed - 1) * second);
      anna = lobby.comeBack(anna);
      anna.report([10, 4]);
      expect(anna.last('resumed').pauses).toEqual([left, 2]);
      expect(ben.news()).toEqual(['opponent-disconnected', 'opponent-reconnected']);
    }
  });

  it('forfeits the match in the end, and whoever comes later learns of it', async () => {
    const [anna, ben] = await playing();
    anna.drop();
    await pass(63 * second);
    expect(ben.news()).toEqual(['opponent-disconnected', 'forfeit', 'recorded']);
    expect(ben.last('forfeit').winner).toBe(1);
    expect(lobby.recorded).toMatchObject([{ winner: 1, score: [10, 4], forfeit: 'gone', notCounted: null }]);
    await pass(5 * minute);
    expect(lobby.comeBack(anna).news()).toEqual(['welcome', 'resumed', 'forfeit', 'recorded']);
  });

  it.each([
    [10, 'comes back in time', 1],
    [10, 'stays away', 0],
    [0, 'stays away', 0],
  ])(
    'wins no match by itself: the other leaves %i s later, and who is away %s',
    async (wait, then, winner) => {
      const [anna, ben] = await playing();
      ben.drop();
      await pass(wait * second);
      anna.say({ t: 'leave' });
      anna.drop();
      if (then !== 'stays away') lobby.comeBack(ben);
      await pass(63 * second);
      expect(lobby.recorded).toMatchObject([{ winner, notCounted: null }]);
    },
  );

  it('costs no lead: the other gives up by leaving', async () => {
    const [anna, ben] = await playing();
    anna.drop();
    await pass(10 * second);
    ben.say({ t: 'leave' });
    await pass(0);
    expect(lobby.recorded).toMatchObject([{ winner: 0, forfeit: 'left' }]);
  });

  it('ends the match without a trace when neither comes back', async () => {
    const [anna, ben] = await playing();
    anna.drop();
    await pass(30 * second);
    ben.drop();
    await pass(59 * second);
    expect(lobby.roomsKept()).toBe(1);
    await pass(second);
    expect(lobby.roomsKept()).toBe(0);
    expect(lobby.recorded).toEqual([]);
    expect(lobby.comeBack(anna).last('error').code).toBe('bad-token');
  });

  it('costs nothing before the first serve', async () => {
    const [anna, ben] = await lobby.friends();
    anna.drop();
    await pass(15 * second);
    expect(ben.last('opponent-left').aborted).toBe(true);
    expect(lobby.comeBack(anna).last('opponent-left').aborted).toBe(true);
    expect(lobby.recorded).toEqual([]);
  });

  it('is taken up by the newest connection that shows the token of the seat', async () => {
    const [anna, ben] = await playing();
    const elsewhere = lobby.comeBack(anna);
    expect(anna.last('error').code).toBe('elsewhere');
    anna.say({ t: 'leave' });
    anna.drop();
    await pass(10 * second);
    expect(ben.news()).toEqual([]);
    ben.say({ t: 'signal', data: { kind: 'restart' } });
    expect(elsewhere.last('signal').data).toEqual({ kind: 'restart' });
  });
});

describe('a restart of the server', () => {
  it('costs nobody a pause, and the first it hears may be the result', async () => {
    let [anna, ben] = await playing();
    lobby.restart();
    await pass(20 * second);
    anna = lobby.comeBack(anna);
    expect(anna.news()).toEqual(['welcome', 'resumed']);
    tellEnd(anna);
    await pass(5 * second);
    ben = lobby.comeBack(ben);
    expect(ben.last('resumed').pauses).toEqual([2, 2]);
    tellEnd(ben);
    await pass(0);
    expect(ben.news()).toEqual(['welcome', 'resumed', 'recorded']);
    expect(lobby.recorded).toMatchObject([{ winner: 0, score: [11, 4], notCounted: null }]);
  });

  it('lets whoever comes back win, if the opponent never does', async () => {
    const [anna] = await playing();
    lobby.restart();
    lobby.comeBack(anna);
    await pass(2 * minute);
    expect(lobby.recorded).toMatchObject([{ winner: 0, forfeit: 'gone' }]);
  });

  it('takes nobody for gone who is on the way back: the other gives up by leaving', async () => {
    const [anna] = await playing();
    lobby.restart();
    lobby.comeBack(anna).say({ t: 'leave' });
    await pass(0);
    expect(lobby.recorded).toMatchObject([{ winner: 1, forfeit: 'left' }]);
  });

  it.each([
    ['comes back', 1],
    ['stays away', 0],
  ])('forgets nobody who left while the opponent was away, who then %s', async (then, winner) => {
    const [anna, ben] = await playing();
    ben.drop();
    await pass(10 * second);
    anna.say({ t: 'leave' });
    lobby.restart();
    if (then === 'comes back') lobby.comeBack(ben);
    await pass(2 * minute);
    expect(lobby.recorded).toMatchObject([{ winner, notCounted: null, score: [10, 4], hits: 40 }]);
  });

  it('keeps nobody at the table whom an operator signs out', async () => {
    const [anna] = await playing();
    lobby.restart();
    const back = lobby.comeBack(anna);
    lobby.doors.endSession('of Anna');
    expect(back.isCutOff).toBe(true);
  });

  it('is over once both are back: who drops out then is missed as ever', async () => {
    const [anna, ben] = await playing();
    lobby.restart();
    const back = [anna, ben].map((player) => lobby.comeBack(player));
    back[0].drop();
    await pass(3 * second);
    expect(back[1].news()).toEqual(['welcome', 'resumed', 'opponent-disconnected']);
  });

  it('between the last point and the record changes nothing but the time', async () => {
    const [anna, ben] = await playing();
    lobby.recordFails = true;
    tellEnd(anna);
    tellEnd(ben);
    await pass(second);
    lobby.restart();
    lobby.recordFails = false;
    const back = lobby.comeBack(anna);
    await pass(5 * second);
    expect(back.news()).toEqual(['welcome', 'recorded']);
    await pass(minute);
    expect(lobby.recorded).toHaveLength(1);
  });

  it('forgets no end that one player has told, though neither comes back', async () => {
    const [anna] = await playing();
    tellEnd(anna);
    lobby.restart();
    await pass(minute);
    expect(lobby.recorded).toMatchObject([{ winner: 0, score: [11, 4], notCounted: null }]);
  });

  it('leaves open the rooms that wait for a friend', async () => {
    const anna = await lobby.enter('Anna 1200');
    anna.say({ t: 'create', arcade: { wind: true, bigBall: false, slowMo: false } });
    lobby.restart();
    const back = lobby.comeBack(anna);
    expect(back.last('room')).toEqual(anna.last('room'));
    const ben = await lobby.enter('Ben 1000');
    ben.say({ t: 'join', code: back.last('room').code });
    await pass(0);
    expect(back.last('paired').arcade).toEqual({ wind: true, bigBall: false, slowMo: false });
  });
});

describe('a pause', () => {
  it('is granted twice to each side, lasts 45 seconds or until its player ends it', async () => {
    const [anna, ben] = await playing();
    anna.say({ t: 'pause', tick: 4000 });
    expect(ben.last('paused')).toEqual({ t: 'paused', side: 0, left: [1, 2], ms: 45 * second, tick: 4000 });
    ben.say({ t: 'pause', tick: 4001 });
    expect(ben.last('error').code).toBe('not-playing');
    ben.say({ t: 'unpause' });
    await pass(45 * second);
    expect(anna.news()).toEqual(['paused', 'pause-ended']);

    anna.say({ t: 'pause', tick: 5000 });
    anna.say({ t: 'unpause' });
    anna.say({ t: 'pause', tick: 6000 });
    expect(anna.news()).toEqual(['paused', 'pause-ended', 'error']);
    expect(anna.last('error').code).toBe('pause-budget');
  });

  it('goes on while a player reloads, who hears how long it still lasts', async () => {
    const [anna, ben] = await playing();
    anna.say({ t: 'pause', tick: 4000 });
    await pass(20 * second);
    const back = lobby.comeBack(ben);
    expect(back.last('resumed').paused).toEqual({ side: 0, left: [1, 2], ms: 25 * second, tick: 4000 });
    await pass(24 * second);
    expect(anna.news()).toEqual(['paused']);
    await pass(second);
    expect([anna.news(), back.news().at(-1)]).toEqual([['pause-ended'], 'pause-ended']);
  });

  it('ends when one of the players drops out', async () => {
    const [anna, ben] = await playing();
    anna.say({ t: 'pause', tick: 4000 });
    anna.drop();
    await pass(3 * second);
    expect(ben.news()).toEqual(['paused', 'pause-ended', 'opponent-disconnected']);
  });
});

describe('the end of a match', () => {
  it('is recorded once both have told it', async () => {
    const [anna, ben] = await playing();
    tellEnd(anna);
    anna.say({ t: 'cancel' }); // back to the menu already
    await pass(second);
    tellEnd(ben);
    await pass(0);
    expect(ben.news()).toEqual(['room-closed', 'recorded']);
    expect(lobby.recorded).toMatchObject([
      { kind: 'friend', players: ['Anna', 'Ben'], winner: 0, forfeit: null, notCounted: null, hits: 90 },
    ]);
  });

  it('is believed of one player when the other falls silent', async () => {
    const [anna, ben] = await playing();
    ben.drop();
    tellEnd(anna);
    await pass(minute);
    expect(lobby.recorded).toMatchObject([{ winner: 0, notCounted: null }]);
    expect(lobby.comeBack(ben).last('forfeit')).toMatchObject({ winner: 0, played: [11, 4] });
  });

  it('is not believed while the other may come back, and then plays on', async () => {
    const [anna, ben] = await playing();
    ben.drop();
    await pass(20 * second);
    anna.say({ t: 'result', winner: 0, score: [11, 4], hits: 90 });
    await pass(30 * second);
    lobby.comeBack(ben).report([10, 4]);
    await pass(30 * second);
    expect(lobby.recorded).toMatchObject([{ notCounted: 'disputed' }]);
  });

  it.each([
    [0, 5],
    [1, 5],
    [1, 22],
  ] as const)(
    'is not believed of side %i at its match point while the other plays on, and is next heard after %i s',
    async (side, silence) => {
      const players = await playing();
      const other = players[otherSide(side)];
      const scoreAt = (points: number): [number, number] => (side === 0 ? [points, 4] : [4, points]);
      for (const player of players) player.report(scoreAt(10));
      players[side].say({ t: 'result', winner: side, score: scoreAt(11), hits: 90 });
      await pass(silence * second);
      for (let times = 0; times < 2; times++) {
        other.report(scoreAt(10), 'serveReady');
        await pass(5 * second);
      }
      expect(lobby.recorded).toMatchObject([{ notCounted: 'disputed' }]);
    },
  );

  it('is a forfeit of whoever leaves in play, and nothing before', async () => {
    const [anna, ben] = await playing();
    anna.say({ t: 'leave' });
    await pass(0);
    expect(ben.news()).toEqual(['opponent-left', 'recorded']);
    expect(anna.news()).toEqual(['recorded']);
    expect(lobby.recorded).toMatchObject([{ winner: 1, forfeit: 'left' }]);

    const [carl, dora] = await lobby.friends();
    carl.say({ t: 'leave' });
    expect(dora.last('opponent-left').aborted).toBe(true);
    expect(lobby.recorded).toHaveLength(1);
  });

  it.each(['plays on', 'claims to have won'])(
    'is no defeat of whoever’s game refuses the opponent’s, as any client can make it do, and then %s',
    async (then) => {
      const [anna, ben] = await playing();
      if (then !== 'plays on') tellEnd(anna);
      ben.say({ t: 'leave', unfit: true });
      await pass(0);
      expect(lobby.recorded).toMatchObject([{ notCounted: 'disputed' }]);
    },
  );

  it('is no defeat of a guest who leaves a host that gives itself points', async () => {
    const [, ben] = await playing();
    ben.report([10, 0], 'rally', { doubted: 4 });
    ben.say({ t: 'leave' });
    await pass(0);
    expect(lobby.recorded).toMatchObject([{ notCounted: 'disputed' }]);
  });

  it.each([
    ['left', 20],
    ['unlinked', 60],
  ])('counts for nobody before both have told of play: %s after %i s', async (why, seconds) => {
    const [anna, ben] = await lobby.friends();
    for (let waited = 0; waited < seconds; waited += 5) {
      anna.report([0, 0], 'connecting');
      ben.report([0, waited], 'rally');
      await pass(5 * second);
    }
    anna.say({ t: 'cancel' });
    expect(ben.last('opponent-left')).toMatchObject({ aborted: true, why });
    expect(lobby.recorded).toEqual([]);
  });

  it('comes by itself when nobody plays', async () => {
    const [anna, ben] = await lobby.friends();
    for (const player of [anna, ben]) player.report([0, 0], 'connecting');
    await pass(50 * second);
    anna.say({ t: 'signal', data: { kind: 'restart' } }); // still trying
    await pass(59 * second);
    expect(ben.news()).toEqual(['welcome', 'paired', 'signal']);
    await pass(second);
    for (const player of [anna, ben]) expect(player.last('opponent-left')).toMatchObject({ why: 'unlinked' });
  });
});

describe('a table at which nothing happens', () => {
  /**
   * A ranked match is on for a minute. Then one of the two is `busy` with what `way` says, second by second and again
   * from its start, until the other leaves. Returns what that costs the other.
   *
   * `here`: it could serve · `back`: its page is there, but play hasn't gone on yet · `away`: without a socket ·
   * `unheard`: the same, while the two play on · `offline`: silent on an open socket · `lying`: it tells of play.
   */
  async function leftAfter(seconds: number, way: string, busy: Side, isAhead: boolean, server: Side) {
    lobby = new TestLobby();
    const players = [await lobby.enter('Anna 1200'), await lobby.enter('Ben 1200')];
    await lobby.search(...players);
    players.sort((a, b) => a.last('paired').side - b.last('paired').side);
    const waiting = players[otherSide(busy)];
    const score: [number, number] = isAhead === (busy === 0) ? [10, 9] : [9, 10];
    let hits = 0;
    const tell = (player: TestPlayer, isHeld: boolean) =>
      player.report(score, 'serveReady', { hits, ...(isHeld && { toServe: server }) });
    for (; hits < 60; hits += 5) {
      for (const player of players) tell(player, false);
      await pass(5 * second);
    }

    const doings = way.split(', ').flatMap((part) => {
      const [doing, lasts = seconds] = part.split(' ');
      return new Array<string>(Number(lasts)).fill(doing);
    });
    let isAway = false;
    for (let at = 0; at < seconds; at++) {
      const doing = doings[at % doings.length];
      const wasAway = isAway;
      isAway = doing === 'away' || doing === 'unheard';
      if (isAway && !wasAway) players[busy].drop();
      if (!isAway && wasAway) players[busy] = lobby.comeBack(players[busy]);
      if (doing === 'playing' || doing === 'unheard') hits++;
      if (doing === 'pausing') players[busy].say({ t: 'pause', tick: at });
      if (doing === 'claiming') {
        players[busy].say({ t: 'result', winner: busy, score: busy === 0 ? [11, 9] : [9, 11], hits });
      }
      if (at % 5 === 0) tell(waiting, doing === 'here' || doing === 'lying');
      if (at % 5 === 2 && doing === 'lying') players[busy].report(score, 'rally', { hits: hits + at });
      else if (at % 5 === 2 && !isAway && doing !== 'offline') tell(players[busy], doing === 'here');
      await pass(second);
    }
    waiting.say({ t: 'leave' });
    if (isAway) lobby.comeBack(players[busy]); // or nothing would be settled yet
    await pass(0);
    const [match] = lobby.recorded;
    if (!match || match.notCounted) return 'nothing';
    return match.winner === busy ? 'the match' : 'the other’s match';
  }

  const free = ['nothing', 'the other’s match']; // for a player who is behind, and for one who leads
  const paid = ['the match', 'the match'];
  const off = ['nothing', 'nothing'];
  it.each([
    ['holds the serve', 'here', 120, free],
    ['holds the serve for less', 'here', 95, paid],
    ['holds the serve again and again', 'playing 5, here 45', 150, free],
    ['held the serve, but plays again', 'here 130, playing 20', 150, paid],
    ['serves in the moment when the other leaves', 'here 120, playing 1', 121, off],
    ['holds the serve, by the word of one', 'lying', 120, off],
    ['holds the serve half as long as the other says', 'lying 55, here 65', 120, off],
    ['holds the serve, then claims to have won', 'here 119, claiming 1', 120, off],
    ['holds the serve, and its socket flickers', 'away 2, here 1', 125, free],
    ['plays on, and its socket flickers', 'unheard 2, playing 1', 125, paid],
    ['reloads without end', 'away 3, back 6', 125, free],
    ['reloads before it can say a word', 'away 2, back 1', 125, free],
    ['reloads once', 'away 3, back 6, playing 51', 60, paid],
    ['is offline for 22 s', 'offline 22, back 6, playing 12', 40, paid],
    ['drops out three times', 'away 10, back 6, playing 9', 75, paid],
    ['pauses twice', 'pausing 45, back 10', 110, paid],
    ['has cut the line', 'back', 125, ['the match', 'nothing']],
  ])('one side %s', async (_, way, seconds, costs) => {
    for (const busy of [0, 1] as const) {
      const cost = (isAhead: boolean) => leftAfter(seconds, way, busy, isAhead, busy);
      expect([await cost(true), await cost(false)]).toEqual(costs);
    }
  });

  it('costs whoever leaves the match if the ball was theirs', async () => {
    for (const isAhead of [true, false]) {
      expect(await leftAfter(125, 'here', 0, isAhead, 1)).toBe('the match');
    }
  });

  it('frees nobody who is away again and again while the other holds the ball', async () => {
    const [anna, ben] = await playing();
    for (let waited = 0; waited < 200; waited += 5) {
      for (const player of waited % 25 === 0 ? [anna, ben] : [anna]) {
        player.report([10, 4], 'serveReady', { toServe: 0 });
      }
      await pass(5 * second);
    }
    expect(ben.news()).not.toContain('leaving');
  });

  it('tells the one who waits when leaving costs nothing, and forgets no time at the next point', async () => {
    const [anna, ben] = await playing();
    const wait = async (seconds: number, score: [number, number], players: TestPlayer[], toServe?: Side) => {
      for (let waited = 0; waited < seconds; waited += 5) {
        for (const player of players) player.report(score, 'serveReady', { toServe });
        await pass(5 * second);
      }
    };
    await wait(110, [11, 10], [anna, ben], 1);
    expect(anna.news()).toEqual([]);
    await wait(5, [11, 10], [anna, ben], 1);
    expect(anna.last('leaving').free).toBe(true);
    const back = lobby.comeBack(anna); // on a page that knows nothing of it
    expect(back.last('leaving').free).toBe(true);
    await wait(5, [12, 11], [back, ben], 1);
    expect(back.last('leaving').free).toBe(false);
    await wait(25, [12, 11], [back, ben], 1);
    expect(back.last('leaving').free).toBe(true);
    back.drop(); // to close the page is to leave as well
    await wait(65, [12, 11], [ben]);
    expect(ben.last('forfeit')).toMatchObject({ winner: 0, reason: 'unserved' });
  });
});

describe('a second ranked match of one account', () => {
  const quick = { t: 'quick', region: null } as const;
  async function ranked(): Promise<[TestPlayer, TestPlayer]> {
    const players: [TestPlayer, TestPlayer] = [await lobby.enter('Anna 1200'), await lobby.enter('Ben 1200')];
    await lobby.search(...players);
    for (const player of players) player.report([0, 0]);
    return players;
  }

  it('does not begin while the first one is played in another window', async () => {
    const [anna] = await ranked();
    const elsewhere = await lobby.enter('Anna 1200');
    elsewhere.say(quick);
    expect(elsewhere.last('error').code).toBe('still-playing');
    anna.say({ t: 'leave' });
    elsewhere.say(quick);
    expect(elsewhere.news()).toContain('queued');
  });

  it('gives up the first one when that window is gone', async () => {
    const [anna, ben] = await ranked();
    anna.drop();
    (await lobby.enter('Anna 1200')).say(quick);
    expect(ben.last('forfeit').winner).toBe(ben.last('paired').side);
  });

  it('keeps nobody waiting for one that the opponent has left, and loses it', async () => {
    const [anna, ben] = await ranked();
    ben.drop();
    await pass(10 * second);
    anna.say({ t: 'leave' });
    anna.drop();
    for (const name of ['Anna 1200', 'Ben 1200']) {
      const elsewhere = await lobby.enter(name);
      elsewhere.say(quick);
      expect(elsewhere.news()).toContain('queued');
    }
    expect(lobby.recorded).toMatchObject([{ winner: anna.last('paired').side }]);
  });

  it.each([
    ['comes back for a moment', 'won'],
    ['stays away', 'over'],
  ])('is refused while the opponent has lost the line, who then %s', async (then, end) => {
    const [anna, ben] = await ranked();
    ben.drop();
    anna.drop(); // is losing, and would like another match
    const elsewhere = await lobby.enter('Anna 1200');
    elsewhere.say(quick);
    expect(elsewhere.last('error').code).toBe('still-playing');
    const back = then === 'stays away' ? null : lobby.comeBack(ben);
    back?.drop();
    await pass(minute);
    elsewhere.say(quick);
    await pass(0);
    expect(elsewhere.news()).toContain('queued');
    expect(back?.last('forfeit').winner).toBe(end === 'won' ? ben.last('paired').side : undefined);
  });

  it('costs nobody the first one while its window is on the way back to a server that started anew', async () => {
    const [anna, ben] = await ranked();
    lobby.restart();
    const elsewhere = await lobby.enter('Anna 1200');
    elsewhere.say(quick);
    const back = lobby.comeBack(ben);
    elsewhere.say(quick);
    expect(elsewhere.news()).toEqual(['welcome', 'error', 'error']);
    lobby.comeBack(anna);
    await pass(0);
    expect(back.news()).toEqual(['welcome', 'resumed']);
  });

  it('does not come of a search that went on beside a rematch', async () => {
    const before = await rankedToTheEnd();
    for (const player of before) player.say({ t: 'rematch' });
    await pass(0);
    const { ticket } = before[0].last('rematch-ready');
    const [searching, anna, ben] = [
      await lobby.enter('Anna 1216'),
      await lobby.enter('Anna 1216'),
      await lobby.enter('Ben 1234'),
    ];
    searching.say(quick);
    for (const player of [anna, ben]) player.say({ t: 'rematch-join', ticket });
    expect(anna.news()).toContain('paired');
    expect(searching.last('error').code).toBe('replaced');
  });
});

describe('a rematch', () => {
  it('of friends goes on in their room, once both want it, also when one was away for a moment', async () => {
    let [anna, ben] = await playing();
    for (const player of [anna, ben]) tellEnd(player);
    anna.drop();
    await pass(14 * second);
    anna = lobby.comeBack(anna);
    anna.say({ t: 'rematch' });
    await pass(5 * minute);
    expect(ben.news()).toEqual(['recorded', 'rematch-offer']);
    ben.say({ t: 'rematch' });
    await pass(0);
    expect(ben.last('paired').pauses).toEqual([2, 2]);
    for (const player of [anna, ben]) player.report([0, 0]);
    await pass(minute);
    for (const player of [anna, ben]) tellEnd(player);
    await pass(0);
    expect(new Set(lobby.recorded.map(({ id }) => id)).size).toBe(2);

    anna.drop();
    ben.say({ t: 'rematch' });
    await pass(0);
    anna = lobby.comeBack(anna);
    expect(anna.news()).toContain('rematch-offer');
    ben.drop();
    anna.say({ t: 'rematch' });
    await pass(0);
    expect(lobby.comeBack(ben).news()).toContain('paired');
  });

  it('is for nobody who was signed out meanwhile, though the match before counts', async () => {
    const [anna, ben] = await playing();
    lobby.signedOut.add('of Anna');
    for (const player of [anna, ben]) tellEnd(player);
    anna.say({ t: 'rematch' });
    await pass(0);
    expect([anna.news(), ben.news()]).toEqual([['recorded', 'rematch-expired'], ['recorded']]);
  });

  it.each(['before it', 'after it'])('of friends can follow a break, asked for %s', async (when) => {
    const [anna, ben] = await playing();
    for (const player of [anna, ben]) tellEnd(player);
    if (when === 'before it') anna.say({ t: 'rematch' });
    await pass(0);
    anna.drop(); // the phone sleeps
    await pass(15 * second);
    expect(ben.last('room-closed').reason).toBe('left');
    await pass(10 * minute);
    ben.news();
    const back = lobby.comeBack(anna);
    if (when === 'after it') back.say({ t: 'rematch' });
    await pass(0);
    expect(ben.news()).toEqual(['rematch-offer']);
    ben.say({ t: 'rematch' });
    await pass(0);
    expect(back.last('paired').opponent.name).toBe('Ben');
  });

  it('of friends is off when one has left, also for who was away then, or after a quarter of an hour', async () => {
    const [anna, ben] = await playing();
    for (const player of [anna, ben]) tellEnd(player);
    anna.say({ t: 'rematch' });
    await pass(0);
    anna.drop();
    ben.say({ t: 'cancel' });
    expect(lobby.comeBack(anna).news()).toContain('rematch-expired');

    const [carl, dora] = await playing();
    for (const player of [carl, dora]) tellEnd(player);
    await pass(15 * minute);
    expect(carl.last('room-closed').reason).toBe('idle');
  });

  it('of ranked players has a ticket, for those two only', async () => {
    const before = await rankedToTheEnd();
    for (const player of before) player.say({ t: 'rematch' });
    await pass(0);
    const { ticket } = before[0].last('rematch-ready');
    const anna = await lobby.enter('Anna 1216');
    const carl = await lobby.enter('Carl 100');
    const ben = await lobby.enter('Ben 1234');
    for (const player of [anna, carl, ben]) player.say({ t: 'rematch-join', ticket });
    expect(carl.last('error').code).toBe('rematch-expired');
    expect(anna.last('paired')).toMatchObject({ kind: 'ranked', opponent: { name: 'Ben', rating: 1234 } });
    ben.look(false);
    await pass(second);
    expect(anna.last('opponent-left')).toMatchObject({ why: 'left' }); // she wanted Ben, and no search for others
  });

  it('begins once both look at the game, and calls whoever looks elsewhere', async () => {
    const [anna, ben] = await rankedToTheEnd();
    ben.look(false);
    anna.say({ t: 'rematch' });
    await pass(0);
    expect(ben.last('call').on).toBe(true);
    ben.look(true);
    anna.look(false);
    ben.say({ t: 'rematch' });
    await pass(0);
    expect(anna.last('call').on).toBe(true);
    expect(ben.news()).not.toContain('rematch-ready');
    anna.look(true);
    expect([anna.news().at(-1), ben.news().at(-1)]).toEqual(['rematch-ready', 'rematch-ready']);
  });

  it('of ranked players is on offer for twenty seconds', async () => {
    const [anna, ben] = await rankedToTheEnd();
    anna.say({ t: 'rematch' });
    await pass(20 * second);
    expect(ben.news().slice(-2)).toEqual(['rematch-offer', 'rematch-expired']);
  });
});

describe('an operator', () => {
  it.each(['disconnect', 'dismiss', 'endSession'] as const)(
    'who uses %s ends a running match as a lost connection does',
    async (door) => {
      const [anna, ben] = await playing();
      lobby.doors[door]({ disconnect: anna.id, dismiss: 'Anna', endSession: 'of Anna' }[door]);
      await pass(0);
      expect(ben.news()).toEqual(['forfeit', 'recorded']);
      expect([anna, ben].map((player) => player.last('forfeit').reason)).toEqual(['removed', undefined]);
      expect(lobby.recorded).toMatchObject([{ winner: 1, forfeit: 'gone' }]);
      expect([anna.isCutOff, ben.isCutOff]).toEqual([true, false]);
      const back = lobby.comeBack(anna);
      expect(back.news()).toEqual(['welcome', 'resumed', 'forfeit', 'recorded']);
      back.say({ t: 'rematch' });
      await pass(0);
      expect(back.news()).toEqual(['rematch-expired']);
    },
  );

  it('who takes a player out while the opponent reloads lets neither play on', async () => {
    const [anna, ben] = await playing();
    ben.drop();
    lobby.doors.dismiss('Anna');
    for (const player of [anna, ben]) {
      expect(lobby.comeBack(player).last('forfeit').winner).toBe(1);
    }
  });

  it('takes no win from who has just won, and dismissed is dismissed', async () => {
    const [anna, ben] = await playing();
    tellEnd(anna);
    lobby.doors.dismiss('Anna');
    tellEnd(ben);
    await pass(0);
    expect(lobby.recorded).toMatchObject([{ winner: 0, forfeit: null }]);
    const back = lobby.comeBack(anna);
    for (const player of [back, ben]) player.say({ t: 'rematch' });
    await pass(0);
    expect([back.news().at(-1), ben.news().at(-1)]).toEqual(['rematch-expired', 'rematch-expired']);
  });

  it('who takes a player out before the first serve ends the match, and neither is told that the other left', async () => {
    const players = await lobby.friends();
    lobby.doors.dismiss('Anna');
    for (const player of players) expect(player.last('opponent-left')).toMatchObject({ why: 'closed' });
  });

  it('closes a room: the match counts for nobody', async () => {
    const [anna, ben] = await playing();
    lobby.doors.closeRoom(anna.last('paired').code);
    for (const player of [anna, ben]) expect(player.last('opponent-left')).toMatchObject({ why: 'closed' });
    await pass(minute);
    expect([lobby.recorded, lobby.roomsKept()]).toEqual([[], 0]);
  });
});
