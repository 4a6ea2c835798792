import './progress.css';
import { opFor } from '#admin/api/RetryingOperation';
import { smallButton } from '#admin/kit/blocks';
import { reasonDialog } from '#admin/kit/dialogs';
import { parseNumber } from '#admin/kit/formats';
import { type Draft, draftInput, draftSelect, emptying, sendButton, sendingForm } from '#admin/kit/formParts';
import { DossierCard } from '#admin/players/DossierCard';
import { stageId, type TourRound, tourCities, tourRegions, tourRounds } from '#core/tour/tourProgression';
import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { progressLimits } from '#wire/admin/formLimits';
import type { AdminPlayer, TourAnswer } from '#wire/admin/players';

const progressFields = [
  { id: 'xp', label: 'XP', member: 'xp' },
  { id: 'rating', label: 'Rating', member: 'rating' },
  { id: 'streak', label: 'Win streak', member: 'winStreak' },
] as const;

const roundLabels: Readonly<Record<TourRound, string>> = { r1: '1', r2: '2', r3: '3', boss: 'Boss' };

export class ProgressCard extends DossierCard {
  private readonly field: Draft = { text: 'xp' };
  private readonly value: Draft = { text: '' };
  private tour: TourAnswer | null = null; // until it is fetched

  protected override async fetch(): Promise<void> {
    this.tour = await this.env.ctx().api.tour(this.env.player().id);
  }

  protected body(player: AdminPlayer): readonly Child[] {
    const { xp, level, rating, winStreak } = player;
    const fact = (testid: string, label: string, value: number, rest = '') =>
      makeElement('span', { testid }, `${label} `, makeElement('b', {}, value), rest);
    return [
      makeElement(
        'div',
        { class: 'adm-row prg-facts' },
        fact('admin-progress-xp', 'XP', xp, ` (level ${level})`),
        fact('admin-progress-rating', 'Rating', rating),
        fact('admin-progress-streak', 'Win streak', winStreak),
      ),
      this.guard(),
      this.editor(player),
      this.tourMap(player),
    ];
  }

  private editor(player: AdminPlayer): HTMLElement {
    const field = progressFields.find(({ id }) => id === this.field.text) ?? progressFields[0];
    const { lowest, highest } = progressLimits[field.id];
    const select = draftSelect(
      { testid: 'admin-progress-field', 'aria-label': 'What to set' },
      progressFields.map(({ id, label }) => [id, label] as const),
      this.field,
    );
    select.addEventListener('change', () => {
      this.value.text = '';
      this.paint();
    });
    const input = draftInput(
      {
        type: 'number',
        min: lowest,
        max: highest,
        placeholder: String(player[field.member]),
        'aria-label': field.label,
        testid: 'admin-progress-value',
      },
      this.value,
    );
    const form = sendingForm(
      () => {
        const value = Math.round(parseNumber(this.value.text) ?? Number.NaN);
        if (value >= lowest && value <= highest) void this.set(player, field, value);
        else input.focus();
      },
      makeElement(
        'div',
        { class: 'adm-row' },
        makeElement('span', {}, 'Set'),
        select,
        input,
        sendButton('Set', 'admin-progress-set'),
      ),
    );
    form.noValidate = true;
    return this.writes(form);
  }

  private async set(
    player: AdminPlayer,
    { id: field, label, member }: (typeof progressFields)[number],
    value: number,
  ): Promise<void> {
    const { id, username } = player;
    const { ok, reason } = await reasonDialog({
      title: `Set ${label.toLowerCase()}`,
      body: `${username}: ${label} ${player[member]} → ${value}.`,
      ok: 'Set',
      reasonRequired: true,
    });
    if (!ok) return;
    await this.runOp(
      opFor(`progress:${id}`),
      { field, value },
      reason,
      (opId, why) => this.env.ctx().api.setProgress(id, field, value, why, opId),
      `${label} set to ${value}.`,
      { onDone: emptying(this.value) },
    );
  }

  // The World Tour

  private tourMap(player: AdminPlayer): HTMLElement {
    const { tour } = this;
    const title = makeElement('h4', {}, 'World Tour');
    if (!tour) {
      return makeElement('div', { class: 'adm-block', testid: 'admin-tour' }, title, this.loadingLine());
    }
    const resetAll = smallButton(
      'Reset all',
      'admin-tour-reset-all',
      () => void this.resetTour(player, null),
    );
    resetAll.classList.add('adm-btn-danger');
    return makeElement(
      'div',
      { class: 'adm-block', testid: 'admin-tour' },
      makeElement(
        'div',
        { class: 'adm-row' },
        title,
        makeElement(
          'span',
          { class: 'adm-dim', testid: 'admin-tour-total' },
          `${tour.stars} ★ · ${tour.bosses} bosses`,
        ),
        Object.keys(tour.results).length > 0 && this.writes(resetAll),
      ),
      makeElement(
        'div',
        { class: 'prg-tour' },
        ...tourRegions.map((region) =>
          makeElement(
            'div',
            { class: 'prg-region' },
            makeElement('h5', {}, titleCase(region)),
            ...tourCities
              .filter((city) => city.region === region)
              .map(({ id }) =>
                makeElement(
                  'div',
                  { class: 'prg-city' },
                  makeElement('span', {}, titleCase(id)),
                  ...tourRounds.map((round) => this.tourCell(player, tour, id, round)),
                ),
              ),
          ),
        ),
      ),
    );
  }

  private tourCell(player: AdminPlayer, tour: TourAnswer, city: string, round: TourRound): HTMLElement {
    const stage = stageId(city, round);
    const result = tour.results[stage];
    const canEdit = this.env.canEdit();
    const stars = result?.best ? '★'.repeat(Math.min(3, result.best)) : '·';
    const cell = makeButton(
      makeElement('span', {}, roundLabels[round], ' ', makeElement('span', { class: 'prg-stars' }, stars)),
      () => void this.resetTour(player, stage),
      ['prg-cell', result && 'played', round === 'boss' && 'boss'].filter(Boolean).join(' '),
      'admin-tour-cell',
    );
    cell.dataset.opponent = stage;
    cell.dataset.row = stage;
    cell.title = `${stage}: ${resultText(result)}${result && canEdit ? ' (click to reset)' : ''}`;
    cell.disabled = !result || !canEdit || this.busy;
    return cell;
  }

  /** Of one opponent, or of all. */
  private async resetTour({ id, username }: AdminPlayer, stage: string | null): Promise<void> {
    const { ok, reason } = await reasonDialog({
      title: stage ? 'Reset one opponent' : 'Reset the World Tour',
      body: `Cannot be undone: ${
        stage ? `${username}'s result against ${stage} goes.` : `every World Tour result of ${username} goes.`
      } Boss bounties already paid are not paid again.`,
      ok: 'Reset',
      danger: true,
      reasonRequired: true,
      ...(!stage && { confirmText: username }),
    });
    if (!ok) return;
    await this.runOp(
      opFor(`tour:${id}`),
      { opponentId: stage },
      reason,
      (opId, why) => this.env.ctx().api.resetTour(id, stage, why, opId),
      ({ bountiesKept }) => resetText(bountiesKept),
    );
  }
}

const titleCase = (id: string): string =>
  id
    .split('-')
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' ');

const resultText = (result: TourAnswer['results'][string] | undefined): string =>
  result ? `best ${result.best} ★, ${result.wins} win${result.wins === 1 ? '' : 's'}` : 'not played';

function resetText(bountiesKept: number | undefined): string {
  if (!bountiesKept) return 'Tour reset.';
  const kept = bountiesKept === 1 ? '1 paid bounty stays' : `${bountiesKept} paid bounties stay`;
  return `Tour reset; ${kept} paid.`;
}
