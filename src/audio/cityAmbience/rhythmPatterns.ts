/** The drums and claps of the World Tour's crowds. A step is "x" a strong hit, "o" a soft one, "." a rest. */

export type DrumVoice = 'bass' | 'tom' | 'stomp' | 'slap' | 'clap' | 'stick' | 'shaker';

/**
 * Tracks of a pattern are rendered onto one tape and sound together; each character of `steps` is
 * one step in time.
 */
interface RhythmTrack {
  readonly voice: DrumVoice;
  /**
   * The type accepts any string. renderRhythm skips "." and plays "x" in full, and every other
   * character sounds as a soft hit, so a typing error is heard rather than reported.
   */
  readonly steps: string; // as many in every track of a pattern
  /**
   * Weighs a track against the others of its pattern. The finished loop is brought to one peak, so
   * raising all gains alike changes nothing; the level against the rest of the venue is set in the
   * recipe.
   */
  readonly gain: number;
  readonly tune?: number; // frequency factor
  readonly people?: number; // who clap together
}

/**
 * The time grid is shared by all tracks: a step lasts 60 / bpm / stepsPerBeat seconds, about 0.134
 * at 112 bpm with 4 steps a beat.
 */
export interface RhythmPattern {
  readonly bpm: number;
  /**
   * 4 divides the beat into sixteenths; 3, as in seoul, gives triplets, and there 12 steps make
   * the same four beats as 16 do elsewhere.
   */
  readonly stepsPerBeat: number;
  /**
   * In seconds, to either side. renderRhythm takes 0.008 when it is absent; 0 puts every hit
   * exactly on its step, and ironApplause uses 0.012 for a looser crowd.
   */
  readonly humanS?: number; // how far a hit may be off the beat
  /**
   * Needs at least one track, because the length of the loop is read from the first. The array is
   * readonly so that the constant table below fits the type.
   */
  readonly tracks: readonly RhythmTrack[];
}

/**
 * `satisfies` checks each entry but keeps the exact names, so rhythmPatterns.rio is known to exist
 * and a misspelled name does not compile. Every pattern here is four beats long, so a pass takes
 * 240 / bpm seconds, from 1.94 in paris to 3.16 in cairo. A four-beat pattern slower than 75 bpm
 * would exceed the 3.2 s that the tests allow a city's rhythm.
 */
export const rhythmPatterns = {
  rio: {
    bpm: 100,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'bass', steps: 'o...x...o...x...', gain: 1 },
      { voice: 'shaker', steps: 'xoooxoooxoooxooo', gain: 0.35 },
      { voice: 'stick', steps: 'x.x.x..x.x..x.x.', gain: 0.4, tune: 1.4 },
    ],
  },
  lagos: {
    bpm: 112,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'bass', steps: 'x.....x...x.....', gain: 1 },
      { voice: 'tom', steps: '...o....o....o..', gain: 0.7 },
      { voice: 'slap', steps: '..x..x....x..x.x', gain: 0.6 },
      { voice: 'shaker', steps: 'o.o.o.o.o.o.o.o.', gain: 0.3 },
    ],
  },
  buenosAires: {
    bpm: 120,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'bass', steps: 'x..x..x.x.x.x...', gain: 1 },
      { voice: 'clap', steps: '....x.......x...', gain: 0.8, people: 20 },
    ],
  },
  zagreb: {
    bpm: 104,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'clap', steps: 'x...x...x.x.x...', gain: 1, people: 30 },
      { voice: 'bass', steps: 'x...x...x.x.x...', gain: 0.6 },
    ],
  },
  bucharest: {
    bpm: 96,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'clap', steps: 'x..x..x.x..x..x.', gain: 1, people: 30 },
      { voice: 'stomp', steps: 'x.......x.......', gain: 0.5 },
    ],
  },
  dusseldorf: {
    bpm: 110,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'bass', steps: 'x...x...x...x...', gain: 1 },
      { voice: 'clap', steps: 'x.x.x...x.x.x...', gain: 0.8, people: 25 },
    ],
  },
  paris: {
    bpm: 124,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'clap', steps: 'x...x...x...x...', gain: 1, people: 40 },
      { voice: 'bass', steps: 'x.......x.......', gain: 0.6 },
    ],
  },
  beijing: {
    bpm: 100,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'bass', steps: 'x..x....x..x....', gain: 1 },
      { voice: 'stick', steps: 'x..x....x..x....', gain: 0.4, tune: 0.7 },
      { voice: 'clap', steps: 'x..x....x..x....', gain: 0.7, people: 40 },
    ],
  },
  seoul: {
    bpm: 80,
    stepsPerBeat: 3,
    tracks: [
      { voice: 'bass', steps: 'x.....x..x..', gain: 1 },
      { voice: 'tom', steps: '...x.....x.x', gain: 0.7 },
      { voice: 'stick', steps: 'x..x..x..x..', gain: 0.35, tune: 1.2 },
    ],
  },
  mumbai: {
    bpm: 112,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'bass', steps: 'x..x..x.x..x..x.', gain: 1 },
      { voice: 'tom', steps: '.o.o.o..o.o.o.oo', gain: 0.55 },
      { voice: 'shaker', steps: 'oooooooooooooooo', gain: 0.25 },
    ],
  },
  chennai: {
    bpm: 104,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'bass', steps: 'x..x..x...x..x..', gain: 1 },
      { voice: 'tom', steps: '..o...o...o...o.', gain: 0.5 },
    ],
  },
  havana: {
    bpm: 100,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'stick', steps: 'x..x...x..x.x...', gain: 1 },
      { voice: 'tom', steps: '......o.o.....o.', gain: 0.6, tune: 1.1 },
    ],
  },
  mexicoCity: {
    bpm: 116,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'clap', steps: 'x...x...x...x.x.', gain: 1, people: 20 },
      { voice: 'bass', steps: 'x.......x.......', gain: 0.6 },
    ],
  },
  johannesburg: {
    bpm: 108,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'stomp', steps: 'x...x...x...x...', gain: 1 },
      { voice: 'clap', steps: '..x...x...x...x.', gain: 0.8, people: 25 },
    ],
  },
  taipei: {
    bpm: 120,
    stepsPerBeat: 4,
    tracks: [{ voice: 'stick', steps: 'x.x...x.x...x.x.', gain: 1, tune: 0.8 }],
  },
  singapore: {
    bpm: 116,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'bass', steps: 'x...x...x...x...', gain: 1 },
      { voice: 'stick', steps: '..x...x...x...x.', gain: 0.5, tune: 0.8 },
    ],
  },
  ironApplause: {
    bpm: 100,
    stepsPerBeat: 4,
    humanS: 0.012,
    tracks: [{ voice: 'clap', steps: 'x.x.x.x.x.x.x.x.', gain: 1, people: 60 }],
  },
  cairo: {
    bpm: 76,
    stepsPerBeat: 4,
    tracks: [
      { voice: 'bass', steps: 'x.......x..x....', gain: 1, tune: 0.8 },
      { voice: 'tom', steps: '....o.......o...', gain: 0.5, tune: 0.8 },
    ],
  },
} as const satisfies Record<string, RhythmPattern>;
