import type { AdminTab } from '#admin/shell/AdminContext';

export const liveTab: AdminTab = {
  id: 'live',
  label: 'Live',
  group: 'Overview',
  role: 'admin',
  render: () => [],
};
