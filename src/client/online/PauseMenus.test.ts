import { expect, it, vi } from 'vitest';
import { Court } from '#client/app/Court';
import type { Menus } from '#ui/menus/Menus';
import { PauseMenus } from './PauseMenus';

const nothing = (): void => {};

function overMatch() {
  const match = {
    isFreeToGo: false,
    isPaused: false,
    opponentName: 'Ben',
    pause: () => 'menu' as const,
    unpause: vi.fn(),
  };
  const menus = {
    pause: vi.fn<Menus['pause']>(),
    pauseCard: vi.fn<Menus['pauseCard']>(),
    pauseOnline: vi.fn<Menus['pauseOnline']>(),
    pauseOverBudget: vi.fn<Menus['pauseOverBudget']>(),
  };
  const pausing = { open: nothing, close: nothing };
  const parts = { court: new Court(), menus, paddle: { pauseChoice: () => null }, pausing };
  return { match, menus, pauses: new PauseMenus(match, parts, nothing) };
}

it('who has paused ends the pause for both, the other can only wait', () => {
  const { match, menus, pauses } = overMatch();
  const until = 30_000;
  pauses.show({ s: 'theirs', until, left: 1 });
  pauses.toggle();
  expect(match.unpause).not.toHaveBeenCalled();
  pauses.show({ s: 'mine', until, left: 1 });
  menus.pauseOnline.mock.lastCall?.[0].resume();
  expect(match.unpause).toHaveBeenCalledOnce();
});

it('every menu over the match knows whether leaving costs it by now', () => {
  const { match, menus, pauses } = overMatch();
  pauses.pause(true);
  for (const s of ['mine', 'theirs'] as const) pauses.show({ s, until: 30_000, left: 1 });
  pauses.show({ s: 'over' });
  for (const isFree of [false, true]) {
    match.isFreeToGo = isFree;
    const told = Object.values(menus).map((menu) => menu.mock.lastCall?.[0].isFree?.());
    expect(told).toEqual([isFree, isFree, isFree, isFree]);
  }
});

it.each([true, false])('its menu knows that an online match goes on, with focus %s', (hasFocus) => {
  const { menus, pauses } = overMatch();
  pauses.pause(hasFocus);
  expect(menus.pause).toHaveBeenCalledWith(expect.objectContaining({ online: true }));
});
