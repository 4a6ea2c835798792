import type { AdminTab } from '#admin/shell/AdminContext';

export const auditTab: AdminTab = {
  id: 'audit',
  label: 'Audit',
  group: 'Ops',
  role: 'admin',
  render: () => [],
};
