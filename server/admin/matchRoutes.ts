import type { MatchDetail, MatchRecord, VoidAnswer } from '#wire/admin/matches';
import type { Queries } from '../database/openDatabase';
import { conflict, Refusal } from '../http/Refusal';
import { reversalsOf } from '../play/reversalsOf';
import { type Desk, noSuch } from './Desk';
import { matchesPage, readMatches } from './matchList';

/** What was played, and matches that shouldn't have been. */
export function matchRoutes(desk: Desk): void {
  desk.read('/matches', 'admin', ({ db, query }) => matchesPage(db, query));

  desk.read('/matches/:match', 'admin', async ({ db, params }): Promise<MatchDetail> => {
    const match = await findMatch(db, params.match);
    const ids = playersOf(match);
    const accounts =
      ids.length > 0 ? await db.selectFrom('accounts').where('id', 'in', ids).selectAll().execute() : [];
    const reversals = reversalsOf(match, accounts);
    const previews = reversals.flatMap(({ side, before, after }) =>
      before.rating === undefined
        ? []
        : [[side, { ratingBefore: before.rating, ratingAfter: after.rating }] as const],
    );
    return { match, reversible: partsOf(reversals), preview: Object.fromEntries(previews) };
  });

  desk.change(
    'POST',
    '/matches/:match/void',
    {
      need: 'superadmin',
      reason: 'required',
      once: true,
      anyRank: true,
      about: async (db, { match }) => playersOf(await findMatch(db, match)),
    },
    async ({ tx, operator, players, params, fields, now }) => {
      const match = await findMatch(tx, params.match);
      if (operator.isOwner === 0 && players.some(({ id }) => id === operator.id)) {
        throw new Refusal(403, 'own-match', 'You played in this match. Another superadmin has to void it.');
      }
      if (match.voidedAt !== null) throw conflict('This match is voided already.');
      const voided = { voidedAt: now, voidedBy: operator.id };
      await tx.updateTable('matches').set(voided).where('id', '=', match.id).execute();

      const reverse = fields.flag('reverse');
      const reversals = reverse ? reversalsOf(match, players) : [];
      for (const { accountId, after } of reversals) {
        await tx.updateTable('accounts').set(after).where('id', '=', accountId).execute();
      }
      const answer: VoidAnswer = reverse ? { reversed: partsOf(reversals) } : {};
      return {
        answer,
        log: {
          action: 'match.void',
          target: match.id,
          before: { voidedAt: null, ...bySide(reversals, 'before') },
          after: { voidedAt: now, ...bySide(reversals, 'after') },
        },
      };
    },
  );
}

async function findMatch(db: Queries, id: string): Promise<MatchRecord> {
  const [match] = await readMatches(db, [id]);
  if (!match) throw noSuch('match');
  return match;
}

const playersOf = ({ a, b }: MatchRecord): string[] => [a, b].flatMap((player) => player?.id ?? []);

type Reversals = ReturnType<typeof reversalsOf>;

const partsOf = (reversals: Reversals): MatchDetail['reversible'] => ({
  rating: reversals.some(({ before }) => before.rating !== undefined),
  xp: reversals.some(({ before }) => before.xp !== undefined),
});

const bySide = (reversals: Reversals, when: 'before' | 'after'): object =>
  Object.fromEntries(reversals.map((reversal) => [reversal.side, reversal[when]]));
