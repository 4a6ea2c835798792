import { longest } from '#wire/admin/formLimits';
import { parseGameConfig } from '#wire/gameSettings';
import { checkSettings, configPatch, parseSettingsPatch, type SettingsPatch } from '#wire/settingsRules';
import { newestSettings } from '../config/GameSettings';
import type { Queries } from '../database/openDatabase';
import { badRequest, invalid } from '../http/Refusal';
import type { Services } from '../services';
import { type Desk, noSuch, rowIn } from './Desk';

const need = 'superadmin';
const bodyLimit = 512 * 1024; // 2,000 banned words are 70 KB
const versionsListed = 200;

/** The settings of the running game: what is in force, each change of it, and the way back. */
export function settingsRoutes(desk: Desk, { gameSettings, published }: Services): void {
  const after = () => published.read();

  desk.read('/config', need, async ({ db }) => {
    const { version, config } = await newestSettings(db);
    const versions = await db
      .selectFrom('settingsVersions')
      .leftJoin('accounts', 'accounts.id', 'createdBy')
      .where('version', '<=', version) // the first one listed is the one that is shown
      .select(['version', 'settingsVersions.createdAt as ts', 'note'])
      .select(['createdBy as adminId', 'username as adminName'])
      .orderBy('version', 'desc')
      .limit(versionsListed)
      .execute();
    return { config, versions };
  });

  desk.read('/config/versions/:version', need, async ({ db, params }) => ({
    config: await settingsOf(db, params.version),
  }));

  desk.change('PUT', '/config', { need, bodyLimit }, async ({ tx, operator, fields }) => {
    const patch = parseSettingsPatch(JSON.parse(fields.json('patch', bodyLimit)));
    if (!patch) throw badRequest();
    const note = fields.has('note') ? fields.text('note', longest.versionNote) : null;
    const change = await gameSettings.change(tx, patch, note, operator.id);
    const known = checkSettings(change.before); // by older rules it was right; a kill switch can't wait for that
    const problem = checkSettings(change.after).find((each) => !known.includes(each));
    if (problem) throw invalid(problem); // which also takes the new version back
    return {
      answer: { config: change.after },
      log: { action: 'config.save', target: null, ...changed(change), reason: note },
      after,
    };
  });

  desk.change('POST', '/config/restore/:version', { need }, async ({ tx, operator, params }) => {
    const { version } = params;
    const config = await settingsOf(tx, version);
    const change = await gameSettings.change(tx, config, `Restored v${version}`, operator.id);
    return {
      answer: { config: change.after },
      log: { action: 'config.restore', target: version, ...changed(change) },
      after,
    };
  });
}

async function settingsOf(db: Queries, version: string) {
  const row = await db
    .selectFrom('settingsVersions')
    .where('version', '=', rowIn(version, 'version'))
    .select('config')
    .executeTakeFirst();
  if (!row) throw noSuch('version');
  return parseGameConfig(JSON.parse(row.config));
}

type Change = Awaited<ReturnType<Services['gameSettings']['change']>>;

/** For the audit log. Of the banned words only those that went and came: the list may be long. */
function changed({ before, after }: Change): { before: SettingsPatch; after: SettingsPatch } {
  const without = (words: string[], others: string[]) => words.filter((word) => !others.includes(word));
  const went = without(before.bannedWords, after.bannedWords);
  const came = without(after.bannedWords, before.bannedWords);
  const hasWords = went.length + came.length > 0;
  return {
    before: { ...configPatch(after, before), ...(hasWords && { bannedWords: went }) },
    after: { ...configPatch(before, after), ...(hasWords && { bannedWords: came }) },
  };
}
