/**
 * Arrow keys within a strip of which one is chosen: a radio group or a row of tabs.
 *
 * Tab stops once, at the chosen one; the arrows, Home and End choose another. To choose is to press it.
 */

type Step = (at: number, count: number) => number;

const next: Step = (at, count) => (at + 1) % count;
const previous: Step = (at, count) => (at + count - 1) % count;

const tabKeys: Readonly<Record<string, Step>> = {
  ArrowRight: next,
  ArrowLeft: previous,
  Home: () => 0,
  End: (_, count) => count - 1,
};

const radioKeys: typeof tabKeys = { ...tabKeys, ArrowDown: next, ArrowUp: previous };

/** A press may draw the whole screen anew; then the focus goes to the new tab of the same test id in `scope`. */
export function tabKeyboardNav(strip: HTMLElement, scope: ParentNode): void {
  strip.setAttribute('role', 'tablist');
  listen(strip, '[aria-selected]', tabKeys, scope);
  keepOneStop(strip);
}

/** The group tells with `keepOneStop` when another of its radios was marked. */
export function radioKeyboardNav(group: HTMLElement): void {
  group.setAttribute('role', 'radiogroup');
  listen(group, '[role="radio"]', radioKeys, group);
}

export function keepOneStop(strip: HTMLElement): void {
  const items = [...strip.querySelectorAll<HTMLElement>('[role="radio"], [aria-selected]')];
  const isChosen = (item: Element): boolean =>
    (item.getAttribute('aria-checked') ?? item.getAttribute('aria-selected')) === 'true';
  const stop = items.find(isChosen) ?? items[0];
  for (const item of items) item.tabIndex = item === stop ? 0 : -1;
}

function listen(strip: HTMLElement, selector: string, keys: typeof tabKeys, scope: ParentNode): void {
  strip.addEventListener('keydown', (event) => {
    const items = [...strip.querySelectorAll<HTMLElement>(selector)];
    const at = items.findIndex((item) => item.matches(':focus'));
    const step = Object.hasOwn(keys, event.key) ? keys[event.key] : null;
    if (at < 0 || !step) return;
    event.preventDefault();
    const picked = items[step(at, items.length)];
    picked.click();
    const id = CSS.escape(picked.dataset.testid ?? '');
    (scope.querySelector<HTMLElement>(`[data-testid="${id}"]`) ?? picked).focus();
  });
}
