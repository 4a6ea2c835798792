import { expect, it, vi } from 'vitest';
import { aiLevels, aiPresets } from '#core/opponent/aiProfile';
import { defaultSettings } from '#device/playerSettings';
import { ComputerMatches } from './ComputerMatches';
import type { SinglePlan } from './SingleRun';

const nothing = (): void => {};

function sitDown() {
  const plans: SinglePlan[] = [];
  const report = vi.fn(async () => {});
  const matches = new ComputerMatches({
    touch: false,
    account: { loggedIn: true },
    looks: { rubber: 'anti' },
    menus: { main: nothing, result: nothing },
    prefs: { settings: defaultSettings, update: nothing },
    results: { report },
    run: { start: (plan) => plans.push(plan) },
    sessions: { backTo: nothing },
  });
  return { matches, plans, report };
}

it.each(aiLevels)('plays on %s as it was chosen, and so once more', (level) => {
  const { matches, plans } = sitDown();
  const arcade = { wind: true, bigBall: false, slowMo: true };
  matches.quick(level, arcade);
  matches.restart();
  matches.practice(true, level);
  matches.practice(false, level);
  const chosen = { ai: aiPresets[level], rubbers: ['anti', 'inverted'] };
  expect(plans.map(({ options }) => options)).toMatchObject([
    { ...chosen, arcade },
    { ...chosen, arcade },
    { ...chosen, servePractice: true },
    { ...chosen, servePractice: false },
  ]);
});

it('a match is told of when its last point falls: its player may be gone before the result stands', () => {
  const { matches, plans, report } = sitDown();
  matches.quick('hard');
  plans[0].decided?.({ won: true, score: [11, 3], durationS: 90 });
  const match = { difficulty: 'hard', won: true, scoreFor: 11, scoreAgainst: 3, durationS: 90 };
  expect(report).toHaveBeenCalledWith(match, expect.any(Promise));
});
