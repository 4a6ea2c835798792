import { makeButton } from './makeButton';
import { type Child, makeElement } from './makeElement';
import { withIcon } from './widgets';

/** The usual screen: a sheet with its title on top. What it is made of comes below, the row of buttons last. */
export function panelScreen(testId: string, title: string, ...children: readonly Child[]): HTMLDivElement {
  return makeElement(
    'div',
    { class: 'screen panel', testid: testId },
    makeElement('h2', {}, title),
    ...children,
  );
}

/** A screen with little to say. On a phone held sideways it leaves the arena in sight. */
export function slimScreen(testId: string, title: string, ...children: readonly Child[]): HTMLDivElement {
  const screen = panelScreen(testId, title, ...children);
  screen.classList.add('slim');
  return screen;
}

/** The line under a title. */
export function softLine(...children: readonly Child[]): HTMLParagraphElement {
  return makeElement('p', { class: 'muted' }, ...children);
}

/** The last row of a screen. */
export function buttonRow(...buttons: readonly Child[]): HTMLDivElement {
  return makeElement('div', { class: 'row' }, ...buttons);
}

/** The test id must end in "-back": the phone's own back button looks for it. */
export function backButton(testId: `${string}-back`, back: () => void): HTMLButtonElement {
  return makeButton('Back', back, 'btn', testId);
}

/** The one gold button of a screen. */
export function mainButton(
  label: string,
  onClick: () => void,
  testId: string,
  icon?: Parameters<typeof withIcon>[1],
): HTMLButtonElement {
  const button = makeButton(label, onClick, 'btn btn-primary', testId);
  return icon ? withIcon(button, icon) : button;
}
