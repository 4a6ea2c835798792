/**
 * What a city plays through: its level, and a small room made of two echoes that feed themselves and lose their treble
 * on the way.
 */
import { audioConfig } from '#clientConfig';
import { AmbienceNodeSet, type LiveCount } from './AmbienceNodeSet';
import type { HallKind } from './cityRecipe';

const { ambience, crowd } = audioConfig;
const longestEchoS = 0.5;

interface Room {
  d1: DelayNode;
  d2: DelayNode;
  f1: GainNode; // feedback
  f2: GainNode;
  l1: BiquadFilterNode;
  l2: BiquadFilterNode;
  wet: GainNode;
}

/** What the crowd reactions steer. */
export interface SteeredVoice {
  freq: AudioParam;
  gain: AudioParam;
}

export interface AmbienceRig {
  ctx: AudioContext;
  set: AmbienceNodeSet;
  bus: GainNode;
  roomIn: GainNode | null; // none at low cost
  room: Room | null;
  reactIn: GainNode; // of the crowd's reactions
  voice: SteeredVoice | null; // made when first heard, like the next two
  whistle: SteeredVoice | null;
  applause: GainNode | null;
  bursts: number; // applause loops that play
}

export function buildAmbienceRig(
  ctx: AudioContext,
  out: AudioNode,
  live: LiveCount,
  lowCost: boolean,
): AmbienceRig {
  const set = new AmbienceNodeSet(ctx, live);
  const bus = set.gain(ambience.level);
  bus.connect(out);
  const reactIn = set.gain(crowd.level);
  reactIn.connect(bus);

  const clock = set.playing(ctx.createConstantSource()); // silent; its end says that the rig has faded out
  clock.offset.value = 0;
  clock.connect(bus);
  clock.start();

  const rig: AmbienceRig = {
    ctx,
    set,
    bus,
    roomIn: null,
    room: null,
    reactIn,
    voice: null,
    whistle: null,
    applause: null,
    bursts: 0,
  };
  if (lowCost) return rig;

  const roomIn = set.gain(1);
  reactIn.connect(roomIn);
  const wet = set.gain(1);
  wet.connect(bus);
  const echo = () => {
    const delay = set.add(ctx.createDelay(longestEchoS));
    const lowpass = set.filter('lowpass', 2000, 1);
    const feedback = set.gain(0);
    roomIn.connect(delay).connect(lowpass).connect(feedback).connect(delay);
    lowpass.connect(wet);
    return { delay, lowpass, feedback };
  };
  const [one, two] = [echo(), echo()];
  const room: Room = {
    d1: one.delay,
    d2: two.delay,
    f1: one.feedback,
    f2: two.feedback,
    l1: one.lowpass,
    l2: two.lowpass,
    wet,
  };
  return { ...rig, roomIn, room };
}

export function setHall({ ctx, room }: AmbienceRig, hall: HallKind): void {
  if (!room) return;
  const { delayS, feedback, lowpassHz, wet } = ambience.halls[hall];
  const now = ctx.currentTime;
  room.d1.delayTime.setValueAtTime(delayS, now);
  room.d2.delayTime.setValueAtTime(delayS * 1.37, now);
  room.f1.gain.setValueAtTime(feedback, now);
  room.f2.gain.setValueAtTime(feedback * 0.9, now);
  room.l1.frequency.setValueAtTime(lowpassHz, now);
  room.l2.frequency.setValueAtTime(lowpassHz * 0.8, now);
  room.wet.gain.setValueAtTime(wet, now);
}
