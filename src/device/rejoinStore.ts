/**
 * The online match that is under way, so that a page which was reloaded can take its seat again.
 *
 * A browser keeps it for the tab. The phone app may lose its page at any time, so it keeps the record itself, and for
 * no longer than the server holds the seat.
 */

import { type ArcadeFlags, type MatchKind, matchKinds, parseArcadeFlags } from '#core/match/matchRules';
import { isRecord } from '#core/maths/canonicalJson';
import type { Side } from '#core/physics/physicsConfig';
import { type PlayerSummary, parsePlayerSummary } from '#wire/account';
import { isNumber, isText, listOf, numberOr, textOr } from '#wire/readFields';
import { rejoinBaseMs } from '#wire/rooms';
import { isNative } from './platform';

export interface RejoinRecord {
  token: string; // of the room
  side: Side;
  code: string;
  opponent: PlayerSummary;
  me: PlayerSummary;
  kind: MatchKind;
  arcade: ArcadeFlags | null;
  hits: number;
  points: [number, number]; // in the order of the sides
}

const onlineKey = 'brimvale.online.v1';
const keptMs = rejoinBaseMs + 45_000;

export function saveRejoin(record: Readonly<RejoinRecord> | null, isApp = isNative): void {
  try {
    const storage = isApp ? localStorage : sessionStorage;
    const stored = isApp ? { match: record, until: Date.now() + keptMs } : record;
    if (record) storage.setItem(onlineKey, JSON.stringify(stored));
    else storage.removeItem(onlineKey);
  } catch {
    // A reload then ends the match for this player.
  }
}

export function loadRejoin(isApp = isNative): RejoinRecord | null {
  try {
    const stored: unknown = JSON.parse((isApp ? localStorage : sessionStorage).getItem(onlineKey) ?? 'null');
    const record = parseRejoin(isApp ? matchInTime(stored) : stored);
    if (!record) saveRejoin(null, isApp);
    return record;
  } catch {
    return null;
  }
}

function matchInTime(stored: unknown): unknown {
  if (!isRecord(stored) || !isNumber(stored.until)) return null;
  const leftMs = stored.until - Date.now();
  return leftMs > 0 && leftMs <= keptMs ? stored.match : null; // more is left when the clock was set back
}

function parseRejoin(value: unknown): RejoinRecord | null {
  if (!isRecord(value)) return null;
  const { token, side, code, hits } = value;
  const opponent = parsePlayerSummary(value.opponent);
  const me = parsePlayerSummary(value.me);
  if (!isText(token) || (side !== 0 && side !== 1) || !opponent || !me) return null;
  const [first, second] = listOf(value.points);
  return {
    token,
    side,
    code: textOr('', code),
    opponent,
    me,
    kind: matchKinds.find((kind) => kind === value.kind) ?? (me.guest ? 'guest' : 'ranked'),
    arcade: parseArcadeFlags(value.arcade),
    hits: numberOr(0, hits),
    points: [numberOr(0, first), numberOr(0, second)],
  };
}
