/*
 * Registers the routes that show and change a player's XP, rating, streak, tour and wallet, and
 * the one that reads the timeline. Reads look the account up by the id in the path and use the id
 * found. Changes require a reason and are marked once, so that a request repeated with the same
 * opId doesn't count twice; they work in tx and return what to log.
 */
import { parseStageId } from '#core/tour/tourProgression';
import type { WalletAnswer } from '#wire/admin/economy';
import { mostAdjustedBolts, progressLimits } from '#wire/admin/formLimits';
import type { TourAnswer } from '#wire/admin/players';
import { defaultDailyCap } from '#wire/store';
import { badRequest } from '../http/Refusal';
import { resetTour, tourResults } from '../play/tourStages';
import type { Services } from '../services';
import { moveBolts, openWallet } from '../store/wallet';
import { utcDay } from '../utcDay';
import type { Desk } from './Desk';
import { findAccount } from './findAccount';
import { ledgerPage } from './ledgerPage';
import { tourTotals } from './readPlayer';
import { timelinePage } from './timeline';

/**
 * The path is also the name of the request's field, the key of its limits and the end of the
 * logged action. Only the column may differ: POST /players/:id/streak with streak 7 writes
 * winStreak.
 */
const progress = [
  { path: 'xp', column: 'xp' },
  { path: 'rating', column: 'rating' },
  { path: 'streak', column: 'winStreak' },
] as const;

/** How far a player has come, and what happened on the way. */
export function progressRoutes(desk: Desk, { world }: Services): void {
  for (const { path, column } of progress) {
    const { lowest, highest } = progressLimits[path];
    desk.change(
      'POST',
      `/players/:id/${path}`,
      { need: 'admin', reason: 'required', once: true },
      async ({ tx, player, fields }) => {
        const value = fields.wholeNumber(path, lowest, highest);
        await tx
          .updateTable('accounts')
          .set({ [column]: value })
          .where('id', '=', player.id)
          .execute();
        const change = { before: { [column]: player[column] }, after: { [column]: value } };
        return { answer: {}, log: { action: `user.${path}`, target: player.id, ...change } };
      },
    );
  }

  desk.read('/players/:id/tour', 'admin', async ({ db, params }): Promise<TourAnswer> => {
    const { id } = await findAccount(db, params.id);
    const results = await tourResults(db, id);
    return { ...tourTotals(results), results };
  });

  desk.change(
    'POST',
    '/players/:id/tour/reset',
    { need: 'admin', reason: 'required', once: true },
    async ({ tx, player, fields }) => {
      // Without an opponentId the whole tour is reset, which null stands for from here on.
      const stage = fields.has('opponentId') ? fields.text('opponentId', 64) : null;
      // A stage that doesn't exist is refused before resetTour is called; null passes, being no
      // stage.
      if (stage !== null && !parseStageId(stage)) throw badRequest();
      const { before, bountiesKept } = await resetTour(tx, player.id, stage);
      return { answer: { bountiesKept }, log: { action: 'user.tour', target: player.id, before } };
    },
  );

  desk.read('/players/:id/timeline', 'admin', async ({ db, params, query, now }) => {
    const { id } = await findAccount(db, params.id);
    return timelinePage(db, id, query.cursor, now);
  });

  desk.read('/players/:id/wallet', 'admin', async ({ db, params, query, now }): Promise<WalletAnswer> => {
    const { id } = await findAccount(db, params.id);
    // Reading opens no wallet. A player without one gets bolts null, which is not the same as an
    // empty wallet with 0.
    const wallet = await db
      .selectFrom('wallets')
      .where('accountId', '=', id)
      .select(['bolts', 'day', 'earnedToday'])
      .executeTakeFirst();
    const { items: ledger, nextCursor } = await ledgerPage(db, { player: id, cursor: query.cursor });
    // earnedToday belongs to the day stored beside it. If that day is over, the answer says 0 and
    // the row stays as it is.
    return {
      bolts: wallet?.bolts ?? null,
      earnedToday: wallet?.day === utcDay(now) ? wallet.earnedToday : 0,
      dailyCap: defaultDailyCap,
      ledger,
      nextCursor,
    };
  });

  desk.change(
    'POST',
    '/players/:id/wallet/adjust',
    { need: 'superadmin', reason: 'required', once: true },
    async ({ tx, player, fields }) => {
      const asked = fields.wholeNumber('delta', -mostAdjustedBolts, mostAdjustedBolts);
      if (asked === 0) throw badRequest();
      // Opened first, so that the adjustment also works for a player who never had a wallet: the
      // welcome of 100 is in before, and +50 ends at 150.
      const { bolts: before } = await openWallet(tx, world, player.id);
      // Takes no more than there is. With 150 bolts, -500 becomes -150, while +50 stays +50.
      const delta = Math.max(asked, -before);
      // On an empty wallet a deduction comes down to zero, and moveBolts is skipped so that the
      // ledger gets no entry without a movement. If moveBolts returns no balance, the one from
      // before stands.
      const bolts =
        delta === 0 ? before : ((await moveBolts(tx, world, player.id, delta, 'admin')) ?? before);
      // The log entry is returned even when nothing moved; before and after are then equal.
      return {
        answer: { bolts },
        log: { action: 'wallet.adjust', target: player.id, before: { bolts: before }, after: { bolts } },
      };
    },
  );
}
