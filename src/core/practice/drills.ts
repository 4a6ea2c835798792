/**
 * The drills of the Spin Lab: their words, the strokes they ask for and the balls of their machine.
 *
 * A ball's numbers are drawn in one fixed order, and only where a range is given: the machine goes on to use the
 * same generator, so a drill must take the same number of draws from it each time.
 */
import type { Rng } from '#core/maths/Rng';
import type { Drill, DrillShot } from './drillTypes';

/**
 * The ends needn't ascend: backspin is written from the weaker to the stronger, as in [-255,
 * -295].
 */
type Range = readonly [from: number, to: number];

/** The ranges of a `DrillShot`. A missing speed is left to the launch solver, missing spin is none. */
interface Balls {
  /**
   * Position is required, so each ball takes at least two draws. The other ranges add one each
   * where they are given.
   */
  x: Range;
  depth: Range;
  /**
   * Left out for serves and for the lob with an apex. The shot then carries speed 0, which tells
   * the solver to find one.
   */
  speed?: Range;
  /**
   * Negative values are backspin, so one range covers both kinds.
   */
  topspin?: Range;
  sidespin?: Range;
  cork?: Range;
  apex?: Range;
  height?: Range;
  /**
   * A plain flag, which takes no draw.
   */
  serve?: true;
}

/**
 * Taken from `Drill`, so the builders below follow any change to the signature there.
 */
type Feed = Drill['shot'];

/**
 * Takes the ranges once, when the list is built, and returns the function that draws a new ball at
 * each call. It keeps nothing between calls, so the generator alone decides the ball.
 */
const feed =
  (balls: Balls): Feed =>
  (rng) => {
    // A missing range gives 0 without touching the generator. Drawing a number and throwing it
    // away would shift all later draws.
    const draw = (range: Range | undefined) => (range ? rng.range(range[0], range[1]) : 0);
    // The properties are evaluated from top to bottom, so their order here is the order of the
    // draws. Swapping two lines would give other balls for the same seed. With topspin but no
    // speed, as in `smash-lob`, the third number drawn becomes the topspin.
    const shot: DrillShot = {
      x: draw(balls.x),
      depth: draw(balls.depth),
      speed: draw(balls.speed),
      topspin: draw(balls.topspin),
      sidespin: draw(balls.sidespin),
    };
    // The extras come after the five basic numbers, and their keys stay absent where no range is
    // given. An absent `height` means the machine's own launch height, which a 0 would not. The
    // test is on the range and not on the number drawn, so a cork of 0 would still be set.
    if (balls.cork) shot.cork = draw(balls.cork);
    if (balls.apex) shot.apex = draw(balls.apex);
    if (balls.height) shot.height = draw(balls.height);
    if (balls.serve) shot.serve = true;
    return shot;
  };

/** Balls that curl to either side, aimed at the other one. */
const eitherSide =
  (balls: Balls): Feed =>
  (rng) => {
    // The side is drawn before the ball, which makes six draws for `top-side`: the side, then x,
    // depth, speed, topspin and sidespin.
    const side = rng.next() < 0.5 ? -1 : 1;
    const shot = feed(balls)(rng);
    // Expects ranges of x and sidespin that aren't negative, and gives the two opposite signs. A
    // ball drawn with x 0.2 and sidespin 170 becomes x 0.2 with -170 for side -1, and x -0.2 with
    // 170 for side 1. A range that crossed zero would let some balls curl further toward the side
    // they are aimed at.
    shot.x *= -side;
    shot.sidespin *= side;
    return shot;
  };

/**
 * Only the chosen feed runs, so both must take the same number of draws or the count would vary
 * from ball to ball. For `float` that is one for the choice and four for either ball.
 */
const eitherOf =
  (first: Feed, second: Feed): Feed =>
  (rng: Rng) =>
    rng.next() < 0.5 ? first(rng) : second(rng);

/**
 * Metres from the centre line, the same to both sides.
 */
const wholeWidth: Range = [-0.45, 0.45];

/**
 * Both balls of the `float` drill share these ranges, so only the spin tells them apart. `as
 * const` keeps each pair a tuple, where a plain number array would not fit `Range`.
 */
const floatOrChop = { x: wholeWidth, depth: [0.8, 1.05], speed: [4.4, 5] } as const;

/**
 * The order here is also the order of `visibleDrills`, and ids must be unique, since a lookup
 * stops at the first match. Drills with `want` have `shape` as their fault, so a ball that lands
 * from another stroke is answered by the tip that describes the right one. Single-sided curl and
 * corkscrew drills shift x against the spin: `side-left` curls to the left and lands between -0.2
 * and 0.3. Adding or removing a range changes the number of draws that the drill takes.
 */
export const spinLabDrills: readonly Drill[] = [
  {
    id: 'topspin',
    name: 'Topspin',
    level: 1,
    hint: 'Topspin',
    fault: 'long',
    tip: 'Close the blade a little and brush forward over the ball',
    shot: feed({ x: wholeWidth, depth: [0.8, 1.1], speed: [5.5, 6.3], topspin: [140, 170] }),
  },
  {
    id: 'backspin',
    name: 'Backspin',
    level: 1,
    hint: 'Backspin',
    fault: 'net',
    tip: 'Open the blade and lift the ball with a swipe forward',
    shot: feed({ x: wholeWidth, depth: [0.7, 1], speed: [4.2, 4.8], topspin: [-255, -295] }),
  },
  {
    id: 'no-spin',
    name: 'No-spin',
    level: 1,
    hint: 'No spin',
    fault: 'long',
    tip: 'It only looks like backspin: flat blade, push through',
    shot: feed({ x: wholeWidth, depth: [0.75, 1.05], speed: [4.4, 5.2], topspin: [-8, 8] }),
  },
  {
    id: 'short',
    name: 'Short ball',
    level: 1,
    hint: 'Short backspin',
    fault: 'late',
    tip: 'Step in early, before the second bounce',
    coach: { net: 'Get under the ball and lift it gently over the net' },
    shot: feed({ x: [-0.35, 0.35], depth: [0.32, 0.45], speed: [2.8, 3.3], topspin: [-60, -90] }),
  },
  {
    id: 'deep',
    name: 'Deep ball',
    level: 1,
    hint: 'Deep topspin',
    fault: 'missed',
    tip: 'Step back and let the ball drop to you',
    shot: feed({ x: wholeWidth, depth: [1.12, 1.24], speed: [6.4, 7.2], topspin: [100, 130] }),
  },
  {
    id: 'side-left',
    name: 'Sidespin left',
    level: 2,
    hint: 'Sidespin',
    fault: 'wide',
    tip: 'The ball curls to your left: aim back against the spin',
    shot: feed({
      x: [-0.2, 0.3],
      depth: [0.75, 1.05],
      speed: [4.8, 5.6],
      topspin: [10, 40],
      sidespin: [-190, -230],
    }),
  },
  {
    id: 'side-right',
    name: 'Sidespin right',
    level: 2,
    hint: 'Sidespin',
    fault: 'wide',
    tip: 'The ball curls to your right: aim back against the spin',
    shot: feed({
      x: [-0.3, 0.2],
      depth: [0.75, 1.05],
      speed: [4.8, 5.6],
      topspin: [10, 40],
      sidespin: [190, 230],
    }),
  },
  {
    id: 'loop',
    name: 'Heavy topspin (loop)',
    level: 2,
    hint: 'Heavy topspin',
    fault: 'long',
    tip: 'The ball kicks up: close the blade, swing small, stay low',
    shot: feed({ x: wholeWidth, depth: [0.9, 1.15], speed: [5.2, 6], topspin: [300, 350] }),
  },
  {
    id: 'chop',
    name: 'Heavy backspin (chop)',
    level: 2,
    hint: 'Heavy backspin',
    fault: 'net',
    tip: 'The ball dives: open the blade and lift with a fast swipe',
    shot: feed({ x: wholeWidth, depth: [0.9, 1.15], speed: [4.6, 5.4], topspin: [-360, -400] }),
  },
  {
    id: 'top-side',
    name: 'Top-side combo',
    level: 3,
    hint: 'Top-side',
    fault: 'long',
    tip: 'Close the blade against the topspin and aim against the curl',
    coach: { wide: 'The curl took it off the side: aim further the other way' },
    shot: eitherSide({
      x: [0, 0.3],
      depth: [0.8, 1.1],
      speed: [5, 5.8],
      topspin: [150, 190],
      sidespin: [150, 190],
    }),
  },
  {
    id: 'back-side',
    name: 'Back-side combo',
    level: 3,
    hint: 'Back-side',
    fault: 'net',
    tip: 'Open the blade, lift, and aim against the curl',
    coach: { wide: 'The lift was there: now aim further against the curl' },
    shot: eitherSide({
      x: [0, 0.3],
      depth: [0.75, 1.05],
      speed: [4.4, 5.2],
      topspin: [-270, -310],
      sidespin: [150, 190],
    }),
  },
  {
    id: 'drive',
    name: 'Fast flat drive',
    level: 3,
    hint: 'Flat drive',
    fault: 'missed',
    tip: 'Get set early and block with a short swing',
    shot: feed({ x: wholeWidth, depth: [0.95, 1.2], speed: [8.6, 9.4], topspin: [50, 80] }),
  },
  {
    id: 'cork-left',
    name: 'Corkscrew left',
    level: 2,
    hint: 'Corkscrew',
    fault: 'missed',
    tip: 'The ball jumps left off the bounce: move with the jump',
    coach: { wide: 'Get behind the ball on the left, then swing toward the middle' },
    shot: feed({
      x: [-0.1, 0.35],
      depth: [0.75, 1],
      speed: [4.6, 5.4],
      topspin: [0, 25],
      cork: [-190, -230],
    }),
  },
  {
    id: 'cork-right',
    name: 'Corkscrew right',
    level: 2,
    hint: 'Corkscrew',
    fault: 'missed',
    tip: 'The ball jumps right off the bounce: move with the jump',
    coach: { wide: 'Get behind the ball on the right, then swing toward the middle' },
    shot: feed({
      x: [-0.35, 0.1],
      depth: [0.75, 1],
      speed: [4.6, 5.4],
      topspin: [0, 25],
      cork: [190, 230],
    }),
  },
  {
    id: 'float',
    name: 'Float or chop?',
    level: 3,
    hint: 'Chop or float',
    fault: 'long',
    tip: 'Watch the ball turn: lift the chop, push the float flat',
    coach: { net: 'That one was turning: open the blade and lift it' },
    shot: eitherOf(
      feed({ ...floatOrChop, topspin: [-260, -300] }),
      feed({ ...floatOrChop, topspin: [-12, 12] }),
    ),
  },
  {
    id: 'ghost',
    name: 'Ghost serve',
    level: 3,
    hint: 'Heavy backspin',
    fault: 'net',
    tip: 'It stops or even comes back: step in early, lift gently',
    coach: { late: "It won't come to you: reach in over the table" },
    shot: feed({ x: [-0.3, 0.3], depth: [0.3, 0.45], topspin: [-240, -270], serve: true }),
  },
  {
    id: 'kick',
    name: 'Kick topspin',
    level: 3,
    hint: 'Heavy topspin',
    fault: 'long',
    tip: 'It speeds up off the bounce: block early, blade closed',
    shot: feed({ x: wholeWidth, depth: [0.85, 1.05], speed: [4.2, 4.8], topspin: [430, 480] }),
  },
  {
    id: 'smash-lob',
    name: 'Smash the lob',
    level: 2,
    hint: 'High topspin lob',
    fault: 'shape',
    want: ['smash'],
    tip: 'Wait for the high ball, then swing fast and flat',
    coach: {
      long: 'Too early: let the ball rise to its top first',
      net: 'Meet the ball while it is still high',
    },
    shot: feed({ x: [-0.35, 0.35], depth: [0.95, 1.15], topspin: [110, 160], apex: [1.05, 1.2] }),
  },
  {
    id: 'return-smash',
    name: 'Return the smash',
    level: 3,
    hint: 'Smash',
    fault: 'missed',
    tip: "Stand back and block: let the smash's pace do the work",
    coach: { long: 'Hold the blade almost still: the pace is there' },
    shot: feed({
      x: wholeWidth,
      depth: [0.95, 1.2],
      speed: [9.4, 10.2],
      topspin: [30, 60],
      height: [0.5, 0.6],
    }),
  },
  {
    id: 'drop-shot',
    name: 'Drop shot',
    level: 2,
    hint: 'Short backspin',
    fault: 'shape',
    want: ['drop', 'push'],
    tip: 'Nudge it softly: it should bounce twice on the far side',
    coach: {
      net: 'Stay soft, but open the blade to lift it just over the net',
      long: 'Softer still: let the ball die on your blade',
      late: 'The ball is short: step in before its second bounce',
    },
    shot: feed({ x: [-0.3, 0.3], depth: [0.35, 0.5], speed: [2.8, 3.3], topspin: [-50, -80] }),
  },
  {
    id: 'flick',
    name: 'Flick the short ball',
    level: 3,
    hint: 'Short serve',
    fault: 'shape',
    want: ['flick'],
    tip: 'Step in over the table, then flick with a quick swipe',
    coach: {
      net: 'Brush up a little as you flick, to clear the net',
      long: 'A little later: let the ball come up off the table first',
      late: 'Step in as soon as the serve crosses the net',
    },
    shot: feed({ x: [-0.3, 0.3], depth: [0.4, 0.5], topspin: [-5, -30], serve: true }),
  },
  {
    id: 'lob-deep',
    name: 'Lob from deep',
    level: 3,
    hint: 'Deep topspin',
    fault: 'shape',
    want: ['lob'],
    tip: 'Step well back, then lift it high and deep with a slow swipe',
    coach: {
      net: 'Lift more: swing up under the ball, not at it',
      missed: 'Step back sooner and let the ball fall to you',
    },
    shot: feed({ x: [-0.35, 0.35], depth: [1.15, 1.25], speed: [7.6, 8.2], topspin: [120, 160] }),
  },
  {
    id: 'tutorial',
    name: 'Easy ball',
    level: 1,
    hint: 'No spin',
    fault: 'missed',
    tip: "Move into the ball's path and swipe forward",
    hidden: true,
    shot: feed({ x: [-0.2, 0.2], depth: [0.85, 1], speed: [4.2, 4.8] }),
  },
];

/**
 * Filtered once, when the module loads. Hidden drills are missing only from this list and can
 * still be fetched by id.
 */
export const visibleDrills: readonly Drill[] = spinLabDrills.filter((drill) => !drill.hidden);

/**
 * Searches the full list, so `tutorial` is found too. An unknown id gives null, which the caller
 * has to handle.
 */
export function drillById(id: string): Drill | null {
  return spinLabDrills.find((drill) => drill.id === id) ?? null;
}
