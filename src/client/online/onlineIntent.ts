import type { MatchKind } from '#core/match/matchRules';
import type { RejoinRecord } from '#device/rejoinStore';
import type { SignalingSocket } from '#net/SignalingSocket';
import type { OnlineRequest } from '#ui/online/lobbyState';
import type { PlayerSummary } from '#wire/account';
import type { IceServer, ServerMessage } from '#wire/signalling';

export type Paired = Extract<ServerMessage, { t: 'paired' }>;

/** What one match leaves to the next in the same room. */
export interface HandOff {
  readonly signaling: SignalingSocket;
  readonly ice: readonly IceServer[];
  readonly me: PlayerSummary;
  readonly kind: MatchKind;
}

/** How a match came to be asked for. */
export type OnlineIntent =
  | OnlineRequest
  | { readonly kind: 'rematch'; readonly ticket: string; readonly matchKind: MatchKind }
  | { readonly kind: 'again'; readonly handoff: HandOff; readonly paired: Paired }
  | { readonly kind: 'resume'; readonly saved: RejoinRecord };

/** Until the server says so itself. */
export function matchKindOf(intent: OnlineIntent): MatchKind {
  switch (intent.kind) {
    case 'quick':
      return 'ranked';
    case 'guest':
      return 'guest';
    case 'create':
    case 'join':
      return intent.guest ? 'casual' : 'friend';
    case 'rematch':
      return intent.matchKind;
    case 'again':
      return intent.paired.kind ?? intent.handoff.kind;
    case 'resume':
      return intent.saved.kind;
  }
}
