import type { AdminTab } from '#admin/shell/AdminContext';

export const numbersTab: AdminTab = {
  id: 'numbers',
  label: 'Numbers',
  group: 'Overview',
  role: 'admin',
  render: () => [],
};
