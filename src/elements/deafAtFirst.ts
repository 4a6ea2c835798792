/**
 * A question often comes up under the finger that asked for it. The second half of a double press would answer it
 * unread, so for that long its answer takes no press, be it of a mouse, a finger or a key.
 */

const doublePressMs = 400;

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
