import { expect, it } from 'vitest';
import { aiLevels, aiPresets } from '#core/opponent/aiProfile';
import { defaultSettings } from '#device/playerSettings';
import { ComputerMatches } from './ComputerMatches';
import type { SinglePlan } from './SingleRun';

const nothing = (): void => {};

it.each(aiLevels)('plays on %s as it was chosen, and so once more', (level) => {
  const plans: SinglePlan[] = [];
  const matches = new ComputerMatches({
    touch: false,
    account: { loggedIn: true },
    awards: { report: async () => {} },
    looks: { rubber: 'anti' },
    menus: { main: nothing, result: nothing },
    prefs: { settings: defaultSettings, update: nothing },
    run: { start: (plan) => plans.push(plan) },
    sessions: { backTo: nothing },
  });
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
