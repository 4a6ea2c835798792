import { actionButton, dataTable, inOneLine, statTile, switchControl, tiles } from '#admin/kit/blocks';
import {
  block,
  type Draft,
  draftInput,
  emptying,
  sendButton,
  sendingForm,
  setting,
} from '#admin/kit/formParts';
import { formatDate, formatDateTime } from '#admin/kit/times';
import { DossierCard, lockedHint } from '#admin/players/DossierCard';
import { type Child, makeElement } from '#elements/makeElement';
import { accountLimits } from '#wire/accountRules';
import type { AdminPlayer } from '#wire/admin/players';

export class AccountCard extends DossierCard {
  private readonly newName: Draft = { text: '' };

  protected body(player: AdminPlayer): readonly Child[] {
    return [
      tiles(...factsTiles(player)),
      block('', 'Sign-ins', identitiesTable(player)),
      player.statsPanel !== undefined && this.statsPanel(player, player.statsPanel),
      makeElement('h4', {}, 'Changes'),
      this.guard(),
      this.writes(
        this.renameForm(player),
        player.mustRename !== undefined && this.mustRename(player, player.mustRename),
        player.leaderboardHidden !== undefined && this.leaderboard(player, player.leaderboardHidden),
        this.roleRow(player),
      ),
    ];
  }

  private statsPanel(player: AdminPlayer, on: boolean): HTMLElement {
    const { id, role } = player;
    const title = 'Stats panel';
    const testId = 'admin-player-stats';
    if (role !== 'player') {
      return block(
        testId,
        title,
        makeElement('p', { class: 'adm-dim' }, 'The in-game stats panel (top-left, or the ` key).'),
        makeElement('p', { testid: 'admin-stats-always' }, 'Always on (admin)'),
      );
    }
    if (!this.env.canEdit()) return block(testId, title, lockedHint(player));
    const flip = () =>
      this.run(() => this.env.ctx().api.setPlayerStats(id, !on), `Stats panel is ${on ? 'off' : 'on'}.`, {
        msgKey: 'stats',
      });
    return block(
      testId,
      title,
      makeElement(
        'div',
        { class: 'adm-setting' },
        makeElement(
          'p',
          { class: 'adm-dim' },
          'Lets this player open the in-game stats panel (top-left, or the ` key). They get it the next time the game loads their account.',
        ),
        switchControl({ on, label: title, testid: 'admin-stats-panel', disabled: this.busy, onClick: flip }),
      ),
      this.msgLine('stats'),
    );
  }

  private renameForm({ id, username }: AdminPlayer): HTMLElement {
    const rename = (): void => {
      const name = this.newName.text.trim();
      if (!name) return;
      void this.ask(
        {
          title: 'Rename now',
          body: `Rename ${username} to ${name}? No cooldown; it does not count as their rename. Nobody tells them the new name: if they are signed out, they stay out. “Must pick a new name” lets them in by the old one.`,
          ok: 'Rename',
          reasonRequired: true,
        },
        (reason) => this.env.ctx().api.renamePlayer(id, name, reason),
        `Renamed to ${name}.`,
        {
          onDone: emptying(this.newName),
        },
      );
    };
    const field = draftInput(
      {
        maxlength: accountLimits.username,
        placeholder: 'New username',
        'aria-label': 'New username',
        testid: 'admin-rename-input',
      },
      this.newName,
    );
    return sendingForm(
      rename,
      makeElement('div', { class: 'adm-row' }, field, sendButton('Rename now', 'admin-rename')),
    );
  }

  private mustRename({ id, username }: AdminPlayer, on: boolean): HTMLElement {
    const label = 'Must pick a new name';
    const flip = () =>
      this.ask(
        {
          title: on ? 'Stop asking for a new name' : 'Ask for a new name',
          body: on ? `${username} keeps their name.` : `${username} must choose a new name before playing.`,
          ok: 'Save',
        },
        (reason) => this.env.ctx().api.setMustRename(id, !on, reason),
        on ? 'No longer asked to rename.' : 'Asked to pick a new name.',
      );
    return setting(
      label,
      'The game asks for a new name before anything else; others see a neutral alias.',
      switchControl({ on, label, testid: 'admin-must-rename', onClick: flip }),
    );
  }

  private leaderboard({ id, username }: AdminPlayer, on: boolean): HTMLElement {
    const label = 'Hidden from the leaderboard';
    const flip = () =>
      this.ask(
        {
          title: on ? 'Show on the leaderboard' : 'Hide from the leaderboard',
          body: on ? `${username} is listed again.` : `${username} is left out of the leaderboard.`,
          ok: 'Save',
        },
        (reason) => this.env.ctx().api.setLeaderboardHidden(id, !on, reason),
        on ? 'Back on the leaderboard.' : 'Hidden from the leaderboard.',
      );
    return setting(
      label,
      'Still plays ranked; never listed.',
      switchControl({ on, label, testid: 'admin-lb-hidden', onClick: flip }),
    );
  }

  private roleRow({ id, username, role, isOwner, deletedAt }: AdminPlayer): HTMLElement | null {
    if (!this.env.isSuper() || isOwner || role === 'superadmin' || deletedAt !== null) return null;
    const isAdmin = role === 'admin';
    const title = isAdmin ? 'Remove admin' : 'Make admin';
    const change = () =>
      this.ask(
        {
          title,
          body: isAdmin
            ? `${username} goes back to a player and loses the console.`
            : `${username} can open the admin console (admin tabs only).`,
          ok: title,
          danger: isAdmin,
          reasonRequired: true,
        },
        (reason) => this.env.ctx().api.setPlayerRole(id, isAdmin ? 'player' : 'admin', reason),
        isAdmin ? `${username} is a player again.` : `${username} is an admin.`,
      );
    return setting(
      'Admin role',
      isAdmin
        ? 'Can open /admin: Live, Numbers, Players, Matches, Errors, Audit.'
        : 'A player. Admins can open /admin.',
      isAdmin
        ? actionButton(title, 'admin-role-revoke', change, 'danger')
        : actionButton(title, 'admin-role-grant', change),
    );
  }
}

const orDash = (value: number | null | undefined): string => String(value ?? '–');

function factsTiles(player: AdminPlayer): HTMLElement[] {
  const { resets, bolts, lastPlayedAt, createdAt } = player;
  const levels = resets > 0 ? ` · ${resets} reset${resets === 1 ? '' : 's'}` : '';
  const tiles: (HTMLElement | false)[] = [
    statTile('Rating', player.rating, `${player.wins} W · ${player.losses} L ranked`),
    statTile('Level', player.level, `${player.xp} XP${levels}`),
    statTile('Win streak', player.winStreak),
    statTile('Bolts', orDash(bolts), bolts === null ? 'no wallet yet' : 'wallet balance'),
    player.friendWins !== undefined &&
      statTile('Friend matches', `${player.friendWins} W · ${orDash(player.friendLosses)} L`, 'unranked'),
    player.singlePlayed !== undefined &&
      statTile('Single player', `${orDash(player.singleWon)} / ${player.singlePlayed}`, 'won / played'),
    player.pointsWon !== undefined &&
      statTile('Points', `${player.pointsWon} – ${orDash(player.pointsLost)}`, 'won – lost, ranked'),
    player.aiXpToday !== undefined &&
      statTile('XP today', `${player.aiXpToday} AI`, `${orDash(player.friendXpToday)} from friends`),
    player.tourStars !== undefined &&
      statTile('World Tour', `${player.tourStars} ★`, `${orDash(player.tourBosses)} bosses beaten`),
    player.looksOwned !== undefined && statTile('Looks owned', player.looksOwned),
    statTile('Created', formatDate(createdAt), formatDateTime(createdAt)),
    statTile('Last played', lastPlayedAt === null ? 'never' : formatDate(lastPlayedAt)),
    statTile('Renames', player.renames),
    statTile('News by email', player.newsOptIn ? 'Yes' : 'No'),
  ];
  return tiles.filter((tile) => tile !== false);
}

function identitiesTable({ identities = [] }: AdminPlayer): HTMLElement {
  if (identities.length === 0) return makeElement('p', { class: 'adm-dim' }, 'No linked sign-ins.');
  return dataTable(
    'admin-player-identities',
    inOneLine('Provider', 'Email', 'Linked'),
    identities.map(({ provider, email, createdAt }) => ({
      id: provider,
      cells: [provider, makeElement('span', { class: 'adm-mono' }, email ?? '—'), formatDateTime(createdAt)],
    })),
  );
}
