import type { ApiClient } from '#net/ApiClient';
import type { CursorPage } from '#wire/admin/cursorPage';
import {
  type AuditEntryItem,
  type ErrorReportItem,
  parseAuditEntry,
  parseErrorReport,
  parsePage,
  parseSystemStatus,
  type SystemStatus,
} from '#wire/admin/reports';
import { textsOf } from '#wire/readFields';
import { withQuery } from './queries';

interface ErrorFilters {
  source: string;
  status: string;
  q: string;
}

interface AuditFilters {
  admin?: string;
  action?: string;
  targetType?: string;
  targetId?: string;
  from?: number | null;
  to?: number | null;
}

interface SweepCounts {
  sessions: number;
  pairings: number;
  links: number;
  events: number;
  operations: number;
  anonymized: number;
}

/** Error reports, the audit log and the machine. */
export class OpsApi {
  constructor(readonly account: ApiClient) {}

  async errors(
    { source, status, q }: Readonly<ErrorFilters>,
    cursor: string | null,
  ): Promise<CursorPage<ErrorReportItem>> {
    const answer = await this.ask('GET', withQuery('/errors', { source, status, q, cursor }));
    return parsePage(answer, parseErrorReport);
  }

  async resolveError(id: number): Promise<void> {
    await this.ask('POST', `/errors/${id}/resolve`);
  }

  async reopenError(id: number): Promise<void> {
    await this.ask('POST', `/errors/${id}/reopen`);
  }

  async deleteError(id: number): Promise<void> {
    await this.ask('DELETE', `/errors/${id}`);
  }

  async audit(
    filters: Readonly<AuditFilters>,
    cursor: string | null,
  ): Promise<CursorPage<AuditEntryItem> & { actions: string[] }> {
    const answer = await this.ask('GET', withQuery('/audit', { ...filters, cursor }));
    const { items, nextCursor, raw } = parsePage(answer, parseAuditEntry);
    return { items, nextCursor, actions: textsOf(raw.actions) };
  }

  async system(): Promise<SystemStatus> {
    return parseSystemStatus(await this.ask('GET', '/system'));
  }

  backup(): Promise<{ file: string; bytes: number }> {
    return this.ask('POST', '/system/backup', {}) as Promise<{ file: string; bytes: number }>;
  }

  sweep(): Promise<SweepCounts> {
    return this.ask('POST', '/system/sweep', {}) as Promise<SweepCounts>;
  }

  revokeAllSessions(reason: string): Promise<{ revoked: number }> {
    return this.ask('POST', '/system/sessions/revoke-all', { reason }) as Promise<{ revoked: number }>;
  }

  private ask(method: 'GET' | 'POST' | 'DELETE', path: string, body?: unknown): Promise<unknown> {
    return this.account.adminRequest(method, `/api/admin${path}`, body);
  }
}
