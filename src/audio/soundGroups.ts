/**
 * The recorded sounds. A group is one sound of the game, its variants are takes of it that play in turn, and every play
 * differs a little in pitch and loudness: a rally is a hundred strokes, and no ear forgives the same one twice.
 */

export const audioVariantGroups = {
  'paddle-soft': ['paddle-soft-1', 'paddle-soft-2', 'paddle-soft-3'],
  'paddle-medium': ['paddle-medium-1', 'paddle-medium-2', 'paddle-medium-3'],
  'paddle-hard': ['paddle-hard-1', 'paddle-hard-2', 'paddle-hard-3'],
  'paddle-smash': ['paddle-smash-1', 'paddle-smash-2'],
  'paddle-chop': ['paddle-chop-1', 'paddle-chop-2'],
  table: ['table-1', 'table-2', 'table-3', 'table-4'],
  net: ['net-1', 'net-2'],
  floor: ['floor-1', 'floor-2', 'floor-3'],
  toss: ['toss-1'],
  'point-won': ['point-won'],
  'point-lost': ['point-lost'],
  'match-win': ['match-win'],
  'match-loss': ['match-loss'],
  'level-up': ['level-up'],
  'ui-click': ['ui-click-1', 'ui-click-2'],
  'ui-back': ['ui-back-1', 'ui-back-2'],
  'ui-tab': ['ui-tab-1', 'ui-tab-2'],
  'ui-confirm': ['ui-confirm'],
  'ui-error': ['ui-error'],
} as const;

export type SoundGroup = keyof typeof audioVariantGroups;
export type AudioSampleId = (typeof audioVariantGroups)[SoundGroup][number];

interface GroupLevel {
  gain: number;
  cents: number; // a play is up to this much higher or lower
  dB: number; // and up to this much louder or softer
}

export const soundGroupGains: Readonly<Record<SoundGroup, GroupLevel>> = {
  'paddle-soft': { gain: 1.2, cents: 60, dB: 1.5 },
  'paddle-medium': { gain: 1.35, cents: 60, dB: 1.5 },
  'paddle-hard': { gain: 1.45, cents: 50, dB: 1.5 },
  'paddle-smash': { gain: 1.6, cents: 40, dB: 1 },
  'paddle-chop': { gain: 1.5, cents: 60, dB: 1.5 },
  table: { gain: 1.1, cents: 50, dB: 1.5 },
  net: { gain: 0.2, cents: 80, dB: 1.5 },
  floor: { gain: 0.85, cents: 80, dB: 1.5 },
  toss: { gain: 0.1, cents: 100, dB: 2 },
  'point-won': { gain: 0.2, cents: 0, dB: 0 },
  'point-lost': { gain: 0.2, cents: 0, dB: 0 },
  'match-win': { gain: 1.3, cents: 0, dB: 0 },
  'match-loss': { gain: 0.8, cents: 0, dB: 0 },
  'level-up': { gain: 0.16, cents: 0, dB: 0 },
  'ui-click': { gain: 0.38, cents: 40, dB: 1 },
  'ui-back': { gain: 0.4, cents: 30, dB: 1 },
  'ui-tab': { gain: 0.34, cents: 40, dB: 1 },
  'ui-confirm': { gain: 0.15, cents: 0, dB: 0 },
  'ui-error': { gain: 1, cents: 0, dB: 0 },
};

/** In the order in which they are fetched: the strokes first. */
export const audioSampleIds: readonly AudioSampleId[] = Object.values(audioVariantGroups).flat();
