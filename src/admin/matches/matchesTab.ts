/** Recorded matches, and one of them opened beside the list. What is asked for outlives a visit elsewhere. */

import './matches.css';
import { opFor } from '#admin/api/RetryingOperation';
import type { AdminContext, AdminTab } from '#admin/kit/AdminContext';
import { dataTable, explained } from '#admin/kit/blocks';
import { type FilterValues, filterBar } from '#admin/kit/filterBar';
import { errorText } from '#admin/kit/formats';
import { Latest } from '#admin/kit/Latest';
import { PagedList } from '#admin/kit/PagedList';
import { isSignedOut } from '#admin/kit/tellFailure';
import { formatDateTime } from '#admin/kit/times';
import { makeElement } from '#elements/makeElement';
import type { MatchDetail, MatchRecord } from '#wire/admin/matches';
import { matchDrawer } from './matchDrawer';
import { matchFilterFields, matchFilters } from './matchFilters';
import { matchMarks, matchPlayer } from './matchParts';
import { modeText, scoreText, signed } from './matchTexts';
import { askToVoid, runVoid } from './voidMatch';

const testid = 'admin-matches';

let values: FilterValues = {};
let openId = ''; // of the match that stands open beside the list
let detail: MatchDetail | null = null;
let detailError = '';
let isVoiding = false;

const details = new Latest();
const list = new PagedList<MatchRecord>(({ api }, cursor) => api.matches(matchFilters(values), cursor));

export const matchesTab: AdminTab = {
  id: 'matches',
  label: 'Matches',
  group: 'Economy',
  role: 'admin',
  async load(ctx) {
    const { id } = ctx.route;
    const isJustOpened = id !== '' && id !== openId && list.items !== null;
    openId = id;
    await Promise.all([!isJustOpened && list.load(ctx), id && loadDetail(ctx, id)]);
  },
  render: (ctx) => [
    filterBar({
      testid: `${testid}-filters`,
      fields: matchFilterFields,
      values,
      onChange(changed) {
        values = changed;
        list.reset();
        if (ctx.route.id) ctx.go({ tab: 'matches', id: '' });
        else ctx.refresh();
      },
    }),
    ...matchesList(ctx),
    ...(ctx.route.id ? [openedMatch(ctx, ctx.route.id)] : []),
  ],
  reset() {
    values = {};
    openId = '';
    list.reset();
    detail = null;
    detailError = '';
    details.drop();
    isVoiding = false;
  },
};

async function loadDetail({ api }: AdminContext, id: string): Promise<void> {
  const isLatest = details.ask();
  if (detail?.match.id !== id) detail = null;
  detailError = '';
  try {
    const answer = await api.match(id);
    if (isLatest()) detail = answer;
  } catch (error) {
    if (!isLatest()) return;
    if (isSignedOut(error)) throw error;
    detailError = errorText(error);
  }
}

function matchesList(ctx: AdminContext): HTMLElement[] {
  const { items } = list;
  if (!items) return ctx.error ? [] : [explained('Loading…')];
  if (items.length === 0) {
    const none = { class: 'adm-dim', testid: `${testid}-empty` };
    return [makeElement('p', none, 'No match matches these filters.')];
  }
  const numeric = true;
  const table = dataTable(
    testid,
    [
      'When',
      'Player A',
      'Player B',
      'Mode',
      { title: 'Score', numeric },
      { title: 'Rating Δ', numeric },
      { title: 'XP', numeric },
      '',
    ],
    items.map((match) => ({
      id: match.id,
      testid: 'admin-match-row',
      className: match.id === ctx.route.id ? 'mat-row selected' : 'mat-row',
      onClick: () => ctx.go({ tab: 'matches', id: match.id }),
      cells: [
        formatDateTime(match.createdAt),
        matchPlayer(match.a, match.winner === 'a'),
        matchPlayer(match.b, match.winner === 'b'),
        modeText(match),
        scoreText(match, '–'),
        `${signed(match.ratingADelta)} / ${signed(match.ratingBDelta)}`,
        `${match.xpA ?? '–'} / ${match.xpB ?? '–'}`,
        makeElement('span', { class: 'mat-marks' }, ...matchMarks(match)),
      ],
    })),
  );
  return [table, list.pager(ctx, testid)];
}

function openedMatch(ctx: AdminContext, id: string): HTMLElement {
  return matchDrawer(ctx, {
    detail: detail?.match.id === id ? detail : null,
    error: detailError,
    isVoiding,
    async onVoid(opened) {
      const change = await askToVoid(ctx, opened);
      if (change) await carryOut(ctx, change);
    },
    onRetry: () => void carryOut(ctx, () => opFor(`void:${id}`).retry()),
  });
}

async function carryOut(ctx: AdminContext, change: () => Promise<unknown>): Promise<void> {
  if (isVoiding) return;
  isVoiding = true;
  ctx.repaint();
  const isVoided = await runVoid(ctx, change);
  isVoiding = false;
  if (isVoided) ctx.refresh();
  ctx.repaint();
}
