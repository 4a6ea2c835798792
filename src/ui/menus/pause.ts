/** The four screens that stand over a match while the player looks away from it. */

import './pause.css';
import { deafAtFirst } from '#elements/deafAtFirst';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { mainButton, slimScreen, softLine } from '#elements/panelScreen';
import { choice } from '#elements/widgets';
import type { Menus } from './Menus';

/** Pad or drag, on touch devices. */
export interface ControlSwitch {
  current: 'pad' | 'drag';
  readonly set: (control: 'pad' | 'drag') => void;
  readonly note?: string;
}

export interface PauseMenu {
  readonly resume: () => void;
  readonly restart?: (() => void) | null;
  readonly quit: () => void;
  readonly quitLabel?: string;
  readonly online?: boolean; // the match goes on meanwhile
  readonly isFree?: IsFree;
  readonly control?: ControlSwitch | null;
}

/** Whether leaving an online match costs nothing by now, and is no forfeit. It may change while a menu stands. */
type IsFree = () => boolean;

/** An online pause that the server counts down. */
export interface OnlinePause {
  readonly until: number; // monotonic ms
  readonly left: number; // pauses the player has after this one
  readonly resume: () => void;
  readonly leave: () => void;
  readonly isFree?: IsFree;
  readonly control?: ControlSwitch | null;
}

export interface OpponentPause {
  readonly name: string;
  readonly until: number; // monotonic ms
  readonly left: number; // pauses the opponent has after this one
  readonly leave: () => void;
  readonly isFree?: IsFree;
}

function secondsLeft(until: number, now: number): number {
  return Math.max(0, Math.ceil((until - now) / 1000));
}

export function showPause(menus: Menus, menu: PauseMenu): void {
  const { resume, restart, quit, online = false, isFree, control, quitLabel = 'Quit to menu' } = menu;
  const leave = leaveButton(quit, isFree);
  menus.show(
    overlay(
      slimScreen(
        'pause-menu',
        online ? 'Menu' : 'Paused',
        online && softLine('Online matches keep running.'),
        controlRow(control),
        mainButton('Resume', resume, 'resume'),
        restart && makeButton('Restart', restart),
        settingsButton(menus, () => menus.pause(menu)),
        online ? leave.element : makeButton(quitLabel, quit, 'btn btn-ghost', 'quit'),
      ),
    ),
  );
  if (online) menus.tickPause(leave.label);
}

export function showOnlinePause(menus: Menus, pause: OnlinePause): void {
  const { until, left, resume, control } = pause;
  const leave = leaveButton(pause.leave, pause.isFree);
  const seconds = makeElement('span', { class: 'pause-secs', testid: 'pause-timer' });
  const ring = makeElement('div', { class: 'pause-ring', 'aria-hidden': 'true' }, seconds);
  ring.style.setProperty('--left', `${Math.max(0, until - performance.now())}ms`);
  menus.show(
    overlay(
      slimScreen(
        'pause-menu',
        'Paused',
        ring,
        makeElement('p', { testid: 'pause-left' }, `Pauses left: ${left}`),
        controlRow(control),
        mainButton('Resume', resume, 'resume'),
        settingsButton(menus, () => menus.pauseOnline(pause)),
        leave.element,
      ),
      'pause-online',
    ),
  );
  menus.tickPause(() => {
    leave.label();
    seconds.textContent = String(secondsLeft(until, performance.now()));
  });
}

export function showOpponentPause(menus: Menus, pause: OpponentPause): void {
  const { name, until, left } = pause;
  const leave = leaveButton(pause.leave, pause.isFree);
  const line = makeElement('p', { class: 'pause-card-line', testid: 'pause-card-line' });
  menus.show(
    overlay(
      makeElement('div', { class: 'screen panel', testid: 'pause-card' }, line, leave.element),
      'pause-card',
    ),
  );
  menus.tickPause(() => {
    leave.label();
    const seconds = secondsLeft(until, performance.now());
    line.textContent = `${name} paused · ${seconds} s left · pauses left ${left}/2`;
  });
}

export function showOverBudget(menus: Menus, menu: PauseMenu): void {
  const leave = leaveButton(menu.quit, menu.isFree);
  menus.show(
    overlay(
      slimScreen(
        'pause-menu',
        'Menu',
        makeElement(
          'p',
          { class: 'pause-over', testid: 'pause-over-budget' },
          'No pauses left, the match continues',
        ),
        controlRow(menu.control),
        mainButton('Back to the match', menu.resume, 'resume'),
        settingsButton(menus, () => menus.pauseOverBudget(menu)),
        leave.element,
      ),
    ),
  );
  menus.tickPause(leave.label);
}

function overlay(screen: HTMLElement, ...kinds: readonly string[]): HTMLElement {
  screen.classList.add('overlay', 'pause-screen', ...kinds);
  return screen;
}

function settingsButton(menus: Menus, back: () => void): HTMLButtonElement {
  return makeButton('Settings', () => menus.settings(back, true), 'btn', 'pause-settings');
}

/** Out of an online match. `label` writes what that costs just now. */
function leaveButton(leave: () => void, isFree: IsFree = () => false) {
  const element = deafAtFirst(makeButton('', leave, 'btn btn-ghost', 'quit'));
  const label = (): void => {
    element.textContent = isFree() ? 'Leave match' : 'Leave match (forfeit)';
  };
  return { element, label };
}

function controlRow(control: ControlSwitch | null | undefined): HTMLElement | null {
  if (!control) return null;
  return makeElement(
    'div',
    { class: 'control-choice pause', testid: 'pause-control' },
    makeElement('span', { class: 'cc-label' }, 'Control'),
    choice(
      [
        { value: 'pad', label: 'Pad', testid: 'pause-control-pad' },
        { value: 'drag', label: 'Drag', testid: 'pause-control-drag' },
      ],
      control.current,
      (picked) => {
        control.current = picked;
        control.set(picked);
      },
      'seg-small',
      'Control',
    ),
    control.note && makeElement('p', { class: 'cc-note' }, control.note),
  );
}
