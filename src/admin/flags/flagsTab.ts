import type { AdminTab } from '#admin/shell/AdminContext';

export const flagsTab: AdminTab = {
  id: 'flags',
  label: 'Flags',
  group: 'Ops',
  role: 'superadmin',
  render: () => [],
};
