import { expect, it } from 'vitest';
import type { InboxMessage } from '#wire/inbox';
import { giftText, unseen } from './inbox';

const message = (id: number, more: Partial<InboxMessage> = {}): InboxMessage => ({
  id,
  kind: 'gift',
  title: '',
  body: '',
  bolts: 0,
  looks: [],
  createdAt: 0,
  seenAt: null,
  ...more,
});

it('shows what was not seen, the oldest first', () => {
  const messages = [
    message(1, { createdAt: 30 }),
    message(2, { createdAt: 10, seenAt: 11 }),
    message(3, { createdAt: 20 }),
  ];
  expect(unseen(messages).map(({ id }) => id)).toEqual([3, 1]);
});

it.each([
  [{ bolts: 1500, looks: ['ember', 'gone'] }, '+1,500 Bolts · Ember, gone'],
  [{ looks: ['ember'] }, 'Ember'],
  [{ bolts: 5 }, '+5 Bolts'],
  [{}, ''],
])('a gift of %j reads %j', (gift, text) => {
  expect(giftText(message(1, gift), (id) => (id === 'ember' ? 'Ember' : null))).toBe(text);
});
