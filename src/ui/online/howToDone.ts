import { tutorialSteps } from '#core/practice/tutorialSteps';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { mainButton, slimScreen } from '#elements/panelScreen';
import { withIcon } from '#elements/widgets';
import type { OnlineScreens } from './OnlineScreens';

/** Where the player goes from here. */
export type HowToChoice = 'ranked' | 'guest' | 'friend' | 'back';

/** The end of How to play, and the way to the first real match. */
export function showHowToDone(
  online: OnlineScreens,
  onChoice: (choice: HowToChoice) => void,
  skipped: number,
): void {
  const { host } = online;
  const isSignedIn = host.actions.getMe() !== null;
  const steps = tutorialSteps.length;
  const go = (choice: HowToChoice, next: () => void) => (): void => {
    onChoice(choice);
    next();
  };
  const friend = (): void => online.friend('', 'menu');
  const signIn = (): void => host.accounts.signInFor({ from: 'online', item: 'friend' }, friend);
  const friendButton = makeButton(
    'Play a friend',
    go('friend', isSignedIn ? friend : signIn),
    'btn',
    'howto-friend',
  );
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
    mainButton(
      'Play online',
      go(isSignedIn ? 'ranked' : 'guest', () => online.multi()),
      'howto-online',
    ),
    isSignedIn ? friendButton : withIcon(friendButton, 'lockSimple'),
    makeButton(
      'Back to menu',
      go('back', () => host.main()),
      'btn btn-ghost',
      'howto-back',
    ),
  );
  screen.classList.add('howto-done');
  screen.prepend(makeElement('p', { class: 'muted', testid: 'howto-done-step' }, `${steps} / ${steps}`));
  host.show(screen);
}
