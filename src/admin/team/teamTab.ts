import type { AdminTab } from '#admin/shell/AdminContext';

export const teamTab: AdminTab = {
  id: 'team',
  label: 'Team',
  group: 'People',
  role: 'superadmin',
  render: () => [],
};
