import './flags.css';
import { adminToast } from '#admin/kit/toasts';
import type { AdminContext, AdminTab } from '#admin/shell/AdminContext';
import { makeElement } from '#elements/makeElement';
import type { FlagList } from '#wire/flagModel';
import { FlagEditor } from './FlagEditor';
import { FlagsApi, type FlagUsage } from './FlagsApi';
import { flagsList } from './flagsList';
import { newFlagDialog } from './newFlagDialog';

let list: FlagList | null = null;
let usage: FlagUsage = new Map();
let search = '';
let editor: FlagEditor | null = null; // of the one flag that is open
let notFound = ''; // the key that couldn't be opened
let asked = 0; // loads so far; the latest one's answer counts
let latest: AdminContext | null = null;

export const flagsTab: AdminTab = {
  id: 'flags',
  label: 'Flags',
  group: 'Ops',
  role: 'superadmin',
  note: () => 'Flags are evaluated on the server; the game picks up changes within a minute.',

  async load(ctx) {
    latest = ctx;
    const { id: key } = ctx.route;
    if (editor?.key !== key) editor = null;
    if (key) {
      if (editor?.isDirty) adminToast('Unsaved edits kept: Save or Discard first.', 'info');
      else await openFlagEditor(ctx, key);
      return;
    }
    asked += 1;
    const mine = asked;
    const api = new FlagsApi(ctx.api.account);
    const answers = await Promise.all([api.list(), api.usage()]);
    if (mine === asked) [list, usage] = answers;
  },

  render(ctx) {
    latest = ctx;
    const { id: key } = ctx.route;
    if (key) {
      if (editor?.key === key) return [editor.root];
      return [makeElement('p', { class: 'adm-dim' }, notFound === key ? `No flag ${key}.` : 'Loading…')];
    }
    return flagsList(
      ctx,
      { list, usage, search },
      {
        search(text) {
          search = text;
          ctx.repaint();
        },
        create: (preset) =>
          newFlagDialog(ctx, list, preset, () => {
            list = null; // without the new one
          }),
      },
    );
  },

  reset() {
    list = null;
    usage = new Map();
    search = '';
    editor = null;
    notFound = '';
    latest = null;
    asked += 1;
  },
};

async function openFlagEditor(ctx: AdminContext, key: string): Promise<void> {
  asked += 1;
  const mine = asked;
  const api = new FlagsApi(ctx.api.account);
  const reload = async (): Promise<void> => {
    const now = latest ?? ctx;
    try {
      await openFlagEditor(now, key);
      now.repaint();
    } catch (error) {
      now.fail(error);
    }
  };
  notFound = '';
  try {
    const detail = await api.get(key);
    if (mine === asked) editor = new FlagEditor(ctx, api, detail, reload, editor);
  } catch (error) {
    if (mine === asked) notFound = key;
    throw error;
  }
}
