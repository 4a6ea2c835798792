export type Attributes = Readonly<Record<string, string | number | boolean>>;
export type Child = Node | string | number | false | null | undefined;

/**
 * Builds an element from its attributes and children. `class` and `testid` are short for the class list and
 * `data-testid`; null, false and absent children are skipped, so a child may be written as a condition.
 */
export function makeElement<K extends keyof HTMLElementTagNameMap>(
  tag: K,
  attributes: Attributes = {},
  ...children: readonly Child[]
): HTMLElementTagNameMap[K] {
  const element = document.createElement(tag);
  for (const [name, value] of Object.entries(attributes)) {
    if (name === 'class') element.className = String(value);
    else element.setAttribute(name === 'testid' ? 'data-testid' : name, String(value));
  }
  for (const child of children) {
    if (child === null || child === undefined || child === false) continue;
    element.append(typeof child === 'number' ? String(child) : child);
  }
  return element;
}
