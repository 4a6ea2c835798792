import { expect, it } from 'vitest';
import { vec } from '#core/maths/vec3';
import type { FrameView } from '#wire/engineProtocol';
import { ViewCorrectionBlend } from './ViewCorrectionBlend';

/** A ball that flies along x at 2 m/s, unless a correction moved it. */
function viewAt(time: number, corrections = 0, moved = 0, phase: FrameView['phase'] = 'rally'): FrameView {
  const racket = { pos: vec(), vel: vec(), normal: vec() };
  return {
    tick: 0,
    time,
    corrections,
    phase,
    phaseTick: 0,
    ball: { pos: vec((2 * time) / 1000 + moved), vel: vec(2), spin: vec() },
    rackets: [racket, racket],
    rally: { server: 0, lastHitter: 0, bounces: [0, 0] },
    score: { points: [0, 0], games: [0, 0], firstServer: 0, winner: null },
  };
}

it('slides over a short correction', () => {
  const blend = new ViewCorrectionBlend(50, 0.5);
  blend.see(viewAt(0));
  blend.see(viewAt(100, 1, 0.2));
  expect(blend.offset.x).toBeCloseTo(-0.2); // drawn where it was
  blend.decay(0.05);
  expect(blend.offset.x).toBeCloseTo(-0.2 / Math.E);
  expect(blend.drawnJump.max).toBeCloseTo(0.2 * (1 - 1 / Math.E));
});

it('slides as well when the word of a serve comes late', () => {
  const blend = new ViewCorrectionBlend(50, 0.5);
  blend.see(viewAt(0, 0, 0, 'toss'));
  blend.see(viewAt(100, 1, 0.2));
  expect(blend.offset.x).toBeCloseTo(-0.2);
});

it('jumps when it can’t be hidden', () => {
  const blend = new ViewCorrectionBlend(50, 0.5);
  blend.see(viewAt(0));
  blend.see(viewAt(100, 1, 0.6));
  expect(blend.offset.x).toBe(0);
  expect(blend.drawnJump.last).toBeCloseTo(0.6);
});

it('forgets corrections when the phase changes', () => {
  const blend = new ViewCorrectionBlend(50, 0.5);
  blend.see(viewAt(0));
  blend.see(viewAt(100, 1, 0.2));
  blend.see(viewAt(110, 2, 0.4, 'pointOver'));
  expect(blend.offset.x).toBe(0);
});
