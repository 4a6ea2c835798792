/** What a match is played by: which kind, whose looks, which rubbers, and the physics that both devices run. */

import type { LookRoll } from '#core/catalogue/lookTypes';
import { normalizeLookRoll } from '#core/catalogue/sharedLooks';
import { type ArcadeFlags, type MatchKind, usualRubbers } from '#core/match/matchRules';
import type { Side } from '#core/physics/physicsConfig';
import { type MatchPhysicsDescriptor, verifyMatchDescriptor } from '#core/physics/physicsStamp';
import type { PhysicsInfo } from '#view/physicsInfo';
import type { PlayerSummary } from '#wire/account';
import type { MatchTerms } from '#wire/signalling';
import { matchKindOf, type OnlineIntent } from './onlineIntent';
import { onlinePhysicsInfo } from './onlinePhysicsInfo';

export interface AgreedPhysics {
  readonly descriptor: MatchPhysicsDescriptor;
  readonly hash: string;
  readonly info: PhysicsInfo;
}

export class AgreedTerms {
  kind: MatchKind; // as asked for, until the server says it
  arcade: ArcadeFlags | null;
  roll: LookRoll = normalizeLookRoll(null);
  rubbers = usualRubbers; // side 0 first
  physics: AgreedPhysics | null = null;

  constructor(
    intent: OnlineIntent,
    public me: PlayerSummary,
  ) {
    this.kind = matchKindOf(intent);
    this.arcade = (intent.kind === 'create' && intent.arcade) || null;
  }

  /** Answers the physics, or why the match can't be played here: it was made for others than this device runs. */
  take(terms: MatchTerms, side: Side, opponent: PlayerSummary): AgreedPhysics | string {
    const { arcade, physics, physicsHash, roll } = terms;
    this.me = terms.you ?? this.me;
    this.kind = terms.kind ?? this.kind;
    this.arcade = arcade;
    this.roll = roll;
    const own = this.me.rubber ?? 'inverted';
    const theirs = opponent.rubber ?? 'inverted';
    this.rubbers = side === 0 ? [own, theirs] : [theirs, own];

    const { kind, rubbers } = this;
    const verified = verifyMatchDescriptor(physics, physicsHash, { kind, rubbers, arcade });
    if (!verified.ok) return verified.reason;
    const { descriptor, hash } = verified;
    this.physics = { descriptor, hash, info: onlinePhysicsInfo(hash) };
    return this.physics;
  }
}
