import type { AdminMetrics, DayRow, SourceRow } from '#wire/admin/figures';
import { frameStepMs } from '../reports/DayTally';
import { addUp, countFinishedDays, type DayFigures, lateMs, readDays } from '../reports/dayFigures';
import { Today } from '../reports/Today';
import { dayMs, utcDay } from '../utcDay';
import type { Desk } from './Desk';

const windows = [7, 30, 90];
const sourcesShown = 50;

/** What players do, by UTC days. */
export function figureRoutes(desk: Desk): void {
  const today = new Today();

  desk.read('/metrics', 'admin', async ({ db, query, now }) => {
    const days = windows.find((each) => String(each) === query.days) ?? 30;
    const until = now - lateMs;
    const first = utcDay(until) - days + 1;
    await countFinishedDays(db, now);
    const finished = await readDays(db, first, now);
    const byDay = new Map(finished.map(({ day, figures }) => [day, figures]));
    const retention = retentionOf([...byDay.values()]);
    byDay.set(utcDay(until), await today.count(db, until));
    const rows = Array.from({ length: days }, (_, index) => rowOf(first + index, byDay.get(first + index)));
    return { days: rows, retention, ...sumsOf([...byDay.values()].reduce(addUp)) } satisfies AdminMetrics;
  });
}

function rowOf(day: number, figures?: DayFigures): DayRow {
  return {
    date: new Date(day * dayMs).toISOString().slice(0, 10),
    visits: figures?.visits ?? 0,
    activeUsers: figures?.activeUsers ?? 0,
    newUsers: figures?.newUsers ?? 0,
    matchesStarted: figures?.matchesStarted ?? 0,
    matchesFinished: figures?.matchesFinished ?? 0,
    onlineMatches: figures ? figures.matches.online + figures.matches.friend : 0,
  };
}

/** Of finished days only: whoever joined yesterday may still come back today. */
function retentionOf(days: readonly DayFigures[]): AdminMetrics['retention'] {
  const shareOf = (after: keyof DayFigures['returned']): number | null => {
    const { num, den } = days.reduce((sum, { returned }) => addUp(sum, returned[after]), { num: 0, den: 0 });
    return den > 0 ? num / den : null;
  };
  return { d1: shareOf('d1'), d7: shareOf('d7'), d30: shareOf('d30') };
}

function sumsOf({ visits, newUsers, funnel, invites, playtest, queueMatched }: DayFigures) {
  const { frames, leftOut, sources, ...ratios } = playtest;
  const bySource = Object.entries(sources)
    .toSorted(([, a], [, b]) => b.visits - a.visits)
    .slice(0, sourcesShown)
    .map(([source, figures]): SourceRow => {
      const [utm, utmCampaign] = JSON.parse(source);
      return { utm, utmCampaign, ...figures };
    });
  return {
    funnel: { visit: visits, ...funnel, signupCompleted: newUsers },
    invites,
    playtest: {
      ...ratios,
      queueMatched,
      msToFirstFrame: {
        median: quantile(frames, 0.5),
        p90: quantile(frames, 0.9),
        samples: samplesIn(frames),
      },
      excludedSessions: leftOut,
      bySource,
    },
  };
}

type Histogram = Readonly<Record<string, number>>;

const samplesIn = (steps: Histogram): number => Object.values(steps).reduce((sum, count) => sum + count, 0);

/** In ms, as exact as the steps are. */
function quantile(steps: Histogram, share: number): number | null {
  let left = samplesIn(steps) * share;
  for (const [step, count] of Object.entries(steps)) {
    left -= count;
    if (left <= 0) return (Number(step) + 0.5) * frameStepMs; // whole numbers are listed in their order
  }
  return null;
}
