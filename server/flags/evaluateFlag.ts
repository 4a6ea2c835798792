/**
 * What a flag serves one player.
 *
 * Lots are drawn by a hash of the flag's salt and the player, so everybody keeps theirs. A split draws a lot of its own:
 * with the rollout's, half a rollout of an even split would give all of them the first variant.
 */

import { createHash } from 'node:crypto';
import {
  everybodyBp,
  type FlagDefinition,
  type FlagOutcome,
  type FlagOverride,
  type FlagServe,
  type FlagSubject,
  isSplit,
  type RuleConditions,
} from '#wire/flagModel';
import type { FlagValue } from '#wire/flagsAnswer';

export function evaluateFlag(
  flag: Readonly<FlagDefinition>,
  override: Pick<FlagOverride, 'value' | 'expiresAt'> | undefined,
  subject: Readonly<FlagSubject>,
  now: number,
): FlagOutcome & { value: FlagValue } {
  if (flag.archivedAt !== null) return { value: flag.default, reason: 'archived' };
  if (!flag.enabled) return { value: flag.default, reason: 'disabled' };
  if (override && (override.expiresAt === null || override.expiresAt > now)) {
    return { value: override.value, reason: 'override' };
  }
  const { salt } = flag;
  const who = subject.userId ?? subject.sid ?? '';
  let bucket: number | undefined; // known once a rollout has been tested
  const passes = (rolloutBp: number): boolean => {
    bucket ??= lot(salt, who);
    return bucket < rolloutBp;
  };
  for (const { id, when, rolloutBp, serve } of flag.rules) {
    if (holds(when, subject, now) && (rolloutBp === undefined || passes(rolloutBp))) {
      return { value: served(serve, salt, who), reason: 'rule', ruleId: id, bucket };
    }
  }
  return passes(flag.rolloutBp)
    ? { value: served(flag.serve, salt, who), reason: 'rollout', bucket }
    : { value: flag.default, reason: 'default', bucket };
}

/** From 0 to 9999. */
function lot(salt: string, who: string): number {
  const digest = createHash('sha256').update(`${salt}:${who}`).digest();
  return digest.readUInt32BE() % everybodyBp;
}

function served(serve: FlagServe, salt: string, who: string): FlagValue {
  if (!isSplit(serve)) return serve;
  let left = lot(`${salt}:split`, who);
  for (const { value, weightBp } of serve.variants) {
    if (left < weightBp) return value;
    left -= weightBp;
  }
  throw new Error('The variants of a flag add up to less than 100%.');
}

function holds(when: Readonly<RuleConditions>, subject: Readonly<FlagSubject>, now: number): boolean {
  const { users, roles, countries, platform, signedIn, minLevel, minClient, from, until } = when;
  const { userId, role, country } = subject;
  return (
    (!users || (userId !== null && users.includes(userId))) &&
    (!roles || (role !== null && roles.includes(role))) &&
    (!countries || (country !== null && countries.includes(country))) &&
    (platform === undefined || platform === subject.platform) &&
    (signedIn === undefined || signedIn === subject.signedIn) &&
    (minLevel === undefined || subject.level >= minLevel) &&
    (minClient === undefined || isAtLeast(subject.clientVersion, minClient)) &&
    (from ?? now) <= now &&
    (until ?? Number.POSITIVE_INFINITY) > now
  );
}

/** Groups of digits count one by one; what follows them, such as "+abc", doesn't. */
function isAtLeast(version: string | null, least: string): boolean {
  const front = /^\d+(\.\d+)*/.exec(version ?? '')?.[0];
  if (!front) return false;
  const groups = front.split('.').map(Number);
  const leastGroups = least.split('.').map(Number);
  const decisive = leastGroups.findIndex((group, index) => group !== (groups[index] ?? 0));
  return decisive === -1 || (groups[decisive] ?? 0) > leastGroups[decisive];
}
