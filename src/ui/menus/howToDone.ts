import { tutorialSteps } from '#core/practice/tutorialSteps';
import { makeElement } from '#elements/makeElement';
import type { Menus } from './Menus';
import { buttonRow, mainButton, slimScreen } from './panelScreen';

/** Where the player goes from here. */
export type HowToChoice = 'back';

/** The end of How to play. */
export function showHowToDone(menus: Menus, onChoice: (choice: HowToChoice) => void, skipped: number): void {
  const steps = tutorialSteps.length;
  const back = (): void => {
    onChoice('back');
    menus.main();
  };
  const screen = slimScreen(
    'howto-done',
    tutorialSteps.at(-1)?.title ?? '',
    makeElement(
      'p',
      { testid: 'howto-done-text' },
      skipped >= steps - 1
        ? 'Steps skipped. Replay them any time from How to play.'
        : 'Progress saved. Now play someone for real.',
    ),
    buttonRow(mainButton('Back to menu', back, 'howto-back')),
  );
  screen.classList.add('howto-done');
  screen.prepend(makeElement('p', { class: 'muted', testid: 'howto-done-step' }, `${steps} / ${steps}`));
  menus.show(screen);
}
