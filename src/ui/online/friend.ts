import { makeButton } from '#elements/makeButton';
import { type Child, makeElement } from '#elements/makeElement';
import { backButton, buttonRow, mainButton, panelScreen, softLine } from '#elements/panelScreen';
import { serviceNotice } from '#elements/serviceBanner';
import { isEmailLocked } from '#net/accountFacts';
import { serverNow } from '#net/serverClock';
import { normalizeInviteCode } from '#wire/rooms';
import { onlineAvailability, onlineBanText } from '#wire/serviceNotices';
import { linkPanel } from './linkPanel';
import type { OnlineScreens } from './OnlineScreens';
import { friendMatchNote, guestMatchNote } from './pairing';

const codeLength = 6;

/** A room for two: make one and share its code, or enter the friend's. */
export function drawFriend(online: OnlineScreens): HTMLElement {
  const { host } = online;
  const screen = panelScreen(
    'friend-menu',
    'Play a friend',
    softLine('A private game, peer to peer. One game to 11.'),
    host.controlChoice(),
    ...(lockedOut(online) ?? [friendBox(online)]),
    linkPanel(host.actions),
    buttonRow(backButton('friend-back', () => online.friendBackTo())),
  );
  screen.classList.add('friend');
  return screen;
}

/** What stands in place of the rooms for who may not enter one. */
function lockedOut(online: OnlineScreens): readonly Child[] | null {
  const { accounts, actions } = online.host;
  const { friendCode } = online;
  const me = actions.getMe();
  const now = serverNow();
  if (me && isEmailLocked(me)) {
    const back = (): void => online.friend(friendCode);
    return [accounts.emailLockPanel('online', back), friendCode.length === codeLength && guestOffer(online)];
  }
  const ban = onlineBanText(me?.ban, now);
  if (ban) return [serviceNotice(ban, 'online-ban', 'bad')];
  const { friend, notice } = onlineAvailability(actions.serviceConfig(), now);
  if (!friend) return null;
  return [serviceNotice(notice?.kind === 'maintenance' ? notice.text : friend, 'online-notice')];
}

function guestOffer(online: OnlineScreens): HTMLElement {
  const join = (): void => online.play({ kind: 'join', code: online.friendCode, guest: true }, 'friend');
  return makeElement(
    'div',
    { class: 'friend-way', testid: 'locked-guest-offer' },
    mainButton('Join as guest for now', join, 'friend-guest-join'),
    softLine(guestMatchNote),
  );
}

function friendBox(online: OnlineScreens): HTMLElement {
  const { host } = online;
  const arcade = host.arcadeSetup();
  const create = (): void => {
    const { on, ...options } = arcade.get();
    online.play({ kind: 'create', ...(on && { arcade: options }) }, 'friend');
  };
  return makeElement(
    'div',
    { class: 'friend-box', testid: 'friend-box' },
    makeElement(
      'section',
      { class: 'friend-way friend-create' },
      makeElement('p', { class: 'friendly-note', testid: 'friendly-note' }, friendMatchNote),
      host.paddlePicker(),
      arcade.el,
      mainButton('Create private game', create, 'online-create', 'sword'),
    ),
    joinForm(online),
  );
}

function joinForm(online: OnlineScreens): HTMLFormElement {
  const field = makeElement('input', {
    class: 'text-input code-input',
    type: 'text',
    placeholder: 'CODE',
    autocapitalize: 'characters',
    autocomplete: 'off',
    autocorrect: 'off',
    spellcheck: 'false',
    enterkeyhint: 'go',
    'aria-label': 'Game code',
    testid: 'join-code',
  });
  const take = (typed: string): void => {
    const code = normalizeInviteCode(typed);
    if (field.value !== code) field.value = code;
    online.friendCode = code;
    form.classList.toggle('ready', code.length === codeLength);
  };
  const join = (): void => {
    const code = online.friendCode;
    if (code.length !== codeLength) {
      field.focus();
      return;
    }
    field.blur();
    online.play({ kind: 'join', code }, 'friend');
  };
  const form = makeElement(
    'form',
    { class: 'friend-way friend-join', novalidate: '' },
    makeElement('h3', {}, "Or join a friend's game"),
    makeElement('div', { class: 'code-line' }, field, makeButton('Join', join, 'btn', 'online-join')),
    makeElement(
      'p',
      { class: 'muted', testid: 'join-note' },
      "You play the host's arcade settings with your own paddle.",
    ),
  );
  field.addEventListener('input', () => take(field.value));
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    join();
  });
  take(online.friendCode);
  return form;
}
