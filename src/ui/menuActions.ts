/**
 * All that a screen may do. Screens never reach the game, the account or the server by themselves.
 *
 * One record for each flow; the game hands over their union. A flow that isn't there yet has no record, and an
 * entry that would need it isn't shown.
 */

import type { ArcadeFlags, RubberKind } from '#core/match/matchRules';
import type { AiLevel } from '#core/opponent/aiProfile';
import type { HowToProgress } from '#device/howToProgress';
import type { LabProgress } from '#device/labProgress';
import type { PlayerSettings } from '#device/playerSettings';
import type { PublicConfig } from '#wire/publicConfig';

export interface PlayActions {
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
export type LockedPlay = 'arcade' | 'hard' | 'pro' | 'controlPaddle';

export interface SettingsActions {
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

export type MenuActions = PlayActions & SettingsActions & ServiceActions;
