/** The operators' console. The game isn't started beside it. */

import '#elements/base.css';
import './kit/kit.css';
import { makeElement } from '#elements/makeElement';
import { Shell } from './shell/Shell';

export function mountAdmin(root: HTMLElement): void {
  document.documentElement.classList.add('admin-mode');
  root.classList.add('admin-mode');
  document.title = 'Kestrova · Admin';
  const game = document.getElementById('app');
  if (game) game.hidden = true;
  const page = makeElement('div', { class: 'adm', testid: 'admin-page' });
  root.append(page);
  void new Shell(page).start();
}
