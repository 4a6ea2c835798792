import type { App } from '#client/App';
import { setVibration } from '#device/haptics';
import { ambienceEnabled, loadSettings, type PlayerSettings, saveSettings } from '#device/playerSettings';
import { productEvent } from '#net/productAnalytics';
import { spinHintsAllowed } from '#view/playTexts';

const reported = ['graphics', 'spinHints', 'resolution', 'ambience'] as const;

/** The player's settings: the record that the menus read and the device stores, and who has to follow it. */
export class PlayerPrefs {
  settings: PlayerSettings = loadSettings();

  constructor(private readonly app: App) {}

  update(change: Readonly<Partial<PlayerSettings>>): void {
    this.settings = { ...this.settings, ...change };
    saveSettings(this.settings);
  }

  /** What the player changed on a settings screen. */
  change(change: Readonly<Partial<PlayerSettings>>): void {
    this.report(change);
    this.update(change);
    const { active, drills } = this.app;
    if (change.spinHints !== undefined && active?.kind === 'lab') {
      drills.hints = change.spinHints;
      active.s.setHints(change.spinHints);
    }
    this.apply();
    if (change.graphics !== undefined) this.app.sendVisitProps();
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
    const { ambience, arena, sfx, pad, touch } = this.app;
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
    const { active, arena, drills } = this.app;
    const isOn =
      active?.kind === 'lab' ? drills.hints === true : spinHintsAllowed(this.settings.spinHints, null);
    arena.setSpinHints(isOn);
  }

  toggleMute(): void {
    const muted = !this.settings.muted;
    this.update({ muted });
    this.app.sfx.muted = muted;
    this.app.hud.setMuted(muted);
  }
}
