import { type BadgeLevel, dataTable, inOneLine, statusBadge } from '#admin/kit/blocks';
import { formatDateTime } from '#admin/kit/times';
import { DossierCard } from '#admin/players/DossierCard';
import { type Child, makeElement } from '#elements/makeElement';
import type { AdminPlayer } from '#wire/admin/players';

const levels = new Map<string, BadgeLevel>([
  ['sent', 'ok'],
  ['queued', 'warn'],
  ['failed', 'bad'],
]);

export class MailCard extends DossierCard {
  protected body({ mail = [] }: AdminPlayer): readonly Child[] {
    const testid = 'admin-player-mail';
    if (mail.length === 0) return [makeElement('p', { class: 'adm-dim', testid }, 'No mail sent.')];
    const rows = mail.map(({ kind, status, createdAt }, index) => ({
      id: String(index),
      cells: [kind, statusBadge(status, levels.get(status)), formatDateTime(createdAt)],
    }));
    return [dataTable(testid, inOneLine('Kind', 'Status', 'When'), rows)];
  }
}
