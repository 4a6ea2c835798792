import { expect, it } from 'vitest';
import { type BackSituation, type BackTarget, backButtonTarget } from './backButton';

const menus: BackSituation = {
  card: false,
  consent: false,
  consentAsk: false,
  screen: false,
  inMatch: false,
  menuOpen: false,
  resultShown: false,
};

it.each<[string, Partial<BackSituation>, BackTarget]>([
  ['leaves the app from the main menu', {}, 'minimize'],
  ['goes back from a screen', { screen: true }, 'screen'],
  ['closes the card over everything first', { card: true, consentAsk: true, inMatch: true }, 'card'],
  ['waits for the first privacy answer', { consentAsk: true, screen: true }, 'nothing'],
  ['leaves the privacy choices', { consent: true, screen: true }, 'consent'],
  ['pauses a rally', { inMatch: true }, 'pause'],
  ['resumes from a pause menu without a way back', { inMatch: true, menuOpen: true }, 'resume'],
  ['takes the way back of a pause menu', { inMatch: true, menuOpen: true, screen: true }, 'screen'],
  ['stays at a result', { inMatch: true, resultShown: true, screen: true }, 'nothing'],
])('%s', (_, situation, target) => {
  expect(backButtonTarget({ ...menus, ...situation })).toBe(target);
});
