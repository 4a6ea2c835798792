import type { AdminTab } from '#admin/shell/AdminContext';

export const matchesTab: AdminTab = {
  id: 'matches',
  label: 'Matches',
  group: 'Economy',
  role: 'admin',
  render: () => [],
};
