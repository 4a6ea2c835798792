/** The operators' messages to the player, one after another, over the main menu. */

import './inbox.css';
import { groupedNumber } from '#elements/boltsTexts';
import { coverPage } from '#elements/coverPage';
import type { IconName } from '#elements/iconShapes';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { makeIcon } from '#elements/makeIcon';
import type { InboxMessage } from '#wire/inbox';
import { keepPresses } from './hud/keepPresses';

type LookName = (id: string) => string | null;

interface InboxActions {
  load(): Promise<readonly InboxMessage[]>; // what wasn't seen yet, the oldest first
  still(): boolean; // the player who asked is still there, in the menus
  seen(id: number): Promise<void>;
  lookName: LookName;
  opened(message: InboxMessage): void;
  closed(hadGift: boolean): void;
}

const kinds: Readonly<Record<InboxMessage['kind'], { label: string; icon: IconName }>> = {
  gift: { label: 'A gift for you', icon: 'star' },
  warning: { label: 'Warning', icon: 'lockSimple' },
  notice: { label: 'Message', icon: 'userCircle' },
};

/** Over when the player has closed it, or there was nothing to show. */
export async function showInbox(parent: HTMLElement, actions: InboxActions): Promise<void> {
  const messages = await actions.load().catch(() => []);
  if (messages.length === 0 || !actions.still()) return;
  const shown = await readThrough(parent, actions, messages);
  actions.closed(shown.some(({ kind }) => kind === 'gift'));
}

export function unseen(messages: readonly InboxMessage[]): InboxMessage[] {
  return messages
    .filter(({ seenAt }) => seenAt === null)
    .sort((one, other) => one.createdAt - other.createdAt);
}

/** Resolves with the messages that the player got to see. Whoever leaves early finds the others the next time. */
function readThrough(
  parent: HTMLElement,
  actions: InboxActions,
  messages: readonly InboxMessage[],
): Promise<InboxMessage[]> {
  const card = makeElement('div', {
    role: 'dialog',
    'aria-modal': 'true',
    'aria-labelledby': 'inbox-title',
    tabindex: -1,
    testid: 'inbox',
  });
  const wash = makeElement('div', { class: 'wash' }, card);
  keepPresses(wash);
  parent.append(wash);

  return new Promise((resolve) => {
    let at = 0;
    const markSeen = (): void => {
      // Unmarked, it comes back the next time.
      void actions.seen(messages[at].id).catch(() => {});
    };
    const close = (): void => {
      markSeen();
      wash.remove();
      free();
      resolve(messages.slice(0, at + 1));
    };
    const next = (): void => {
      markSeen();
      at++;
      show();
    };
    const show = (): void => {
      const message = messages[at];
      const isLast = at === messages.length - 1;
      actions.opened(message);
      card.className = `inbox-card panel kind-${message.kind}`;
      card.replaceChildren(
        ...messageView(message, actions.lookName, messages.length > 1 ? ` ${at + 1}/${messages.length}` : ''),
        isLast
          ? makeButton('Close', close, 'btn btn-primary', 'inbox-close')
          : makeButton('Next', next, 'btn btn-primary', 'inbox-next'),
      );
      card.querySelector('button')?.focus({ preventScroll: true });
    };
    const free = coverPage(wash, card, close);
    show();
  });
}

function messageView(message: InboxMessage, lookName: LookName, count: string): HTMLElement[] {
  const { kind, title, body } = message;
  const { label, icon } = kinds[kind];
  const gift = kind === 'gift' ? giftText(message, lookName) : '';
  return [
    makeElement(
      'p',
      { class: 'inbox-kind', testid: 'inbox-kind' },
      makeIcon(icon, 'ic ic-sm'),
      label,
      count && makeElement('span', { class: 'inbox-count' }, count),
    ),
    makeElement('h2', { id: 'inbox-title', testid: 'inbox-title' }, title || label),
    gift &&
      makeElement(
        'div',
        { class: 'inbox-gift', testid: 'inbox-gift' },
        makeIcon('lightningFill'),
        makeElement('b', {}, gift),
      ),
    body && makeElement('p', { class: 'inbox-body', testid: 'inbox-body' }, body),
    gift && makeElement('p', { class: 'inbox-note muted' }, 'Already in your account.'),
  ].filter((part) => part !== '');
}

/** What a gift holds; empty when it holds nothing. */
export function giftText({ bolts, looks }: InboxMessage, lookName: LookName): string {
  const names = looks.map((id) => lookName(id) ?? id).join(', ');
  return [bolts > 0 && `+${groupedNumber(bolts)} Bolts`, names].filter(Boolean).join(' · ');
}
