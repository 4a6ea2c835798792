import type { Child } from '#elements/makeElement';
import { backButton, buttonRow, mainButton, slimScreen } from '#elements/panelScreen';
import { serviceNotice } from '#elements/serviceBanner';
import { isEmailLocked, playerSummary } from '#net/accountFacts';
import { serverNow } from '#net/serverClock';
import { onlineAvailability, onlineBanText } from '#wire/serviceNotices';
import type { OnlineScreens } from './OnlineScreens';

const guestsRefused = 'Guest play is off on this server. Sign in to play online.';

/** Why this player can't play online; null when nothing is in the way. */
export function drawBlocked(online: OnlineScreens): HTMLElement | null {
  const { host } = online;
  const { accounts, actions } = host;
  const reason = whatBlocks(online);
  if (!reason) return null;
  const me = actions.getMe();
  const signIn = (): void => accounts.signInFor({ from: 'online', item: 'queue' }, () => online.multi());
  return slimScreen(
    'online-blocked',
    'Multiplayer',
    me && accounts.bar(playerSummary(me), () => online.refreshBlocked()),
    reason,
    buttonRow(
      backButton('multi-back', () => host.main()),
      !me && mainButton('Sign in', signIn, 'multi-signin'),
    ),
  );
}

function whatBlocks(online: OnlineScreens): Child {
  const { accounts, actions } = online.host;
  const me = actions.getMe();
  const now = serverNow();
  const ban = onlineBanText(me?.ban, now);
  if (ban) {
    online.banShown();
    return serviceNotice(ban, 'online-ban', 'bad');
  }
  if (me && isEmailLocked(me)) {
    return accounts.emailLockPanel('online', () => online.refreshBlocked());
  }
  const { ranked, guest, notice } = onlineAvailability(actions.serviceConfig(), now);
  const reason = me ? ranked : (guest ?? (actions.guestsAvailable() ? null : guestsRefused));
  if (!reason) return null;
  if (notice?.kind !== 'maintenance' && !(me && notice?.kind === 'ranked')) {
    return serviceNotice(reason, 'online-notice');
  }
  online.noticeShown(notice.kind, 'multi');
  return serviceNotice(notice.text, 'online-notice');
}
