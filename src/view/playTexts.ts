/** Words that the screens and the match display share: levels, points, rubbers, arcade options, wind, names. */

import type { ArcadeFlags, MatchKind, RubberKind } from '#core/match/matchRules';
import type { PointReason, SpinFaultKind } from '#core/match/matchState';
import type { Vec3 } from '#core/maths/vec3';
import type { AiLevel } from '#core/opponent/aiProfile';
import type { Side } from '#core/physics/physicsConfig';

export const difficultyNames: Readonly<Record<AiLevel, string>> = {
  easy: 'Easy',
  medium: 'Medium',
  hard: 'Hard',
  pro: 'Pro',
};

interface PointText {
  won: string;
  lost: string;
}

/**
 * For reasons that read the same to the winner and the loser of the point.
 */
const alike = (text: string): PointText => ({ won: text, lost: text });

export const pointTexts: Readonly<Record<PointReason, Readonly<PointText>>> = {
  'serve-missed': alike('Serve missed'),
  'serve-fault': alike('Fault!'),
  'double-bounce': { won: 'Winner!', lost: 'Too slow' },
  'missed-table': alike('Out!'),
  'own-side': alike('Own side'),
  'double-hit': alike('Double hit'),
  volley: alike('Volley'),
  'not-returned': { won: 'Point!', lost: 'Missed it' },
  stall: alike('Dead ball'),
};

export const spinFaultTexts: Readonly<Record<SpinFaultKind, Readonly<{ title: string; advice: string }>>> = {
  net: { title: 'Into the net', advice: 'Lift against backspin' },
  long: { title: 'Long', advice: 'Close the blade against topspin' },
  wide: { title: 'Wide', advice: 'Aim against the sidespin' },
};

export function serveHint(touch: boolean): string {
  return `${touch ? 'Tap' : 'Click or tap'} to toss, or press and swipe forward`;
}

export function armHint(touch: boolean): string {
  return touch ? 'Triple-tap or the Tornado button' : 'Triple-click or F';
}

type RubberFamilyId = 'spin' | 'control';

/**
 * The player picks between families, while the match rules know single rubbers; the rubber field
 * leads from the one to the other.
 */
interface RubberFamily {
  id: RubberFamilyId;
  name: string;
  note: string;
  rubber: RubberKind; // stands for the family
}

const spinFamily: Readonly<RubberFamily> = {
  id: 'spin',
  name: 'Spin',
  note: 'More spin on your shots; you feel more of theirs.',
  rubber: 'inverted',
};

const controlFamily: Readonly<RubberFamily> = {
  id: 'control',
  name: 'Control',
  note: 'Steadier ball, less spin both ways.',
  rubber: 'anti',
};

/** In menu order. */
export const rubberFamilies: readonly Readonly<RubberFamily>[] = [spinFamily, controlFamily];

export const rubberPickerLabel = 'Paddle';
export const rankedRulesNote = 'Standard rules: Spin paddle, no arcade. Your rating changes.';

/**
 * Everything but 'inverted' lands in the control family, and so would a kind added later.
 */
function familyOf(rubber: RubberKind): Readonly<RubberFamily> {
  return rubber === 'inverted' ? spinFamily : controlFamily;
}

export function rubberFamily(rubber: RubberKind): RubberFamilyId {
  return familyOf(rubber).id;
}

export function rubberLabel(rubber: RubberKind): string {
  return familyOf(rubber).name;
}

/**
 * Swaps a rubber for the one that stands for its family: 'shortPips' and 'longPips' both become
 * 'anti', 'inverted' stays.
 */
export function canonicalRubber(rubber: RubberKind): RubberKind {
  return familyOf(rubber).rubber;
}

/** The rubber to change to for a family; null when it is on the paddle already. */
export function rubberSwitch(family: RubberFamilyId, current: RubberKind): RubberKind | null {
  // Compares rubbers, not families: with 'longPips' on the paddle, choosing 'control' still
  // returns 'anti'.
  const { rubber } = family === 'spin' ? spinFamily : controlFamily;
  return rubber === current ? null : rubber;
}

/** The labels to announce, in the order given; null for two usual paddles. */
export function rubberCall(pair: readonly [RubberKind, RubberKind]): [string, string] | null {
  // One unusual paddle is enough to announce both, so 'inverted' against 'shortPips' gives 'Spin'
  // and 'Control'.
  if (pair.every((rubber) => rubber === 'inverted')) return null;
  return [rubberLabel(pair[0]), rubberLabel(pair[1])];
}

interface ArcadeModifier {
  id: keyof ArcadeFlags;
  label: string;
  note: string;
}

/**
 * The order here is also the order in arcadeLabel, whatever the order of the flags.
 */
export const arcadeModifiers: readonly Readonly<ArcadeModifier>[] = [
  { id: 'wind', label: 'Wind', note: 'A steady wind, a new direction every point' },
  { id: 'bigBall', label: 'Big ball', note: 'A 44 mm ball: slower, curls more' },
  { id: 'slowMo', label: 'Slow-mo match point', note: 'Match points play in slow motion' },
];

export function arcadeLabel(flags: Readonly<ArcadeFlags>): string {
  // With no flag set the list is empty and the label is 'Arcade' alone.
  const chosen = arcadeModifiers.filter(({ id }) => flags[id]).map(({ label }) => label);
  return ['Arcade', ...chosen].join(' · ');
}

/** Degrees, as that side sees it: 0 blows straight away from the player, 90 to the player's right. */
export function windAngle(wind: Readonly<Vec3>, side: Side): number {
  // Side 0 looks along negative z with positive x to its right, and side 1 the other way, so both
  // axes change sign. A wind of x 2, z 0 is 90 for side 0 and -90 for side 1.
  const facing = side === 0 ? 1 : -1;
  return (Math.atan2(facing * wind.x, -facing * wind.z) * 180) / Math.PI;
}

export function windSpeedText(wind: Readonly<Vec3>): string {
  // Leaves out any vertical part: x 3 and z 4 give '5.0 m/s'.
  return `${Math.hypot(wind.x, wind.z).toFixed(1)} m/s`;
}

/** "Mina Brandt (The Wall)" is a name with a tag; the tag keeps its parentheses. */
export function splitNameTag(text: string): { name: string; tag: string } {
  // The first group is greedy, so 'Kim (a) (Easy)' splits at the last tag, and its \S keeps spaces
  // off the end of the name. At least one space must come before the tag.
  const match = /^(.*\S)\s+(\([^()]*\))$/.exec(text.trim());
  // Without a match the text comes back as it was given, not trimmed.
  return match ? { name: match[1], tag: match[2] } : { name: text, tag: '' };
}

export function shortTag(tag: string): string {
  // Takes off the outer parentheses. Words of up to four characters stay whole, longer ones keep
  // three: '(Easy)' gives 'EASY', '(Medium)' gives 'MED', and an empty tag stays empty.
  const word = tag.replace(/^\(|\)$/g, '').trim();
  return (word.length > 4 ? word.slice(0, 3) : word).toUpperCase();
}

/** In ranked matches everyone reads the spin alone. */
export function spinHintsAllowed(setting: boolean, kind: MatchKind | null): boolean {
  // Without a match kind, null, the player's setting decides.
  return setting && kind !== 'ranked';
}
