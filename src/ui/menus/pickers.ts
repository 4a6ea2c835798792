/** What a player chooses before a match: the computer's level, the paddle, arcade rules, pad or drag. */

import './pickers.css';
import type { ArcadeFlags, RubberKind } from '#core/match/matchRules';
import { type AiLevel, aiLevels } from '#core/opponent/aiProfile';
import { settingsArcade, settingsRubber } from '#device/playerSettings';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { choice, switchRow } from '#elements/widgets';
import {
  arcadeModifiers,
  difficultyNames,
  rubberFamilies,
  rubberFamily,
  rubberPickerLabel,
  rubberSwitch,
} from '#view/playTexts';
import { controlPicture } from './controlPictures';
import type { Menus } from './Menus';

/** `onLocked` is called for the levels that `locked` names, in place of picking them. */
export function difficultyPicker(
  current: AiLevel,
  onPick: (level: AiLevel) => void,
  locked: readonly AiLevel[] = [],
  onLocked?: (level: AiLevel) => void,
): HTMLElement {
  const levels = aiLevels.map((level) => ({
    value: level,
    label: difficultyNames[level],
    testid: `difficulty-${level}`,
    locked: onLocked && locked.includes(level) ? () => onLocked(level) : undefined,
  }));
  return choice(levels, current, onPick, '', 'Difficulty');
}

/** With `onLocked`, called when Control is pressed, the player plays Spin, whatever is stored. */
export function rubberPicker(
  { actions, getSettings }: Menus,
  where: 'quick' | 'arcade' | 'practice' | 'friend' | 'tour',
  onLocked?: () => void,
): HTMLElement {
  const stored = (): RubberKind => settingsRubber(getSettings());
  const shown = onLocked ? 'spin' : rubberFamily(stored());
  const note = makeElement('p', { class: 'rubber-note', testid: `paddle-note-${where}` });
  const showNote = (picked: string): void => {
    note.textContent = rubberFamilies.find(({ id }) => id === picked)?.note ?? '';
  };
  showNote(shown);
  const families = choice(
    rubberFamilies.map(({ id, name }) => ({
      value: id,
      label: name,
      testid: `paddle-${id}-${where}`,
      locked: id === 'control' ? onLocked : undefined,
    })),
    shown,
    (family) => {
      showNote(family);
      const rubber = rubberSwitch(family, stored());
      if (rubber) actions.changeRubber(rubber);
    },
    'seg-small rubber-seg',
    rubberPickerLabel,
  );
  return makeElement(
    'div',
    { class: 'rubber-setup', testid: `rubber-setup-${where}` },
    makeElement('span', { class: 'rubber-label' }, makeIcon('pingPong', 'ic ic-xs'), ` ${rubberPickerLabel}`),
    families,
    note,
  );
}

export interface ArcadeSetup {
  readonly el: HTMLElement;
  readonly get: () => ArcadeFlags & { on: boolean };
}

/** On the Arcade screen the rules are always on; elsewhere a main switch turns them on and opens the options. */
export function arcadeSetup({ actions, getSettings }: Menus, where: 'arcade' | 'friend'): ArcadeSetup {
  let chosen = { ...settingsArcade(getSettings()) };
  const change = (changed: Partial<typeof chosen>): void => {
    chosen = { ...chosen, ...changed };
    actions.changeSettings({ arcade: chosen });
  };
  const options = makeElement(
    'div',
    { class: 'arcade-mutators', testid: `arcade-mutators-${where}` },
    ...arcadeModifiers.map(({ id, label, note }) => {
      const row = switchRow(label, `arcade-${id}-${where}`, chosen[id], (on) => change({ [id]: on }));
      row.firstElementChild?.append(makeElement('span', { class: 'set-note' }, note));
      return row;
    }),
  );
  const note = makeElement(
    'p',
    { class: 'arcade-note' },
    makeIcon('tornado', 'ic ic-xs'),
    ' Focus meter and the Tornado shot. Unranked, just for fun.',
  );
  const el = makeElement('div', { class: 'arcade-setup', testid: `arcade-setup-${where}` });
  if (where === 'arcade') {
    el.classList.add('always');
    el.append(note, options);
  } else {
    options.hidden = !chosen.on;
    const main = switchRow('Arcade mode', `arcade-${where}`, chosen.on, (on) => {
      options.hidden = !on;
      change({ on });
    });
    main.classList.add('arcade-main');
    el.append(main, note, options);
  }
  return { el, get: () => chosen };
}

/** Only a touch device whose player wants to be asked has the choice. */
export function controlChoice({ actions, getSettings }: Menus, online = false): HTMLElement | null {
  const { controls, lastControl } = getSettings();
  if (!actions.touch() || controls !== 'ask') return null;
  const question = 'Pad or drag?';
  return makeElement(
    'div',
    { class: online ? 'control-choice online' : 'control-choice', testid: 'control-choice' },
    makeElement('span', { class: 'cc-label' }, question),
    choice(
      [
        { value: 'pad', label: 'Pad', testid: 'control-pad', picture: controlPicture('pad') },
        { value: 'drag', label: 'Drag', testid: 'control-drag', picture: controlPicture('drag') },
      ],
      lastControl,
      (picked) => actions.changeSettings({ lastControl: picked }),
      'seg-small',
      question,
    ),
  );
}
