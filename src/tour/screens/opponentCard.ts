/** An opponent of a city, as a card: who it is, what the stars are for, and what a boss has to give. */

import './opponentCard.css';
import { starsOf } from '#core/tour/tourProgression';
import type { TourBoss, TourPersona } from '#core/tour/tourTypes';
import { flagElement } from '#elements/countryFlags';
import { makeButton } from '#elements/makeButton';
import { makeElement } from '#elements/makeElement';
import { buttonRow } from '#elements/panelScreen';
import { withIcon } from '#elements/widgets';
import { ROUND_LABELS, type TourCityContent, tourRubberLabel } from '#tour/data/tourContent';
import { opponentLockText } from '#tour/progress/tourStates';
import { difficultyNames } from '#view/playTexts';
import { criteriaList, lockLine, rewardArt, starRow } from './pieces';
import type { TourDecor, TourView } from './tourView';

/**
 * Two values steer the card: `stars`, where more than 0 means beaten, and `lock`, where null means
 * open. A locked card has the reason in place of the play row, so it offers nothing that calls
 * `play`.
 */
export function buildOpponentCard(
  view: TourView,
  persona: TourPersona,
  city: TourCityContent,
  play: (stage: string) => void,
  decor: TourDecor,
): HTMLElement {
  const { id, archetype, blurb, boss, country, difficulty, name, round, rubber } = persona;
  const { best } = view.progress;
  // With 0 stars the button says 'Play' and a boss's paddle 'Beat them to win'; with 1 or more
  // they say 'Play again' and 'Won', and the card is marked as beaten.
  const stars = starsOf(best, id);
  const lock = opponentLockText(id, best, view.names);
  const card = makeElement(
    'article',
    { class: 'tw-opp', testid: `tour-opp-${id}`, 'data-locked': lock !== null },
    makeElement(
      'header',
      { class: 'tw-opp-top' },
      makeElement('span', { class: 'tw-round' }, ROUND_LABELS[round]),
      starRow(stars),
    ),
    makeElement(
      'div',
      { class: 'tw-opp-id' },
      flagElement(country, 'flag-md', true),
      makeElement('h3', { class: 'tw-opp-name' }, name),
      boss && makeElement('p', { class: 'tw-nick' }, `“${boss.nickname}”`),
      makeElement(
        'p',
        { class: 'tw-opp-meta' },
        `${archetype} · ${difficultyNames[difficulty]} · ${tourRubberLabel(rubber)}`,
      ),
    ),
    makeElement('p', { class: 'tw-opp-blurb' }, blurb),
    ...(boss ? [...bossFacts(boss), bossPaddle(persona, city, stars > 0, decor)] : []),
    criteriaList(view, persona),
    lock === null ? playRow(persona, stars > 0, play) : lockLine('tour-opp-lock', lock),
  );
  // The second argument has to be a real boolean. Undefined would count as left out, and `toggle`
  // would then switch the class on for an opponent who is no boss.
  card.classList.toggle('boss', boss !== undefined);
  card.classList.toggle('locked', lock !== null);
  card.classList.toggle('beaten', stars > 0);
  return card;
}

/**
 * Returns a list and no wrapper, so the lore and the facts become direct children of the card.
 */
function bossFacts({ lore, signature, weakness }: TourBoss): HTMLElement[] {
  return [
    makeElement('p', { class: 'tw-lore' }, lore),
    makeElement(
      'dl',
      { class: 'tw-boss-facts' },
      makeElement('dt', {}, 'Signature'),
      makeElement('dd', { testid: 'tour-boss-signature' }, signature.name),
      makeElement('dt', {}, 'Weakness'),
      makeElement('dd', {}, weakness),
    ),
  ];
}

/**
 * `isWon` follows the stars of the stage and not the catalogue: a beaten boss's paddle can say
 * 'Won' while `rewardArt` still shows a silhouette.
 */
function bossPaddle(
  { name: owner, paddle }: TourPersona,
  city: TourCityContent,
  isWon: boolean,
  decor: TourDecor,
): HTMLElement {
  // A paddle that is a look brings its own id. For another kind the id is made from the city: in
  // 'rio' it is 'paddle-tour-rio'. The form matters, as the id is what the catalogue is asked for.
  const lookId = paddle.kind === 'look' ? paddle.id : `paddle-tour-${city.id}`;
  const { art, name } = rewardArt(lookId, owner, decor);
  return makeElement(
    'div',
    { class: 'tw-reward-preview', testid: 'tour-boss-reward' },
    makeElement('span', { class: 'look-art' }, art),
    makeElement('span', { class: 'tw-reward-k' }, isWon ? 'Won' : 'Beat them to win'),
    makeElement('span', { class: 'look-name' }, name),
  );
}

/**
 * The persona's id doubles as the id of the stage to play.
 */
function playRow({ id, name }: TourPersona, isBeaten: boolean, play: (stage: string) => void): HTMLElement {
  const label = isBeaten ? 'Play again' : 'Play';
  const button = makeButton(label, () => play(id), isBeaten ? 'btn' : 'btn btn-primary', `tour-play-${id}`);
  // Several cards stand on one screen with the same word on their buttons, so the label adds the
  // name. It begins with the visible word, which keeps the button reachable by voice.
  button.setAttribute('aria-label', `${label}: ${name}`);
  return buttonRow(withIcon(button, 'lightning'));
}
