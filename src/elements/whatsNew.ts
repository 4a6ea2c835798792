export interface Release {
  readonly date: string; // year-month-day
  readonly items: readonly string[]; // one sentence each, at most 87 characters
}

/** What changed for the players, newest first. */
export const whatsNew: readonly Release[] = [
  {
    date: '2027-01-01',
    items: [
      'Kestrova opens: 3D table tennis in your browser, on a computer or a phone.',
      'Quick match against the computer at four levels, from Easy to Pro.',
      'Arcade rules: a focus meter, the Tornado shot, wind and a big ball.',
      'Spin Lab: a ball machine that teaches you to read and return every spin.',
      'Practice rallies, serve practice and a guided How to play.',
    ],
  },
];
