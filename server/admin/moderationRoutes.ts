import { longest, mostBanDays } from '#wire/admin/formLimits';
import { banPlayer, liftBan } from '../accounts/bans';
import { anonymize } from '../accounts/deletion';
import { endSessions } from '../accounts/Sessions';
import { conflict, invalid } from '../http/Refusal';
import type { Services } from '../services';
import type { Lobby } from '../signalling/Lobby';
import type { Desk } from './Desk';
import { ownerOf } from './findAccount';
import { readPlayer } from './readPlayer';

/** Shutting players out, and accounts that go. Whoever is shut out leaves queue, room and match at once. */
export function moderationRoutes(desk: Desk, { world }: Services, lobby: Lobby): void {
  desk.change('POST', '/players/:id/bans', { need: 'admin', reason: 'required' }, async (work) => {
    const { tx, operator, player, fields, reason } = work;
    if (reason.length > longest.banReason) {
      throw invalid(`Use at most ${longest.banReason} characters for the reason.`);
    }
    const kind = fields.choice('kind', ['online', 'full']);
    if (kind === 'full' && player.isOwner === 1) {
      throw conflict('The owner can’t be shut out: nobody could lift the ban. Name another owner first.');
    }
    const days = fields.has('days') ? fields.wholeNumber('days', 1, mostBanDays) : null;
    const note = fields.has('note') ? fields.text('note', longest.banNote) : undefined;
    const ban = await banPlayer(tx, world, player.id, { kind, reason, days, note }, operator.id);
    return {
      answer: {},
      log: { action: 'ban.create', target: player.id, after: { ban, kind, days, note } },
      after: () => lobby.dismiss(player.id),
    };
  });

  desk.change(
    'POST',
    '/bans/:ban/lift',
    {
      need: 'admin',
      about: ownerOf('ban'),
    },
    async ({ tx, operator, player, params, now }) => {
      const ban = Number(params.ban);
      if (!(await liftBan(tx, world, ban, operator.id))) throw conflict('This ban is over already.');
      return {
        answer: { player: await readPlayer(tx, player, operator, now) },
        log: { action: 'ban.lift', target: player.id, before: { ban } },
      };
    },
  );

  desk.change('POST', '/players/:id/delete', { need: 'superadmin', reason: 'required' }, async (work) => {
    const { tx, operator, player, now } = work;
    if (player.isOwner === 1) throw conflict('The owner can’t be deleted. Name another owner first.');
    if (player.deletedAt !== null) throw conflict('This account is deleted already.');
    const deleted = { deletedAt: now, deletedBy: operator.id }; // whom no sign-in of the player's calls off
    await tx.updateTable('accounts').set(deleted).where('id', '=', player.id).execute();
    await endSessions(tx, player.id);
    return {
      answer: {},
      log: { action: 'user.delete', target: player.id, before: { deletedAt: null }, after: deleted },
      after: () => lobby.dismiss(player.id),
    };
  });

  desk.change('POST', '/players/:id/restore', { need: 'superadmin', reason: 'required' }, async (work) => {
    const { tx, player } = work;
    if (player.deletedAt === null) throw conflict('This account isn’t deleted.');
    const kept = { deletedAt: null, deletedBy: null };
    await tx.updateTable('accounts').set(kept).where('id', '=', player.id).execute();
    const before = { deletedAt: player.deletedAt, deletedBy: player.deletedBy };
    return { answer: {}, log: { action: 'user.restore', target: player.id, before, after: kept } };
  });

  desk.change('POST', '/players/:id/anonymize', { need: 'owner', reason: 'required' }, async (work) => {
    const { tx, player, now } = work;
    if (player.isOwner === 1) throw conflict('The owner can’t be anonymized. Name another owner first.');
    const unnamed = await anonymize(tx, player.id, now);
    return {
      answer: {},
      log: { action: 'user.anonymize', target: player.id, reason: unnamed(work.reason) },
      after: () => lobby.dismiss(player.id),
    };
  });
}
