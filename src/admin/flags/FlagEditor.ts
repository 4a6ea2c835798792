/**
 * The page of one flag.
 *
 * The controls edit a draft, which is saved as a new version. Kill switch, archive, overrides and restoring act on the
 * saved flag at once; the page is then built anew from the server's answer.
 */

import type { AdminContext } from '#admin/kit/AdminContext';
import { actionButton, adminSection, explained, statusBadge, switchControl } from '#admin/kit/blocks';
import { confirmDialog, reasonDialog } from '#admin/kit/dialogs';
import { keepPlace } from '#admin/kit/keepPlace';
import { SaveBar } from '#admin/kit/SaveBar';
import { tellFailure } from '#admin/kit/tellFailure';
import { formatDateTime } from '#admin/kit/times';
import { adminToast } from '#admin/kit/toasts';
import { makeElement } from '#elements/makeElement';
import { ApiError } from '#net/ApiError';
import { longest } from '#wire/admin/formLimits';
import {
  checkFlagBody,
  type FlagBody,
  type FlagDefinition,
  type FlagDetail,
  type FlagTrace,
  flagBody,
} from '#wire/flagModel';
import { flagRegistry, isFlagKey } from '#wire/flagRegistry';
import { type RulesList, rulesList } from './editors/rulesList';
import type { FlagsApi } from './FlagsApi';
import { evaluationLegend, flagStatus, flagValueText, gameBadge, statusLevels } from './flagTexts';
import { aboutSection, defaultSection, rolloutSection, saltSection } from './sections/bodySections';
import { evaluateSection } from './sections/evaluateSection';
import { flagVersions } from './sections/flagVersions';
import { overridesSection } from './sections/overridesSection';

export class FlagEditor {
  readonly root = makeElement('div', { class: 'flg-editor', testid: 'admin-flag-editor' });
  private draft: FlagBody;
  private dirty = false;
  private saving = false;
  private trace: FlagTrace['trace'] | null = null; // of the last evaluation
  private rules: RulesList | null = null;

  private readonly edits = makeElement('fieldset', { class: 'adm-writes' });
  private readonly bar = new SaveBar('admin-flag', {
    discard: () => this.discard(),
    save: () => void this.save(),
  });

  constructor(
    private readonly ctx: AdminContext,
    private readonly api: FlagsApi,
    private readonly detail: FlagDetail,
    private readonly reload: () => Promise<void>,
    before: FlagEditor | null, // the page that this one takes the place of
  ) {
    this.draft = this.savedBody();
    if (before?.isDirty && before.key === this.key && before.version === this.version) {
      this.draft = before.draft; // an override, say, was changed meanwhile: what was typed still fits
      this.dirty = true;
      this.bar.note = before.bar.note;
    }
    this.build();
  }

  get key(): string {
    return this.detail.flag.key;
  }

  get version(): number {
    return this.detail.flag.version;
  }

  get isDirty(): boolean {
    return this.dirty;
  }

  private savedBody(): FlagBody {
    return structuredClone(flagBody(this.detail.flag));
  }

  // The page

  private build(): void {
    const { api, ctx, detail } = this;
    const { flag } = detail;
    const attempt = (change: () => Promise<string>) => this.attempt(change);
    const isArchived = flag.archivedAt !== null;
    this.buildEdits();
    this.root.replaceChildren(
      makeElement('a', { href: '#flags', testid: 'admin-flag-back' }, '← All flags'),
      this.head(),
      this.edits,
      overridesSection(ctx, api, detail, attempt),
      evaluateSection(ctx, api, flag, ({ trace }) => {
        this.trace = trace;
        this.rules?.redraw(); // moves the mark to the rule that decided
      }),
      flagVersions(ctx, api, detail, attempt),
      adminSection('How a value is chosen', evaluationLegend()),
      adminSection(
        'Archive',
        explained('Archived flags stop serving; the game uses its fallback.'),
        makeElement(
          'div',
          { class: 'adm-row' },
          isArchived
            ? actionButton('Unarchive', 'admin-flag-unarchive', () => void this.unarchive())
            : actionButton('Archive', 'admin-flag-archive', () => void this.archive(), 'danger'),
        ),
      ),
    );
  }

  private head(): HTMLElement {
    const { flag } = this.detail;
    const { archivedAt, enabled, key, kind, serverOnly, version } = flag;
    const known = isFlagKey(key) ? flagRegistry[key] : null;
    const status = flagStatus(flag, Date.now());
    return makeElement(
      'header',
      { class: 'adm-stack' },
      makeElement(
        'div',
        { class: 'adm-row flg-head' },
        makeElement('h2', { class: 'adm-mono', testid: 'admin-flag-key' }, key),
        statusBadge(kind),
        statusBadge(`v${version}`),
        statusBadge(status, status === 'archived' ? 'warn' : statusLevels[status]),
        gameBadge(key),
        serverOnly && statusBadge('server only', 'warn'),
        makeElement(
          'div',
          { class: 'adm-row flg-kill' },
          enabled ? 'On' : 'Off',
          switchControl({
            on: enabled,
            label: 'Flag on (kill switch)',
            testid: 'admin-flag-kill',
            disabled: archivedAt !== null,
            onClick: () => void this.toggleKill(),
          }),
        ),
      ),
      known && explained(`Game reads it: ${known.description} Fallback ${flagValueText(known.fallback)}.`),
      archivedAt !== null &&
        makeElement(
          'p',
          { class: 'flg-warning' },
          `Archived ${formatDateTime(archivedAt)}: everyone gets the default; the game falls back.`,
        ),
    );
  }

  private buildEdits(): void {
    const { ctx, draft } = this;
    const changed = () => this.changed();
    this.rules = rulesList(ctx, draft.kind, draft.rules, {
      changed,
      winning: () => (this.trace?.reason === 'rule' ? (this.trace.ruleId ?? null) : null),
    });
    this.edits.replaceChildren(
      aboutSection(draft, changed),
      defaultSection(draft, changed),
      adminSection('Rules (first match wins)', this.rules.el),
      rolloutSection(draft, changed),
      saltSection(draft, this.detail.flag.salt, changed),
      this.bar.el,
    );
    this.check();
  }

  private changed(): void {
    this.dirty = true;
    this.check();
  }

  private check(): void {
    const { dirty, draft, saving } = this;
    this.bar.show(checkFlagBody(draft), dirty, saving);
    this.edits.disabled = saving; // what is typed meanwhile would be lost
  }

  private discard(): void {
    this.draft = this.savedBody();
    this.dirty = false;
    keepPlace(this.edits, () => this.buildEdits());
  }

  // What the server is asked for

  private async save(): Promise<void> {
    if (checkFlagBody(this.draft).length > 0) return;
    await this.store(
      this.draft,
      this.bar.note,
      ({ key, version }) => `Saved ${key} v${version}.`,
      'Someone saved this flag meanwhile: reloaded the newest version. Your edits were not saved.',
    );
  }

  /** Of the saved flag: the draft isn't asked. */
  private async toggleKill(): Promise<void> {
    const { key, enabled } = this.detail.flag;
    const { ok, reason } = await reasonDialog({
      title: `Turn ${key} ${enabled ? 'off' : 'on'}?`,
      body: enabled
        ? 'Everyone gets the default at the next refresh (about a minute). Rules, rollout and overrides stay as they are.'
        : 'Rules, rollout and overrides apply again.',
      ok: enabled ? 'Turn off' : 'Turn on',
      danger: enabled,
      reasonLabel: 'Note for this version',
      mostCharacters: longest.versionNote,
    });
    if (!ok) return;
    await this.store(
      { ...this.savedBody(), enabled: !enabled },
      reason || `Kill switch: ${enabled ? 'off' : 'on'}`,
      (flag) => `${key} is ${flag.enabled ? 'on' : 'off'}.`,
      'Someone saved this flag meanwhile: reloaded.',
    );
  }

  /** Makes a new version, unless somebody else has made one since this page was loaded. */
  private async store(
    body: Readonly<FlagBody>,
    note: string,
    success: (flag: FlagDefinition) => string,
    conflict: string,
  ): Promise<void> {
    if (this.saving) return;
    this.saving = true;
    this.check();
    try {
      adminToast(success(await this.api.update(this.key, body, note, this.version)));
      await this.startAnew();
    } catch (error) {
      if (error instanceof ApiError && error.status === 409) {
        adminToast(conflict, 'bad');
        await this.startAnew();
      } else tellFailure(this.ctx, error);
    }
    this.saving = false;
    this.check();
  }

  private async startAnew(): Promise<void> {
    this.dirty = false;
    this.bar.note = '';
    await this.reload();
  }

  private async archive(): Promise<void> {
    const { key } = this;
    const { ok, reason } = await reasonDialog({
      title: `Archive ${key}?`,
      body: 'It stops serving: everyone gets the default, and the game its fallback. You can unarchive it later.',
      ok: 'Archive',
      danger: true,
      confirmText: key,
    });
    if (!ok) return;
    await this.attempt(async () => {
      await this.api.archive(key, reason);
      return `${key} archived.`;
    });
  }

  private async unarchive(): Promise<void> {
    const { key } = this;
    const isSure = await confirmDialog({
      title: `Unarchive ${key}?`,
      body: 'It serves again as configured.',
      ok: 'Unarchive',
    });
    if (!isSure) return;
    await this.attempt(async () => {
      await this.api.unarchive(key);
      return `${key} unarchived.`;
    });
  }

  private async attempt(change: () => Promise<string>): Promise<boolean> {
    try {
      adminToast(await change());
    } catch (error) {
      tellFailure(this.ctx, error);
      return false;
    }
    await this.reload();
    return true;
  }
}
