import { type MatchKind, type RubberKind, spinModeForKind } from '#core/match/matchRules';
import { otherSide, type Side } from '#core/physics/physicsConfig';
import { buildPhysicsStamp, descriptorHash, type MatchPhysicsDescriptor } from '#core/physics/physicsStamp';
import type { PlayerSummary } from '#wire/account';
import type { MatchTerms } from '#wire/signalling';

type AgreedMatch = Pick<MatchTerms, 'roll' | 'pauses' | 'arcade'> & {
  kind: MatchKind;
  players: readonly [PlayerSummary, PlayerSummary];
};

/** What one side is told of its match. Each client seats both rackets from the rubbers in here. */
export function termsFor(side: Side, match: Readonly<AgreedMatch>): MatchTerms & { opponent: PlayerSummary } {
  const { kind, arcade, roll, pauses, players } = match;
  const physics: MatchPhysicsDescriptor = {
    v: 1,
    ...buildPhysicsStamp(),
    kind,
    spin: spinModeForKind(kind),
    equipment: [rubberOf(players[0], kind), rubberOf(players[1], kind)],
    arcade,
  };
  const shown = (player: PlayerSummary) => ({ ...player, rubber: rubberOf(player, kind) });
  return {
    you: shown(players[side]),
    opponent: shown(players[otherSide(side)]),
    kind,
    arcade,
    roll,
    side,
    pauses: [...pauses],
    physics,
    physicsHash: descriptorHash(physics),
  };
}

/** Only games among friends are played with one's own choice. */
function rubberOf(player: PlayerSummary, kind: MatchKind): RubberKind {
  const chosen = kind === 'friend' || kind === 'casual' ? player.rubber : null;
  return chosen ?? 'inverted';
}
