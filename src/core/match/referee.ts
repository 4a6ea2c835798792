/** What happens to the ball in a rally, turned into a point with its reason, or a let. */

import { otherSide, type Side } from '#core/physics/physicsConfig';
import type { PointReason, RallyEvent, RallyState } from './matchState';

/** Peers send a point's reason as its place in this list. */
export const pointReasons: readonly PointReason[] = [
  'serve-missed',
  'serve-fault',
  'double-bounce',
  'missed-table',
  'own-side',
  'double-hit',
  'volley',
  'not-returned',
  'stall',
];

/**
 * Both bounce records describe the ball since the last counted strike: the counts are indexed by
 * side, the order lists the sides. No last hitter means that the toss is still up.
 */
export function newRally(server: Side): RallyState {
  return {
    server,
    lastHitter: null,
    serving: true,
    bounces: [0, 0],
    bounceOrder: [],
    serveTouchedNet: false,
    outcome: null,
  };
}

/** The rally after the event; the given one stays as it was. */
export function refereeRally(rally: RallyState, event: RallyEvent): RallyState {
  // The first outcome is final, so late events can't turn a point around.
  if (rally.outcome) return rally;
  // The judges below write into the rally they get. The spread alone would share both arrays with
  // the caller's rally, and a bounce would then change the old state too.
  const next: RallyState = {
    ...rally,
    bounces: [rally.bounces[0], rally.bounces[1]],
    bounceOrder: [...rally.bounceOrder],
  };
  switch (event.type) {
    case 'hit':
      return judgeHit(next, event.side, event.overTable);
    case 'net':
      // Only a struck serve can clip the net with effect; a touch during the toss or later in the
      // rally leaves no trace.
      if (next.serving && next.lastHitter !== null) next.serveTouchedNet = true;
      return next;
    case 'table':
      return judgeBounce(next, event.side);
    case 'floor':
    case 'tableSide':
    case 'stall':
      return judgeEnd(next, event.type === 'stall');
  }
}

function judgeHit(rally: RallyState, side: Side, overTable: boolean): RallyState {
  const hitter = rally.lastHitter;
  if (hitter === null) {
    // Before the serve only the server's strike counts; one by the receiver passes without
    // penalty.
    if (side === rally.server) rally.lastHitter = side;
    return rally;
  }
  if (side === hitter) return point(rally, otherSide(hitter), 'double-hit');

  // Two recorded bounces are enough as proof of a good serve, because a wrong order has already
  // ended the rally in judgeBounce.
  const serveArrived = !rally.serving || rally.bounceOrder.length === 2;
  if (rally.bounces[side] >= 1 && serveArrived) {
    rally.lastHitter = side;
    rally.serving = false;
    // The next stroke starts with clean counts; an old bounce would otherwise count toward a
    // double bounce.
    rally.bounces = [0, 0];
    rally.bounceOrder = [];
    return rally;
  }
  // The ball has not bounced for the striker. Over the table the striker is at fault; behind it
  // the ball had already flown long, so the last hitter loses.
  return overTable ? point(rally, hitter, 'volley') : point(rally, side, 'missed-table');
}

function judgeBounce(rally: RallyState, side: Side): RallyState {
  const hitter = rally.lastHitter;
  if (hitter === null) return point(rally, otherSide(rally.server), 'serve-missed');
  const receiver = otherSide(hitter);
  rally.bounces[side] += 1;
  rally.bounceOrder.push(side);

  if (rally.serving) {
    const order = rally.bounceOrder;
    const atSecond = order.length === 2;
    // With server 0 the order [1] fails at once and [0, 0] fails at the second bounce. A third
    // bounce, as in [0, 1, 1], passes here and is caught as a double bounce below.
    if (order[0] !== hitter || (atSecond && order[1] !== receiver)) {
      return point(rally, receiver, 'serve-fault');
    }
    // Comes after the order check, so a serve that touches the net and then lands wrongly is a
    // fault and not a let.
    if (atSecond && rally.serveTouchedNet) {
      rally.outcome = { kind: 'let' };
      return rally;
    }
  } else if (side === hitter) {
    return point(rally, receiver, 'own-side');
  }
  return rally.bounces[receiver] >= 2 ? point(rally, hitter, 'double-bounce') : rally;
}

/** The ball is out of play, or nothing has happened to it for too long. */
function judgeEnd(rally: RallyState, stalled: boolean): RallyState {
  const hitter = rally.lastHitter;
  if (hitter === null) return point(rally, otherSide(rally.server), 'serve-missed');
  const receiver = otherSide(hitter);
  // Good means that the ball landed where it had to, so the hitter wins however it ends. A serve
  // needs both bounces, a later stroke just one on the receiver's half.
  const good = rally.serving ? rally.bounceOrder.length >= 2 : rally.bounces[receiver] >= 1;
  if (good) return point(rally, hitter, stalled ? 'stall' : 'not-returned');
  if (rally.serving) return point(rally, receiver, 'serve-fault');
  return point(rally, receiver, stalled ? 'stall' : 'missed-table');
}

/**
 * Writes into the rally it is given, so it must get the copy made by refereeRally and not a
 * caller's state.
 */
function point(rally: RallyState, winner: Side, reason: PointReason): RallyState {
  rally.outcome = { kind: 'point', winner, reason };
  return rally;
}

/** Whether the side may legally strike the ball now. */
export function mayStrike(rally: RallyState, side: Side): boolean {
  if (rally.outcome) return false;
  if (rally.lastHitter === null) return side === rally.server;
  // Nobody strikes twice in a row, and the ball must have bounced exactly once on the side's own
  // half.
  if (side === rally.lastHitter || rally.bounces[side] !== 1) return false;
  return !rally.serving || rally.bounceOrder.length === 2;
}
