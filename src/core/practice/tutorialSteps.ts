/*
 * Holds the tutorial as plain data: an ordered list of steps, each with its texts per kind of
 * input, a goal and the engine it runs on. The rule sentences are built once, when the module
 * loads, from the default match rules, so the numbers told to the player follow the numbers set
 * there. The rules and serve steps derive their plain text from the same lines that they offer as
 * a list.
 */
import { defaultMatchRules } from '#core/match/matchRules';

export interface TutorialStep {
  id: string;
  title: string;
  /**
   * Required even where lines or howTo take its place, so those steps join their lines into it.
   */
  text: { mouse: string; touch: string; drag?: string }; // drag: a finger on the screen in place of the pad
  goal: number; // successes that complete the step; 0 for a step without a count
  engine: 'serve' | 'machine' | 'none';
  /**
   * Left out where the step asks for no particular spin.
   */
  want?: readonly ('topspin' | 'sidespin')[]; // what a return must show
  lines?: readonly string[]; // a list in place of the text
  howTo?: { mouse: readonly string[]; touch: readonly string[] }; // numbered lines in place of the text
}

/** The hidden drill that feeds the ball-machine steps. */
export const tutorialDrillId = 'tutorial';

const goodServe =
  'A good serve bounces on your side, then on the other side. Into the net or off the table is a fault.';

const serveHowTo = {
  mouse: ['Click or press Space to toss the ball up.', 'Swipe forward through it as it falls.', goodServe],
  touch: ['Tap to toss the ball up.', 'Flick up through it as it falls.', goodServe],
} as const;

/**
 * Read once at load: a match played by other rules doesn't change the sentences below.
 */
const { pointsToWin, winBy, servesPerTurn } = defaultMatchRules;

/**
 * With 11 and 2 the first line reads "A game goes to 11 points, and you have to win it by 2." The
 * test picks the first two lines by index, so their order matters.
 */
export const ruleLines: readonly string[] = [
  `A game goes to ${pointsToWin} points, and you have to win it by ${winBy}.`,
  `The serve switches every ${servesPerTurn} points. The score bar shows who serves.`,
  "A serve bounces on the server's side, then on the other side.",
  'In a rally, the ball must clear the net and land on the other half.',
  'It may bounce only once on your side: then you have to hit it.',
];

/**
 * For steps whose words don't depend on the input; drag stays unset.
 */
const forBoth = (text: string) => ({ mouse: text, touch: text });

const bothSides = 'Reach both sides of the table.';

/**
 * The move step's goal of 2 matches the two sides its text asks for. The last two steps have goal
 * 0 and engine 'none', so there is nothing to count in them.
 */
export const tutorialSteps: readonly TutorialStep[] = [
  {
    id: 'move',
    title: 'Move',
    text: {
      mouse: `Slide the mouse and your paddle follows. ${bothSides}`,
      touch: `Slide a finger on the pad and your paddle follows. ${bothSides}`,
      drag: `Drag a finger on the screen and your paddle follows. ${bothSides}`,
    },
    goal: 2,
    engine: 'serve',
  },
  {
    id: 'serve',
    title: 'Serve',
    text: { mouse: serveHowTo.mouse.join(' '), touch: serveHowTo.touch.join(' ') },
    goal: 2,
    engine: 'serve',
    howTo: serveHowTo,
  },
  {
    id: 'return',
    title: 'Return',
    text: forBoth("Move into the ball's path and swipe forward. Land the ball on the far half."),
    goal: 3,
    engine: 'machine',
  },
  {
    id: 'spin',
    title: 'Topspin',
    text: forBoth('Swipe forward fast, to brush up and over the ball. Topspin dips it onto the table.'),
    goal: 2,
    engine: 'machine',
    want: ['topspin'],
  },
  {
    id: 'sidespin',
    title: 'Sidespin',
    text: forBoth('Get behind the ball, then swipe sideways across it. Sidespin curves it in the air.'),
    goal: 2,
    engine: 'machine',
    want: ['sidespin'],
  },
  {
    id: 'rules',
    title: 'The rules',
    text: forBoth(ruleLines.join(' ')),
    goal: 0,
    engine: 'none',
    lines: ruleLines,
  },
  {
    id: 'done',
    title: "You're ready",
    text: forBoth('You have all you need. Play someone for real, or invite a friend.'),
    goal: 0,
    engine: 'none',
  },
];
