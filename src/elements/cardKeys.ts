/**
 * A shelf of cards is one stop of the Tab key, else what follows it would be dozens of presses away. Arrow keys go from
 * card to card, as they lie on the page; Enter takes one.
 */

type Way = (cards: readonly HTMLElement[], at: number) => HTMLElement | undefined;

const ways: Readonly<Record<string, Way>> = {
  ArrowRight: (cards, at) => cards[at + 1],
  ArrowLeft: (cards, at) => cards[at - 1],
  ArrowDown: (cards, at) => cards.slice(at).find((card) => isInColumn(card, cards[at]) && card !== cards[at]),
  ArrowUp: (cards, at) => cards.slice(0, at).findLast((card) => isInColumn(card, cards[at])),
  Home: (cards) => cards[0],
  End: (cards) => cards.at(-1),
};

/** One of them may be as wide as the shelf. */
const isInColumn = (card: HTMLElement, of: HTMLElement): boolean =>
  card.offsetTop !== of.offsetTop &&
  card.offsetLeft < of.offsetLeft + of.offsetWidth &&
  of.offsetLeft < card.offsetLeft + card.offsetWidth;

export function cardKeys(shelf: HTMLElement): void {
  const cards = [...shelf.querySelectorAll<HTMLElement>('[aria-pressed]')];
  const stopAt = (stop: HTMLElement | undefined): void => {
    for (const card of cards) card.tabIndex = card === stop ? 0 : -1;
  };
  stopAt(cards.find((card) => card.matches('[aria-pressed="true"]')) ?? cards[0]);
  shelf.addEventListener('focusin', ({ target }) => {
    const card = cards.find((each) => each === target);
    if (card) stopAt(card);
  });
  shelf.addEventListener('keydown', (event) => {
    const at = cards.findIndex((card) => card.matches(':focus'));
    const way = Object.hasOwn(ways, event.key) ? ways[event.key] : null;
    if (at < 0 || !way) return;
    event.preventDefault();
    way(cards, at)?.focus();
  });
}
