import './timeline.css';
import { PagedList } from '#admin/kit/PagedList';
import { routeHash } from '#admin/kit/routes';
import { tellFailure } from '#admin/kit/tellFailure';
import { formatDateTime } from '#admin/kit/times';
import { DossierCard } from '#admin/players/DossierCard';
import type { IconName } from '#elements/iconShapes';
import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import { type TimelineItem, type TimelineKind, timelineKinds } from '#wire/admin/players';

const icons: Readonly<Record<TimelineKind, IconName>> = {
  match: 'pingPong',
  ledger: 'lightning',
  tour: 'globeHemisphereWest',
  message: 'chat',
  ban: 'lockSimple',
  audit: 'gearSix',
  note: 'tag',
  mail: 'envelope',
  session: 'userCircle',
};

const testid = 'admin-timeline';

export class TimelineCard extends DossierCard {
  private readonly hidden = new Set<TimelineKind>();
  private readonly list = new PagedList<TimelineItem>(
    ({ api }, cursor) => api.timeline(this.env.player().id, cursor),
    tellFailure,
  );

  protected override async fetch(): Promise<void> {
    await this.list.load(this.env.ctx());
  }

  protected body(): readonly Child[] {
    const { items } = this.list;
    if (!items) return [this.loadingLine()];
    const shown = items.filter(({ kind }) => !this.hidden.has(kind));
    return [
      makeElement('div', { class: 'adm-row' }, ...timelineKinds.map((kind) => this.chip(kind))),
      shown.length > 0
        ? makeElement('ol', { class: 'adm-tl', testid }, ...shown.map(timelineRow))
        : makeElement('p', { class: 'adm-dim', testid: `${testid}-none` }, 'Nothing here.'),
      this.list.pager({ ...this.env.ctx(), repaint: () => this.paint() }, testid, ''),
    ];
  }

  private chip(kind: TimelineKind): HTMLElement {
    const isShown = !this.hidden.has(kind);
    const toggle = (): void => {
      if (isShown) this.hidden.add(kind);
      else this.hidden.delete(kind);
      this.paint();
    };
    const look = isShown ? 'adm-chip' : 'adm-chip adm-tl-off';
    const label = makeElement('span', {}, makeIcon(icons[kind]), ` ${kind}`);
    const chip = makeButton(label, toggle, look, `${testid}-chip-${kind}`);
    chip.setAttribute('aria-pressed', String(isShown));
    return chip;
  }
}

function timelineRow({ kind, title, at, detail, ref }: TimelineItem): HTMLElement {
  return makeElement(
    'li',
    { class: `adm-tl-${kind}`, testid: `${testid}-item` },
    makeElement('span', { class: 'adm-tl-icon' }, kind in icons ? makeIcon(icons[kind]) : '•'),
    makeElement(
      'div',
      {},
      makeElement('b', {}, title),
      ` · ${formatDateTime(at)}`,
      detail && makeElement('p', { class: 'adm-dim adm-text' }, detail),
    ),
    ref?.type === 'match' &&
      makeElement('a', { href: routeHash({ tab: 'matches', id: ref.id }) }, 'Open match'),
  );
}
