import './flags.css';
import type { AdminContext, AdminTab } from '#admin/kit/AdminContext';
import { explained } from '#admin/kit/blocks';
import { Latest } from '#admin/kit/Latest';
import { adminToast } from '#admin/kit/toasts';
import { ApiError } from '#net/ApiError';
import type { FlagList } from '#wire/flagModel';
import { FlagEditor } from './FlagEditor';
import { FlagsApi, type FlagUsage } from './FlagsApi';
import { flagsList } from './flagsList';
import { newFlagDialog } from './newFlagDialog';

let list: FlagList | null = null;
let usage: FlagUsage = new Map();
let search = '';
let editor: FlagEditor | null = null; // of the one flag that is open
let notFound = ''; // the key that the server doesn't know
const loads = new Latest(); // of the list and of single flags

export const flagsTab: AdminTab = {
  id: 'flags',
  label: 'Flags',
  group: 'Ops',
  role: 'superadmin',
  note: () => 'Flags are evaluated on the server; the game picks up changes within a minute.',

  async load(ctx) {
    const { id: key } = ctx.route;
    if (editor?.key !== key) editor = null;
    if (key) {
      if (editor?.isDirty) adminToast('Unsaved edits kept: Save or Discard first.', 'info');
      else await openFlagEditor(ctx, key);
      return;
    }
    const isLatest = loads.ask();
    const api = new FlagsApi(ctx.api.account);
    const answers = await Promise.all([api.list(), api.usage()]);
    if (isLatest()) [list, usage] = answers;
  },

  render(ctx) {
    const { id: key } = ctx.route;
    if (key) {
      if (editor?.key === key) return [editor.root];
      if (notFound === key) return [explained(`No flag ${key}.`)];
      return ctx.error ? [] : [explained('Loading…')];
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
    loads.drop();
  },
};

async function openFlagEditor(ctx: AdminContext, key: string): Promise<void> {
  const isLatest = loads.ask();
  const api = new FlagsApi(ctx.api.account);
  const reload = async (): Promise<void> => {
    if (editor?.key !== key) return; // the operator has moved on, and what loads there counts
    try {
      await openFlagEditor(ctx, key);
      ctx.repaint();
    } catch (error) {
      ctx.fail(error);
    }
  };
  notFound = '';
  try {
    const detail = await api.get(key);
    if (isLatest()) editor = new FlagEditor(ctx, api, detail, reload, editor);
  } catch (error) {
    if (isLatest() && error instanceof ApiError && error.status === 404) notFound = key;
    throw error;
  }
}
