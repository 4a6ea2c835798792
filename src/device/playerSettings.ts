import { clientConfig } from '#clientConfig';
import { type ArcadeFlags, parseArcadeFlags, parseRubber, type RubberKind } from '#core/match/matchRules';
import { isRecord } from '#core/maths/canonicalJson';
import { type AiLevel, aiLevels } from '#core/opponent/aiProfile';
import type { ResolutionMode } from '#view/graphicsDiagnostics';
import { settingsZoomValue } from '#view/zoom';
import { readStore, writeStore } from './store';

export type GraphicsQuality = 'high' | 'low';
export type TouchControl = 'pad' | 'drag';
export type PadSide = 'left' | 'right';

/** The arcade choice of Quick Match; the options wait while it is off. */
interface ArcadeChoice extends ArcadeFlags {
  on: boolean;
}

export interface PlayerSettings {
  country: string; // two letters
  name: string;
  muted: boolean;
  difficulty: AiLevel; // last chosen
  volume: number; // 0 to 1
  ballTrailMs: number;
  spinHints: boolean;
  graphics: GraphicsQuality;
  graphicsPicked: boolean; // the player chose `graphics` once
  resolution: ResolutionMode;
  tableFrame: string;
  controls: 'ask' | TouchControl; // of a touch device; ask: before each match
  lastControl: TouchControl; // last picked when asked
  padSide: PadSide; // in landscape
  vibration: boolean;
  arcade: ArcadeChoice;
  rubber: RubberKind;
  cameraZoom: number;
  ambience: boolean; // sounds of the World Tour's cities
}

const arcadeOff: Readonly<ArcadeChoice> = { on: false, wind: false, bigBall: false, slowMo: false };

export const defaultSettings: Readonly<PlayerSettings> = {
  country: 'RO',
  name: 'Player',
  muted: false,
  difficulty: 'medium',
  volume: 1,
  ballTrailMs: 90,
  spinHints: true,
  graphics: 'high',
  graphicsPicked: false,
  resolution: 'auto',
  tableFrame: 'classic',
  controls: 'ask',
  lastControl: 'drag',
  padSide: 'right',
  vibration: true,
  arcade: arcadeOff,
  rubber: 'inverted',
  cameraZoom: clientConfig.camera.zoom.default,
  ambience: true,
};

/** Of the settings that name one of a few things. */
const choices = new Map<string, readonly unknown[]>([
  ['difficulty', aiLevels],
  ['graphics', ['high', 'low']],
  ['controls', ['ask', 'pad', 'drag']],
  ['lastControl', ['pad', 'drag']],
  ['padSide', ['left', 'right']],
]);

const settingsKey = 'brimvale.settings.v1';

/** Fields that only a newer version knows come along and survive the next save. */
export function loadSettings(): PlayerSettings {
  const stored = readStore(settingsKey, defaultSettings);
  return { ...stored, ...defaultsForUnusable(stored) };
}

/** Writes only what changed: another tab may have stored other changes meanwhile. */
export function saveSettings(change: Readonly<Partial<PlayerSettings>>): void {
  writeStore(settingsKey, { ...loadSettings(), ...change });
}

/**
 * A text where a number belongs would break whoever reads it, the audio graph first; a choice that isn't offered
 * would leave the settings screen with none picked.
 */
function defaultsForUnusable(stored: Readonly<PlayerSettings>): Partial<PlayerSettings> {
  const values = new Map<string, unknown>(Object.entries(stored));
  const isUsable = (field: string, usual: unknown): boolean => {
    const value = values.get(field);
    return choices.get(field)?.includes(value) ?? typeOf(value) === typeOf(usual);
  };
  return Object.fromEntries(
    Object.entries(defaultSettings).filter(([field, usual]) => !isUsable(field, usual)),
  );
}

const typeOf = (value: unknown): string => (value === null ? 'null' : typeof value);

export function settingsRubber(settings: Readonly<PlayerSettings>): RubberKind {
  return parseRubber(settings.rubber) ?? 'inverted';
}

/** All off for anything that isn't a whole arcade choice. */
export function settingsArcade(settings: Readonly<PlayerSettings>): ArcadeChoice {
  if (!isRecord(settings.arcade)) return { ...arcadeOff };
  const { on, ...options } = settings.arcade;
  const flags = parseArcadeFlags(options);
  return flags && typeof on === 'boolean' ? { on, ...flags } : { ...arcadeOff };
}

export function ambienceEnabled(settings: Readonly<PlayerSettings>): boolean {
  return settings.ambience !== false;
}

export function settingsZoom(settings: Readonly<PlayerSettings>): number {
  return settingsZoomValue(settings.cameraZoom);
}
