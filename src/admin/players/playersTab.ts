import type { AdminTab } from '#admin/shell/AdminContext';

export const playersTab: AdminTab = {
  id: 'players',
  label: 'Players',
  group: 'People',
  role: 'admin',
  render: () => [],
};
