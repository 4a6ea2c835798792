import './settings.css';
import type { AdminTab } from '#admin/kit/AdminContext';
import { explained } from '#admin/kit/blocks';
import { Latest } from '#admin/kit/Latest';
import { adminToast } from '#admin/kit/toasts';
import { SettingsEditor } from './SettingsEditor';

let editor: SettingsEditor | null = null;
const loads = new Latest();

export const settingsTab: AdminTab = {
  id: 'settings',
  label: 'Settings',
  group: 'Ops',
  role: 'superadmin',
  async load(ctx) {
    if (editor?.isDirty) {
      adminToast('Unsaved edits kept: Save or Discard first.', 'info');
      return;
    }
    const isLatest = loads.ask();
    const { config, versions } = await ctx.api.config();
    if (!isLatest()) return;
    if (editor)
      editor.adopt(config, versions); // which keeps what was typed meanwhile
    else editor = new SettingsEditor(ctx, config, versions);
  },
  render: () => [editor?.root ?? explained('Loading settings…')],
  reset() {
    editor = null;
    loads.drop();
  },
};
