/**
 * What follows from a server's answer, unless the player has moved on: an answer may take a minute, and must not pull
 * anybody out of another screen or a match.
 */
export async function whileStanding<Answer>(
  stands: () => boolean,
  request: Promise<Answer>,
  answered: (answer: Answer) => void,
  failed: (error: unknown) => void = () => {},
): Promise<void> {
  let answer: Answer;
  try {
    answer = await request;
  } catch (error) {
    if (stands()) failed(error);
    return;
  }
  if (stands()) answered(answer);
}
