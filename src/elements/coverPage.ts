/**
 * An overlay that has the page to itself: a question, a help card, the inbox.
 *
 * All around it is inert, so that no press, no Tab and no focus() reaches what lies behind, and the keys pressed in it
 * stay there. Overlays may lie over one another and close in any order; then the focus goes back to where it was, or
 * to the screen that came up behind them meanwhile.
 */

interface Layer {
  readonly overlay: HTMLElement;
  returnTo: Element | null; // gets the focus when the overlay closes
}

const layers: Layer[] = []; // the last one lies on top
let behind: Element[] = []; // made inert here, and freed here

/** Focuses `first`, an element of the overlay or the overlay itself. Returns what frees the page again. */
export function coverPage(overlay: HTMLElement, first: HTMLElement, onEscape?: () => void): () => void {
  const layer: Layer = { overlay, returnTo: document.activeElement };
  const onKey = (event: KeyboardEvent): void => {
    event.stopPropagation(); // a match behind it has keys of its own
    if (event.key === 'Escape') onEscape?.();
  };
  overlay.addEventListener('keydown', onKey);
  if (!overlay.hasAttribute('tabindex')) overlay.tabIndex = -1; // keeps the focus when its backdrop is pressed
  layers.push(layer);
  blockBehind();
  first.focus({ preventScroll: true });

  return () => {
    const at = layers.indexOf(layer);
    if (at < 0) return;
    layers.splice(at, 1);
    overlay.removeEventListener('keydown', onKey);
    blockBehind();
    const above = layers[at];
    if (!above) focus(layer.returnTo);
    else if (overlay.contains(above.returnTo)) above.returnTo = layer.returnTo;
  };
}

/** Focuses an element at once, or as soon as nothing lies over it any more. */
export function takeFocus(element: HTMLElement): void {
  const top = layers.at(-1);
  if (top && !top.overlay.contains(element)) top.returnTo = element;
  else focus(element);
}

/** A screen may have been drawn anew since; then what has the same test id now is meant. */
function focus(element: Element | null): void {
  const id = CSS.escape(element?.getAttribute('data-testid') ?? '');
  const target = element?.isConnected ? element : document.querySelector(`[data-testid="${id}"]`);
  if (target instanceof HTMLElement) target.focus({ preventScroll: true });
}

function blockBehind(): void {
  for (const element of behind) element.removeAttribute('inert');
  behind = [];
  let inside: Element | null = layers.at(-1)?.overlay ?? null;
  while (inside && inside !== document.body) {
    for (const element of inside.parentElement?.children ?? []) {
      if (element === inside || element.hasAttribute('inert')) continue;
      element.setAttribute('inert', '');
      behind.push(element);
    }
    inside = inside.parentElement;
  }
}
