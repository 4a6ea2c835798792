import './settings.css';
import type { AdminTab } from '#admin/kit/AdminContext';
import { explained } from '#admin/kit/blocks';
import { adminToast } from '#admin/kit/toasts';
import { SettingsEditor } from './SettingsEditor';

let editor: SettingsEditor | null = null;
let asked = 0; // loads so far; the latest one's answer counts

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
    asked += 1;
    const mine = asked;
    const { config, versions } = await ctx.api.config();
    if (mine !== asked) return;
    if (editor)
      editor.adopt(config, versions); // which keeps what was typed meanwhile
    else editor = new SettingsEditor(ctx, config, versions);
  },
  render: () => [editor?.root ?? explained('Loading settings…')],
  reset() {
    editor = null;
    asked += 1;
  },
};
