/**
 * The search as the player watches it.
 *
 * The server tells how it goes every few seconds. The elements stay and only their words change, so no button moves
 * under a finger or loses the focus.
 */

import type { MatchKind } from '#core/match/matchRules';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { mainButton } from '#elements/panelScreen';
import { track } from '#net/usageEvents';
import type { QueueStatus } from './lobbyState';
import type { OnlineScreens } from './OnlineScreens';
import { estimateOf, formatClock, guestOffer, playersOnline } from './searchTexts';
import { openCourt } from './seat';

const clockSlackMs = 1000; // the clock doesn't jump for less
const calling = 'Calling an opponent to the table…'; // who is in another window

interface Figure {
  readonly element: HTMLElement;
  readonly value: HTMLElement;
  readonly note: HTMLElement;
}

export class SearchBody {
  readonly element: HTMLElement;
  private readonly isGuest: boolean;
  private readonly call = makeElement('span');
  private readonly clock = figure('Searching for', 'search-timer');
  private readonly players: Figure;
  private readonly estimate = figure('Estimated wait', 'search-estimate');
  private readonly widened = makeElement(
    'p',
    { class: 'muted', testid: 'search-widened' },
    'Nobody close to your level yet, so the search now includes every rating and region.',
  );
  private readonly offerText: HTMLElement;
  private readonly offer: HTMLElement;
  private readonly signIn: HTMLElement;
  private status: QueueStatus | null = null;
  private since = performance.now(); // monotonic ms, when the search began

  constructor(
    private readonly online: OnlineScreens,
    kind: MatchKind,
    status: QueueStatus | null,
  ) {
    this.isGuest = kind === 'guest';
    this.players = this.isGuest
      ? figure('Guests searching', 'search-guests')
      : figure('Players online', 'search-online');
    this.offerText = makeElement('p', this.isGuest ? { testid: 'guest-offer-text' } : {});
    this.signIn = makeButton('Sign in', () => online.leaveToSignIn(), 'btn btn-small', 'offer-signin');
    this.offer = makeElement(
      'div',
      { class: 'search-offer', testid: 'search-offer' },
      this.offerText,
      makeElement('div', { class: 'offer-ways' }, ...this.offers(), this.signIn),
    );
    this.element = makeElement(
      'div',
      { class: 'search' },
      openCourt(this.call),
      makeElement(
        'div',
        { class: 'search-stats' },
        this.clock.element,
        this.players.element,
        this.estimate.element,
      ),
      this.isGuest &&
        makeElement(
          'p',
          { class: 'muted', testid: 'guest-note' },
          'Playing as a guest: unranked, nothing saved.',
        ),
      this.widened,
      this.offer,
    );
    this.update(status);
  }

  update(status: QueueStatus | null): void {
    const since = status ? status.at - status.waitedMs : performance.now();
    if (!status || !this.status || Math.abs(since - this.since) > clockSlackMs) this.since = since;
    this.status = status;
    if (this.isGuest) this.tellGuest(status);
    else this.tellRanked(status);
    this.offer.hidden = !status?.offerComputer;
    this.tick();
  }

  tick(): void {
    const { clock, estimate, status, waitedMs } = this;
    const { value, note } = estimateOf(status, waitedMs);
    write(clock.value, formatClock(waitedMs));
    write(estimate.value, value);
    write(estimate.note, note);
  }

  private tellGuest(status: QueueStatus | null): void {
    const signedIn = status?.signedInSearching ?? 0;
    write(this.call, status?.calling ? calling : 'Looking for another guest…');
    const others = Math.max(0, (status?.searching ?? 0) - 1);
    write(this.players.value, String(others));
    this.players.element.hidden = others === 0; // as the offer says
    write(this.offerText, guestOffer(signedIn));
    this.signIn.hidden = signedIn === 0;
    this.widened.hidden = true;
  }

  private tellRanked(status: QueueStatus | null): void {
    const players = playersOnline(status);
    const isOpen = status?.open === true;
    const search = isOpen ? 'Searching all players now…' : 'Looking for an opponent near your level…';
    write(this.call, status?.calling ? calling : search);
    write(this.players.value, players ?? '');
    write(this.offerText, 'Still nobody free. Play the computer instead? Starting a game ends the search.');
    this.players.element.hidden = players === null;
    this.signIn.hidden = true;
    this.widened.hidden = !isOpen;
  }

  private get waitedMs(): number {
    return Math.max(0, performance.now() - this.since);
  }

  private offers(): readonly HTMLElement[] {
    const { host } = this.online;
    const take = (choice: string, open: () => void) => (): void => {
      host.actions.leaveSearch();
      const waitS = Math.round(this.waitedMs / 1000);
      track('ai_offer_taken', { kind: this.isGuest ? 'guest' : 'ranked', choice, waitS });
      open();
    };
    return [
      mainButton(
        'Quick Match',
        take('quick', () => host.quick()),
        'offer-quick',
      ),
      makeButton(
        'World Tour',
        take('tour', () => host.tour()),
        'btn',
        'offer-tour',
      ),
      makeButton(
        'Practice',
        take('practice', () => host.practice()),
        'btn',
        'offer-practice',
      ),
    ];
  }
}

function figure(label: string, testId: string): Figure {
  const value = makeElement('strong', { class: 'search-value', testid: testId });
  const note = makeElement('span', { class: 'search-sub' });
  const element = makeElement(
    'div',
    { class: 'search-stat' },
    makeElement('span', { class: 'search-label' }, label),
    value,
    note,
  );
  return { element, value, note };
}

/** Leaves words alone that are right already, for who listens to them or selects them. */
function write(element: HTMLElement, text: string): void {
  if (element.textContent !== text) element.textContent = text;
}
