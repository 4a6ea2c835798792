/** What a stroke sounds like: by its speed, its spin, and how far from the middle of the blade the ball was met. */
import type { SoundGroup } from './soundGroups';

const PADDLE_SPEED_CLASSES = { medium: 5, hard: 7.5, smash: 9.6 } as const; // m/s

const chopSpin = 190; // rad/s of backspin that brush more than they hit

export function paddleSoundClass(speed: number, backspin = 0): SoundGroup {
  if (speed >= PADDLE_SPEED_CLASSES.smash) return 'paddle-smash';
  if (backspin >= chopSpin && speed < PADDLE_SPEED_CLASSES.hard) return 'paddle-chop';
  if (speed >= PADDLE_SPEED_CLASSES.hard) return 'paddle-hard';
  if (speed >= PADDLE_SPEED_CLASSES.medium) return 'paddle-medium';
  return 'paddle-soft';
}

export function paddleSoundGain(speed: number): number {
  return 0.45 + 0.55 * Math.min(1, Math.max(0, speed) / 12);
}

const RIM_MUFFLE = { from: 0.3, rate: 0.2, gain: 0.25, lowpassHz: 1800, leastShare: 0.35 } as const;

interface Muffling {
  rate: number;
  gain: number;
  lowpassHz: number; // 0 for none
}

/** `rim` runs from 0, the middle of the blade, to 1, its edge. */
export function muffleAtRim(rim: number): Muffling {
  const share = Math.min(1, Math.max(0, (rim - RIM_MUFFLE.from) / (1 - RIM_MUFFLE.from)));
  return {
    rate: 1 - RIM_MUFFLE.rate * share,
    gain: 1 - RIM_MUFFLE.gain * share,
    lowpassHz: share > 0 ? RIM_MUFFLE.lowpassHz / Math.max(RIM_MUFFLE.leastShare, share) : 0,
  };
}
