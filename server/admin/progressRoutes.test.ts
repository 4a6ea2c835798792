/*
 * Drives the progress, wallet, tour and timeline routes through real requests, on the servers that
 * onBothDatabases provides. Each test calls withPlayer for a fresh server with the player Pia,
 * hired operators and a helper that plays tour matches. Time stands in server.clock.now and is
 * moved by hand, which decides what happens at the same moment and what comes later.
 */
import { expect, test } from 'vitest';
import { type TimelineItem, timelineKinds } from '#wire/admin/players';
import { onBothDatabases } from '../testServer';
import { hireOperators } from './testOperators';

const win = { won: true, scoreFor: 11, scoreAgainst: 5, durationS: 90, difficulty: 'pro', mode: 'tour' };

onBothDatabases((startServer) => {
  async function withPlayer() {
    const server = await startServer();
    const pia = await server.signUp('Pia');
    // Moves the clock 100 s on before sending, more than the 90 s the match lasted, so that tour
    // results don't share a time.
    const playTour = async (opponent: string, result: object = win) => {
      server.clock.now += 100_000;
      const sent = { ...result, tour: { opponent, challenge: true } };
      return (await server.call('POST', '/api/me/results', sent, pia.token)).body;
    };
    return { server, ...(await hireOperators(server)), pia, path: `/players/${pia.id}`, playTour };
  }

  test('XP, rating and streak can be set within their bounds', async () => {
    const { admin, superadmin, path } = await withPlayer();
    // Gives the player after a success and the bare status after a refusal, so a single list can
    // hold several refusals.
    const set = async (field: string, value: number) => {
      const { status, body } = await admin.call('POST', `${path}/${field}`, { [field]: value });
      return status === 200 ? body.player : status;
    };
    // No wallet has been opened for Pia yet, and setting XP opens none, so bolts stay null and not
    // 0.
    expect(await set('xp', 5000)).toMatchObject({ xp: 5000, bolts: null });
    expect(await set('rating', 4000)).toMatchObject({ rating: 4000 });
    expect(await set('streak', 7)).toMatchObject({ winStreak: 7 });
    // 4000 was accepted above and 4001 is not, so the upper bound itself is allowed.
    expect([await set('rating', 99), await set('rating', 4001), await set('xp', -1)]).toEqual([
      400, 400, 400,
    ]);
    // An admin ranks 1 and a superadmin 2, and operators change only accounts below their own.
    expect((await admin.call('POST', `/players/${superadmin.id}/xp`, { xp: 1 })).body.error).toBe('rank');
  });

  test('Bolts are taken down to none at most, and the same click counts once', async () => {
    const { admin, superadmin, path } = await withPlayer();
    // Without an opId the key is left out of the request altogether, and each call counts for
    // itself.
    const adjust = (delta: number, opId?: string) =>
      superadmin.call('POST', `${path}/wallet/adjust`, { delta, ...(opId && { opId }) });
    const wallet = async () => (await admin.call('GET', `${path}/wallet`)).body;

    // Looking at a wallet doesn't open it; the first adjustment does, and that brings the welcome
    // of 100.
    expect(await wallet()).toMatchObject({ bolts: null, ledger: [] });
    // Sent at the same time with one opId: 100 + 50 = 150 in all three answers. Counted separately
    // they would end at 250.
    const clicks = await Promise.all([adjust(50, 'a'), adjust(50, 'a'), adjust(50, 'a')]);
    expect(clicks.map(({ body }) => body.bolts)).toEqual([150, 150, 150]); // with the welcome
    // Only the 150 that are there can be taken, and the ledger below says -150, not -500.
    expect((await adjust(-500)).body).toMatchObject({ bolts: 0, player: { bolts: 0 } });
    expect((await adjust(-1)).body.bolts).toBe(0); // there is nothing left to take
    expect([(await adjust(0)).status, (await adjust(100_001)).status]).toEqual([400, 400]);
    // The list must have exactly these three entries: neither the repeated clicks nor the -1 on an
    // empty wallet left one.
    expect(await wallet()).toMatchObject({
      bolts: 0,
      ledger: [
        { delta: -150, balanceAfter: 0, reason: 'admin' },
        { delta: 50, balanceAfter: 150, reason: 'admin' },
        { delta: 100, reason: 'welcome' },
      ],
    });
    expect((await admin.call('POST', `${path}/wallet/adjust`, { delta: 1 })).status).toBe(403);
  });

  test('stars that are taken back can be won again, but are not paid again', async () => {
    const { admin, path, playTour } = await withPlayer();
    const stages = ['new-york-r1', 'new-york-r2', 'new-york-r3', 'new-york-boss'];
    for (const stage of stages) await playTour(stage);
    const tour = async () => (await admin.call('GET', `${path}/tour`)).body;
    const reset = async (opponentId?: string) =>
      (await admin.call('POST', `${path}/tour/reset`, opponentId ? { opponentId } : {})).body;

    // Four stages won with 3 stars each make 12, and one of the four is a boss.
    expect(await tour()).toMatchObject({ stars: 12, bosses: 1 });
    // Taking back a single stage leaves 12 - 3 = 9 stars.
    expect(await reset('new-york-r3')).toMatchObject({ bountiesKept: 0, player: { tourStars: 9 } });
    expect(await reset()).toMatchObject({ bountiesKept: 1, player: { tourStars: 0, tourBosses: 0 } });
    expect(await tour()).toEqual({ stars: 0, bosses: 0, results: {} });
    expect(await reset()).toMatchObject({ bountiesKept: 0 });
    // The 3 stars come back with the win, while the bounty stays at 0.
    const again = await playTour('new-york-r1', { ...win, scoreAgainst: 6 });
    expect(again).toMatchObject({ tour: { best: 3 }, bolts: { tour: 0 } });
    expect((await reset('atlantis-r1')).error).toBe('bad-request');
  });

  test('the timeline tells everything once, newest first, however much happened at the same time', async () => {
    const { server, admin, owner, pia, path, playTour } = await withPlayer();
    await playTour('new-york-r1');
    // The clock stands still here, so the notes share one time and the end of a page falls among
    // entries that time alone can't put in order.
    for (let notes = 0; notes < 45; notes += 1)
      await admin.call('POST', `${path}/notes`, { text: `${notes}` });
    await admin.call('POST', `${path}/messages`, { kind: 'notice', title: 'Hello', body: 'There' });
    await owner.call('POST', `${path}/wallet/adjust`, { delta: -20 });
    await admin.call('POST', `${path}/bans`, { kind: 'online' });
    server.clock.now += 100_000;
    await server.call('POST', '/api/me/results', { ...win, mode: 'quick' }, pia.token);

    const items: TimelineItem[] = [];
    let pages = 0;
    // The break comes before the count, so pages counts the cursors followed: 2 means three
    // answers.
    for (let cursor = ''; ; pages += 1) {
      const { body } = await admin.call('GET', `${path}/timeline${cursor}`);
      items.push(...body.items);
      if (!body.nextCursor) break;
      cursor = `?cursor=${body.nextCursor}`;
    }
    expect(pages).toBe(2);
    // toSorted keeps equal times in the order they came, so this checks the order between
    // different times only.
    expect(items.map(({ at }) => at)).toEqual(items.map(({ at }) => at).toSorted((a, b) => b - a));
    const of = (kind: string) => items.filter((item) => item.kind === kind);
    const counts = timelineKinds.map((kind) => [kind, of(kind).length]);
    // The tour match is told as tour and not again as match, which leaves the quick one there. The
    // 48 audit entries are the 45 notes, the message, the wallet change and the ban.
    expect(Object.fromEntries(counts)).toEqual({
      match: 1,
      ledger: 6, // the welcome, three for the first match, what was taken, one for the second
      tour: 1,
      message: 1,
      ban: 1,
      audit: 48,
      note: 45,
      mail: 0,
      session: 1,
    });
    // Every note has its own text, so 45 different ones show that none was repeated or lost
    // between pages.
    expect(new Set(of('note').map(({ detail }) => detail)).size).toBe(45);
    expect(of('tour')).toMatchObject([{ title: 'Won 11–5 against new-york-r1', ref: { type: 'match' } }]);
    for (const cursor of ['x', '5_pony_1', '5_note_x']) {
      expect((await admin.call('GET', `${path}/timeline?cursor=${cursor}`)).status).toBe(400);
    }
  });
});
