import './system.css';
import { OpsApi } from '#admin/api/OpsApi';
import type { AdminContext, AdminTab } from '#admin/kit/AdminContext';
import { errorText } from '#admin/kit/formats';
import { Latest } from '#admin/kit/Latest';
import { adminToast } from '#admin/kit/toasts';
import { makeElement } from '#elements/makeElement';
import type { SystemStatus } from '#wire/admin/reports';
import { resultSummary, type SystemAction, systemPanel } from './systemPanel';

let status: SystemStatus | null = null;
let running: SystemAction | null = null;
let result: { of: SystemAction; text: string } | null = null;
const loads = new Latest();

const doneTexts: Readonly<Record<SystemAction, string>> = {
  backup: 'Backup written.',
  sweep: 'Sweeps done.',
  revoke: 'Everyone else is signed out.',
};

export const systemTab: AdminTab = {
  id: 'system',
  label: 'System',
  group: 'Ops',
  role: 'superadmin',
  async load(ctx) {
    const isLatest = loads.ask();
    const answer = await new OpsApi(ctx.api.account).system();
    if (isLatest()) status = answer;
  },
  render(ctx) {
    if (!status) return [makeElement('p', { class: 'adm-dim' }, !ctx.error && 'Loading…')];
    const api = new OpsApi(ctx.api.account);
    return systemPanel(status, {
      version: ctx.meta.beVersion,
      isOwner: ctx.me.isOwner === true,
      running,
      resultOf: (action) => (result?.of === action ? result.text : null),
      backUp: () => void run(ctx, 'backup', api.backup()),
      sweep: () => void run(ctx, 'sweep', api.sweep()),
      signOutAll: (reason) => void run(ctx, 'revoke', api.revokeAllSessions(reason)),
    });
  },
  reset() {
    loads.drop();
    status = null;
    running = null;
    result = null;
  },
};

async function run(ctx: AdminContext, action: SystemAction, call: Promise<unknown>): Promise<void> {
  running = action;
  result = null;
  ctx.repaint();
  const { isDone, text } = await call.then(
    (answer) => ({ isDone: true, text: resultSummary(answer) }),
    (error: unknown) => ({ isDone: false, text: errorText(error) }),
  );
  if (running !== action) return; // somebody else may have signed in
  running = null;
  result = { of: action, text };
  if (isDone) adminToast(doneTexts[action]);
  else adminToast(text, 'bad');
  ctx.repaint();
  if (isDone) ctx.refresh();
}
