import type { AdminTab } from '#admin/shell/AdminContext';

export const errorsTab: AdminTab = {
  id: 'errors',
  label: 'Errors',
  group: 'Ops',
  role: 'admin',
  render: () => [],
};
