import { adminSection, explained, switchControl } from '#admin/kit/blocks';
import { makeElement } from '#elements/makeElement';
import type { DisabledModes } from '#wire/publicConfig';

export interface KillSwitch {
  readonly key: keyof DisabledModes;
  readonly title: string;
  readonly offText: string;
}

const killSwitches: readonly KillSwitch[] = [
  {
    key: 'ranked',
    title: 'Ranked play',
    offText: 'No ranked quick matches; queued players are removed.',
  },
  { key: 'guests', title: 'Guest play', offText: 'Guests cannot play online (invites included).' },
  { key: 'signUps', title: 'Sign-ups', offText: 'No new accounts (password or Google); sign-ins work.' },
  { key: 'google', title: 'Sign in with Google', offText: 'The Google button is hidden and refused.' },
  { key: 'friendRooms', title: 'Private games', offText: 'No new private rooms; joining one is refused.' },
];

/** They show what is in force, never a draft. */
export function killSwitchSection(
  disabled: Readonly<DisabledModes>,
  flip: (killSwitch: KillSwitch) => void,
): HTMLElement {
  const rows = killSwitches.map((killSwitch) => {
    const { key, title, offText } = killSwitch;
    const on = !disabled[key];
    return makeElement(
      'div',
      { class: 'ops-switch', testid: `admin-switch-row-${key}` },
      makeElement(
        'div',
        {},
        makeElement('b', {}, title),
        explained(on ? 'On for everyone.' : `Off: ${offText}`),
      ),
      makeElement('span', { class: on ? 'adm-ok' : 'adm-error' }, on ? 'On' : 'Off'),
      switchControl({ on, label: title, testid: `admin-switch-${key}`, onClick: () => flip(killSwitch) }),
    );
  });
  return adminSection(
    'Kill switches',
    explained('Each one saves at once (with a note) and the game says why.'),
    makeElement('div', { class: 'ops-switches' }, ...rows),
  );
}
