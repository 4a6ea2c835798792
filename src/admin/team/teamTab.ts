import type { AdminContext, AdminTab } from '#admin/kit/AdminContext';
import {
  actionButton,
  adminSection,
  countryFlagIcon,
  dataTable,
  explained,
  inOneLine,
} from '#admin/kit/blocks';
import { reasonDialog } from '#admin/kit/dialogs';
import { type Draft, draftInput, sendButton } from '#admin/kit/formParts';
import { Latest } from '#admin/kit/Latest';
import { playerLink } from '#admin/kit/playerLink';
import { roleMark } from '#admin/kit/roleMark';
import { tellFailure } from '#admin/kit/tellFailure';
import { formatDate } from '#admin/kit/times';
import { adminToast } from '#admin/kit/toasts';
import { makeElement } from '#elements/makeElement';
import type { TeamMember } from '#wire/admin/players';
import { inOrder, type TeamAction, teamActions } from './teamActions';

const longestSearch = 100;

interface Plan {
  readonly label: string;
  readonly testid: string;
  readonly body: (name: string) => string;
  readonly isRevoke?: true;
  send(api: AdminContext['api'], id: string, reason: string): Promise<unknown>;
}

const backToPlayer = (name: string): string => `${name} goes back to a player.`;

const plans: Readonly<Record<TeamAction, Plan>> = {
  'grant-admin': {
    label: 'Make admin',
    testid: 'admin-team-grant',
    body: (name) => `${name} can open the admin console (admin tabs only).`,
    send: (api, id, reason) => api.setPlayerRole(id, 'admin', reason),
  },
  'revoke-admin': {
    label: 'Remove admin',
    testid: 'admin-team-revoke',
    body: backToPlayer,
    isRevoke: true,
    send: (api, id, reason) => api.setPlayerRole(id, 'player', reason),
  },
  'grant-super': {
    label: 'Make superadmin',
    testid: 'admin-team-super',
    body: (name) => `${name} becomes a superadmin: every tab, every player below them.`,
    send: (api, id, reason) => api.grantSuperadmin(id, reason),
  },
  'revoke-super': {
    label: 'Remove superadmin',
    testid: 'admin-team-unsuper',
    body: backToPlayer,
    isRevoke: true,
    send: (api, id, reason) => api.revokeSuperadmin(id, reason),
  },
};

let members: readonly TeamMember[] | null = null;
let found: readonly TeamMember[] | null = null; // by the last search
let searched = ''; // what for
const search: Draft = { text: '' };
const searches = new Latest();
let isActing = false;

export const teamTab: AdminTab = {
  id: 'team',
  label: 'Team',
  group: 'People',
  role: 'superadmin',
  async load({ api }) {
    members = inOrder(await api.team());
  },
  render: (ctx) => [
    adminSection(
      'Team',
      members ? teamTable(ctx, members, 'admin-team') : !ctx.error && explained('Loading…'),
      explained(
        ctx.me.isOwner
          ? 'You are the owner: you add and remove superadmins; superadmins manage admins.'
          : 'Superadmins grant and revoke the admin role; only the owner changes superadmins.',
      ),
    ),
    adminSection('Add an admin', ...teamSearch(ctx)),
  ],
  reset() {
    members = null;
    found = null;
    searched = '';
    search.text = '';
    searches.drop();
    isActing = false;
  },
};

function teamTable(ctx: AdminContext, rows: readonly TeamMember[], testid: string): HTMLElement {
  return dataTable(
    testid,
    inOneLine('Member', 'Role', 'Last played', ''),
    rows.map((member) => ({
      id: member.username,
      testid: `${testid}-row`,
      cells: [
        makeElement(
          'span',
          {},
          countryFlagIcon(member.country),
          ' ',
          playerLink(member.id, makeElement('b', {}, member.username)),
        ),
        roleMark(member) ?? makeElement('span', { class: 'adm-dim' }, 'Player'),
        member.lastPlayedAt === null
          ? makeElement('span', { class: 'adm-dim' }, 'never')
          : formatDate(member.lastPlayedAt),
        makeElement(
          'div',
          { class: 'adm-row adm-end' },
          ...teamActions(ctx.me, member).map((action) => teamActionButton(ctx, member, plans[action])),
        ),
      ],
    })),
  );
}

function teamActionButton(ctx: AdminContext, { id, username }: TeamMember, plan: Plan): HTMLElement {
  const { label, testid, body, isRevoke, send } = plan;
  const ask = async (): Promise<void> => {
    const { ok, reason } = await reasonDialog({
      title: label,
      body: body(username),
      ok: label,
      danger: isRevoke,
      reasonRequired: true,
    });
    if (ok) await runTeamAction(ctx, () => send(ctx.api, id, reason), `${username}: done.`);
  };
  const button = actionButton(label, testid, () => void ask(), isRevoke && 'danger');
  button.disabled = isActing;
  return button;
}

async function runTeamAction(
  ctx: AdminContext,
  change: () => Promise<unknown>,
  success: string,
): Promise<void> {
  if (isActing) return;
  isActing = true;
  ctx.repaint();
  try {
    await change();
    adminToast(success);
    found = null;
    ctx.refresh();
  } catch (error) {
    tellFailure(ctx, error);
  }
  isActing = false;
  ctx.repaint();
}

function teamSearch(ctx: AdminContext): HTMLElement[] {
  const hint = 'Find a player to make admin';
  const input = draftInput(
    { type: 'search', size: 28, placeholder: hint, 'aria-label': hint, testid: 'admin-team-search' },
    search,
  );
  const form = makeElement(
    'form',
    { role: 'search', class: 'adm-row' },
    input,
    sendButton('Search', 'admin-team-find'),
  );
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    void find(ctx);
  });
  if (!found) return [form];
  return [
    form,
    found.length > 0
      ? teamTable(ctx, found, 'admin-team-found')
      : explained(`No player matches “${searched}”.`),
  ];
}

async function find(ctx: AdminContext): Promise<void> {
  const text = search.text.trim().slice(0, longestSearch);
  if (!text) return;
  search.text = text;
  const isLatest = searches.ask();
  try {
    const { players } = await ctx.api.players(text, 'active', 1);
    if (!isLatest()) return;
    found = players.filter(({ role, deletedAt }) => role === 'player' && deletedAt === null);
    searched = text;
    ctx.repaint();
  } catch (error) {
    ctx.fail(error);
  }
}
