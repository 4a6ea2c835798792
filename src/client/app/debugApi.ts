/**
 * The game as tests and developers reach it: `__brim`, on pages opened with `?debug`.
 *
 * What reads answers null when there is nothing to read; what acts answers whether it could.
 */

import type { PointerInput } from '#client/input/PointerInput';
import { areaToPad, padToArea } from '#client/input/padLayout';
import { padEncode, padPointOf } from '#client/input/padZone';
import type { TouchPad } from '#client/input/TouchPad';
import type { ZoomGestures } from '#client/input/ZoomGestures';
import type { MatchPresenter } from '#client/MatchPresenter';
import { usualRubbers } from '#core/match/matchRules';
import { vec } from '#core/maths/vec3';
import type { BallState, Side } from '#core/physics/physicsConfig';
import { interceptPoint } from '#core/physics/prediction';
import { tornadoShot } from '#core/strokes/powerShot';
import { debugShotFeed, debugStrokeFeed } from '#engine/testFeeds';
import type { Arena } from '#render/Arena';
import type { Court } from './Court';
import { rallyProps } from './matchFigures';
import type { PaddleControl } from './PaddleControl';

interface Parts {
  readonly arena: Arena;
  readonly court: Court;
  readonly input: PointerInput;
  readonly pad: TouchPad | null;
  readonly paddle: PaddleControl;
  readonly zoom: ZoomGestures;
}

export type DebugApi = ReturnType<typeof makeDebugApi>;

export function makeDebugApi({ arena, court, input, pad, paddle: control, zoom }: Parts) {
  const view = () => court.presenter?.view ?? null;
  const local = () => court.presenter?.local ?? null;
  const tally = () => court.presenter?.tally ?? null;

  /** An online match is not to be tampered with. */
  const localPlay = () => (court.session?.kind === 'online' ? null : court.session);
  const act = (change: (presenter: MatchPresenter) => void): boolean => {
    const presenter = localPlay()?.s.presenter ?? null;
    if (presenter) change(presenter);
    return presenter !== null;
  };
  const feed = (
    side: Side,
    ball: BallState | null,
    options?: { serve?: boolean; tornado?: boolean },
  ): boolean => ball !== null && act((presenter) => presenter.debugFeed(side, ball, options));

  return {
    state: view,
    score: () => view()?.score ?? null,
    side: () => local()?.side ?? 0,
    project: (x: number, y: number, z: number) => arena.project(x, y, z),
    zoom: () => ({ chosen: zoom.zoom, drawn: arena.zoom }),
    paused: () => localPlay()?.s.isPaused ?? null,
    lab: () => {
      if (court.session?.kind !== 'lab') return null;
      const { options, progress, misses, idleReturns } = court.session.s;
      return { drill: options.drill.id, ...progress, misses: [...misses], idleReturns };
    },
    howto: () => (court.session?.kind === 'tutorial' ? court.session.s.progress : null),
    stats: () => court.presenter?.stats ?? null,
    rallies: () => {
      const kind = court.session?.kind;
      return kind === 'single' || kind === 'online' ? rallyProps(court.presenter) : {};
    },
    matchPhysics: () => local()?.physics ?? null,
    engine: () => {
      const physics = court.session?.s.physics;
      return physics ? { engine: physics.engine, profile: physics.profile } : null;
    },
    rubbers: () => {
      const { session } = court;
      if (session?.kind === 'online') return session.s.rubbers;
      return session?.kind === 'single' ? (session.s.options.rubbers ?? usualRubbers) : null;
    },
    arcade: () => view()?.arcade ?? null,

    // The player's hand
    racket: () => local()?.current ?? null,
    pointer: () => local()?.pointer ?? null,
    keepingSwipe: () => local()?.keeping ?? null,
    control: () => (court.session ? control.current : null),
    pad: () => {
      if (!pad) return null;
      const { shown, position, gliding, counts } = pad;
      return { shown, position, gliding, counts: { ...counts }, ...pad.describe() };
    },
    /** Where to touch the pad so that the paddle goes to what lies under this place of the screen. */
    padPoint: (clientX: number, clientY: number) => {
      const paddle = local();
      const { layout = null, zone } = pad?.describe() ?? {};
      if (!paddle || !layout || !zone) return null;
      const { x, y } = areaToPad(clientX, clientY, input.box);
      const point = arena.pointerToPlane(x, y, paddle.planeY);
      return point && padToArea(padEncode(padPointOf(point, paddle.side), zone), layout.area);
    },
    arm: () => input.queueArm(),

    // What has happened
    localHits: () => tally()?.localHits ?? null,
    tossRequests: () => court.presenter?.tossRequests ?? null,
    lastLocalHitSpeed: () => tally()?.lastLocalHitSpeed ?? null,
    edges: () => tally()?.edges ?? null,
    spinShots: () => {
      const played = tally();
      if (!played) return null;
      const { corkShots, floats, ghostServes, whips, lastHit, lastBounce, recentBounces, localHits } = played;
      return { corkShots, floats, ghostServes, whips, lastHit, lastBounce, recentBounces, localHits };
    },
    shapes: () => {
      const played = tally();
      if (!played) return null;
      return {
        ...played.shapes,
        lastHit: played.lastHit,
        recentHits: played.recentHits,
        smashCue: arena.smashCueShown,
        meetY: local()?.meetY ?? null,
        charge: input.charge(),
      };
    },
    /** Where the player can expect to meet the ball: on the screen, in the arena, and in how many seconds. */
    intercept: (depth?: number) => {
      const paddle = local();
      const now = view();
      if (!paddle || !now) return null;
      const { side, physics, measured } = paddle;
      const hasBounced = now.rally.bounces[side] >= 1;
      const meeting = interceptPoint(now.ball, side, physics, depth, hasBounced, measured);
      if (!meeting) return null;
      const { t, pos } = meeting;
      return { ...arena.project(pos.x, pos.y, pos.z), t, pos };
    },

    // Making things happen
    shot: (name: string) => {
      const physics = local()?.physics;
      return physics !== undefined && feed(0, debugShotFeed(name, physics));
    },
    feed: (name: string) => {
      const physics = local()?.physics;
      const stroke = physics ? debugStrokeFeed(name, physics) : null;
      return stroke !== null && feed(1, stroke.ball, { serve: stroke.serve });
    },
    tornado: (aimX = 0.25, side: Side = 0) => {
      const physics = local()?.physics;
      if (!physics || !view()?.arcade) return false;
      const from = vec(0.1, 0.95, side === 0 ? 1.6 : -1.6);
      return feed(side, tornadoShot(from, aimX, 0, side, physics), { tornado: true });
    },
    fillMeter: (side: Side = 0, value = 1) =>
      Boolean(view()?.arcade) && act((presenter) => presenter.debugMeter(side, value)),
    setScore: (points: [number, number]) => act((presenter) => presenter.debugScore(points)),
    freeze: (isFrozen: boolean) => {
      localPlay()?.s.setPaused(isFrozen);
      return localPlay() !== null;
    },
  };
}
