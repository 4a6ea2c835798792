/**
 * The tour's screens over a stand-in for the arena, with a player who has come as far as each sheet says. Only the
 * development server serves this page: /src/client/tour/gallery/tour.html#city opens that sheet, and from there every
 * button works. With ?all the rewards look as the game's server that runs beside it publishes them.
 */

import { TourHost } from '#client/tour/TourHost';
import { installCatalogue } from '#core/catalogue/currentCatalogue';
import { regionStars, stageId, type TourRegionId, tourCities, tourRounds } from '#core/tour/tourProgression';
import { defaultSettings } from '#device/playerSettings';
import { TOUR_REGIONS_DATA, tourCity, tourPersona } from '#tour/data/index';
import { makeTourNames } from '#tour/data/tourContent';
import { emptyTourProgress, type TourProgress } from '#tour/progress/tourProgress';
import { nextRegionGate, regionGateText } from '#tour/progress/tourStates';
import { buildTourResult, type Marks, type TourResultHandle } from '#tour/screens/result';
import { paintArena } from '#ui/gallery/paintArena';
import { stillAccount, stillActions } from '#ui/gallery/stillActions';
import { samplePlayer } from '#ui/gallery/toyServer';
import { EarnedLines } from '#ui/menus/EarnedLines';
import { Menus } from '#ui/menus/Menus';

const touch = matchMedia('(pointer: coarse)').matches;
const names = makeTourNames(TOUR_REGIONS_DATA, tourCity, tourPersona);
const layer = document.getElementById('ui') ?? document.body;
const menus = new Menus(
  layer,
  {
    ...stillActions,
    account: { ...stillAccount, getMe: () => samplePlayer },
    tour: { open: () => host.home() },
    touch: () => touch,
  },
  () => defaultSettings,
);

let progress: TourProgress = emptyTourProgress();

/** Two or three stars on every stage of the first cities, and the next city begun. */
function cameTo(cities: number, rounds = 0): TourProgress {
  const stages = tourCities.flatMap(({ id }, index) =>
    tourRounds
      .slice(0, index < cities ? 4 : index === cities ? rounds : 0)
      .map((round) => stageId(id, round)),
  );
  return {
    ...emptyTourProgress(),
    country: 'RO',
    best: Object.fromEntries(stages.map((stage, index) => [stage, index % 3 === 1 ? 2 : 3])),
    met: Object.fromEntries(stages.map((stage, index) => [stage, index % 3 === 1 ? 5 : 7])),
    lastCity: tourCities[cities]?.id,
  };
}

const host = new TourHost(menus, {
  view: () => ({ progress, names, regions: TOUR_REGIONS_DATA, city: tourCity, persona: tourPersona }),
  setCountry: (country) => {
    progress = { ...progress, country };
  },
  opened: () => {},
  shown: () => {},
  cityOpened: () => {},
  prematchOpened: () => {},
  play: (stage) => void result(stage, [11, 6], [true, true, false]),
  equip: () => new Promise((done) => setTimeout(done, 600)),
});

function result(stage: string, score: readonly [number, number], met: Marks): TourResultHandle | null {
  const persona = tourPersona(stage);
  const city = tourCity(tourCities.find(({ id }) => stage.startsWith(id))?.id ?? '');
  if (!persona || !city) return null;
  const [won] = met;
  const gate = nextRegionGate(city.region, progress.best);
  const regionAfter = regionStars(city.region, progress.best);
  const earned = new EarnedLines();
  menus.earned = earned;
  const handle = buildTourResult(
    {
      won,
      score,
      persona,
      city,
      region: TOUR_REGIONS_DATA.find(({ id }) => id === city.region) ?? null,
      met,
      regionBefore: Math.max(0, regionAfter - met.filter(Boolean).length),
      regionAfter,
      gate,
      gateText: gate && regionGateText(gate, city.region, names),
      next: 'Walt Brisbane · New York',
    },
    { primary: () => host.prematch(stage), city: () => host.city(city.id), menu: () => host.home() },
    [earned.xp, earned.bolts],
  );
  menus.show(handle.el);
  return handle;
}

function answer(): void {
  menus.showXp({ gained: 45, note: null, xp: 1180, level: 4, leveledUp: false });
  menus.showBolts(
    { gained: 12, levelBonus: 0, capped: false, firstWin: 10, tour: 0, halfRate: false, reason: null },
    { main: '+12 Bolts', none: false, extras: ['+10 first win of the day'] },
  );
}

function reward(city: string, looks: readonly string[], granted = looks): void {
  result(stageId(city, 'boss'), [11, 8], [true, false, true]);
  const bossName = names.opponent(stageId(city, 'boss'));
  host.showReward({ opponent: stageId(city, 'boss'), bossName, looks, granted });
}

const at = (came: TourProgress, open: () => void) => (): void => {
  progress = came;
  open();
};
const home = (region?: TourRegionId) => (): void => host.home(region);

const sheets: Readonly<Record<string, () => void>> = {
  home: at(cameTo(0), home()),
  'home-on': at(cameTo(2, 3), home()),
  'home-final': at(cameTo(4, 1), home()),
  'home-won': at(cameTo(7, 2), home('americas')),
  'home-europe': at(cameTo(11, 2), home()),
  'home-locked': at(cameTo(2, 3), home('east-asia')),
  'home-end': at(cameTo(30), home('east-asia')),
  city: at(cameTo(0), () => host.city('new-york')),
  'city-on': at(cameTo(10, 3), () => host.city('lisbon')),
  'city-won': at(cameTo(5), () => host.city('rio')),
  'city-locked': at(cameTo(2), () => host.city('buenos-aires')),
  prematch: at(cameTo(0), () => host.prematch('new-york-r1')),
  'prematch-boss': at(cameTo(13, 3), () => host.prematch('copenhagen-boss')),
  won: at(cameTo(2, 3), () => {
    result('havana-r3', [11, 6], [true, true, false]);
    answer();
  }),
  lost: at(cameTo(2, 3), () => void result('havana-boss', [8, 11], [false, false, false])),
  boss: at(cameTo(5), () => {
    result('rio-boss', [11, 8], [true, false, true])?.unlocked(['Africa & Middle East']);
    answer();
  }),
  queued: at(cameTo(1, 1), () => {
    result('mexico-city-r1', [11, 3], [true, true, true])?.note(
      'Not sent yet: kept on this device and sent to your account when you are back online.',
    );
  }),
  refused: at(cameTo(1, 1), () => {
    result('mexico-city-r1', [11, 3], [true, true, true])?.refuse(
      'This match was not recorded on your account (too short or an unusual score).',
    );
  }),
  'signed-out': at(cameTo(1, 1), () => {
    result('mexico-city-r1', [11, 3], [true, true, true])?.askToSignIn(
      'Not sent yet: you were signed out. Sign in again, and your account gets this match.',
    );
  }),
  reward: at(cameTo(1), () => reward('new-york', ['paddle-tour-new-york'])),
  'reward-final': at(cameTo(30), () =>
    reward('beijing', ['paddle-tour-beijing', 'table-tour-east-asia', 'ball-tour-champion']),
  ),
  'reward-owned': at(cameTo(5), () => reward('paris', ['paddle-tour-paris'], [])),
  country: at(emptyTourProgress(), home()),
};

document.body.dataset.sheets = Object.keys(sheets).join(' ');

function show(): void {
  const canvas = document.querySelector<HTMLCanvasElement>('#game');
  if (canvas) paintArena(canvas);
  const name = location.hash.slice(1);
  (sheets[name] ?? sheets.home)();
  document.title = name || 'World Tour';
}

if (location.search === '?all') installCatalogue(await (await fetch('/api/catalog')).json());
addEventListener('hashchange', show);
show();
