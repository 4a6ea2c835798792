/** The ways in which weather flies. */
import type { Range } from '#clientConfig';
import type { Airspace } from './Airspace';
import { type Course, eitherWay, type Particle, type Sky, within } from './particles';

interface Drift {
  readonly from: 'above' | 'below' | 'anywhere';
  readonly climb: Range; // m/s upward
  readonly drift?: Range; // m/s along the wall
  /**
   * The speed is the peak of a cosine, so the swing to each side is speed / pace: 0.3 m/s at 1.5
   * rad/s gives 0.2 m.
   */
  readonly sway: readonly [speed: number, pace: number]; // m/s, rad/s
  readonly bob?: number; // m/s
  readonly spin?: Range; // rad/s, either way round
  readonly lean?: number; // of what doesn't spin
}

const still: Range = [0, 0];

/** Falls, rises or hangs in the air, and sways. */
export function drifting(kind: Drift): Course {
  const { from, climb, drift = still, sway, bob = 0, spin, lean = 0 } = kind;
  const [swaySpeed, pace] = sway;
  return {
    start(particle, { air, chance }, isFirst) {
      if (isFirst || from === 'anywhere') particle.y = chance.range(air.bottom, air.top);
      else if (from === 'above') particle.y = air.top + chance.range(0, 0.15);
      else particle.y = air.bottom - chance.range(0, 0.1);
      particle.climb = within(chance, climb);
      particle.drift = within(chance, drift);
      particle.turn = spin ? chance.range(0, 2 * Math.PI) : lean;
      particle.spin = spin ? eitherWay(chance) * within(chance, spin) : 0;
    },
    move(particle, { air, timeS }, dtS) {
      const { phase } = particle;
      particle.y += (particle.climb + bob * Math.cos(0.8 * pace * timeS + phase)) * dtS;
      particle.arc += (particle.drift + swaySpeed * Math.cos(pace * timeS + phase)) * dtS;
      particle.arc = wrap(particle.arc, -air.halfSpan, air.halfSpan);
      particle.turn += particle.spin * dtS;
      // Only the far border ends the flight, since new particles start a little outside the near
      // one. `climb` must therefore lead downward here, and upward for `below`.
      if (from === 'above') return particle.y >= air.bottom;
      if (from === 'below') return particle.y <= air.top;
      particle.y = wrap(particle.y, air.bottom, air.top);
      return true;
    },
  };
}

/** Rises from near the ground and cools. */
export const glowing: Course = {
  start(particle, { air, chance }, isFirst) {
    particle.y = air.bottom + chance.range(0, isFirst ? 1 : 0.3) * (air.top - air.bottom);
    particle.climb = chance.range(0.25, 0.55);
    particle.lifeS = chance.range(2.5, 5);
    // Ages are spread at first, or the whole first filling would burn out within a few seconds.
    particle.ageS = isFirst ? chance.range(0, particle.lifeS) : 0;
  },
  move(particle, { air, timeS }, dtS) {
    particle.ageS += dtS;
    particle.y += particle.climb * dtS;
    particle.arc += 0.18 * Math.sin(1.3 * timeS + particle.phase) * dtS;
    particle.arc = wrap(particle.arc, -air.halfSpan, air.halfSpan);
    return particle.ageS < particle.lifeS && particle.y < air.top;
  },
};

const beyond = 0.3; // m; a bat turns back out of sight

/** Crosses the sky, and is away for a while. */
export const crossing: Course = {
  start(particle, { air, chance }, isFirst) {
    const heading = eitherWay(chance);
    particle.drift = heading * chance.range(1, 1.7);
    particle.up = chance.range(0.68, 0.85);
    // An age below 0 is the time still to wait out of sight; `move` counts it up to 0 before the
    // bat flies.
    particle.ageS = isFirst ? 0 : -chance.range(0.5, 4);
    if (!isFirst) particle.arc = -heading * (air.halfSpan + beyond);
  },
  move(particle, { air }, dtS) {
    const { arc, drift, phase } = particle;
    if (particle.ageS < 0) particle.ageS += dtS;
    else particle.arc += drift * dtS;
    keepUp(particle, air);
    // Doesn't add up over the frames, because `keepUp` has just set the height afresh. The wave
    // hangs on the arc, not on time.
    particle.y += 0.18 * Math.sin(1.1 * arc + phase);
    // The second test keeps a bat that is still on its way in, even if the airspace has shrunk and
    // left it farther out than the limit.
    return Math.abs(arc) <= air.halfSpan + beyond || arc * drift < 0;
  },
};

/** Stands where the player sees it, however the view changes. */
export function standing(place: (particle: Particle, sky: Readonly<Sky>) => void): Course {
  // `place` must set `across` and `up`, from which each move works out the position anew. It runs
  // once per particle, as `move` never reports one gone.
  return {
    start: place,
    move(particle, { air }) {
      // Shares 0 to 1 become left edge to right edge: 0.75 with a half span of 4 gives 2.
      particle.arc = air.halfSpan * (2 * particle.across - 1);
      keepUp(particle, air);
      return true;
    },
  };
}

function keepUp(particle: Particle, air: Airspace): void {
  // The top depends on the arc, so callers set that first.
  const top = air.topAt(particle.arc, particle.inset);
  particle.y = air.bottom + particle.up * (top - air.bottom);
}

/** Flung out by a burst: see `Fireworks`. */
export const flung: Course = {
  start(particle) {
    // Born spent, so that the first burst finds it free.
    particle.ageS = 1;
    particle.lifeS = 1;
  },
  move(particle, _, dtS) {
    // Spent sparks stay in their slots until a burst takes them; false would have them started
    // again every frame.
    if (particle.ageS >= particle.lifeS) return true;
    // The exponential makes the slowing independent of the frame rate: two steps of 0.05 s brake
    // as much as one of 0.1 s.
    const drag = Math.exp(-1.4 * dtS);
    particle.ageS += dtS;
    particle.climb = (particle.climb - 0.9 * dtS) * drag;
    particle.drift *= drag;
    particle.arc += particle.drift * dtS;
    particle.y += particle.climb * dtS;
    return true;
  },
};

/**
 * Keeps the overshoot, so nothing bunches at the border: from -3 to 3, 3.1 becomes -2.9. It shifts
 * by one span at most.
 */
function wrap(value: number, low: number, high: number): number {
  if (value < low) return value + high - low;
  return value > high ? value - high + low : value;
}
