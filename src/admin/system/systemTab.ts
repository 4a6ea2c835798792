import type { AdminTab } from '#admin/shell/AdminContext';

export const systemTab: AdminTab = {
  id: 'system',
  label: 'System',
  group: 'Ops',
  role: 'superadmin',
  render: () => [],
};
