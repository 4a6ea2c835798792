import type { AdminContext } from '#admin/kit/AdminContext';
import { countryFlagIcon } from '#admin/kit/blocks';
import { Latest } from '#admin/kit/Latest';
import { makeElement } from '#elements/makeElement';
import type { PlayerRow } from '#wire/admin/players';

const restMs = 300;
const shortestQuery = 2;
const playersShown = 8;

/** Finds an account by what the operator knows of it. */
export function playerPicker(
  ctx: AdminContext,
  onPick: (player: PlayerRow) => void,
  testid: string,
  placeholder = 'Find a player (name, email or id)',
): HTMLElement {
  const input = makeElement('input', {
    type: 'search',
    testid,
    placeholder,
    'aria-label': placeholder,
    autocapitalize: 'off',
    spellcheck: 'false',
  });
  const results = makeElement('div', { class: 'flg-results', testid: `${testid}-results` });
  let timer = 0;
  const searches = new Latest();
  let found: { query: string; players: readonly PlayerRow[] } = { query: '', players: [] };

  const show = (query: string, players: readonly PlayerRow[]): void => {
    found = { query, players: players.slice(0, playersShown) };
    results.replaceChildren(...found.players.map(resultOf));
  };
  const resultOf = (player: PlayerRow): HTMLElement => {
    const { country, id, username } = player;
    const result = makeElement(
      'button',
      { type: 'button', class: 'flg-result', testid: `${testid}-result` },
      countryFlagIcon(country),
      makeElement('b', {}, username),
      makeElement('span', { class: 'adm-dim adm-mono' }, id.slice(0, 8)),
    );
    result.addEventListener('click', () => pick(player));
    return result;
  };
  const search = async (): Promise<void> => {
    clearTimeout(timer);
    const isLatest = searches.ask();
    const query = input.value.trim();
    if (query.length < shortestQuery) {
      show(query, []);
      return;
    }
    try {
      const { players } = await ctx.api.players(query, 'newest', 1);
      if (!isLatest()) return;
      show(query, players);
      if (players.length === 0) {
        results.append(makeElement('span', { class: 'adm-dim' }, 'No player matches.'));
      }
    } catch (error) {
      ctx.fail(error);
    }
  };
  const pick = (player: PlayerRow): void => {
    clearTimeout(timer);
    searches.drop();
    input.value = '';
    show('', []);
    onPick(player);
  };

  input.addEventListener('input', () => {
    clearTimeout(timer);
    timer = window.setTimeout(() => void search(), restMs);
  });
  input.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    const [first] = found.players;
    if (first && found.query === input.value.trim()) pick(first);
    else void search(); // what is shown was found for another text
  });
  return makeElement('div', { class: 'flg-picker' }, input, results);
}
