import './numbers.css';
import { adminSection, dataTable, explained, statTile, tiles } from '#admin/kit/blocks';
import { makeElement } from '#elements/makeElement';
import type { AdminMetrics, DayRow, Playtest, Ratio, SourceRow } from '#wire/admin/figures';

export function numbersView({ days, funnel, invites, playtest, retention }: AdminMetrics): HTMLElement[] {
  const sum = (name: Exclude<keyof DayRow, 'date'>): number =>
    days.reduce((total, day) => total + day[name], 0);
  const { created, opened } = invites;
  return [
    adminSection(
      'Totals',
      tiles(
        statTile('Visits', sum('visits'), 'page loads (one per tab)', 'admin-visits'),
        statTile('New users', sum('newUsers'), 'accounts created'),
        statTile('Matches finished', sum('matchesFinished'), `of ${sum('matchesStarted')} started`),
        statTile('Online matches', sum('onlineMatches'), 'ranked and private'),
      ),
    ),
    adminSection(
      'Retention',
      tiles(
        statTile('Day 1', percentText(retention.d1), 'back the day after signing up', 'admin-ret-d1'),
        statTile('Day 7', percentText(retention.d7), 'back a week after signing up'),
        statTile('Day 30', percentText(retention.d30), 'back a month after signing up'),
      ),
    ),
    adminSection(
      'Funnel',
      funnelTable(funnel),
      explained('Visitors are counted per page load; "Signed up" counts accounts created in the window.'),
    ),
    adminSection(
      'Invites',
      tiles(
        statTile('Invites created', created, 'private rooms opened'),
        statTile('Invite links opened', opened, `${ratioText({ num: opened, den: created })} of created`),
      ),
    ),
    ...(playtest ? playtestSections(playtest) : []),
    adminSection('Per day', dailyTable(days)),
  ];
}

export const percentText = (share: number | null): string =>
  share === null ? '–' : `${Math.round(share * 1000) / 10}%`;

export const ratioText = ({ num, den }: Ratio): string => percentText(den > 0 ? num / den : null);

const numeric = (title: string) => ({ title, numeric: true });

function funnelTable(funnel: AdminMetrics['funnel']): HTMLElement {
  const steps = [
    ['Visited', funnel.visit],
    ['Started a match', funnel.matchStarted],
    ['Finished a match', funnel.matchFinished],
    ['Saw sign-up', funnel.signupShown],
    ['Signed up', funnel.signupCompleted],
  ] as const;
  return dataTable(
    'admin-funnel',
    ['Step', ...['Visitors', 'From previous step', 'From visits'].map(numeric)],
    steps.map(([step, num], index) => ({
      id: step,
      cells: [
        step,
        num,
        index > 0 && ratioText({ num, den: steps[index - 1][1] }),
        index > 0 && ratioText({ num, den: funnel.visit }),
      ],
    })),
  );
}

function playtestSections(playtest: Playtest): HTMLElement[] {
  return [
    adminSection(
      'Playtest funnel',
      playtestTable(playtest),
      explained(
        `Without internal and automated traffic (${playtest.excludedSessions} page loads left out). ` +
          'Counts start with the release that sends these events.',
      ),
    ),
    adminSection('Playtest funnel by source', sourcesTable(playtest.bySource ?? [])),
  ];
}

function playtestTable(playtest: Playtest): HTMLElement {
  const { completion, msToFirstFrame } = playtest;
  const rows: readonly (readonly [string, Ratio])[] = [
    ['Page loads that loaded (load_ok / visits)', playtest.loadOk],
    ['Loads that started a match', playtest.matchStarted],
    ['Computer matches completed', completion.computer],
    ['Private matches completed', completion.private],
    ['Guest-queue matches completed', completion.casual],
    ['Ranked matches completed', completion.ranked],
    ['Second match after a completed first', playtest.secondMatch],
    ['Invites opened that reached a finished match', playtest.inviteToMatch],
    ['Quick-match searches matched (matched / joined)', playtest.queueMatched],
    ['Loads that failed (load_failed / visits)', playtest.loadFailed],
  ];
  const table = dataTable(
    'admin-playtest',
    ['Step', ...['Count', 'Of', 'Rate'].map(numeric)],
    rows.map(([step, ratio]) => ({ id: step, cells: [step, ratio.num, ratio.den, ratioText(ratio)] })),
  );
  table
    .querySelector('tbody')
    ?.append(
      makeElement(
        'tr',
        {},
        makeElement('td', {}, 'Time to first frame: median / p90'),
        makeElement('td', { class: 'adm-num', colspan: 3 }, frameTimeText(msToFirstFrame)),
      ),
    );
  return table;
}

export function frameTimeText({ median, p90, samples }: Playtest['msToFirstFrame']): string {
  const seconds = (ms: number | null): string => (ms === null ? '–' : `${(ms / 1000).toFixed(1)} s`);
  return `${seconds(median)} / ${seconds(p90)} (${samples} loads)`;
}

function sourcesTable(sources: readonly SourceRow[]): HTMLElement {
  const share = (ratio: Ratio): string => `${ratioText(ratio)} (${ratio.num}/${ratio.den})`;
  return dataTable(
    'admin-sources',
    [
      'Source',
      'Campaign',
      ...['Visits', 'Loaded', 'Started a match', 'Second match', 'Load failed'].map(numeric),
    ],
    sources.map((source, index) => ({
      id: String(index),
      cells: [
        source.utm ?? '(none)',
        source.utmCampaign ?? '(none)',
        source.visits,
        share(source.loadOk),
        share(source.matchStarted),
        share(source.secondMatch),
        share(source.loadFailed),
      ],
    })),
  );
}

function dailyTable(days: readonly DayRow[]): HTMLElement {
  return dataTable(
    'admin-daily',
    [
      'Day (UTC)',
      ...['Visits', 'Active users', 'New users', 'Matches started', 'Matches finished', 'Online matches'].map(
        numeric,
      ),
    ],
    days.toReversed().map((day) => ({
      id: day.date,
      cells: [
        makeElement('code', { class: 'num-day' }, day.date),
        day.visits,
        day.activeUsers,
        day.newUsers,
        day.matchesStarted,
        day.matchesFinished,
        day.onlineMatches,
      ],
    })),
  );
}
