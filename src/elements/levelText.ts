import { makeIcon } from './makeIcon';

const resetMark = '⟳';

/** A player's level as one text, which may travel through names and labels: "Lv 12 ⟳2" after two resets. */
export function levelText({
  level,
  resets = 0,
}: {
  readonly level?: number | null;
  readonly resets?: number;
}): string {
  if (typeof level !== 'number') return '';
  return resets > 0 ? `Lv ${level} ${resetMark}${resets}` : `Lv ${level}`;
}

/** What to show for a level label: the mark of the resets becomes an icon. */
export function levelTextNodes(label: string): (string | SVGSVGElement)[] {
  const at = label.indexOf(resetMark);
  const resets = at < 0 ? '' : label.slice(at + resetMark.length).trim();
  if (!resets) return [label];
  return [`${label.slice(0, at).trim()} `, makeIcon('arrowCounterClockwise', 'ic ic-xs'), resets];
}
