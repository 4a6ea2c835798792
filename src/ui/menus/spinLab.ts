import './result.css';
import './spinLab.css';
import { visibleDrills } from '#core/practice/drills';
import type { Drill } from '#core/practice/drillTypes';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { backButton, buttonRow, mainButton, panelScreen, softLine } from '#elements/panelScreen';
import { withIcon } from '#elements/widgets';
import { drillNote, firstOpenDrill, labSummary } from './drillProgress';
import type { Menus } from './Menus';
import { controlChoice } from './pickers';

const levelNames = { 1: 'Basic', 2: 'Tricky', 3: 'Expert' } as const;

export function showSpinLab(menus: Menus): void {
  const { actions } = menus;
  const progress = actions.labProgress();
  const next = firstOpenDrill(progress);
  const drills = visibleDrills.map((drill) => {
    const done = progress[drill.id]?.done === true;
    const button = makeElement(
      'button',
      { class: 'round drill plate', type: 'button', testid: `drill-${drill.id}` },
      makeElement('span', { class: 'round-name' }, levelNames[drill.level]),
      makeElement('span', { class: 'opp-name' }, drill.name),
      makeElement(
        'span',
        { class: 'opp-meta', testid: `drill-note-${drill.id}` },
        drillNote(progress, drill.id),
      ),
      makeElement('span', { class: 'round-state' }, makeIcon(done ? 'check' : 'caretRight', 'ic ic-sm')),
    );
    button.classList.toggle('won', done);
    button.classList.toggle('next', drill === next);
    if (done) button.dataset.done = 'true';
    button.addEventListener('click', () => actions.spinLab(drill.id));
    return makeElement('li', {}, button);
  });
  const rows = Math.ceil(drills.length / 2);
  const screen = panelScreen(
    'spin-lab-menu',
    'Spin Lab',
    softLine(
      'A ball machine fires one kind of ball. Return 10 in a row onto its half to clear the drill. ',
      makeElement('span', { class: 'lab-count', testid: 'lab-summary' }, labSummary(progress)),
    ),
    makeElement('ol', { class: 'rounds drills', testid: 'lab-drills', style: `--rows: ${rows}` }, ...drills),
    controlChoice(menus),
    buttonRow(backButton('spinlab-back', () => menus.practiceScreen())),
  );
  screen.classList.add('wide', 'lab-menu');
  menus.show(screen);
}

export interface LabHandlers {
  next(drill: Drill): void;
  retry(): void;
  back(): void;
}

export function showLabCleared(
  menus: Menus,
  drill: Drill,
  best: number,
  next: Drill | null,
  handlers: LabHandlers,
): void {
  menus.show(
    makeElement(
      'div',
      { class: 'screen panel overlay result won', testid: 'lab-result' },
      makeElement(
        'div',
        { class: 'res-head' },
        makeElement('h2', {}, 'Drill cleared!'),
        makeElement('p', { class: 'final-score' }, '10/10'),
      ),
      softLine(`${drill.name} · best streak ${best}`),
      makeElement(
        'div',
        { class: 'row res-actions' },
        makeButton('Spin Lab', () => handlers.back(), 'btn', 'lab-back'),
        withIcon(
          makeButton('Retry', () => handlers.retry(), 'btn', 'lab-retry'),
          'arrowCounterClockwise',
        ),
        next && mainButton(`Next: ${next.name}`, () => handlers.next(next), 'lab-next', 'caretRight'),
      ),
    ),
  );
}
