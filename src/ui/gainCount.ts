/** A gain such as "+120 XP" that counts up to its number. */

interface GainText {
  before: string; // up to and with the plus sign
  amount: number;
  after: string;
}

export function parseGainText(text: string): GainText | null {
  const match = /\+(\d+)/.exec(text);
  if (!match) return null;
  const [found, digits] = match;
  return {
    before: text.slice(0, match.index + 1),
    amount: Number(digits),
    after: text.slice(match.index + found.length),
  };
}

function easeOutCubic(fraction: number): number {
  if (!(fraction > 0)) return 0; // nor for what is no number
  return fraction >= 1 ? 1 : 1 - (1 - fraction) ** 3;
}

export function countUp(start: number, end: number, elapsedMs: number, durationMs: number): number {
  if (durationMs <= 0 || elapsedMs >= durationMs) return end;
  return Math.round(start + (end - start) * easeOutCubic(elapsedMs / durationMs));
}
