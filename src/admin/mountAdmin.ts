import { makeElement } from '#elements/makeElement';

export function mountAdmin(root: HTMLElement): void {
  document.title = 'Kestrova · Admin';
  document.getElementById('app')?.remove();
  root.append(makeElement('h1', {}, 'Kestrova Admin'));
}
