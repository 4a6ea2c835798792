import { makeElement } from './makeElement';

/** A push button that never submits a form. */
export function makeButton(
  label: string | Element,
  onClick: (event: MouseEvent) => void,
  className = 'btn',
  testId = '',
): HTMLButtonElement {
  const button = makeElement('button', { class: className, type: 'button' }, label);
  if (testId) button.dataset.testid = testId;
  button.addEventListener('click', onClick);
  return button;
}
