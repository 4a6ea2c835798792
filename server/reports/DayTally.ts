/**
 * What pages told in a day, as numbers that add up over days.
 *
 * Steps are counted by page load, so each page's events are gathered first. Those of the team and of programs are left
 * out of the playtest figures.
 */

import type { Ratio } from '#wire/admin/figures';
import { recordOf } from '#wire/readFields';
import type { UsageEvent } from './Reports';

export const frameStepMs = 50;
const longestFrameMs = 60_000;
const mostSources = 200; // anybody can make some up

type Opponent = 'computer' | 'private' | 'casual' | 'ranked';

interface Page {
  source: string | null; // JSON: utm, utmCampaign; null without a visit
  isLeftOut: boolean;
  loadOk: boolean;
  loadFailed: boolean;
  frameStep: number | null;
  signupShown: boolean;
  started: Opponent[];
  finished: number;
  completed: Opponent[];
  firstCompleted: boolean;
  secondStarted: boolean;
}

const stepRatios = () => ({
  loadOk: none(),
  matchStarted: none(),
  secondMatch: none(),
  loadFailed: none(),
});

type SourceFigures = ReturnType<typeof stepRatios> & { visits: number };
export type EventFigures = ReturnType<DayTally['figures']>;

export class DayTally {
  readonly accounts = new Set<string>(); // whose pages told anything
  private readonly pages = new Map<string, Page>();
  private readonly opened = new Map<string, Page>(); // rooms by whose link a page came
  private readonly roomOf = new Map<string, string>(); // by match
  private readonly playedRooms = new Set<string>();
  private readonly counts = { invitesCreated: 0, unnamedInvites: 0, searches: 0, paired: 0 };

  add({ sid, accountId, name, props: text }: Pick<UsageEvent, 'sid' | 'accountId' | 'name' | 'props'>): void {
    if (name === 'search_joined') this.counts.searches += 1;
    if (name === 'search_paired') this.counts.paired += 1;
    if (name === 'search_joined' || name === 'search_paired') return; // of the server itself
    if (accountId) this.accounts.add(accountId);
    const parsed: unknown = JSON.parse(text);
    const props = recordOf(parsed);
    const page = this.pageOf(sid);
    if (props.internal === true || props.automated === true) page.isLeftOut = true;

    if (name === 'visit') page.source = JSON.stringify([textOf(props.utm), textOf(props.utmCampaign)]);
    else if (name === 'load_ok') {
      page.loadOk = true;
      page.frameStep = frameStepOf(props.msToFirstFrame);
    } else if (name === 'load_failed') page.loadFailed = true;
    else if (name === 'signup_shown') page.signupShown = true;
    else if (name === 'invite_created') this.counts.invitesCreated += 1;
    else if (name === 'invite_opened') {
      if (typeof props.roomRef === 'string') this.opened.set(props.roomRef, page);
      else this.counts.unnamedInvites += 1; // opened on a page that can't hash the code
    } else if (props.mode === 'practice' || props.mode === 'spinlab')
      return; // neither has an end
    else if (name === 'match_started') this.start(page, props);
    else if (name === 'match_finished') this.finish(page, props);
  }

  private start(page: Page, props: Readonly<Record<string, unknown>>): void {
    page.started.push(opponentOf(props));
    if (props.matchIndex === 2) page.secondStarted = true;
    if (typeof props.matchId === 'string' && typeof props.roomRef === 'string') {
      this.roomOf.set(props.matchId, props.roomRef);
    }
  }

  private finish(page: Page, props: Readonly<Record<string, unknown>>): void {
    page.finished += 1;
    const room = typeof props.matchId === 'string' ? this.roomOf.get(props.matchId) : undefined;
    if (room) this.playedRooms.add(room);
    if (props.outcome !== 'completed') return;
    page.completed.push(opponentOf(props));
    if (props.matchIndex === 1) page.firstCompleted = true;
  }

  private pageOf(sid: string): Page {
    const known = this.pages.get(sid);
    if (known) return known;
    const page: Page = {
      source: null,
      isLeftOut: false,
      loadOk: false,
      loadFailed: false,
      frameStep: null,
      signupShown: false,
      started: [],
      finished: 0,
      completed: [],
      firstCompleted: false,
      secondStarted: false,
    };
    this.pages.set(sid, page);
    return page;
  }

  figures() {
    const pages = [...this.pages.values()];
    const countOf = (test: (page: Page) => boolean) => pages.filter(test).length;
    const { invitesCreated, unnamedInvites, searches, paired } = this.counts;
    return {
      visits: countOf((page) => page.source !== null),
      activeUsers: this.accounts.size,
      matchesStarted: pages.reduce((sum, page) => sum + page.started.length, 0),
      matchesFinished: pages.reduce((sum, page) => sum + page.finished, 0),
      funnel: {
        matchStarted: countOf((page) => page.started.length > 0),
        matchFinished: countOf((page) => page.finished > 0),
        signupShown: countOf((page) => page.signupShown),
      },
      invites: { created: invitesCreated, opened: this.opened.size + unnamedInvites },
      playtest: this.playtest(pages),
      queueMatched: { num: paired, den: searches },
    };
  }

  private playtest(pages: readonly Page[]) {
    const steps = stepRatios();
    const completion = { computer: none(), private: none(), casual: none(), ranked: none() };
    const frames: Record<string, number> = {}; // by step of `frameStepMs`
    const sources = new Map<string, SourceFigures>();
    for (const page of pages) {
      if (page.isLeftOut) continue;
      countSteps(steps, page);
      for (const opponent of page.started) completion[opponent].den += 1;
      for (const opponent of page.completed) completion[opponent].num += 1;
      if (page.frameStep !== null) frames[page.frameStep] = (frames[page.frameStep] ?? 0) + 1;
      if (page.source === null) continue;
      const source = sources.get(page.source) ?? { ...stepRatios(), visits: 0 };
      sources.set(page.source, source);
      source.visits += 1;
      countSteps(source, page);
    }
    const opened = [...this.opened].filter(([, page]) => !page.isLeftOut);
    const largest = [...sources].toSorted(([, a], [, b]) => b.visits - a.visits).slice(0, mostSources);
    return {
      ...steps,
      completion,
      inviteToMatch: {
        num: opened.filter(([room]) => this.playedRooms.has(room)).length,
        den: opened.length,
      },
      frames,
      leftOut: pages.filter((page) => page.isLeftOut).length,
      sources: Object.fromEntries(largest),
    };
  }
}

/** A later step counts for pages that took the one before: those that were open at midnight did so the day before. */
function countSteps(steps: ReturnType<typeof stepRatios>, page: Page): void {
  const count = (ratio: Ratio, isAsked: boolean, isReached: boolean) => {
    if (!isAsked) return;
    ratio.den += 1;
    if (isReached) ratio.num += 1;
  };
  count(steps.loadOk, page.source !== null, page.loadOk);
  count(steps.loadFailed, page.source !== null, page.loadFailed);
  count(steps.matchStarted, page.loadOk, page.started.length > 0);
  count(steps.secondMatch, page.firstCompleted, page.secondStarted);
}

function none(): Ratio {
  return { num: 0, den: 0 };
}

const textOf = (value: unknown): string | null => (typeof value === 'string' && value ? value : null);

function frameStepOf(ms: unknown): number | null {
  return typeof ms === 'number' && ms >= 0 && ms <= longestFrameMs ? Math.floor(ms / frameStepMs) : null;
}

function opponentOf({ mode, kind }: Readonly<Record<string, unknown>>): Opponent {
  if (mode !== 'online') return 'computer';
  if (kind === 'guest') return 'casual';
  return kind === 'ranked' ? 'ranked' : 'private';
}
