import { flagElement } from '#elements/countryFlags';
import { levelText, levelTextNodes } from '#elements/levelText';
import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { backButton, buttonRow, panelScreen } from '#elements/panelScreen';
import { rankBadge, ratingChip, withIcon } from '#elements/widgets';
import type { AccountUser, PlayerSummary, WinsAndLosses } from '#wire/account';
import type { LeaderboardPlayer } from '#wire/leaderboard';
import type { AccountScreens } from './AccountScreens';
import { levelPanel } from './levelPanel';
import { whileStanding } from './whileStanding';

type Me = Readonly<AccountUser>;

/** The player's standing, and everybody else's. */
export function showProfile(accounts: AccountScreens): void {
  const { host } = accounts;
  const me = host.actions.getMe();
  if (!me) {
    accounts.signIn(() => accounts.profile());
    return;
  }
  const friend = makeButton('Play a friend', () => host.friend('', 'profile'), 'btn', 'account-friend');
  const settings = makeButton(
    'Account settings',
    () => host.settingsPage('account', () => accounts.profile()),
    'btn',
    'account-settings',
  );
  const screen = panelScreen(
    'account-menu',
    'Profile',
    nameBar(me.country, me.username, [
      ratingChip(me.stats.rating, 'rating account-rating'),
      rankBadge(me.stats.rating),
    ]),
    recordLine(me),
    levelPanel(accounts, me),
    makeElement('h3', {}, 'Leaderboard'),
    leaderboard(accounts, me.id),
    buttonRow(
      backButton('account-back', () => host.main()),
      withIcon(friend, 'sword'),
      withIcon(settings, 'gearSix'),
    ),
  );
  screen.classList.add('wide', 'profile');
  host.show(screen);
}

export function nameBar(country: string, name: string, more: readonly Child[] = []): HTMLElement {
  return makeElement(
    'div',
    { class: 'account-bar' },
    flagElement(country, 'flag-md'),
    makeElement('span', { class: 'account-name', testid: 'account-name' }, name),
    ...more,
  );
}

const winsText = ({ wins, losses }: WinsAndLosses): string => `${wins}–${losses}`;

function recordLine({ stats }: Me): HTMLElement {
  const part = (label: string, record: WinsAndLosses): HTMLElement =>
    makeElement(
      'span',
      { testid: `record-${label.toLowerCase()}` },
      makeElement('span', { class: 'record-label' }, label),
      ' ',
      makeElement('b', {}, winsText(record)),
    );
  return makeElement(
    'p',
    { class: 'record-line', testid: 'account-record' },
    part('Ranked', stats.online),
    stats.friend && part('Friendly', stats.friend),
  );
}

function leaderboard({ host }: AccountScreens, myId: string): HTMLElement {
  const area = makeElement(
    'div',
    { class: 'leaderboard', testid: 'leaderboard' },
    makeElement('p', { class: 'muted' }, 'Loading…'),
  );
  void whileStanding(
    () => area.isConnected,
    host.actions.leaderboard(),
    (players) => area.replaceChildren(rankList(players, myId)),
    () => area.replaceChildren(makeElement('p', { class: 'error-text' }, 'Could not load the leaderboard.')),
  );
  return area;
}

function rankList(players: readonly LeaderboardPlayer[], myId: string): HTMLElement {
  if (players.length === 0) return makeElement('p', { class: 'muted' }, 'No ranked matches played yet.');
  const rows = players.map((player, at) => {
    const { id, username, country, stats } = player;
    const level = levelText(player);
    return makeElement(
      'li',
      { class: id === myId ? 'rank-row me' : 'rank-row' },
      makeElement('span', { class: 'rank-pos' }, at + 1),
      flagElement(country),
      makeElement('span', { class: 'rank-name' }, username),
      makeElement(
        'span',
        { class: 'rank-level', testid: 'rank-level', title: level },
        ...levelTextNodes(level),
      ),
      makeElement('span', { class: 'rank-wl' }, winsText(stats.online)),
      ratingChip(stats.rating, 'rating rank-rating'),
      rankBadge(stats.rating),
    );
  });
  return makeElement('ol', { class: 'rank-list' }, ...rows);
}

/** On top of the screens of online play. `next` follows signing out. */
export function accountBar(accounts: AccountScreens, player: PlayerSummary, next: () => void): HTMLElement {
  const signOut = makeButton('Sign out', () => accounts.signOut(next), 'btn btn-ghost btn-small', 'sign-out');
  const bar = nameBar(player.country, player.name, [
    ratingChip(player.rating, 'rating account-rating', 'account-rating'),
    rankBadge(player.rating),
    placementNote(accounts),
    withIcon(signOut, 'signOut'),
  ]);
  bar.dataset.testid = 'account-bar';
  return bar;
}

const placementGames = 5;

/** A player's first ranked games weigh more. */
function placementNote({ host }: AccountScreens): HTMLElement | null {
  const me = host.actions.getMe();
  const games = me ? me.stats.online.wins + me.stats.online.losses : placementGames;
  if (games >= placementGames) return null;
  return makeElement(
    'span',
    {
      class: 'placement-note',
      testid: 'placement',
      title: 'Your first matches move your rating twice as much',
    },
    `Placement ${games + 1}/${placementGames}`,
  );
}
