/** Bright splinters that fly up and fan out, thrown where a match was won. */

import { clamp } from '#core/maths/detMath';
import { makeElement } from '#elements/makeElement';
import { tryAnimate } from './hud/motion';

interface Shard {
  x: number; // px from the middle of the burst, where it starts
  y: number;
  dx: number; // px, how far it flies
  dy: number;
  rot: number; // degrees at the end
  skew: number; // degrees
  w: number; // px
  h: number;
  bright: boolean; // of the lighter colour
  delay: number; // ms
  duration: number; // ms
}

interface BurstSpec {
  count: number;
  width: number; // px, of the line that the shards start from
  maxMs: number; // from the first to the last one's end
}

const most = 60;
const fanDeg = 55; // to either side
const jitterDeg = 24;

/** The same numbers from `random` (0 to below 1) give the same shards. */
export function makeShards({ count, width, maxMs }: BurstSpec, random: () => number): Shard[] {
  const total = Math.floor(clamp(count, 0, most));
  return Array.from({ length: total }, (_, index) => {
    const across = (index + random()) / total - 0.5;
    const angle = ((-90 + across * 2 * fanDeg + (random() - 0.5) * jitterDeg) * Math.PI) / 180;
    const speed = 140 + random() * 220;
    const delay = Math.round(random() * 120);
    return {
      x: across * width,
      dx: Math.cos(angle) * speed,
      dy: Math.sin(angle) * speed,
      delay,
      duration: Math.round(Math.min(maxMs - delay, 900 + random() * 600)),
      y: random() * 12,
      rot: (random() - 0.5) * 540,
      skew: -20 + (random() - 0.5) * 10,
      w: 4 + random() * 5,
      h: 12 + random() * 16,
      bright: random() < 0.62,
    };
  });
}

export function shardElement(shard: Shard): HTMLElement {
  const className = shard.bright ? 'fx-shard bright' : 'fx-shard';
  return makeElement('i', { class: className, style: `width: ${shard.w}px; height: ${shard.h}px` });
}

export function throwShard(element: HTMLElement, shard: Shard): Animation | null {
  const { x, y, dx, dy, rot, skew, delay, duration } = shard;
  const at = (way: number, turn: number, scale: number, drop = 0): string =>
    `translate(${x + dx * way}px, ${y + dy * way + drop}px) rotate(${rot * turn}deg) skewX(${skew}deg) scale(${scale})`;
  return tryAnimate(
    element,
    [
      { opacity: 0, transform: at(0, 0, 0.5) },
      { opacity: 1, transform: at(0.25, 0.2, 1), offset: 0.08 },
      { opacity: 1, transform: at(0.9, 0.75, 1), offset: 0.6 },
      { opacity: 0, transform: at(1, 1, 0.8, 40) },
    ],
    { duration, delay, easing: 'cubic-bezier(0.12, 0.7, 0.3, 1)', fill: 'both' },
  );
}
