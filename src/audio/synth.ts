/**
 * Sounds made on the spot, from oscillators and one shared second of noise. Each is a short chain of nodes that is
 * scheduled at once and ends by itself.
 *
 * Times are seconds from the start of the sound.
 */

export interface SynthOutput {
  ctx: AudioContext;
  out: AudioNode;
  noise: AudioBuffer;
}

/** A value and the time at which it is reached: the first is set, the others are glided to. */
export type Glide = readonly (readonly [value: number, atS: number])[];

/** Exponential glides can't start or end at 0. */
export const silence = 0.0001;

function glide(param: AudioParam, now: number, [first, ...rest]: Glide): void {
  param.setValueAtTime(first[0], now + first[1]);
  for (const [value, at] of rest) param.exponentialRampToValueAtTime(value, now + at);
}

function shape(synth: SynthOutput, loudness: Glide): GainNode {
  const gain = synth.ctx.createGain();
  glide(gain.gain, synth.ctx.currentTime, loudness);
  gain.connect(synth.out);
  return gain;
}

export function playTone(
  synth: SynthOutput,
  waveform: OscillatorType,
  pitch: Glide,
  loudness: Glide,
  endS: number,
): void {
  const now = synth.ctx.currentTime;
  const tone = synth.ctx.createOscillator();
  tone.type = waveform;
  glide(tone.frequency, now, pitch);
  tone.connect(shape(synth, loudness));
  tone.start(now + pitch[0][1]);
  tone.stop(now + endS);
}

interface NoiseBand {
  type: 'bandpass' | 'lowpass';
  frequency: Glide;
  q?: number;
}

/** A slice of the noise, which lasts a second. */
export function playNoise(
  synth: SynthOutput,
  band: NoiseBand,
  loudness: Glide,
  offsetS: number,
  lengthS: number,
): void {
  const now = synth.ctx.currentTime;
  const startS = loudness[0][1];
  const source = synth.ctx.createBufferSource();
  source.buffer = synth.noise;
  const filter = synth.ctx.createBiquadFilter();
  filter.type = band.type;
  if (band.q !== undefined) filter.Q.value = band.q;
  glide(filter.frequency, now, band.frequency);
  source.connect(filter).connect(shape(synth, loudness));
  source.start(now + startS, offsetS);
  source.stop(now + startS + lengthS);
}

/** The click of a ball, or of a button: a short tone that drops to `toneHz`, and a puff of noise. */
export function playTock(
  synth: SynthOutput,
  toneHz: number,
  decayS: number,
  toneGain: number,
  noiseHz: number,
  noiseGain: number,
): void {
  const pitch: Glide = [
    [1.25 * toneHz, 0],
    [toneHz, 0.02],
  ];
  const toneLoudness: Glide = [
    [toneGain, 0],
    [silence, decayS],
  ];
  const noiseLoudness: Glide = [
    [noiseGain, 0],
    [silence, 0.03],
  ];
  playTone(synth, 'sine', pitch, toneLoudness, decayS + 0.02);
  const band: NoiseBand = { type: 'bandpass', frequency: [[noiseHz, 0]], q: 1.4 };
  playNoise(synth, band, noiseLoudness, 0.5 * Math.random(), 0.05);
}

/** A short tune, a note every `stepS`. */
export function playNotes(
  synth: SynthOutput,
  frequencies: readonly number[],
  stepS: number,
  gain: number,
  waveform: OscillatorType,
): void {
  frequencies.forEach((frequency, index) => {
    const start = index * stepS;
    const loudness: Glide = [
      [silence, start],
      [gain, start + 0.015],
      [silence, start + 0.22],
    ];
    playTone(synth, waveform, [[frequency, start]], loudness, start + 0.25);
  });
}

const claps = 90;

/** Two seconds of hands that tire. */
export function playApplause(synth: SynthOutput, level: number): void {
  for (let i = 0; i < claps; i++) {
    const start = 2 * Math.random();
    const loudness: Glide = [
      [(1 - start / 2.2) * 0.25 * level, start],
      [silence, start + 0.04],
    ];
    const band: NoiseBand = { type: 'bandpass', frequency: [[1200 + 2500 * Math.random(), 0]], q: 2 };
    playNoise(synth, band, loudness, 0.8 * Math.random(), 0.05);
  }
}

/** One second of white noise, the same every time. */
export function makeNoise(ctx: BaseAudioContext): AudioBuffer {
  const buffer = ctx.createBuffer(1, ctx.sampleRate, ctx.sampleRate);
  const samples = buffer.getChannelData(0);
  let state = 12345;
  for (let i = 0; i < samples.length; i++) {
    state = (Math.imul(state, 1103515245) + 12345) & 0x7fffffff;
    samples[i] = (state / 0x7fffffff) * 2 - 1;
  }
  return buffer;
}
