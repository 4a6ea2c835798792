/**
 * The settings of the running game on one page.
 *
 * `base` is what the server has, as far as this page knows; `draft` is what the controls edit. A kill switch changes the
 * server's record at once, everything else waits for Save. Whatever newer record arrives, the operator's own edits
 * are put on top of it, and only they are sent.
 */

import type { ConfigVersion } from '#admin/api/AdminApi';
import type { AdminContext } from '#admin/kit/AdminContext';
import { adminSection, explained } from '#admin/kit/blocks';
import { confirmDialog, reasonDialog } from '#admin/kit/dialogs';
import { diffTable } from '#admin/kit/diffTable';
import { keepPlace } from '#admin/kit/keepPlace';
import { Latest } from '#admin/kit/Latest';
import { SaveBar } from '#admin/kit/SaveBar';
import { tellFailure } from '#admin/kit/tellFailure';
import { adminToast } from '#admin/kit/toasts';
import { makeElement } from '#elements/makeElement';
import { longest } from '#wire/admin/formLimits';
import type { GameConfig } from '#wire/gameSettings';
import { applyPatch, checkSettings, configPatch, mergeAdopted } from '#wire/settingsRules';
import { type KillSwitch, killSwitchSection } from './killSwitches';
import { bannerSection, drawBannerPreview } from './sections/bannerSection';
import { maintenancePreview, maintenanceSection } from './sections/maintenanceSection';
import { numberFields } from './sections/numberFields';
import { versionsSection } from './sections/versionsSection';
import { wordsInput, wordsSection } from './sections/wordsSection';

export class SettingsEditor {
  readonly root = makeElement('div', { class: 'ops-settings', testid: 'admin-settings' });
  private draft: GameConfig;
  private dirty = false;
  private saving = false;
  private readonly comparisons = new Latest();

  private readonly bar = new SaveBar('admin-settings', {
    discard: () => this.discard(),
    save: () => void this.save(),
  });
  private readonly words = wordsInput();
  private readonly bannerPreview = makeElement('div', {
    class: 'ops-preview',
    testid: 'admin-banner-preview',
  });
  private readonly maintenanceLine = makeElement('p', { testid: 'admin-maintenance-preview' });
  private readonly diff = makeElement('div', { class: 'adm-stack', testid: 'admin-config-diff' });
  private readonly edits = makeElement('fieldset', { class: 'adm-writes' });

  constructor(
    private readonly ctx: AdminContext,
    private base: Readonly<GameConfig>,
    private versions: readonly ConfigVersion[],
  ) {
    this.draft = applyPatch(base, {});
    this.build();
  }

  get isDirty(): boolean {
    return this.dirty;
  }

  /** A newer record from the server. */
  adopt(fresh: Readonly<GameConfig>, versions = this.versions): void {
    this.draft = mergeAdopted(this.base, this.draft, fresh);
    this.base = fresh;
    this.versions = versions;
    this.diff.replaceChildren(); // it was against the older one
    this.rebuild();
  }

  private rebuild(): void {
    keepPlace(this.root, () => this.build());
  }

  private build(): void {
    const { draft } = this;
    const changed = () => this.changed();
    this.edits.replaceChildren(
      maintenanceSection(draft.maintenance, this.maintenanceLine, changed),
      bannerSection(draft.banner, this.bannerPreview, (banner) => {
        draft.banner = banner;
        changed();
      }),
      adminSection(
        'Matchmaking',
        explained('Quick match timings; the queue reads them live.'),
        numberFields(draft.matchmaking, changed),
      ),
      adminSection('XP', numberFields(draft.xp, changed)),
      wordsSection(this.words, draft.bannedWords, (words) => {
        draft.bannedWords = words;
        changed();
      }),
      this.bar.el,
    );
    this.root.replaceChildren(
      killSwitchSection(this.base.disabled, (killSwitch) => void this.flip(killSwitch)),
      this.edits,
      versionsSection(this.versions, this.diff, {
        diff: (version) => void this.compare(version),
        restore: (version) => void this.restore(version),
      }),
    );
    this.check();
  }

  private changed(): void {
    this.dirty = true;
    this.check();
  }

  private check(): void {
    const { dirty, draft, saving } = this;
    this.bar.show(checkSettings(draft), dirty, saving);
    this.edits.disabled = saving; // what is typed meanwhile would be lost
    const now = Date.now();
    drawBannerPreview(this.bannerPreview, draft.banner, now);
    this.maintenanceLine.textContent = maintenancePreview(draft.maintenance, now);
  }

  private discard(): void {
    this.draft = applyPatch(this.base, {});
    this.dirty = false;
    this.rebuild();
    this.ctx.refresh(); // what others changed meanwhile had to wait
  }

  // What the server is asked for

  private async save(): Promise<void> {
    const { api } = this.ctx;
    if (this.saving || checkSettings(this.draft).length > 0) return;
    const patch = configPatch(this.base, this.draft);
    if (Object.keys(patch).length === 0) {
      this.dirty = false;
      this.check();
      return;
    }
    await this.send(async () => {
      const fresh = await api.saveConfig(patch, this.bar.note || null);
      this.dirty = false;
      this.bar.note = '';
      this.adopt(fresh);
      return 'Settings saved.';
    });
  }

  private async flip({ key, title, offText }: KillSwitch): Promise<void> {
    if (this.saving) return;
    const off = !this.base.disabled[key];
    const { ok, reason } = await reasonDialog({
      title: `Turn ${off ? 'off' : 'on'} ${title.toLowerCase()}?`,
      body: off ? `${offText} Players see why in the game.` : 'Back to normal for everyone.',
      ok: off ? 'Turn off' : 'Turn on',
      danger: off,
      reasonLabel: 'Note for this version',
      mostCharacters: longest.versionNote,
    });
    if (!ok) return;
    const state = off ? 'off' : 'on';
    await this.send(async () => {
      const patch = { disabled: { [key]: off } };
      this.adopt(await this.ctx.api.saveConfig(patch, reason || `${title}: ${state}`));
      return `${title} is ${state}.`;
    });
  }

  private async restore(version: number): Promise<void> {
    if (this.saving) return;
    const isSure = await confirmDialog({
      title: `Restore v${version}?`,
      body: 'Its settings (kill switches included) become a new version and apply at once.',
      ok: 'Restore',
      danger: true,
    });
    if (!isSure) return;
    await this.send(async () => {
      await this.ctx.api.restoreConfig(version);
      return `Restored v${version}.`;
    });
  }

  /** One change at a time. It gives what to tell once it is done; the versions are then read anew. */
  private async send(change: () => Promise<string>): Promise<void> {
    this.saving = true;
    this.check();
    try {
      adminToast(await change());
      if (!this.dirty) this.ctx.refresh();
    } catch (error) {
      tellFailure(this.ctx, error);
    } finally {
      this.saving = false;
      this.check();
    }
  }

  private async compare(version: number): Promise<void> {
    const isLatest = this.comparisons.ask();
    try {
      const { config } = await this.ctx.api.configVersion(version);
      if (!isLatest()) return;
      this.diff.replaceChildren(
        makeElement('h3', {}, `v${version} → current`),
        diffTable(config, this.base, 'admin-config-diff-table'),
      );
    } catch (error) {
      tellFailure(this.ctx, error);
    }
  }
}
