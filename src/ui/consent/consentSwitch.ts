import { makeElement } from '#elements/makeElement';

/** A switch that also says in words how it stands. */
export function consentSwitch(name: string, on: boolean, onToggle: (on: boolean) => void): HTMLElement {
  const label = makeElement('span', { class: 'pill-state', 'aria-hidden': 'true' });
  const button = makeElement(
    'button',
    {
      class: 'pill-switch',
      type: 'button',
      role: 'switch',
      'aria-label': name,
      testid: `consent-${name.toLowerCase()}`,
    },
    makeElement('span', { class: 'switch-knob pill-knob' }),
  );
  const show = (state: boolean): void => {
    button.setAttribute('aria-checked', String(state));
    button.classList.toggle('on', state);
    label.classList.toggle('on', state);
    label.textContent = state ? 'On' : 'Off';
  };
  show(on);
  button.addEventListener('click', () => {
    const next = button.getAttribute('aria-checked') !== 'true';
    show(next);
    onToggle(next);
  });
  return makeElement('div', { class: 'pill-control' }, label, button);
}
