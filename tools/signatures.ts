/**
 * Plays the ball that brings out each boss's signature shot, as the boss's texts tell it, and prints in how many of
 * ten rallies the shot comes. A boss whose signature is a serve is asked for it in the rallies that they begin.
 *
 * `npx tsx tools/signatures.ts [city…]`; all thirty take a minute.
 */
import { spinResponseFor } from '#core/opponent/aiProfile';
import { tourProfile } from '#core/opponent/traits';
import { basePhysicsConfig, type Side } from '#core/physics/physicsConfig';
import type { ShapeTrait, TourPersona } from '#core/tour/tourTypes';
import { SingleMatchLoop } from '#engine/SingleMatchLoop';
import { TOUR } from '#tour/data/index';
import { SignatureShotDetector } from '#tour/match/SignatureShots';
import { type Swing, SwingingHand } from './swingingHand';

const swings = {
  plain: { stand: 1.6, forward: 2.5, isDue: ({ vel }) => vel.y <= 0 },
  hard: { stand: 1.6, forward: 4.5, isDue: ({ vel }) => vel.y <= 0 },
  soft: { stand: 1.5, forward: 1, isDue: ({ pos, vel }) => pos.z >= 1 || vel.y <= 0 },
} satisfies Record<string, Swing>;

/** What each shot answers; the others are serves. */
const asked: Readonly<Partial<Record<ShapeTrait, keyof typeof swings>>> = {
  smash: 'soft',
  lob: 'hard',
  flick: 'soft',
  push: 'soft',
  shortPush: 'soft',
};

const tickMs = 1000 / basePhysicsConfig.tickRate;
const matches = 4;

function seenIn(boss: TourPersona, shape: ShapeTrait, seed: number): { rallies: number; shots: number } {
  const { difficulty, rubber = 'inverted' } = boss;
  const firstServer: Side = seed % 2 === 0 ? 0 : 1;
  const match = new SingleMatchLoop(
    {
      k: 'init-single',
      practice: false,
      servePractice: false,
      ai: tourProfile(boss),
      firstServer,
      seed,
      spinResponse: spinResponseFor(difficulty, false),
      rubbers: ['inverted', rubber],
      physics: 'measured',
    },
    0,
    () => 0,
  );
  const hand = new SwingingHand(swings[asked[shape] ?? 'plain']);
  const detector = new SignatureShotDetector(shape);
  const seen = { rallies: 0, shots: 0 };
  for (let tick = 1; ; tick++) {
    const now = (tick + 0.5) * tickMs;
    const frame = match.pump(now);
    if (!frame) continue;
    const { view } = frame;
    for (const event of frame.events) {
      if (detector.event(event, view.ball)) seen.shots++;
      if (event.type === 'point' && (asked[shape] || view.rally.server === 1)) seen.rallies++;
      if (event.type === 'match') return seen;
    }
    match.pose(now, hand.follow(view));
    if (view.phase === 'serveReady' && view.rally.server === 0) match.control({ k: 'serve', toss: 0 }, now);
  }
}

const cities = process.argv.slice(2);
const rows = TOUR.filter(({ id }) => cities.length === 0 || cities.includes(id)).flatMap(
  ({ id, opponents }) =>
    opponents.flatMap((persona) => {
      if (!persona.boss) return [];
      const { name, shape } = persona.boss.signature;
      const sums = { rallies: 0, shots: 0 };
      for (let seed = 1; seed <= matches; seed++) {
        const { rallies, shots } = seenIn(persona, shape, seed);
        sums.rallies += rallies;
        sums.shots += shots;
      }
      const inTen = ((10 * sums.shots) / sums.rallies).toFixed(1);
      return [{ city: id, level: persona.difficulty, signature: name, shape, 'in 10 rallies': inTen }];
    }),
);
console.table(rows);
