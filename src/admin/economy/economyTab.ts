import type { AdminTab } from '#admin/shell/AdminContext';

export const economyTab: AdminTab = {
  id: 'economy',
  label: 'Economy',
  group: 'Economy',
  role: 'superadmin',
  render: () => [],
};
