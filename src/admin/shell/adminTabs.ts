import { auditTab } from '#admin/audit/auditTab';
import { economyTab } from '#admin/economy/economyTab';
import { errorsTab } from '#admin/errors/errorsTab';
import { flagsTab } from '#admin/flags/flagsTab';
import type { AdminTab } from '#admin/kit/AdminContext';
import { liveTab } from '#admin/live/liveTab';
import { matchesTab } from '#admin/matches/matchesTab';
import { numbersTab } from '#admin/numbers/numbersTab';
import { playersTab } from '#admin/players/playersTab';
import { settingsTab } from '#admin/settings/settingsTab';
import { systemTab } from '#admin/system/systemTab';
import { teamTab } from '#admin/team/teamTab';

/** In the order of the navigation within each group, and of the search. */
export const adminTabs: readonly AdminTab[] = [
  liveTab,
  numbersTab,
  playersTab,
  teamTab,
  economyTab,
  matchesTab,
  flagsTab,
  settingsTab,
  errorsTab,
  auditTab,
  systemTab,
];
