/*
 * Sends points and match ends to the crowd of a real `CityAmbience` on a fake graph, and compares
 * the counts of what was played. Each case gets its own crowd, since counts and the times of the
 * last events carry over from one call to the next.
 */
import { expect, it, vi } from 'vitest';
import { FakeGraph } from '#audio/fakeGraph';
import { SoundEngine } from '#audio/SoundEngine';
import { CityAmbience } from './CityAmbience';

function crowdOf(city: string) {
  const graph = new FakeGraph();
  vi.stubGlobal('AudioContext', function AudioContext() {
    return graph;
  });
  const engine = new SoundEngine();
  engine.unlock();
  const steps: (() => void)[] = [];
  const ambience = new CityAmbience(engine, { weakDevice: false, schedule: (step) => steps.push(step) });
  ambience.setCity(city, { crowd: 0.55, timeOfDay: 'day', boss: false });
  // All loops are rendered first, so that applause has something to play.
  for (let step = steps.shift(); step; step = steps.shift()) step();
  const { crowd } = ambience;
  // Names come in the order of `counts`, not of sounding. `skipped` would be listed too, so the
  // expected answers also show that nothing was left out.
  const heard = () => Object.entries(crowd.counts).flatMap(([name, times]) => (times > 0 ? [name] : []));
  return { crowd, graph, heard };
}

const info = { rallyHits: 3, scoreFor: 5, scoreAgainst: 5, gamePoint: false, boss: false };

// Six hits make a long rally and five don't, and a game point alone doesn't turn a groan into an
// `ooh`. Tokyo's energy is too low for a cheer or a groan.
it.each([
  ['rio', 'player', info, ['cheer', 'applause']],
  ['rio', 'player', { ...info, gamePoint: true }, ['cheer', 'applause', 'whistle']],
  ['rio', 'opponent', { ...info, gamePoint: true, rallyHits: 5 }, ['groan']],
  ['rio', 'opponent', { ...info, rallyHits: 6 }, ['ooh', 'applause']],
  ['tokyo', 'player', info, ['applause']],
  ['tokyo', 'opponent', info, []],
] as const)('in %s, a point for the %s after %o is answered by %o', (city, who, point, answer) => {
  const { crowd, heard } = crowdOf(city);
  crowd.point(who, point);
  expect(heard()).toEqual(answer);
});

it('celebrates a won match, and politely applauds a lost one', () => {
  const won = crowdOf('rio');
  won.crowd.matchEnd(true);
  expect(won.heard()).toEqual(['cheer', 'applause', 'whistle', 'matchEnd']);
  const lost = crowdOf('rio');
  lost.crowd.matchEnd(false);
  expect(lost.heard()).toEqual(['applause', 'matchEnd']);
});

it('leaves out what follows too soon', () => {
  const { crowd, graph } = crowdOf('rio');
  const skippedAt = (time: number) => {
    graph.currentTime = time;
    const before = crowd.counts.skipped;
    crowd.point('opponent', info);
    return crowd.counts.skipped > before;
  };
  // The gap runs from the last answered point: 1.8 is measured from 1, not from the skipped 1.5,
  // which would be too close.
  expect([1, 1.5, 1.8, 2.6].map(skippedAt)).toEqual([false, true, false, false]);
});
