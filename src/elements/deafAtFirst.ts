/**
 * For answers that can't be taken back: they spend, delete, forfeit. Such a question may come up under a finger that
 * was busy with something else, or while the key that asked for it is pressed once more. So for its first moments the
 * answer takes no press, be it of a mouse, a finger or a key.
 */

export const doublePressMs = 400;

export function deafAtFirst<Answer extends HTMLElement>(answer: Answer): Answer {
  const hearsFrom = performance.now() + doublePressMs;
  const onClick = (event: Event): void => {
    if (event.timeStamp >= hearsFrom) return; // of the press itself, which a busy page hears of late
    event.preventDefault(); // nor is a form sent
    event.stopImmediatePropagation();
  };
  answer.addEventListener('click', onClick, { capture: true });
  answer.setAttribute('aria-disabled', 'true');
  setTimeout(() => answer.removeAttribute('aria-disabled'), doublePressMs);
  return answer;
}
