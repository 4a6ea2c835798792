/** The console's calls to the server. They shape requests and unwrap answers, and keep nothing. */

import type { LookType } from '#core/catalogue/lookTypes';
import type { ApiClient } from '#net/ApiClient';
import { ApiError } from '#net/ApiError';
import type { CursorPage } from '#wire/admin/cursorPage';
import type { CatalogVersion, EconomySummary, LedgerRow, WalletAnswer } from '#wire/admin/economy';
import type { AdminMetrics } from '#wire/admin/figures';
import type { LiveStats } from '#wire/admin/live';
import type { MatchDetail, MatchRecord, VoidAnswer } from '#wire/admin/matches';
import type {
  AdminPlayer,
  AdminSession,
  PlayerLooksAnswer,
  PlayerSort,
  PlayersPage,
  SentMessage,
  TeamMember,
  TimelineItem,
  TourAnswer,
} from '#wire/admin/players';
import type { GameConfig } from '#wire/gameSettings';
import type { MessageKind } from '#wire/inbox';
import { isText, listOf, recordOf, textOr } from '#wire/readFields';
import type { SettingsPatch } from '#wire/settingsRules';
import {
  type LedgerFilters,
  type MatchFilters,
  type PlayerFilters,
  playersQuery,
  withQuery,
} from './queries';
import { newOpId } from './RetryingOperation';

export interface ConfigVersion {
  version: number;
  ts: number;
  adminId: string | null; // null: the server itself
  adminName?: string | null;
  note?: string | null;
}

interface NewBan {
  kind: 'online' | 'full';
  reason: string; // the player reads it
  days: number | null; // null: until lifted
  note?: string;
}

export interface NewMessage {
  kind: MessageKind;
  title: string;
  body: string;
  bolts?: number;
  lookIds?: string[];
  reason: string;
}

/** A look of the catalogue, as far as operators need it. */
export interface CatalogLook {
  id: string;
  name: string;
  type: string;
  tier: string;
}

type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';
type WithPlayer = { player: AdminPlayer };

export class AdminApi {
  constructor(readonly account: ApiClient) {}

  // The service

  stats(): Promise<LiveStats> {
    return this.ask('GET', '/stats');
  }

  metrics(days: number): Promise<AdminMetrics> {
    return this.ask('GET', `/metrics?days=${days}`);
  }

  config(): Promise<{ config: GameConfig; versions: ConfigVersion[] }> {
    return this.ask('GET', '/config');
  }

  async saveConfig(patch: SettingsPatch, note: string | null): Promise<GameConfig> {
    return (await this.ask<{ config: GameConfig }>('PUT', '/config', { patch, note })).config;
  }

  async restoreConfig(version: number): Promise<GameConfig> {
    return (await this.ask<{ config: GameConfig }>('POST', `/config/restore/${version}`)).config;
  }

  configVersion(version: number): Promise<{ config: GameConfig }> {
    return this.ask('GET', `/config/versions/${version}`);
  }

  async disconnect(id: string, reason: string): Promise<void> {
    await this.ask('POST', '/live/disconnect', { id, reason });
  }

  async closeRoom(code: string, reason: string): Promise<void> {
    await this.ask('POST', '/live/close-room', { code, reason });
  }

  // Players

  players(
    filters: Readonly<PlayerFilters> | string,
    sort: PlayerSort = 'active',
    page = 1,
  ): Promise<PlayersPage> {
    const query = playersQuery(typeof filters === 'string' ? { q: filters } : filters, sort);
    return this.ask('GET', `/players?${query}&page=${page}`);
  }

  playersCsv(filters: Readonly<PlayerFilters>, sort: PlayerSort): Promise<string> {
    return this.text(`/api/admin/players?${playersQuery(filters, sort)}&format=csv`);
  }

  async player(id: string): Promise<AdminPlayer> {
    return (await this.ask<WithPlayer>('GET', playerPath(id))).player;
  }

  /** A change whose answer is the account as it is now. */
  async playerWrite(
    id: string,
    path: string,
    body?: object,
    method: 'POST' | 'PUT' = 'POST',
  ): Promise<AdminPlayer> {
    return (await this.ask<WithPlayer>(method, playerPath(id) + path, body)).player;
  }

  setPlayerEmail(id: string, email: string): Promise<AdminPlayer> {
    return this.playerWrite(id, '/email', { email });
  }

  confirmPlayerEmail(id: string, email: string): Promise<AdminPlayer> {
    return this.playerWrite(id, '/email/confirm', { email });
  }

  async resendConfirmation(id: string): Promise<void> {
    await this.ask('POST', `${playerPath(id)}/email/resend`);
  }

  async sendResetLink(id: string): Promise<void> {
    await this.ask('POST', `${playerPath(id)}/reset-link`);
  }

  setPlayerPassword(id: string, password: string): Promise<AdminPlayer> {
    return this.playerWrite(id, '/password', { password });
  }

  setEmailExempt(id: string, exempt: boolean): Promise<AdminPlayer> {
    return this.playerWrite(id, '/exempt', { exempt });
  }

  setPlayerStats(id: string, on: boolean): Promise<AdminPlayer> {
    return this.playerWrite(id, '/stats', { on }, 'PUT');
  }

  addPlayerNote(id: string, text: string): Promise<AdminPlayer> {
    return this.playerWrite(id, '/notes', { text });
  }

  renamePlayer(id: string, username: string, reason: string): Promise<AdminPlayer> {
    return this.playerWrite(id, '/username', { username, reason });
  }

  setMustRename(id: string, on: boolean, reason: string): Promise<AdminPlayer> {
    return this.playerWrite(id, '/must-rename', { on, reason });
  }

  setLeaderboardHidden(id: string, hidden: boolean, reason: string): Promise<AdminPlayer> {
    return this.playerWrite(id, '/leaderboard', { hidden, reason }, 'PUT');
  }

  setPlayerRole(id: string, role: 'admin' | 'player', reason: string): Promise<AdminPlayer> {
    return this.playerWrite(id, '/role', { role, reason });
  }

  async sessions(id: string): Promise<AdminSession[]> {
    return (await this.ask<{ sessions: AdminSession[] }>('GET', `${playerPath(id)}/sessions`)).sessions;
  }

  /** Without a session all of them end. */
  async revokeSessions(id: string, session: string | null, reason: string): Promise<number> {
    const body = { ...(session !== null && { id: session }), reason };
    return (await this.ask<{ revoked: number }>('POST', `${playerPath(id)}/sessions/revoke`, body)).revoked;
  }

  exportPlayer(id: string): Promise<unknown> {
    return this.ask('GET', `${playerPath(id)}/export`);
  }

  ban(id: string, { kind, reason, days, note }: NewBan): Promise<AdminPlayer> {
    return this.playerWrite(id, '/bans', { kind, reason, days, ...(note && { note }) });
  }

  async liftBan(ban: string, reason: string): Promise<AdminPlayer> {
    return (await this.ask<WithPlayer>('POST', `/bans/${encodeURIComponent(ban)}/lift`, { reason })).player;
  }

  deletePlayer(id: string, reason: string): Promise<AdminPlayer> {
    return this.playerWrite(id, '/delete', { reason });
  }

  restorePlayer(id: string, reason: string): Promise<AdminPlayer> {
    return this.playerWrite(id, '/restore', { reason });
  }

  anonymizePlayer(id: string, reason: string): Promise<AdminPlayer> {
    return this.playerWrite(id, '/anonymize', { reason });
  }

  setProgress(
    id: string,
    field: 'xp' | 'rating' | 'streak',
    value: number,
    reason: string,
    opId = newOpId(),
  ): Promise<WithPlayer> {
    return this.ask('POST', `${playerPath(id)}/${field}`, { opId, [field]: value, reason });
  }

  tour(id: string): Promise<TourAnswer> {
    return this.ask('GET', `${playerPath(id)}/tour`);
  }

  /** Without an opponent the whole tour. */
  resetTour(
    id: string,
    opponentId: string | null,
    reason: string,
    opId = newOpId(),
  ): Promise<{ bountiesKept: number }> {
    const body = { opId, ...(opponentId !== null && { opponentId }), reason };
    return this.ask('POST', `${playerPath(id)}/tour/reset`, body);
  }

  timeline(id: string, cursor: string | null): Promise<CursorPage<TimelineItem>> {
    return this.ask('GET', withQuery(`${playerPath(id)}/timeline`, { cursor }));
  }

  wallet(id: string, cursor: string | null = null): Promise<WalletAnswer> {
    return this.ask('GET', withQuery(`${playerPath(id)}/wallet`, { cursor }));
  }

  adjustWallet(
    id: string,
    delta: number,
    reason: string,
    opId = newOpId(),
  ): Promise<WithPlayer & { bolts: number }> {
    return this.ask('POST', `${playerPath(id)}/wallet/adjust`, { opId, delta, reason });
  }

  looks(id: string): Promise<PlayerLooksAnswer> {
    return this.ask('GET', `${playerPath(id)}/looks`);
  }

  grantLooks(
    id: string,
    lookIds: readonly string[] | 'all',
    reason: string,
    opId = newOpId(),
  ): Promise<WithPlayer> {
    return this.ask('POST', `${playerPath(id)}/looks/grant`, { opId, lookIds, reason });
  }

  revokeLooks(id: string, lookIds: readonly string[], reason: string, opId = newOpId()): Promise<WithPlayer> {
    return this.ask('POST', `${playerPath(id)}/looks/revoke`, { opId, lookIds, reason });
  }

  /** Without a slot all of them. */
  async unequipLooks(id: string, slot: LookType | null, reason: string): Promise<void> {
    await this.ask('POST', `${playerPath(id)}/looks/unequip`, { ...(slot && { slot }), reason });
  }

  async messages(id: string): Promise<SentMessage[]> {
    return (await this.ask<{ messages: SentMessage[] }>('GET', `${playerPath(id)}/messages`)).messages;
  }

  sendMessage(id: string, message: Readonly<NewMessage>, opId = newOpId()): Promise<WithPlayer> {
    return this.ask('POST', `${playerPath(id)}/messages`, { opId, ...message });
  }

  async deleteMessage(id: number, reason: string): Promise<void> {
    await this.ask('DELETE', `/messages/${id}`, { reason });
  }

  // Matches, economy and team

  matches(filters: Readonly<MatchFilters>, cursor: string | null): Promise<CursorPage<MatchRecord>> {
    return this.ask('GET', withQuery('/matches', { ...filters, cursor }));
  }

  match(id: string): Promise<MatchDetail> {
    return this.ask('GET', `/matches/${encodeURIComponent(id)}`);
  }

  voidMatch(id: string, reverse: boolean, reason: string, opId = newOpId()): Promise<VoidAnswer> {
    return this.ask('POST', `/matches/${encodeURIComponent(id)}/void`, { opId, reason, reverse });
  }

  economy(): Promise<EconomySummary> {
    return this.ask('GET', '/economy');
  }

  ledger(filters: Readonly<LedgerFilters>, cursor: string | null): Promise<CursorPage<LedgerRow>> {
    return this.ask('GET', withQuery('/ledger', { ...filters, cursor }));
  }

  catalogVersions(): Promise<CatalogVersion[]> {
    return this.ask('GET', '/catalog/versions');
  }

  restoreCatalog(version: number, reason: string): Promise<{ version: number }> {
    return this.ask('POST', '/catalog/restore', { version, reason });
  }

  async catalogLooks(): Promise<CatalogLook[]> {
    const { items } = recordOf(JSON.parse(await this.text('/api/catalog')));
    return listOf(items).flatMap((item) => {
      const { id, type, name, tier } = recordOf(item);
      if (!isText(id) || !isText(type)) return [];
      return [{ id, name: textOr(id, name), type, tier: textOr('', tier) }];
    });
  }

  async team(): Promise<TeamMember[]> {
    return (await this.ask<{ members: TeamMember[] }>('GET', '/team')).members;
  }

  async grantSuperadmin(userId: string, reason: string): Promise<void> {
    await this.ask('POST', '/superadmins', { userId, reason });
  }

  async revokeSuperadmin(userId: string, reason: string): Promise<void> {
    await this.ask('DELETE', `/superadmins/${encodeURIComponent(userId)}`, { reason });
  }

  /** An answer that is read as it stands. */
  async text(path: string): Promise<string> {
    const { base, token } = this.account;
    const headers = token ? { authorization: `Bearer ${token}` } : undefined;
    const reply = await fetch(base + path, { headers }).catch(() => {
      throw ApiError.network();
    });
    const text = await reply.text();
    if (!reply.ok) throw ApiError.fromReply(recordIn(text), reply.status);
    return text;
  }

  /** What the server answers an operator is taken at its word. */
  private ask<Answer>(method: Method, path: string, body?: unknown): Promise<Answer> {
    return this.account.adminRequest(method, `/api/admin${path}`, body) as Promise<Answer>;
  }
}

const playerPath = (id: string): string => `/players/${encodeURIComponent(id)}`;

function recordIn(text: string): Readonly<Record<string, unknown>> {
  try {
    return recordOf(JSON.parse(text));
  } catch {
    return {};
  }
}
