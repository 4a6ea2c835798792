/** The screens that lead to a match against the computer. */

import type { AiLevel } from '#core/opponent/aiProfile';
import type { IconName } from '#elements/iconShapes';
import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { backButton, buttonRow, mainButton, panelScreen, softLine } from '#elements/panelScreen';
import { subSlab } from '#elements/widgets';
import { labSummary } from './drillProgress';
import type { Menus } from './Menus';
import { arcadeSetup, controlChoice, difficultyPicker, rubberPicker } from './pickers';

/** The choices of a screen, which share out the room that there is. */
const setup = (...choices: readonly Child[]): HTMLElement =>
  makeElement('div', { class: 'setup' }, ...choices);

export function showSingle(menus: Menus): void {
  menus.show(
    panelScreen(
      'single-menu',
      'Single player',
      softLine('Play against the computer.'),
      makeElement(
        'nav',
        { class: 'slabs sub-slabs', 'aria-label': 'Single player' },
        subSlab('Quick match', 'lightning', () => menus.quick(), 'single-quick', 'One game to 11'),
        accountSlab(menus, 'arcade', () => menus.arcade()),
        subSlab(
          'Practice',
          'target',
          () => menus.practiceScreen(),
          'single-practice',
          'Free rally, serves and the Spin Lab',
        ),
        accountSlab(menus, 'tour', () => menus.actions.tour.open()),
      ),
      buttonRow(backButton('single-back', () => menus.main())),
    ),
    { account: () => menus.single() },
  );
}

interface Entry {
  readonly title: string;
  readonly icon: IconName;
  readonly subtitle: string;
}

const accountEntries: Readonly<Record<'arcade' | 'tour', Entry>> = {
  arcade: { title: 'Arcade', icon: 'tornado', subtitle: 'Focus meter, the Tornado shot, wind and more' },
  tour: {
    title: 'World Tour',
    icon: 'globeHemisphereWest',
    subtitle: '30 cities, 120 rivals: win their paddles',
  },
};

/** Players without an account are led to the sign-in first, and from there to the same place. */
function accountSlab(menus: Menus, what: 'arcade' | 'tour', open: () => void): HTMLButtonElement {
  const { title, icon, subtitle } = accountEntries[what];
  const signIn = (): void => menus.accounts.signInFor({ from: what }, open, () => menus.single());
  const locked = menus.actions.locked(what);
  return subSlab(
    title,
    icon,
    locked ? signIn : open,
    `single-${what}`,
    locked ? 'Sign in to play' : subtitle,
    { locked },
  );
}

export function showQuickMatch(menus: Menus, back: () => void): void {
  const { actions, getSettings } = menus;
  const again = (): void => menus.quick(back);
  const lockedLevels = (['hard', 'pro'] as const).filter((level) => actions.locked(level));
  const stored = getSettings().difficulty;
  let level: AiLevel = lockedLevels.some((locked) => locked === stored) ? 'medium' : stored;
  /** After the sign-in the player finds the choice made. */
  const signInFor = (pick: string, choose: () => void): void => {
    const done = (): void => {
      choose();
      again();
    };
    menus.accounts.signInFor({ from: 'quick', pick }, done, again);
  };
  const askForControl = (): void => signInFor('control', () => actions.changeRubber('anti'));
  menus.show(
    panelScreen(
      'quick-menu',
      'Quick match',
      softLine('One game to 11 against the computer.'),
      setup(
        difficultyPicker(
          level,
          (picked) => {
            level = picked;
          },
          lockedLevels,
          (difficulty) => signInFor(difficulty, () => actions.changeSettings({ difficulty })),
        ),
        rubberPicker(menus, 'quick', actions.locked('controlPaddle') ? askForControl : undefined),
        controlChoice(menus),
      ),
      buttonRow(
        backButton('quick-back', back),
        mainButton('Play', () => actions.quickMatch(level), 'start-quick', 'lightning'),
      ),
    ),
  );
}

export function showArcade(menus: Menus): void {
  let level = menus.getSettings().difficulty;
  const arcade = arcadeSetup(menus, 'arcade');
  const play = (): void => {
    const { wind, bigBall, slowMo } = arcade.get();
    menus.actions.quickMatch(level, { wind, bigBall, slowMo });
  };
  menus.show(
    panelScreen(
      'arcade-menu',
      'Arcade',
      softLine('One game to 11 against the computer, with arcade rules.'),
      setup(
        difficultyPicker(level, (picked) => {
          level = picked;
        }),
        arcade.el,
        rubberPicker(menus, 'arcade'),
        controlChoice(menus),
      ),
      buttonRow(
        backButton('arcade-back', () => menus.single()),
        mainButton('Play', play, 'start-arcade', 'tornado'),
      ),
    ),
  );
}

export function showPractice(menus: Menus): void {
  let level = menus.getSettings().difficulty;
  const servesOnly = makeElement('input', { type: 'checkbox', testid: 'serve-practice' });
  menus.show(
    panelScreen(
      'practice-menu',
      'Practice',
      setup(
        labSlab(menus),
        makeElement('div', {}, makeElement('h3', {}, 'Free rally'), softLine('No score. You always serve.')),
        difficultyPicker(level, (picked) => {
          level = picked;
        }),
        makeElement('label', { class: 'toggle' }, servesOnly, 'Serve practice (opponent does not return)'),
        rubberPicker(menus, 'practice'),
        controlChoice(menus),
      ),
      buttonRow(
        backButton('practice-back', () => menus.single()),
        mainButton(
          'Start',
          () => menus.actions.practice(servesOnly.checked, level),
          'start-practice',
          'target',
        ),
      ),
    ),
  );
}

function labSlab(menus: Menus): HTMLButtonElement {
  const cleared = labSummary(menus.actions.labProgress());
  const text = makeElement(
    'span',
    { class: 'slab-text' },
    makeElement('span', { class: 'slab-t' }, 'Spin Lab'),
    makeElement('span', { class: 'slab-s' }, `Return 10 in a row against a ball machine · ${cleared}`),
  );
  const slab = makeButton(text, () => menus.spinLab(), 'slab lab-slab', 'practice-spin-lab');
  slab.prepend(makeIcon('target'));
  slab.append(makeIcon('caretRight', 'ic chev'));
  return slab;
}
