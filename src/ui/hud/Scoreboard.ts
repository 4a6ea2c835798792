/** Who plays, who serves and how it stands. Side 0 is always the player at this screen. */

import type { Side } from '#core/physics/physicsConfig';
import { drawFlag, newFlagSvg } from '#elements/countryFlags';
import { levelTextNodes } from '#elements/levelText';
import { makeElement } from '#elements/makeElement';
import { shortTag, splitNameTag } from '#view/playTexts';
import { ScoreCell } from './ScoreCell';
import { scoreCall, scoreCallLabels } from './scoreCall';

type Pair<T> = readonly [T, T];

class PlayerPlate {
  readonly root: HTMLElement;
  private readonly flag = newFlagSvg('flag');
  private readonly name = makeElement('div', { class: 'player-name' });
  private readonly level: HTMLElement;
  private readonly rubber: HTMLElement;

  constructor(side: Side) {
    this.level = makeElement('span', { class: 'player-level', testid: `player-level-${side}`, hidden: '' });
    this.rubber = makeElement('span', {
      class: 'player-rubber',
      testid: `player-rubber-${side}`,
      hidden: '',
    });
    this.root = makeElement(
      'div',
      { class: `score-side side-${side}` },
      this.flag,
      makeElement('div', { class: 'sb-who' }, this.name, this.level, this.rubber),
      makeElement('span', { class: 'serve-dot', title: 'Serving' }),
    );
  }

  show(country: string, displayName: string, level: string): void {
    drawFlag(this.flag, country, true);
    const { name, tag } = splitNameTag(displayName);
    this.name.title = displayName;
    this.name.classList.toggle('has-tag', tag !== '');
    if (tag) {
      this.name.replaceChildren(
        makeElement('span', { class: 'pn-name' }, name),
        ' ',
        makeElement('span', { class: 'pn-tag' }, tag),
        makeElement('span', { class: 'pn-tag-short', 'aria-hidden': 'true' }, shortTag(tag)),
      );
    } else {
      this.name.textContent = displayName;
    }
    this.level.hidden = level === '';
    this.level.title = level;
    this.level.replaceChildren(...levelTextNodes(level));
  }

  setRubber(label: string): void {
    this.rubber.hidden = label === '';
    this.rubber.textContent = label;
  }
}

export class Scoreboard {
  readonly board: HTMLElement;
  readonly games = makeElement('div', { class: 'games' });
  readonly call = makeElement('div', { class: 'sb-call', testid: 'score-call', 'aria-live': 'polite' });
  private readonly sides = [new PlayerPlate(0), new PlayerPlate(1)] as const;
  private readonly cells = [new ScoreCell('score-0'), new ScoreCell('score-1')] as const;
  private points: Pair<number> = [0, 0];
  private gameScore: Pair<number> = [0, 0];
  private shownCall = '';

  constructor() {
    const [own, opponent] = this.sides;
    this.board = makeElement(
      'div',
      { class: 'scoreboard', testid: 'scoreboard' },
      own.root,
      makeElement('div', { class: 'cards' }, ...this.cells.map((cell) => cell.root)),
      opponent.root,
    );
  }

  setPlayers(countries: Pair<string>, names: Pair<string>, levels: Pair<string>): void {
    for (const side of [0, 1] as const) this.sides[side].show(countries[side], names[side], levels[side]);
  }

  setRubbers(labels: Pair<string> | null): void {
    for (const side of [0, 1] as const) this.sides[side].setRubber(labels?.[side] ?? '');
  }

  setServer(server: Side | null): void {
    for (const side of [0, 1] as const) this.sides[side].root.classList.toggle('serving', side === server);
  }

  /** Whether the points are others than before. */
  setScore(points: Pair<number>, animate: boolean): boolean {
    const [own, opponent] = points;
    const changed = own !== this.points[0] || opponent !== this.points[1];
    this.cells[0].root.classList.toggle('lead', own > opponent);
    this.cells[1].root.classList.toggle('lead', opponent > own);
    this.cells[0].set(own, animate);
    this.cells[1].set(opponent, animate);
    this.points = [own, opponent];
    this.updateCall();
    return changed;
  }

  setGames(games: Pair<number> | null): void {
    this.games.textContent = games ? `Games ${games[0]}–${games[1]}` : '';
    this.gameScore = games ? [games[0], games[1]] : [0, 0];
    this.updateCall();
  }

  private updateCall(): void {
    const call = scoreCall(this.points, this.gameScore);
    const key = call ? `${call.kind}${call.side}` : '';
    if (key === this.shownCall) return;
    this.shownCall = key;
    this.call.classList.toggle('show', call !== null);
    if (!call) return; // the words stay while they fade
    this.call.textContent = scoreCallLabels[call.kind];
    this.call.dataset.kind = call.kind;
    this.call.dataset.side = String(call.side ?? '');
  }
}
