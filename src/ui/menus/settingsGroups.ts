/** The groups of the settings pages, but for the graphics. Each reads the settings when it is built. */

import { clientConfig } from '#clientConfig';
import { canVibrate } from '#device/haptics';
import { ambienceEnabled } from '#device/playerSettings';
import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { choice, slider, switchRow } from '#elements/widgets';
import { sameZoom, zoomLabel } from '#view/zoom';
import { countryChip } from './countryPicker';
import type { Menus } from './Menus';

/** Where the first row has the same name, the heading is for those who listen. */
export function settingsGroup(title: string, ...children: readonly Child[]): HTMLElement {
  const [first] = children;
  const isTwice = first instanceof Element && first.firstElementChild?.textContent === title;
  const heading = makeElement('h3', { class: isTwice ? 'unseen' : '' }, title);
  return makeElement('div', { class: 'set-group' }, heading, ...children);
}

export function settingsRow(label: string, ...controls: readonly Child[]): HTMLElement {
  return makeElement('div', { class: 'set-row' }, makeElement('span', {}, label), ...controls);
}

export function settingsNote(text: string, testId = ''): HTMLElement {
  return makeElement('p', { class: 'set-note', ...(testId && { testid: testId }) }, text);
}

export function soundSettings({ actions, getSettings }: Menus): HTMLElement {
  const settings = getSettings();
  const { muted, volume } = settings;
  const level = slider('Volume', 'settings-volume', 0, 100, 5, volume * 100, (percent) => `${percent}%`);
  level.setEnabled(!muted);
  level.onInput = (percent) => actions.changeSettings({ volume: percent / 100 });
  level.input.addEventListener('change', () => actions.previewSound());
  const turn = (on: boolean): void => {
    if (on === getSettings().muted) actions.toggleMute();
    level.setEnabled(on);
    if (on) actions.previewSound();
  };
  return settingsGroup(
    'Sound',
    switchRow('Sound', 'settings-sound', !muted, turn),
    level.row,
    switchRow('City ambience', 'settings-ambience', ambienceEnabled(settings), (ambience) =>
      actions.changeSettings({ ambience }),
    ),
  );
}

const trailNames = { short: 70, medium: 140 }; // ms, up to which it is called so

function trailName(ms: number): string {
  if (ms <= trailNames.short) return 'Short';
  return ms <= trailNames.medium ? 'Medium' : 'Long';
}

export function trailSettings({ actions, getSettings }: Menus): HTMLElement {
  const { minMs, maxMs } = clientConfig.visuals.ballTrail;
  const { ballTrailMs } = getSettings();
  const length = slider('Length', 'settings-trail-length', minMs, maxMs, 5, ballTrailMs, trailName);
  length.onInput = (ms) => actions.changeSettings({ ballTrailMs: ms });
  return settingsGroup('Ball trail', length.row);
}

export function hintSettings({ actions, getSettings }: Menus): HTMLElement {
  const ranked = actions.online.rankedMatch();
  const isOn = getSettings().spinHints && !ranked;
  const row = switchRow('Spin hints', 'settings-spin-hints', isOn, (spinHints) =>
    actions.changeSettings({ spinHints }),
  );
  row.classList.toggle('disabled', ranked);
  row.querySelector('button')?.toggleAttribute('disabled', ranked);
  return settingsGroup(
    'Spin hints',
    row,
    settingsNote(
      ranked
        ? 'Off in ranked matches: read the spin from the ball.'
        : 'Trail colour, swirl and "Topspin!" after spin shots. Always off in ranked matches.',
      'settings-spin-hints-note',
    ),
  );
}

export function cameraSettings({ actions }: Menus): HTMLElement {
  const value = makeElement('span', { class: 'set-value', testid: 'settings-camera-zoom' });
  const show = (): void => {
    const zoom = actions.cameraZoom();
    value.textContent = zoomLabel(zoom);
    reset.disabled = sameZoom(zoom, clientConfig.camera.zoom.default);
  };
  const reset = makeButton(
    'Reset',
    () => {
      actions.resetCameraZoom();
      show();
    },
    'btn btn-ghost btn-small',
    'settings-camera-zoom-reset',
  );
  show();
  return settingsGroup(
    'Camera',
    settingsRow('Camera zoom', value, reset),
    settingsNote(
      actions.touch()
        ? 'Pinch the game view with two fingers during a match to zoom.'
        : 'Scroll the mouse wheel over the game during a match to zoom.',
    ),
  );
}

/** How the paddle is moved by finger; a mouse leaves nothing to choose. */
export function controlSettings({ actions, getSettings }: Menus): HTMLElement | null {
  if (!actions.touch()) return null;
  const { controls, padSide, vibration } = getSettings();
  const group = settingsGroup(
    'Controls',
    choice(
      [
        { value: 'ask', label: 'Ask every time', testid: 'settings-controls-ask' },
        { value: 'pad', label: 'Always pad', testid: 'settings-controls-pad' },
        { value: 'drag', label: 'Always drag', testid: 'settings-controls-drag' },
      ],
      controls,
      (picked) => actions.changeSettings({ controls: picked }),
      'seg-small',
      'Controls',
    ),
    settingsRow(
      'Pad side (landscape)',
      choice(
        [
          { value: 'left', label: 'Left', testid: 'settings-pad-side-left' },
          { value: 'right', label: 'Right', testid: 'settings-pad-side-right' },
        ],
        padSide,
        (picked) => actions.changeSettings({ padSide: picked }),
        'seg-inline',
        'Pad side (landscape)',
      ),
    ),
    canVibrate() &&
      switchRow('Vibration', 'settings-vibration', vibration, (on) =>
        actions.changeSettings({ vibration: on }),
      ),
  );
  group.dataset.testid = 'settings-controls';
  return group;
}

export function countrySettings(menus: Menus): HTMLElement {
  const redraw = (): void => menus.redrawSettings();
  const pick = (country: string): void => {
    menus.actions.setCountry(country);
    redraw();
  };
  const open = (): void => menus.countryPicker(pick, 'Choose your country', redraw, 'settings');
  return settingsGroup(
    'Country',
    settingsRow('Your flag', countryChip(menus.getSettings().country, open, 'settings-country')),
  );
}

export function privacySettings({ actions }: Menus): HTMLElement {
  return settingsGroup(
    'Privacy',
    settingsRow(
      'Cookies and statistics',
      makeButton(
        'Choices',
        () => actions.privacyChoices(),
        'btn btn-ghost btn-small',
        'settings-privacy-choices',
      ),
    ),
  );
}
