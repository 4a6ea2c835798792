import type { CityAmbienceProxy } from '#audio/CityAmbienceProxy';
import type { SoundEngine } from '#audio/SoundEngine';
import type { TouchPad } from '#client/input/TouchPad';
import { setVibration } from '#device/haptics';
import { ambienceEnabled, loadSettings, type PlayerSettings, saveSettings } from '#device/playerSettings';
import { productEvent } from '#net/productAnalytics';
import type { Arena } from '#render/Arena';
import { spinHintsAllowed } from '#view/playTexts';
import type { Court } from './Court';

const reported = ['graphics', 'spinHints', 'resolution', 'ambience'] as const;

interface Parts {
  readonly touch: boolean;
  readonly arena: Pick<Arena, 'setTrailLength' | 'setTableFrame' | 'setResolution' | 'setSpinHints'>;
  readonly ambience: Pick<CityAmbienceProxy, 'enabled'>;
  readonly court: Court;
  readonly pad: Pick<TouchPad, 'setSide'> | null;
  readonly sfx: Pick<SoundEngine, 'muted' | 'volume'>;
}

/** The player's settings: the record that the menus read and the device stores, and who has to follow it. */
export class PlayerPrefs {
  settings: PlayerSettings = loadSettings();

  constructor(private readonly parts: Parts) {}

  update(change: Readonly<Partial<PlayerSettings>>): void {
    this.settings = { ...this.settings, ...change };
    saveSettings(change);
  }

  /** What the player changed on a settings screen. */
  change(change: Readonly<Partial<PlayerSettings>>): void {
    this.report(change);
    this.update(change);
    const { session } = this.parts.court;
    if (change.spinHints !== undefined && session?.kind === 'lab') session.s.setHints(change.spinHints);
    this.apply();
  }

  private report(change: Readonly<Partial<PlayerSettings>>): void {
    const { settings } = this;
    const isPicked = change.graphicsPicked === true && !settings.graphicsPicked;
    for (const setting of reported) {
      const value = change[setting];
      if (value === undefined) continue;
      const isNew = value !== settings[setting] || (setting === 'graphics' && isPicked);
      if (isNew) productEvent('setting_changed', { setting, value: String(value) });
    }
  }

  apply(): void {
    const { ambience, arena, sfx, pad, touch } = this.parts;
    const { muted, volume, ballTrailMs, tableFrame, resolution, vibration, padSide } = this.settings;
    sfx.muted = muted;
    sfx.volume = volume;
    ambience.enabled = ambienceEnabled(this.settings);
    arena.setTrailLength(ballTrailMs);
    arena.setTableFrame(tableFrame);
    arena.setResolution(resolution);
    setVibration(touch && vibration);
    pad?.setSide(padSide);
    this.applySpinHints();
  }

  /** A drill has hints of its own. */
  applySpinHints(): void {
    const { arena, court } = this.parts;
    const { session } = court;
    const isOn =
      session?.kind === 'lab'
        ? session.s.hintsOn
        : spinHintsAllowed(this.settings.spinHints, session?.kind === 'online' ? session.s.kind : null);
    arena.setSpinHints(isOn);
  }

  toggleMute(): boolean {
    const muted = !this.settings.muted;
    this.update({ muted });
    this.parts.sfx.muted = muted;
    return muted;
  }
}
