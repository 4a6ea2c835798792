/** Who waits at a stage of the World Tour, how they play, and how they and their venue look. */

import type { RubberKind } from '#core/match/matchRules';
import type { AiLevel, AimPattern, AiStyle } from '#core/opponent/aiProfile';
import type { TourRound } from './tourProgression';

/** The shots whose share of a profile a trait may set. */
export type ShapeTrait =
  | 'smash'
  | 'lob'
  | 'flick'
  | 'push'
  | 'shortPush'
  | 'dropShot'
  | 'float'
  | 'ghostServe'
  | 'highToss'
  | 'corkServe'
  | 'corkShot';

/** What sets an opponent apart from its level. The multipliers leave a profile as it is at 1. */
export interface OpponentTraits {
  readonly reaction?: number; // × reaction delay
  readonly placement?: number; // × error of the contact point and of the racket's angle and pace
  readonly footwork?: number; // × speed of movement
  readonly pace?: number; // × shot speeds
  readonly width?: number; // × aim width
  readonly aim?: number; // × aim error
  readonly spin?: number;
  readonly errors?: number; // × error rate
  readonly nerves?: number; // × errors under pressure
  readonly read?: number; // × misjudged spin
  readonly shapes?: Readonly<Partial<Record<ShapeTrait, number>>>; // shares, 0 to 1
  readonly tossHeight?: number; // 0 to 1
  readonly aimStyle?: AimPattern;
  readonly serveShort?: number; // share of short serves, 0 to 1
}

export type ChallengeId =
  | 'margin5'
  | 'noTrail3'
  | 'comeback3'
  | 'streak4'
  | 'serveFirst3'
  | 'longRally8'
  | 'neverBehind'
  | 'receive5'
  | 'fast4';

export type TourPaddleSpec =
  | { readonly kind: 'nation'; readonly country: string; readonly colors: readonly string[] } // "#rrggbb"
  | { readonly kind: 'look'; readonly id: string };

export interface TourBoss {
  readonly nickname: string;
  readonly lore: string;
  readonly signature: { readonly name: string; readonly shape: ShapeTrait };
  readonly weakness: string;
  readonly taunts: {
    readonly intro: string;
    readonly win: string; // the boss has beaten the player
    readonly lose: string;
  };
}

export interface TourPersona {
  readonly id: string; // stage id
  readonly round: TourRound;
  readonly name: string;
  readonly country: string; // ISO 3166-1, two capitals
  readonly difficulty: AiLevel;
  readonly style: AiStyle;
  readonly serve?: 'corkscrew';
  readonly rubber?: RubberKind; // absent: inverted
  readonly traits: OpponentTraits;
  readonly archetype: string;
  readonly blurb: string;
  readonly challenge: ChallengeId;
  readonly paddle: TourPaddleSpec;
  readonly boss?: TourBoss;
}

export type SceneProp =
  'banners' | 'crowd' | 'spotlights' | 'plants' | 'lanterns' | 'bunting' | 'neon' | 'confetti';

/** The look and the sound of a city's venue. Colours are "#rrggbb". */
export interface CityScene {
  readonly palette: {
    readonly primary: string;
    readonly accent: string;
    readonly light: string;
    readonly floor: string;
  };
  readonly backdrop: string; // key of the backdrop's pictures
  readonly props: readonly SceneProp[];
  readonly timeOfDay: 'day' | 'dusk' | 'night';
  readonly crowd: number; // level of the home crowd, 0 to 1
}

/** An opponent's own ball trail, hit bursts and aura. Colours are 24-bit. */
export interface OpponentFx {
  readonly trail: {
    readonly kind: 'motes' | 'glow' | 'ribbon' | 'streak';
    readonly colors: readonly number[]; // the main one first
    readonly strength: number; // 0 to 1
  };
  readonly burst: { readonly color: number; readonly strength: number };
  readonly signature: // the hit that counts as the boss's signature
    | { readonly shape: 'smash' | 'lob' | 'flick' | 'push' | 'drop' }
    | { readonly shot: 'float' | 'cork' }
    | null;
  readonly aura: number | null;
  readonly boss: boolean;
}
