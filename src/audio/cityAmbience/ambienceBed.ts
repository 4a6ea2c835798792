/** The bed of a venue: room tone, murmur, weather and city, and a rhythm, each a loop behind a filter that sways. */
import { audioConfig } from '#clientConfig';
import { AmbienceNodeSet, chain, type LiveCount } from './AmbienceNodeSet';
import type { AmbienceRig } from './ambienceRig';
import { fadeToSilence } from './automation';
import {
  type AmbienceLayer,
  type CityRecipe,
  isScatterKind,
  LAYER_GAINS,
  type RecipeRhythm,
  type ScatterKind,
} from './cityRecipe';

/**
 * The config is read once, when the module loads, and the fade time, send levels, drift and
 * cutoffs below all come from it.
 */
const { ambience } = audioConfig;

interface BedRhythm {
  gain: GainNode;
  /**
   * Kept apart from the gain, since a "celebrate" rhythm starts with its gain at 0 and would
   * otherwise lose its level.
   */
  base: number; // level while it plays
  mode: RecipeRhythm['mode'];
}

export interface AmbienceBed {
  key: string;
  set: AmbienceNodeSet;
  fades: readonly GainNode[]; // of the bed and of its echo
  tension: GainNode; // of the murmur, which the crowd's reactions swell and cut
  rhythm: BedRhythm | null;
}

interface BedSpec {
  key: string;
  recipe: CityRecipe;
  crowd: number; // 0 to 1
  layers: readonly AmbienceLayer[];
  rhythm: RecipeRhythm | null;
  white: AudioBuffer;
  murmur: AudioBuffer | null;
  rhythmBuf: AudioBuffer | null;
  scatter: (kind: ScatterKind) => AudioBuffer | null;
}

interface Band {
  type: BiquadFilterType;
  hz: number;
  q?: number;
}

/** Noise behind filters; how its gain and its first filter sway. */
interface NoiseLayer {
  bands: readonly Band[];
  /**
   * In Hz, drawn once for each layer: water gets 1.7 to 2.3, while sea has no spread and sways at
   * 1/8 unless its recipe gives a swell time.
   */
  swayHz: readonly [least: number, spread: number];
  sway: number; // share of the gain
  /**
   * Hz to either side of the first band: the sea's 900 moves between 550 and 1250. It must stay
   * below that band's own frequency.
   */
  sweepHz?: number;
}

type NoiseKind = Exclude<AmbienceLayer['kind'], ScatterKind | 'hum'>;

/**
 * Traffic runs through two lowpasses in a row, so its treble falls off twice as steeply as with
 * one.
 */
const noiseLayers: Readonly<Record<NoiseKind, NoiseLayer>> = {
  sea: { bands: [{ type: 'lowpass', hz: 900 }], swayHz: [1 / 8, 0], sway: 0.8, sweepHz: 350 },
  water: { bands: [{ type: 'bandpass', hz: 1600, q: 0.8 }], swayHz: [1.7, 0.6], sway: 0.35 },
  wind: { bands: [{ type: 'bandpass', hz: 520, q: 2 }], swayHz: [0.07, 0.04], sway: 0.6, sweepHz: 260 },
  traffic: {
    bands: [
      { type: 'lowpass', hz: 220 },
      { type: 'lowpass', hz: 260 },
    ],
    swayHz: [0.05, 0.03],
    sway: 0.35,
  },
};

/**
 * Every layer ends in `fade` and so in the rig's bus; murmur and rhythm also go to the room
 * through `echo`. A missing buffer leaves out its layer and the rest still plays. The caller keeps
 * the returned bed, because fadeBed needs its gains and its node set to end it.
 */
export function startAmbienceBed(
  rig: AmbienceRig,
  spec: BedSpec,
  live: LiveCount,
  start: number,
): AmbienceBed {
  const { recipe, crowd } = spec;
  const set = new AmbienceNodeSet(rig.ctx, live);
  const filter = ({ type, hz, q = Math.SQRT1_2 }: Band) => set.filter(type, hz, q);
  const noise = () => set.loop(spec.white, start, 0.97 + 0.06 * Math.random());
  // The 0 set at `start` anchors the ramp: a bed that starts in the future stays silent until then
  // and takes the full fade time from there.
  const fadeIn = (out: AudioNode) => {
    const volume = set.gain(0);
    volume.gain.setValueAtTime(0, start);
    volume.gain.linearRampToValueAtTime(1, start + ambience.fadeInS);
    volume.connect(out);
    return volume;
  };
  const fade = fadeIn(rig.bus);
  // What is sent to the room does not pass through `fade`, so it needs a fade of its own. At low
  // cost there is no room, `echo` is null and sendToRoom does nothing.
  const echo = rig.roomIn && fadeIn(rig.roomIn);
  const sendToRoom = (node: AudioNode, level: number) => {
    if (echo) chain(node, set.gain(level), echo);
  };

  if (recipe.tone > 0) {
    const band = filter({ type: 'lowpass', hz: ambience.toneHz[recipe.hall] });
    chain(noise(), band, set.gain(recipe.tone * LAYER_GAINS.tone), fade);
  }

  // Made even when no murmur plays, so that a bed can always hand a tension gain to the crowd
  // stage. It multiplies the murmur level, with 1 as rest, and the room is fed after it, so swells
  // and cuts reach the echo too.
  const tension = set.gain(1);
  tension.connect(fade);
  sendToRoom(tension, ambience.send.murmur);
  const murmurLevel = recipe.murmur * crowd * LAYER_GAINS.murmur;
  if (spec.murmur && murmurLevel > 0) {
    const volume = set.gain(murmurLevel);
    chain(set.loop(spec.murmur, start), filter({ type: 'lowpass', hz: 1800 }), volume, tension);
    const drift = set.tone('sine', ambience.murmurDriftHz * (0.8 + 0.4 * Math.random()), start);
    // A node connected to a parameter adds to its value, so the level swings around murmurLevel by
    // the share murmurDrift, up and down alike.
    drift.connect(set.gain(ambience.murmurDrift * murmurLevel)).connect(volume.gain);
  }

  const addNoiseLayer = (kind: NoiseKind, level: number, swellS?: number) => {
    const { bands, swayHz, sway, sweepHz } = noiseLayers[kind];
    const volume = set.gain(level * LAYER_GAINS[kind]);
    const filters = bands.map(filter);
    chain(noise(), ...filters, volume, fade);
    // A layer's param is a time in seconds and replaces the drawn rate: 10 gives 0.1 Hz. Absent or
    // 0 falls back to the table.
    const hz = swellS ? 1 / swellS : swayHz[0] + swayHz[1] * Math.random();
    const modulator = set.tone('sine', hz, start);
    // The sine runs from -1 to 1, so sea at level 1, with a gain of 0.5, swings by 0.8 * 0.5 = 0.4
    // between 0.1 and 0.9. A share above 1 would push the gain below zero.
    modulator.connect(set.gain(sway * volume.gain.value)).connect(volume.gain);
    // The same sine moves the filter, so a layer gets brighter exactly as it gets louder.
    if (sweepHz) modulator.connect(set.gain(sweepHz)).connect(filters[0].frequency);
  };
  const addScatter = (kind: ScatterKind, level: number) => {
    const buffer = spec.scatter(kind);
    if (!buffer) return;
    const isOutside = kind === 'birds' || kind === 'insects'; // heard through the walls of a hall
    const muffled = isOutside && recipe.hall !== 'open' ? 0.7 : 1;
    chain(set.loop(buffer, start), set.gain(level * LAYER_GAINS.scatter * muffled), fade);
  };
  // A sawtooth holds all harmonics; at 50 Hz the lowpass leaves mainly those up to the sixth, at
  // 300 Hz.
  const addHum = (level: number, hz = 50) => {
    const band = filter({ type: 'lowpass', hz: 320 });
    chain(set.tone('sawtooth', hz, start), band, set.gain(level * LAYER_GAINS.hum), fade);
  };
  for (const { kind, level, param } of spec.layers) {
    if (level <= 0) continue;
    // The order matters to the types: once scatter kinds and the hum are ruled out, `kind` is a
    // NoiseKind and can index noiseLayers.
    if (isScatterKind(kind)) addScatter(kind, level);
    else if (kind === 'hum') addHum(level, param);
    else addNoiseLayer(kind, level, param);
  }

  const startRhythm = ({ level, mode }: RecipeRhythm, buffer: AudioBuffer): BedRhythm => {
    const base = level * LAYER_GAINS.rhythm * (0.6 + 0.4 * crowd);
    const { open, indoor } = ambience.rhythmLowpassHz;
    // A "celebrate" loop runs from the start at gain 0, so it only has to be turned up. Its send
    // is taken after this gain, which keeps the room silent as well.
    const volume = set.gain(mode === 'celebrate' ? 0 : base);
    const band = filter({ type: 'lowpass', hz: recipe.hall === 'open' ? open : indoor });
    chain(set.loop(buffer, start), band, volume, fade);
    sendToRoom(volume, ambience.send.rhythm);
    return { gain: volume, base, mode };
  };
  const rhythm = spec.rhythm && spec.rhythmBuf ? startRhythm(spec.rhythm, spec.rhythmBuf) : null;
  return { key: spec.key, set, fades: echo ? [fade, echo] : [fade], tension, rhythm };
}

/** `done` is called when the last of it has gone. */
export function fadeBed(bed: AmbienceBed, now: number, durationS: number, done?: () => void): void {
  for (const { gain } of bed.fades) fadeToSilence(gain, now, durationS);
  // The sources stop 0.05 s after the ramps have reached 0, so that the stop itself cannot be
  // heard.
  bed.set.stopAt(now + durationS + 0.05, done);
}
