/*
 * Flies a ball through BallTrails frame by frame in a real three.js scene, with no renderer and a
 * stub for the page. `court` builds the scene and hands out helpers that share one ball, so a test
 * can move it between calls to `play`. Results are read from the source, the counts of living
 * parts and what remains in the scene.
 */
import { PerspectiveCamera, Scene } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { type TrailKind, trailKinds } from '#core/catalogue/lookTypes';
import type { Side } from '#core/physics/physicsConfig';
import type { ArenaFrame } from '#view/arenaFrame';
import { BallTrails } from './BallTrails';

/** Pictures arrive at once. */
class Picture extends EventTarget {
  /**
   * The event fires inside the assignment, so a listener must be attached before `src` is set, as
   * three's image loader does.
   */
  set src(_: string) {
    this.dispatchEvent(new Event('load'));
  }
}

// three creates its images through `document.createElementNS`, so this one function is enough of a
// page.
beforeEach(() => vi.stubGlobal('document', { createElementNS: () => new Picture() }));
afterEach(() => vi.unstubAllGlobals());

const racket = { pos: { x: 0, y: 0, z: 0 }, vel: { x: 0, y: 0, z: 0 }, normal: { x: 0, y: 0, z: 1 } };
const opponent = { kind: 'motes', colors: [0xff0000], strength: 1 } as const;

/** A ball that flies away from the player at 8 m/s. */
function court() {
  const scene = new Scene();
  const trails = new BallTrails({ scene, camera: new PerspectiveCamera(), ballSize: 0.054 });
  const ball = { x: 0, y: 1, z: 1.3 };
  const play = (
    seconds: number,
    { lastHitter = 0 as Side, ballVisible = true, speed = 8, dtS = 1 / 60 } = {},
  ) => {
    // The number of frames depends on `seconds` alone, not on `dtS`: five seconds with `dtS` 0 are
    // 300 frames in which no time passes.
    for (let frame = 0; frame < seconds * 60; frame++) {
      // At 8 m/s a frame moves the ball 0.13 m, well below the 0.65 m at which the tracker takes
      // it for put elsewhere.
      ball.z -= speed * dtS;
      const flight: ArenaFrame = {
        ball,
        ballVisible,
        ballVel: { x: 0, y: 0, z: -speed },
        rackets: [racket, racket],
        rally: { server: 0, lastHitter, bounces: [0, 0] },
      };
      trails.update(flight, dtS);
    }
  };
  const wear = (kind: TrailKind) => trails.setLook({ kind, colors: [0xffffff, 0x00ff00], additive: false });
  return { scene, trails, ball, play, wear };
}

test.each(trailKinds)(
  '%s follows the ball, takes a stroke and a bounce, and leaves nothing behind',
  (kind) => {
    const { scene, trails, ball, play, wear } = court();
    wear(kind);
    play(0.2);
    const flying = trails.alive('look');
    expect(flying).toBeGreaterThan(0);
    trails.hit(ball, { x: 0, y: 0, z: -8 }, 8, false, 0);
    // A bounce reaches the look's trail only while that is the source, which the flight before it
    // has seen to.
    trails.bounce(ball, 2);
    play(0.1);
    expect(trails.alive('look')).toBeGreaterThan(0);
    play(1, { ballVisible: false });
    expect(trails.alive('look')).toBe(0);
    trails.dispose();
    expect(scene.children).toEqual([]);
  },
);

test.each(['sparks', 'zip', 'ruler', 'ink'] as const)(
  '%s draws no bridge to a ball that was put elsewhere',
  (kind) => {
    const { trails, ball, play, wear } = court();
    wear(kind);
    play(0.05);
    const before = trails.alive('look');
    // Three metres in one frame are beyond `farthestFlight`, so the path has to start anew instead
    // of being filled in.
    ball.z += 3;
    play(1 / 60);
    expect(trails.alive('look')).toBeLessThan(before + 5); // three metres would take dozens
  },
);

test.each(['silk', 'zip', 'sparks', 'squadron'] as const)('%s stays while play is frozen', (kind) => {
  const { trails, play, wear } = court();
  wear(kind);
  play(0.2);
  const before = trails.alive('look');
  play(5, { dtS: 0 });
  expect(trails.alive('look')).toBeGreaterThanOrEqual(before);
});

test('the ball draws one trail at a time', () => {
  const { trails, play, wear } = court();
  const source = (lastHitter: Side) => {
    play(0.1, { lastHitter });
    return trails.source;
  };
  expect(source(1)).toBeNull();
  wear('zip');
  expect(source(1)).toBe('look');
  trails.setOpponent(opponent);
  // Has to come before `tornado` is set below: it makes the whirlwind's trail and resets the flag.
  trails.setArcade(true);
  expect([source(0), source(1)]).toEqual(['look', 'opponent']);
  play(1, { lastHitter: 1 });
  expect([trails.alive('look'), trails.alive('opponent') > 0]).toEqual([0, true]);
  trails.tornado = true;
  expect([source(0), source(1), trails.alive('tornado') > 0]).toEqual(['tornado', 'tornado', true]);
  // Seen from the other side, the strokes of side 0 are now the opponent's.
  trails.viewSide = 1;
  trails.tornado = false;
  expect([source(0), source(1)]).toEqual(['opponent', 'look']);
});
