const reachM = 0.35; // from the centre line

/** Sees whether the paddle has been to both sides of the table. */
export class MoveTracker {
  private left = false;
  private right = false;

  /** The number of sides reached. */
  get reached(): number {
    return (this.left ? 1 : 0) + (this.right ? 1 : 0);
  }

  get done(): boolean {
    return this.left && this.right;
  }

  /** Takes the paddle's x in metres. */
  feed(x: number): boolean {
    if (x <= -reachM) this.left = true;
    else if (x >= reachM) this.right = true;
    return this.done;
  }

  reset(): void {
    this.left = false;
    this.right = false;
  }
}
