/**
 * A repaint builds the whole console anew. The operator must not notice: the focus, the caret, what was being typed into
 * a filter, scroll positions and opened parts are where they were.
 *
 * Elements are known again by their test ids, and within a table by the row that they stand in (`data-row`).
 */

type Found = ReadonlyMap<string, HTMLElement>;

export function keepPlace(root: HTMLElement, repaint: () => void): void {
  const before = known(root);
  const focused = document.activeElement instanceof HTMLElement ? document.activeElement : null;
  const focusKey = focused && root.contains(focused) ? keyOf(focused) : null;
  const caret = focused && selectionOf(focused);
  const scrolled = Array.from(before, ([key, { scrollTop, scrollLeft }]) => ({ key, scrollTop, scrollLeft }));
  const { scrollX, scrollY } = window;

  repaint();

  const after = known(root);
  keepTyped(before, after);
  for (const [key, element] of after) {
    const old = before.get(key);
    if (element instanceof HTMLDetailsElement && old instanceof HTMLDetailsElement) element.open = old.open;
  }
  for (const { key, scrollTop, scrollLeft } of scrolled) {
    if (scrollTop === 0 && scrollLeft === 0) continue;
    after.get(key)?.scrollTo(scrollLeft, scrollTop);
  }
  window.scrollTo(scrollX, scrollY);
  const target = focusKey === null ? undefined : after.get(focusKey);
  if (!target || target === document.activeElement) return;
  target.focus({ preventScroll: true });
  if (caret && target instanceof HTMLInputElement) target.setSelectionRange(...caret);
  if (caret && target instanceof HTMLTextAreaElement) target.setSelectionRange(...caret);
}

function known(root: HTMLElement): Found {
  const found = new Map<string, HTMLElement>();
  for (const element of root.querySelectorAll<HTMLElement>('[data-testid]')) {
    const key = keyOf(element);
    if (key !== null && !found.has(key)) found.set(key, element);
  }
  return found;
}

function keyOf(element: HTMLElement): string | null {
  const { testid } = element.dataset;
  if (!testid) return null;
  const row = element.closest<HTMLElement>('[data-row]')?.dataset.row ?? '';
  return `${testid} ${row}`;
}

/** A field that marks what it was built with keeps what was typed into it, until it is built with something else. */
function keepTyped(before: Found, after: Found): void {
  for (const [key, field] of after) {
    const old = before.get(key);
    if (!(field instanceof HTMLInputElement && old instanceof HTMLInputElement)) continue;
    if (field === old || field.dataset.keep === undefined || field.dataset.keep !== old.dataset.keep)
      continue;
    field.value = old.value;
    field.checked = old.checked;
  }
}

function selectionOf(field: HTMLElement): [number, number] | null {
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return null;
  const { selectionStart, selectionEnd } = field; // null in fields that aren't plain text, such as numbers
  return selectionStart === null || selectionEnd === null ? null : [selectionStart, selectionEnd];
}
