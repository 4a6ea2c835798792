/** What a match brought, on whichever result screen stands. Each line waits, hidden, until the server has answered. */

import type { EarnSummary } from '#elements/boltsTexts';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import type { XpUpdate } from '#wire/account';
import type { Earning } from '#wire/store';
import { type XpKind, xpGainBar, xpNews } from './xpNews';

const signedOutText = 'You were signed out: sign in for your XP';

export class EarnedLines {
  readonly xp: HTMLElement;
  readonly bolts = makeElement('div', { class: 'bolts-line', testid: 'bolts-line', hidden: '' });
  private readonly xpLine = makeElement('div', { class: 'xp-line', testid: 'xp-line', hidden: '' });
  private headsUp: HTMLElement | null = null;
  private xpShort = false; // the XP line says that the match was too short
  private boltsShort = false; // and so does the Bolts line
  private toldElsewhere = false; // and another line of the screen

  constructor() {
    this.xp = makeElement('div', { class: 'res-xp' }, this.xpLine);
  }

  showXp(award: XpUpdate, kind: XpKind, headsUp: string): void {
    const news = xpNews(award, kind);
    this.xpLine.textContent = news.text;
    this.xpLine.classList.toggle('none', award.gained <= 0);
    this.xpLine.hidden = news.hidden;
    this.xpShort = news.short;
    this.mergeShortLines();

    this.headsUp?.remove();
    this.headsUp = headsUp
      ? makeElement('p', { class: 'xp-heads-up', testid: 'xp-heads-up', role: 'status' }, headsUp)
      : null;
    if (this.headsUp) this.xp.after(this.headsUp);

    this.xp.replaceChildren(this.xpLine);
    if (award.gained <= 0) return;
    const { from, to, label } = xpGainBar(award);
    this.xp.append(
      makeElement(
        'div',
        { class: 'xp-bar' },
        makeElement('div', { class: 'xp-fill', style: `width: ${to}%` }),
        makeElement('div', { class: 'xp-gain', style: `left: ${from}%; width: ${to - from}%` }),
      ),
      makeElement('span', { class: 'xp-label' }, label),
    );
  }

  showBolts(earned: Earning, summary: EarnSummary | null): void {
    if (!summary) return;
    const { main, none, extras } = summary;
    this.bolts.replaceChildren(
      makeIcon('lightningFill', 'ic ic-sm'),
      makeElement('span', { class: none ? 'bl-main none' : 'bl-main' }, main),
      ...extras.map((extra) => makeElement('span', { class: 'bl-bonus', testid: 'bolts-bonus' }, extra)),
    );
    this.bolts.hidden = false;
    this.boltsShort = earned.reason === 'short' && none && extras.length === 0;
    this.mergeShortLines();
  }

  /** The sign-in was ended elsewhere, in another tab say. */
  tellSignedOut(): void {
    this.xpLine.textContent = signedOutText;
    this.xpLine.classList.add('none');
    this.xpLine.hidden = false;
  }

  /** The player has signed in again, in another tab: that one may have brought the match. */
  tellSignedIn(): void {
    if (this.xpLine.textContent === signedOutText) this.xpLine.hidden = true;
  }

  /** Whether another line says that the match was too short. */
  setShortTold(told: boolean): void {
    this.toldElsewhere = told;
    this.mergeShortLines();
  }

  /** That a match was too short is said once, not by every line for itself. */
  private mergeShortLines(): void {
    if (!this.boltsShort) return;
    if (this.toldElsewhere) {
      this.bolts.hidden = true;
    } else if (this.xpShort && !this.xpLine.hidden) {
      this.xpLine.textContent = 'No XP or Bolts: match too short';
      this.bolts.hidden = true;
    }
  }
}
