/**
 * Whether a record that came from another device is a whole match state. What passes can be restored and played
 * on without a further look at it.
 */
import { isRecord } from '#core/maths/canonicalJson';
import type { MatchPhase, MatchState, SpinFaultKind } from './matchState';
import { pointReasons } from './referee';

const phases: readonly MatchPhase[] = ['serveReady', 'toss', 'rally', 'pointOver', 'matchOver'];
const spinFaults: readonly SpinFaultKind[] = ['net', 'long', 'wide'];
/**
 * One second at 120 ticks a second.
 */
const longestTrace = 120; // ticks of chop speeds; a match keeps far fewer
const mostBounces = 1000; // since the last stroke: a serve that spins back over the net dribbles on for long

type Check = (value: unknown) => boolean;

/**
 * isMatch is built further down the module, which works because this body runs only when it is
 * called.
 */
export function isMatchState(value: unknown): value is MatchState {
  return isMatch(value);
}

/**
 * Number.isFinite converts nothing, so '5' and null fail along with NaN and the infinities.
 */
const isNumber: Check = (value) => Number.isFinite(value);
/**
 * Refuses -1, 1.5 and 2 ** 53. Number() changes nothing here: the value is already known to be a
 * number, but its type is still unknown.
 */
const isCount: Check = (value) => Number.isSafeInteger(value) && Number(value) >= 0;
const isFlag: Check = (value) => typeof value === 'boolean';
const isSide: Check = (value) => value === 0 || value === 1;

function oneOf(known: readonly unknown[]): Check {
  return (value) => known.includes(value);
}

function orNull(check: Check): Check {
  return (value) => value === null || check(value);
}

function pairOf(check: Check): Check {
  return (value) => Array.isArray(value) && value.length === 2 && check(value[0]) && check(value[1]);
}

/**
 * The length is compared first, so an overlong list is refused before its items are looked at. An
 * empty list passes.
 */
function listOf(check: Check, longest: number): Check {
  return (value) => Array.isArray(value) && value.length <= longest && value.every(check);
}

/**
 * Lists the members once, when the check is built. Each must be the record's own, so a missing or
 * inherited one fails; additional members are let through.
 */
function recordOf(members: Readonly<Record<string, Check>>): Check {
  const checks = Object.entries(members);
  return (value) =>
    isRecord(value) && checks.every(([name, check]) => Object.hasOwn(value, name) && check(value[name]));
}

const isVector = recordOf({ x: isNumber, y: isNumber, z: isNumber });
const isPose = recordOf({ pos: isVector, vel: isVector, normal: isVector });
/**
 * curl stands outside isPose because recordOf demands every member it names, and a racket may lack
 * this one. A curl of null fails.
 */
const isRacket: Check = (value) =>
  isPose(value) && isRecord(value) && (value.curl === undefined || isNumber(value.curl));

/**
 * A let carries no winner or reason, so it needs a check apart from that of a point.
 */
const isLet = recordOf({ kind: oneOf(['let']) });
const isPoint = recordOf({ kind: oneOf(['point']), winner: isSide, reason: oneOf(pointReasons) });

const isRally = recordOf({
  server: isSide,
  lastHitter: orNull(isSide),
  serving: isFlag,
  bounces: pairOf(isCount),
  bounceOrder: listOf(isSide, mostBounces),
  serveTouchedNet: isFlag,
  outcome: orNull((value) => isLet(value) || isPoint(value)),
});

/**
 * Has to be kept in step with MatchState by hand: the members are plain string keys here, so the
 * type checker won't report one that was left out.
 */
const isMatch = recordOf({
  tick: isCount,
  phase: oneOf(phases),
  phaseTick: isCount,
  ball: recordOf({ pos: isVector, vel: isVector, spin: isVector }),
  rackets: pairOf(isRacket),
  rally: isRally,
  score: recordOf({
    points: pairOf(isCount),
    games: pairOf(isCount),
    firstServer: isSide,
    winner: orNull(isSide),
  }),
  lastActivityTick: isCount,
  awaitingPoint: isFlag,
  spinFault: orNull(recordOf({ side: isSide, kind: oneOf(spinFaults) })),
  chop: pairOf(listOf(isNumber, longestTrace)),
  hitChop: isNumber,
  arcade: orNull(
    recordOf({
      meter: pairOf(isNumber),
      armed: pairOf(isFlag),
      rallyHits: isCount,
      tornado: orNull(isSide),
      tornados: pairOf(isCount),
      pointNo: isCount,
      game: isCount,
      wind: isVector,
      slow: isFlag,
      seed: isCount,
    }),
  ),
});
