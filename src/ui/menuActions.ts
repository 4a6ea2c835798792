/** All that a screen may do. Screens never reach the game, the account or the server by themselves. */

import type { ArcadeFlags, RubberKind } from '#core/match/matchRules';
import type { AiLevel } from '#core/opponent/aiProfile';
import type { HowToProgress } from '#device/howToProgress';
import type { LabProgress } from '#device/labProgress';
import type { PlayerSettings } from '#device/playerSettings';
import type { PublicConfig } from '#wire/publicConfig';
import type { AccountActions } from './account/accountActions';
import type { OnlineActions } from './online/onlineActions';

interface PlayActions {
  quickMatch(level: AiLevel, arcade?: ArcadeFlags): void;
  newcomer(): boolean; // nobody has played here yet
  playNow(): void;
  practice(servePractice: boolean, level: AiLevel): void;
  spinLab(drill: string): void;
  labProgress(): LabProgress;
  howToPlay(): void;
  howToProgress(): HowToProgress;
  locked(what: LockedPlay): boolean; // open to players with an account only
}

/** What a player without an account may find locked. */
type LockedPlay = 'arcade' | 'tour' | 'hard' | 'pro' | 'controlPaddle';

interface SettingsActions {
  setCountry(country: string): void;
  toggleMute(): void;
  privacyChoices(): void;
  changeSettings(change: Partial<PlayerSettings>): void;
  previewSound(): void;
  versions(): { game: string; server: string };
  changeRubber(rubber: RubberKind): void;
  touch(): boolean;
  cameraZoom(): number;
  resetCameraZoom(): void;
}

export interface ServiceActions {
  serviceConfig(): PublicConfig | null;
}

interface FlowActions {
  readonly account: AccountActions;
  readonly online: OnlineActions;
  readonly store: { open(): void };
  readonly tour: { open(): void };
  mainShown(): void; // time for the inbox
  checkConfirmation(): void; // the player may have confirmed an address elsewhere
}

export type MenuActions = PlayActions & SettingsActions & ServiceActions & FlowActions;
