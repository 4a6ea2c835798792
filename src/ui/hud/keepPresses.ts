/**
 * Presses on a control that lies over the play go no further, so the game doesn't take them for its own. Nor do they
 * leave the focus on a button: the next key is meant for the ball.
 */
export function keepPresses(control: HTMLElement): void {
  for (const type of ['pointerdown', 'click']) {
    control.addEventListener(type, (event) => event.stopPropagation());
  }
  control.addEventListener('mousedown', (event) => {
    if (event.target instanceof Element && event.target.closest('button')) event.preventDefault();
  });
}
