import './live.css';
import type { AdminContext, AdminTab } from '#admin/kit/AdminContext';
import { explained } from '#admin/kit/blocks';
import { reasonDialog } from '#admin/kit/dialogs';
import { Latest } from '#admin/kit/Latest';
import { tellFailure } from '#admin/kit/tellFailure';
import { adminToast } from '#admin/kit/toasts';
import type { LiveConnection, LiveRoom, LiveStats } from '#wire/admin/live';
import type { Part } from './liveTables';
import { liveView } from './liveView';

interface LiveAction {
  readonly title: string;
  readonly body: string;
  readonly ok: string;
  readonly done: string;
  send(reason: string): Promise<void>;
}

const rowsAtOnce = 200;
const fewRows = { connections: rowsAtOnce, queue: rowsAtOnce, rooms: rowsAtOnce };

let stats: LiveStats | null = null;
let rowsDrawn = fewRows;
let isActing = false;
const loads = new Latest();

export const liveTab: AdminTab = {
  id: 'live',
  label: 'Live',
  group: 'Overview',
  role: 'admin',
  async load(ctx) {
    const isLatest = loads.ask();
    const answer = await ctx.api.stats();
    if (!isLatest()) return;
    stats = answer;
    ctx.meta.beVersion = stats.server.version ?? null;
  },
  render(ctx) {
    if (!stats) return ctx.error ? [] : [explained('Loading…')];
    const isSuperadmin = ctx.me.role === 'superadmin';
    return liveView(
      stats,
      { connections: partOf(ctx, 'connections'), queue: partOf(ctx, 'queue'), rooms: partOf(ctx, 'rooms') },
      isSuperadmin
        ? {
            disconnect: (connection) => void confirmLiveAction(ctx, disconnecting(ctx, connection)),
            close: (room) => void confirmLiveAction(ctx, closing(ctx, room)),
          }
        : null,
    );
  },
  reset() {
    stats = null;
    rowsDrawn = fewRows;
    isActing = false;
    loads.drop();
  },
};

const partOf = (ctx: AdminContext, table: keyof typeof fewRows): Part => ({
  rows: rowsDrawn[table],
  showMore() {
    rowsDrawn = { ...rowsDrawn, [table]: rowsDrawn[table] + rowsAtOnce };
    ctx.repaint();
  },
});

const disconnecting = ({ api }: AdminContext, { id, player }: LiveConnection): LiveAction => ({
  title: 'Disconnect',
  body: `Drop ${player?.name ?? 'this guest'}'s connection now? A running match is forfeited by the rules of a drop.`,
  ok: 'Disconnect',
  done: 'Disconnected.',
  send: (reason) => api.disconnect(id, reason),
});

const closing = ({ api }: AdminContext, { code }: LiveRoom): LiveAction => ({
  title: `Close room ${code}`,
  body: 'Both players are sent back to the menu; nothing is recorded for an unfinished match.',
  ok: 'Close room',
  done: `Room ${code} closed.`,
  send: (reason) => api.closeRoom(code, reason),
});

async function confirmLiveAction(ctx: AdminContext, { done, send, ...question }: LiveAction): Promise<void> {
  if (isActing) return;
  const { ok, reason } = await reasonDialog({ ...question, danger: true, reasonRequired: true });
  if (!ok) return;
  isActing = true;
  try {
    await send(reason);
    adminToast(done);
    ctx.refresh();
  } catch (error) {
    tellFailure(ctx, error);
  } finally {
    isActing = false;
  }
}
