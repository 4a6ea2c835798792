import { getCatalogue, lookById, resolveEquipped } from '#core/catalogue/currentCatalogue';
import { isDefaultLook, lookTypes } from '#core/catalogue/lookTypes';
import type { PlayerLooksAnswer } from '#wire/admin/players';
import { readEquipped } from '../accounts/readUser';
import type { Queries } from '../database/openDatabase';
import type { Account } from '../database/tables';
import type { Fields } from '../http/Fields';
import { badRequest, conflict, Refusal } from '../http/Refusal';
import { grantLooks } from '../store/grantLooks';
import type { Desk } from './Desk';
import { findAccount } from './findAccount';

const mostLooks = 2000;

/** What a player has to wear. What was paid for is never taken back. */
export function lookRoutes(desk: Desk): void {
  desk.read('/players/:id/looks', 'admin', async ({ db, params }): Promise<PlayerLooksAnswer> => {
    const account = await findAccount(db, params.id);
    const rows = await db
      .selectFrom('ownedLooks')
      .where('accountId', '=', account.id)
      .orderBy('createdAt')
      .orderBy('lookId')
      .select(['lookId', 'source', 'paid'])
      .execute();
    const owned = rows.map(({ lookId, source, paid }) => {
      const look = lookById(lookId);
      const known = look
        ? { name: look.name, type: look.type, tier: look.tier }
        : { name: lookId, type: null };
      return { lookId, source, paid: paid === 1, ...known };
    });
    return { owned, equipped: resolveEquipped(readEquipped(account)) };
  });

  desk.change(
    'POST',
    '/players/:id/looks/grant',
    { need: 'superadmin', reason: 'required', once: true },
    async ({ tx, player, fields, now }) => {
      const looks = readGrant(fields).filter((id) => !isDefaultLook(id));
      const granted = await grantLooks(tx, player.id, looks, { source: 'grant', paid: 0, createdAt: now });
      return { answer: {}, log: { action: 'look.grant', target: player.id, after: { looks: granted } } };
    },
  );

  desk.change(
    'POST',
    '/players/:id/looks/revoke',
    { need: 'superadmin', reason: 'required', once: true },
    async ({ tx, player, fields }) => {
      const wanted = readIds(fields);
      const revoked = await tx
        .deleteFrom('ownedLooks')
        .where('accountId', '=', player.id)
        .where('lookId', 'in', wanted)
        .returning(['lookId', 'paid'])
        .execute();
      if (revoked.some(({ paid }) => paid === 1)) {
        throw conflict('A look that the player paid for is never taken back.');
      }
      const looks = revoked.map(({ lookId }) => lookId);
      await takeOff(tx, player, (_, id) => looks.includes(id));
      return { answer: {}, log: { action: 'look.revoke', target: player.id, before: { looks } } };
    },
  );

  desk.change('POST', '/players/:id/looks/unequip', { need: 'admin' }, async ({ tx, player, fields }) => {
    const slot = fields.has('slot') ? fields.choice('slot', lookTypes) : null;
    const before = await takeOff(tx, player, (type) => slot === null || type === slot);
    return { answer: null, log: { action: 'look.unequip', target: player.id, before } };
  });
}

/** A slot without a look shows the classic one. Gives what was taken off. */
async function takeOff(
  tx: Queries,
  account: Account,
  isMeant: (type: string, id: string) => boolean,
): Promise<Record<string, string>> {
  const worn = Object.entries(readEquipped(account));
  const kept = worn.filter(([type, id]) => !isMeant(type, id));
  const equipped = JSON.stringify(Object.fromEntries(kept));
  await tx.updateTable('accounts').set({ equipped }).where('id', '=', account.id).execute();
  return Object.fromEntries(worn.filter(([type, id]) => isMeant(type, id)));
}

function readIds(fields: Fields): string[] {
  const ids = fields.list('lookIds', mostLooks);
  if (ids.length === 0) throw badRequest();
  if (!ids.every(isId)) throw unknownLook();
  return [...new Set(ids)];
}

const isId = (value: unknown): value is string => typeof value === 'string' && /^[\w-]{1,80}$/.test(value);

const unknownLook = (): Refusal => new Refusal(400, 'unknown-look', 'There is no such look.');

/** Looks that there are. */
export function readLookIds(fields: Fields): string[] {
  const ids = readIds(fields);
  if (!ids.every((id) => lookById(id))) throw unknownLook();
  return ids;
}

/** Looks by their ids, or "all". */
function readGrant(fields: Fields): string[] {
  try {
    fields.choice('lookIds', ['all']);
  } catch {
    return readLookIds(fields);
  }
  return getCatalogue().items.map(({ id }) => id);
}
