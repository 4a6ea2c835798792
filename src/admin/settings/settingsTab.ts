import type { AdminTab } from '#admin/shell/AdminContext';

export const settingsTab: AdminTab = {
  id: 'settings',
  label: 'Settings',
  group: 'Ops',
  role: 'superadmin',
  render: () => [],
};
