import { expect, test } from 'vitest';
import { DayTally } from './DayTally';

test('an invite counts once, however often it is opened', () => {
  const tally = new DayTally();
  const tell = (sid: string, name: string, props: object = {}) =>
    tally.add({ sid, accountId: null, name, props: JSON.stringify(props) });
  tell('host', 'invite_created');
  tell('guest', 'invite_opened', { roomRef: 'a' });
  tell('guest after a reload', 'invite_opened', { roomRef: 'a' });
  expect(tally.figures().invites).toEqual({ created: 1, opened: 1 });
  tell('guest', 'invite_opened', { roomRef: 'b' });
  tell('guest without a secure page', 'invite_opened');
  expect(tally.figures().invites.opened).toBe(3);
});
