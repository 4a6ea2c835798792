/**
 * Both players and what their match is played with, while it counts down.
 *
 * Nobody answers it and nothing waits for it, so it takes neither the focus nor any press.
 */

import './rollOverlay.css';
import { lookById } from '#core/catalogue/currentCatalogue';
import type { LookItem, SharedLookSlot } from '#core/catalogue/lookTypes';
import { flagElement } from '#elements/countryFlags';
import { levelText, levelTextNodes } from '#elements/levelText';
import { makeElement } from '#elements/makeElement';
import { ratingRank } from '#elements/ratingRanks';
import { tierLabels } from '#elements/tierLabels';
import type { PlayerSummary } from '#wire/account';
import { showsRating } from './pairing';
import type { RollRow, RollView } from './rollView';

const tickMs = 200;

const slotNames: Readonly<Record<SharedLookSlot, string>> = {
  table: 'Table',
  net: 'Net',
  background: 'Background',
  ball: 'Ball',
  trail: 'Trail',
};

export class RollOverlay {
  private element: HTMLElement | null = null;
  private timer = 0;

  /** Without `lookArt` a look shows its tier and its name alone. */
  constructor(
    private readonly mount: (overlay: HTMLElement) => void,
    private readonly lookArt: ((look: LookItem) => Element) | null = null,
  ) {}

  get isOpen(): boolean {
    return this.element !== null;
  }

  /** Whether it counts down; `end` is wall clock ms and may move. */
  show(view: RollView, end: () => number): boolean {
    this.close();
    if (view.rows.length === 0) return false;
    const count = makeElement('div', { class: 'roll-count', testid: 'roll-count', 'aria-hidden': 'true' });
    const element = makeElement(
      'div',
      { class: 'roll-overlay', role: 'status', testid: 'roll-overlay' },
      makeElement('div', { class: 'roll-panel' }, count, ...this.content(view)),
    );
    this.element = element;
    this.mount(element);
    this.tick(count, end);
    return this.isOpen;
  }

  close(): void {
    clearTimeout(this.timer);
    this.element?.remove();
    this.element = null;
  }

  private tick(count: HTMLElement, end: () => number): void {
    const seconds = Math.ceil((end() - performance.timeOrigin - performance.now()) / 1000);
    if (seconds <= 0) {
      this.close();
      return;
    }
    const text = String(seconds);
    if (count.textContent !== text) count.replaceChildren(makeElement('b', {}, text)); // a new one beats anew
    this.timer = window.setTimeout(() => this.tick(count, end), tickMs);
  }

  private content({ kind, me, opponent, paddles, rows }: RollView): readonly Element[] {
    const isRated = showsRating(kind, opponent);
    return [
      makeElement(
        'div',
        { class: 'roll-top' },
        this.playerCard(me, paddles.mine, isRated && !me.guest, 'you'),
        makeElement('span', { class: 'roll-vs' }, 'vs'),
        this.playerCard(opponent, paddles.theirs, isRated, 'opp'),
      ),
      makeElement('h2', { class: 'roll-title' }, 'This match is played with'),
      makeElement('div', { class: 'roll-rows' }, ...rows.map((row, at) => this.row(row, at, opponent.name))),
    ];
  }

  private playerCard(
    player: PlayerSummary,
    paddle: string,
    isRated: boolean,
    who: 'you' | 'opp',
  ): HTMLElement {
    const { country, name, rating, guest } = player;
    const look = lookById(paddle);
    return makeElement(
      'div',
      { class: `roll-player roll-${who}`, testid: `roll-player-${who}` },
      makeElement('p', { class: 'roll-name' }, flagElement(country), who === 'you' ? 'You' : name),
      makeElement(
        'p',
        { class: 'roll-meta' },
        !guest && makeElement('span', { class: 'roll-level' }, ...levelTextNodes(levelText(player))),
        isRated &&
          makeElement(
            'span',
            { class: 'roll-rating', testid: `roll-rating-${who}` },
            `${rating} ${ratingRank(rating)}`,
          ),
      ),
      look && this.lookCard(look, 'roll-paddle'),
    );
  }

  /** Null when the catalogue lacks one of the looks. */
  private row({ slot, mine, theirs, winner }: RollRow, at: number, opponent: string): HTMLElement | null {
    const own = lookById(mine);
    const others = lookById(theirs);
    if (!own || !others) return null;
    const isOwn = winner === 'self';
    return makeElement(
      'div',
      { class: `roll-row won-${winner}`, testid: `roll-row-${slot}`, style: `--at: ${at}` },
      this.lookCard(own, `roll-mine ${isOwn ? 'win' : 'lose'}`),
      makeElement(
        'div',
        { class: 'roll-mid' },
        makeElement('span', { class: 'roll-slot' }, slotNames[slot]),
        makeElement(
          'span',
          { class: 'roll-winner', testid: `roll-winner-${slot}`, 'data-winner': winner },
          isOwn ? 'Yours' : opponent,
        ),
      ),
      this.lookCard(others, `roll-theirs ${isOwn ? 'lose' : 'win'}`),
    );
  }

  private lookCard(look: LookItem, className: string): HTMLElement {
    return makeElement(
      'div',
      { class: `look-card roll-card tier-${look.tier} ${className}` },
      this.lookArt && makeElement('span', { class: 'look-art' }, this.lookArt(look)),
      makeElement('span', { class: 'look-tier' }, tierLabels[look.tier]),
      makeElement('span', { class: 'look-name' }, look.name),
    );
  }
}
