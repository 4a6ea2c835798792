import type { MatchRecord } from '#wire/admin/matches';

export function modeText({ mode, detail }: Pick<MatchRecord, 'mode' | 'detail'>): string {
  if (mode === 'online') return 'Ranked';
  if (mode === 'friend') return 'Friend';
  return mode === 'single' ? `Single · ${detail}` : mode;
}

export function scoreText(
  { scoreA, scoreB }: Pick<MatchRecord, 'scoreA' | 'scoreB'>,
  between: string,
): string {
  return scoreA === null ? '–' : [scoreA, scoreB ?? '–'].join(between);
}

export function signed(value: number | null): string {
  if (value === null) return '–';
  return value > 0 ? `+${value}` : String(value);
}

const notCountedTexts: Readonly<Record<string, string>> = {
  short: 'not counted (too short)',
  disputed: 'not counted (disputed)',
  'too-soon': 'not counted (too soon)',
};

export const notCountedText = (why: string): string => notCountedTexts[why] ?? 'not counted (repeat pair)';
