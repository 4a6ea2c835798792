/** Whose key it is: a match is played with keys that fields and buttons need too. */

const fields = 'input, textarea, select';
const controls = `a[href], button, summary, [role="button"], ${fields}`;
const untyped = ['button', 'checkbox', 'color', 'file', 'image', 'radio', 'range', 'reset', 'submit'];

/** Whether keys write text there. */
export function isEditableTarget(target: EventTarget | null): target is HTMLElement {
  if (!(target instanceof HTMLElement)) return false;
  if (target instanceof HTMLInputElement) return !untyped.includes(target.type);
  return target instanceof HTMLTextAreaElement || target.isContentEditable;
}

/**
 * Whether Space and Enter work the element under the focus. A click leaves no focus on the buttons of the match
 * display, so there they are someone's who plays without a mouse.
 */
export function isWorkedByKeys(target: EventTarget | null): boolean {
  const isControl = target instanceof HTMLElement && target.closest(controls) !== null;
  return isControl || isEditableTarget(target);
}
