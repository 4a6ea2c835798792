/**
 * Holds the news for players as plain data: a list of releases, each a day with its sentences.
 * Nothing here sorts or checks the list, so the order in which it is written is the order that a
 * reader of `whatsNew` gets, and a new release goes in at the top. The types make it readonly for
 * the compiler alone; nothing freezes it at run time. The rules on dates and lengths are held by
 * the test of this list, not by these types.
 */
interface Release {
  /**
   * Zero-padded, so that plain text order is also date order: '2027-01-02' sorts before
   * '2027-01-03'. No two releases may share a date, so a further change on the same day joins the
   * items of that day.
   */
  readonly date: string; // year-month-day
  /**
   * Must hold at least one sentence. The limit is measured with `length`, so spaces, full stops
   * and curly quotes count too: a sentence of 87 passes and one of 88 fails.
   */
  readonly items: readonly string[]; // one sentence each, at most 87 characters
}

/** What changed for the players, newest first. */
export const whatsNew: readonly Release[] = [
  {
    date: '2027-01-03',
    items: [
      'A friend’s match waits until you both look at the game.',
      'Waiting in another tab? A sound and the tab’s title call you to the table.',
      'You closed the page in a friend’s match? Open the link again and play on.',
      'After a break, play your friend again without a new link.',
      'Signed out in the middle of a match? Its XP comes once you sign in again.',
      'You stay signed in, even if your browser clears what the game has stored.',
      'Laptops with a touch screen: mouse and fingers lead the paddle in turn.',
      'A family can sign in by one email, each with their own password.',
      'Your network blocks online play? The game says so.',
    ],
  },
  {
    date: '2027-01-02',
    items: [
      'Forgot your password? The mail also comes to an email that you never confirmed.',
      'One link brings two friends together, even if a phone drops the page on the way.',
      'A friend’s link can also be pasted: “Play a friend” takes it in place of the code.',
      'Google leads you back to the account that you once made with the same email.',
      'The game asks for your email? “Later” lets you play on.',
      'Stars of the World Tour count from all your devices, however fast you collect them.',
      'Your opponent quits while behind? They have lost, even if you leave as well.',
      'A match that ends offline brings its XP later, even if you close the game.',
      'The Store shows each look up close, in a hall that does it justice.',
      'High balls are no longer hidden: the scoreboard turns to glass while you play.',
      'An opponent keeps you waiting online? The display says when leaving costs nothing.',
      'A match counts also when you leave right after its last point.',
      'XP arrives even if the server was away for a moment as your match ended.',
      'No swipe leaves the game any more, and a double tap opens only one screen.',
      'World Tour: no two opponents play alike, and each boss shows a signature shot.',
      'The cities have new skylines, and people and plants beside the table.',
      'Whole schools can play behind one connection.',
    ],
  },
  {
    date: '2027-01-01',
    items: [
      'Kestrova opens: 3D table tennis in your browser, by mouse, finger or touch pad.',
      'World Tour: thirty cities, 120 opponents, and a paddle to win from every boss.',
      'Play strangers for your rating, or send a friend a link: no account needed.',
      'With a free account your level, Bolts and looks follow you to every device.',
      'The Store: paddles, balls, trails, tables, nets and halls for the Bolts you earn.',
      'Quick match against the computer at four levels, from Easy to Pro.',
      'Arcade rules: a focus meter, the Tornado shot, wind, a big ball and slow motion.',
      'Practice: free rallies, serves, and a Spin Lab whose ball machine plays every spin.',
      'How to play: the game in a few minutes, one stroke at a time.',
      'A detailed hall where the device can take it, and sound for every stroke and bounce.',
    ],
  },
];
