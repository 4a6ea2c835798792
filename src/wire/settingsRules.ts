/**
 * What operators may set, and how their changes add up.
 *
 * A patch holds only what was changed. So two operators who edit at the same time, or somebody who still types while a
 * kill switch is saved, lose nothing: each change lands on whatever is in force by then.
 */

import { canonicalJson } from '#core/maths/canonicalJson';
import { type GameConfig, parseGameConfig } from './gameSettings';
import { recordOf } from './readFields';
import { safeBannerLink } from './serviceNotices';

type Group = 'disabled' | 'maintenance' | 'matchmaking' | 'xp';

/** Of the groups any members; banner and banned words only as a whole. */
export type SettingsPatch = Partial<Omit<GameConfig, Group>> & {
  readonly [G in Group]?: Partial<GameConfig[G]>;
};

interface NumberRule {
  readonly label: string;
  readonly most: number; // from 0 on
}

const numberRules: Readonly<Record<string, NumberRule>> = {
  baseWindow: { label: 'Start window (± rating)', most: 3000 },
  windowPerSecond: { label: 'Window growth (rating / s)', most: 1000 },
  openAfterMs: { label: 'Open to everyone after (ms)', most: 600_000 },
  offerComputerAfterMs: { label: 'Offer the computer after (ms)', most: 600_000 },
  guestOfferComputerAfterMs: { label: 'Guests: offer the computer after (ms)', most: 600_000 },
  onlineWin: { label: 'Online win (XP)', most: 10_000 },
  onlineLoss: { label: 'Online loss (XP)', most: 10_000 },
  streakBonusPct: { label: 'Streak bonus per win (%)', most: 100 },
  streakBonusMax: { label: 'Streak bonus max (wins)', most: 50 },
  aiDailyCap: { label: 'Computer XP per day (cap)', most: 100_000 },
  friendDailyCap: { label: 'Friend XP per day (cap)', most: 100_000 },
  sameOpponentDailyLimit: { label: 'Same opponent per day (ranked XP)', most: 100 },
  minMatchMs: { label: 'Shortest match for XP (ms)', most: 120_000 }, // some whole matches are shorter
  minHits: { label: 'Fewest hits for XP', most: 1000 },
};

export const longestMaintenanceMessage = 500;
export const longestBannerText = 200;
const shortestWord = 2;
const longestWord = 32;
const mostWords = 2000;

/** A server newer than this page may have more numbers: those are shown by their own names. */
export const numberRule = (key: string): NumberRule => numberRules[key] ?? { label: key, most: 0 };

function settingProblem(key: string, value: number): string | null {
  const { label, most } = numberRule(key);
  const isAllowed = Number.isInteger(value) && value >= 0 && value <= most;
  return isAllowed ? null : `${label}: 0 to ${most}.`;
}

/** What is wrong with the settings, a sentence each; an empty number field holds NaN. */
export function checkSettings(config: Readonly<GameConfig>): string[] {
  const { matchmaking, xp, maintenance, banner, bannedWords } = config;
  const problems = [...Object.entries(matchmaking), ...Object.entries(xp)].flatMap(
    ([key, value]) => settingProblem(key, value) ?? [],
  );
  const demand = (isMet: boolean, problem: string): void => {
    if (!isMet) problems.push(problem);
  };
  demand(
    maintenance.message.length <= longestMaintenanceMessage,
    `The maintenance message is over ${longestMaintenanceMessage} characters.`,
  );
  demand(endsLater(maintenance), 'Maintenance must end after it starts.');
  if (banner) {
    const { text, link } = banner;
    demand(text.trim() !== '', 'The banner text is empty (or remove the banner).');
    demand(text.length <= longestBannerText, `The banner text is over ${longestBannerText} characters.`);
    demand(
      link === null || safeBannerLink(link) !== null,
      'The banner link must start with https:// or a single /.',
    );
    demand(endsLater(banner), 'The banner must end after it starts.');
  }
  for (const word of bannedWords) {
    const isFit = word.length >= shortestWord && word.length <= longestWord;
    demand(isFit, `Banned word "${word}": ${shortestWord}–${longestWord} characters.`);
  }
  demand(bannedWords.length <= mostWords, `At most ${mostWords} banned words.`);
  return problems;
}

const endsLater = ({ startsAt, endsAt }: { startsAt: number | null; endsAt: number | null }): boolean =>
  startsAt === null || endsAt === null || endsAt > startsAt;

/** One word a line, or several with commas between them. */
export function parseBannedWords(text: string): string[] {
  const words = text.split(/[\r\n,]/).map((word) => word.trim().toLowerCase());
  return [...new Set(words.filter(Boolean))].sort();
}

export function applyPatch(config: Readonly<GameConfig>, patch: SettingsPatch): GameConfig {
  const { disabled, maintenance, matchmaking, xp, ...whole } = patch;
  return {
    ...config,
    ...whole,
    disabled: { ...config.disabled, ...disabled },
    maintenance: { ...config.maintenance, ...maintenance },
    matchmaking: { ...config.matchmaking, ...matchmaking },
    xp: { ...config.xp, ...xp },
  };
}

/** What leads from one record to the other. */
export const configPatch = (base: Readonly<GameConfig>, edited: Readonly<GameConfig>): SettingsPatch =>
  membersOf(edited, base, (value, old) => JSON.stringify(value) !== JSON.stringify(old));

/** A draft of the old settings, on top of newer ones. */
export const mergeAdopted = (
  base: Readonly<GameConfig>,
  draft: Readonly<GameConfig>,
  fresh: Readonly<GameConfig>,
): GameConfig => applyPatch(fresh, configPatch(base, draft));

/** A patch from outside. Null when it names what no settings have, or gives it in another form. */
export function parseSettingsPatch(value: unknown): SettingsPatch | null {
  const patch = membersOf(parseGameConfig(value), value, (_, given) => given !== undefined);
  return canonicalJson(patch) === canonicalJson(value) ? patch : null;
}

type Chooses = (value: unknown, other: unknown) => boolean;

/** The members that are chosen by what another record has in their place. */
function membersOf(config: Readonly<GameConfig>, other: unknown, chooses: Chooses): SettingsPatch {
  const { disabled, maintenance, matchmaking, xp, ...whole } = chosen(config, other, chooses);
  const groups = recordOf(other);
  return {
    ...whole,
    ...(disabled && { disabled: chosen(disabled, groups.disabled, chooses) }),
    ...(maintenance && { maintenance: chosen(maintenance, groups.maintenance, chooses) }),
    ...(matchmaking && { matchmaking: chosen(matchmaking, groups.matchmaking, chooses) }),
    ...(xp && { xp: chosen(xp, groups.xp, chooses) }),
  };
}

function chosen<T extends object>(record: T, other: unknown, chooses: Chooses): Partial<T> {
  const members: Partial<T> = { ...record };
  const others = recordOf(other);
  for (const key in members) if (!chooses(members[key], others[key])) delete members[key];
  return members;
}
