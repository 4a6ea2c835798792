/** Follows the loss and the return of the drawing context. The renderer sets itself up again before `restored`. */
export class ContextWatch {
  lost = false;
  losses = 0;

  constructor(
    private readonly canvas: HTMLCanvasElement,
    private readonly hooks: { lost(): void; restored(): void },
  ) {
    canvas.addEventListener('webglcontextlost', this.onLost);
    canvas.addEventListener('webglcontextrestored', this.onRestored);
  }

  dispose(): void {
    this.canvas.removeEventListener('webglcontextlost', this.onLost);
    this.canvas.removeEventListener('webglcontextrestored', this.onRestored);
  }

  private readonly onLost = (event: Event): void => {
    event.preventDefault(); // else the browser never gives the context back
    if (this.lost) return;
    this.lost = true;
    this.losses++;
    this.hooks.lost();
  };

  private readonly onRestored = (): void => {
    if (!this.lost) return;
    this.lost = false;
    this.hooks.restored();
  };
}
