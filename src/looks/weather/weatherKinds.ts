/** Every kind of weather: its picture, how much of it there is, how it flies and how it looks. */
import { Color } from 'three';
import type { Range } from '#clientConfig';
import type { BackgroundFx } from '#core/catalogue/lookTypes';
import { crossing, drifting, flung, glowing, standing } from './courses';
import type { Course, Drawn, Particle, Sky } from './particles';
import type { WeatherSprite } from './weatherSprites';

export type WeatherFx = Exclude<BackgroundFx, 'fog' | 'smoke' | 'fire' | 'steam'>;

export interface WeatherKind {
  readonly sprite: WeatherSprite;
  readonly additive?: true;
  readonly count: readonly [usual: number, few: number];
  readonly size: Range; // m
  readonly course: Course;
  readonly isMixed?: true; // in all of its colours, not only in the first
  readonly shines?: true; // with a halo in the second colour
  /** Changes how a particle is drawn in this frame. */
  readonly look: (drawn: Drawn, particle: Readonly<Particle>, sky: Readonly<Sky>) => void;
}

const white = new Color(0xffffff);
const wave = (angle: number) => 0.5 + 0.5 * Math.sin(angle); // 0 to 1

export const weatherKinds: Readonly<Record<WeatherFx, WeatherKind>> = {
  snow: {
    sprite: 'flake',
    count: [120, 40],
    size: [0.07, 0.13],
    course: drifting({ from: 'above', climb: [-0.45, -0.22], sway: [0.11, 0.9], spin: [0, 0.5] }),
    look(drawn) {
      drawn.opacity = 0.85;
    },
  },
  rain: {
    sprite: 'streak',
    count: [120, 40],
    size: [0.22, 0.32],
    course: drifting({ from: 'above', climb: [-7, -5], drift: [-0.7, -0.5], sway: [0, 0], lean: -0.1 }),
    look(drawn) {
      drawn.opacity = 0.5;
    },
  },
  embers: {
    sprite: 'dot',
    additive: true,
    count: [100, 40],
    size: [0.07, 0.11],
    course: glowing,
    look(drawn, { ageS, lifeS, phase }, { colours, timeS }) {
      const age = ageS / lifeS;
      const flicker = 0.6 + 0.4 * Math.sin(8 * timeS + 5 * phase) ** 2;
      drawn.colour.lerp(colours[1], age ** 2);
      drawn.opacity = 0.9 * Math.min(1, ageS / 0.4) * (1 - age) ** 0.7 * flicker;
      drawn.size *= 1 - 0.45 * age;
    },
  },
  petals: {
    sprite: 'petal',
    count: [80, 36],
    size: [0.1, 0.14],
    course: drifting({
      from: 'above',
      climb: [-0.4, -0.2],
      drift: [0.12, 0.28],
      sway: [0.18, 1.2],
      spin: [0.6, 1.5],
    }),
    look(drawn, { phase }, { timeS }) {
      drawn.opacity = 0.9;
      drawn.width = 0.3 + 0.7 * Math.abs(Math.cos(2.2 * timeS + phase));
    },
  },
  leaves: {
    sprite: 'leaf',
    count: [70, 30],
    size: [0.13, 0.19],
    course: drifting({
      from: 'above',
      climb: [-0.55, -0.3],
      drift: [0.02, 0.12],
      sway: [0.3, 0.9],
      spin: [1, 2.5],
    }),
    isMixed: true,
    look(drawn, { phase }, { timeS }) {
      drawn.opacity = 0.95;
      drawn.height = Math.max(0.15, Math.abs(Math.cos(2.8 * timeS + phase)));
    },
  },
  motes: {
    sprite: 'dot',
    additive: true,
    count: [90, 40],
    size: [0.06, 0.1],
    course: drifting({
      from: 'anywhere',
      climb: [-0.04, 0.05],
      drift: [-0.06, 0.06],
      sway: [0.05, 0.4],
      bob: 0.04,
    }),
    look(drawn, { phase }, { timeS }) {
      drawn.opacity = 0.2 + 0.6 * wave(1.6 * timeS + phase) ** 2;
    },
  },
  bats: {
    sprite: 'bat',
    count: [8, 5],
    size: [0.26, 0.36],
    course: crossing,
    look(drawn, { arc, ageS, drift, phase }, { timeS }) {
      drawn.opacity = ageS < 0 ? 0 : 0.9;
      drawn.height = 0.3 + 0.7 * Math.abs(Math.sin(12 * timeS + phase)); // wings beat
      drawn.turn = 0.25 * Math.cos(1.1 * arc + phase) * Math.sign(drift);
    },
  },
  bubbles: {
    sprite: 'ring',
    additive: true,
    count: [60, 30],
    size: [0.1, 0.18],
    course: drifting({ from: 'below', climb: [0.15, 0.32], sway: [0.1, 1.8] }),
    look(drawn, { phase }, { timeS }) {
      const wobble = 0.08 * Math.sin(5 * timeS + phase);
      drawn.opacity = 0.8;
      drawn.width = 1 + wobble;
      drawn.height = 1 - wobble;
    },
  },
  confetti: {
    sprite: 'rect',
    count: [120, 40],
    size: [0.09, 0.13],
    course: drifting({ from: 'above', climb: [-0.5, -0.28], sway: [0.25, 1.5], spin: [1.5, 4] }),
    isMixed: true,
    look(drawn, { phase }, { timeS }) {
      drawn.opacity = 0.95;
      drawn.height = Math.max(0.12, Math.abs(Math.cos(4 * timeS + phase)));
    },
  },
  stars: {
    sprite: 'star',
    additive: true,
    count: [110, 40],
    size: [0.07, 0.13],
    course: standing((particle, { chance }) => {
      particle.across = chance.next();
      particle.up = 0.15 + 0.8 * Math.sqrt(chance.next());
    }),
    look(drawn, { phase }, { timeS }) {
      const twinkle = wave((0.6 + 0.22 * phase) * timeS + phase);
      drawn.opacity = 0.15 + 0.8 * twinkle ** 3;
      drawn.size *= 0.8 + 0.3 * twinkle;
    },
  },
  lanterns: {
    sprite: 'lantern',
    shines: true,
    count: [6, 4],
    size: [0.36, 0.46],
    course: standing((particle, { chance }) => {
      const inward = 0.12 + 0.06 * Math.floor(particle.slot / 2); // along both edges of the view
      particle.across = particle.slot % 2 === 0 ? inward : 1 - inward;
      particle.up = chance.range(0.4, 0.65);
    }),
    look(drawn, { phase, size }, { timeS }) {
      drawn.turn = 0.1 * Math.sin(0.7 * timeS + phase);
      drawn.arc += (size / 2) * Math.sin(drawn.turn); // hangs from a string
    },
  },
  fireworks: {
    sprite: 'dot',
    additive: true,
    count: [120, 40],
    size: [0.08, 0.11],
    course: flung,
    look(drawn, { ageS, lifeS, drift, climb, phase }, { timeS }) {
      const age = Math.min(1, ageS / lifeS);
      drawn.colour.lerp(white, Math.max(0, 1 - age / 0.12)); // a flash at first
      drawn.opacity = (1 - age ** 2) * (0.8 + 0.2 * Math.sin(30 * timeS + phase));
      drawn.size *= 1 - 0.4 * age;
      drawn.turn = Math.atan2(-drift, climb); // a streak along its way
      drawn.height = 1 + 1.6 * Math.hypot(drift, climb);
    },
  },
};
