/**
 * Graphics quality and resolution.
 *
 * The resolution changes at once. The quality counts from the next load on, and a device that was too slow for High
 * runs in Low whatever is marked, so a note tells how the choice and the picture differ.
 */

import { graphicsFlags } from '#device/graphicsFlags';
import { type GraphicsQuality, loadSettings } from '#device/playerSettings';
import { makeElement } from '#elements/makeElement';
import { choice } from '#elements/widgets';
import type { ResolutionMode } from '#view/graphicsDiagnostics';
import type { Menus } from './Menus';
import { settingsGroup, settingsNote, settingsRow } from './settingsGroups';

/** What the arena was started with, and how it fared since. */
export interface GraphicsCourse {
  readonly loaded: GraphicsQuality;
  readonly hadPicked: boolean; // the player had chosen a quality by then
  readonly rememberedSlow: boolean; // High was left out, because it ran slowly on a visit before
  readonly reverted: boolean; // High was tried on this page and taken back
}

const { graphics: loaded, graphicsPicked: hadPicked } = loadSettings();

const asQuality = (value: string): GraphicsQuality => (value === 'low' ? 'low' : 'high');

/** The device decided, since the player hadn't. */
export function isAutoLow({ hadPicked, rememberedSlow, reverted }: GraphicsCourse): boolean {
  return !hadPicked && (rememberedSlow || reverted);
}

export function graphicsNote(marked: GraphicsQuality, course: GraphicsCourse): string {
  const autoLow = isAutoLow(course);
  if (marked !== (autoLow ? 'low' : course.loaded)) return 'Applies the next time the game loads.';
  if (autoLow) return 'Low on this device: High ran slowly here. Pick High to try it again.';
  return marked === 'high' && course.reverted ? 'Your device switched to Low automatically.' : '';
}

export function graphicsSettings(menus: Menus): HTMLElement {
  const { actions } = menus;
  const { graphics, graphicsPicked } = menus.getSettings();
  const course: GraphicsCourse = {
    loaded: asQuality(loaded),
    hadPicked,
    rememberedSlow: graphicsFlags.roomRememberedSlow,
    reverted: graphicsFlags.roomRevertedThisSession,
  };
  let marked = isAutoLow(course) && !graphicsPicked ? 'low' : asQuality(graphics);
  const note = settingsNote('', 'settings-graphics-note');
  const control = choice<GraphicsQuality>(
    [
      { value: 'high', label: 'High', testid: 'settings-graphics-high' },
      { value: 'low', label: 'Low', testid: 'settings-graphics-low' },
    ],
    marked,
    (picked) => {
      if (picked === marked) return;
      marked = picked;
      tell(note, graphicsNote(marked, course));
      actions.changeSettings({ graphics: marked, graphicsPicked: true });
    },
    'set-gfx',
    'Graphics',
  );
  tell(note, graphicsNote(marked, course));
  return settingsGroup('Graphics', settingsRow('Graphics', control), note, resolutionSetting(menus));
}

const resolutions: readonly { value: ResolutionMode; label: string }[] = [
  { value: 'auto', label: 'Auto' },
  { value: 'sharp', label: 'Sharp' },
  { value: 'balanced', label: 'Balanced' },
  { value: 'fast', label: 'Fast' },
];

function resolutionSetting({ actions, getSettings }: Menus): HTMLElement {
  const { resolution } = getSettings();
  let marked: ResolutionMode = resolutions.some(({ value }) => value === resolution) ? resolution : 'auto';
  const note = settingsNote('', 'settings-resolution-note');
  const explain = (): void => {
    const isLowered = marked === 'auto' && graphicsFlags.autoScaleLowered;
    tell(note, isLowered ? 'Lowered for a smoother frame rate.' : '');
  };
  const control = choice(
    resolutions.map((option) => ({ ...option, testid: `settings-resolution-${option.value}` })),
    marked,
    (picked) => {
      if (picked === marked) return;
      marked = picked;
      actions.changeSettings({ resolution: marked });
      explain(); // the arena follows the new choice by now
    },
    'seg-small set-res',
    'Resolution',
  );
  explain();
  return makeElement('div', { class: 'set-res-group' }, settingsRow('Resolution', control), note);
}

function tell(note: HTMLElement, text: string): void {
  note.textContent = text;
  note.hidden = text === '';
}
