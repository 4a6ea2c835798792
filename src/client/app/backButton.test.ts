import { expect, it } from 'vitest';
import { type BackSituation, type BackTarget, backButtonTarget } from './backButton';

const menus: BackSituation = {
  moment: 'menus',
  card: false,
  consent: false,
  consentAsk: false,
  lobby: false,
  panel: false,
  screen: false,
};

it.each<[string, Partial<BackSituation>, BackTarget]>([
  ['leaves the app from the main menu', {}, 'minimize'],
  ['goes back from a screen', { screen: true }, 'screen'],
  ['closes the card over everything first', { moment: 'play', card: true, consentAsk: true }, 'card'],
  ['waits for the first privacy answer', { consentAsk: true, screen: true }, 'nothing'],
  ['leaves the privacy choices', { consent: true, screen: true }, 'consent'],
  ['gives up the search for an opponent', { moment: 'lobby', lobby: true, screen: true }, 'lobby'],
  ['closes the question before a purchase, not the Store', { panel: true, screen: true }, 'panel'],
  ['pauses a rally', { moment: 'play' }, 'pause'],
  ['resumes from a pause menu', { moment: 'pause' }, 'resume'],
  ['leaves the settings of a pause', { moment: 'pause', screen: true }, 'screen'],
  ['stays at a result', { moment: 'result', screen: true }, 'nothing'],
])('%s', (_, situation, target) => {
  expect(backButtonTarget({ ...menus, ...situation })).toBe(target);
});
