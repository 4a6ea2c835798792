/** Answers may come in another order than the questions. Only the one to the latest question counts. */
export class Latest {
  private asked = 0;

  /** Begins a question. What it gives tells, once the answer is there, whether it still counts. */
  ask(): () => boolean {
    this.drop();
    return this.current;
  }

  /** The same for what goes on from the latest question, such as the next page of its answer. */
  get current(): () => boolean {
    const mine = this.asked;
    return () => mine === this.asked;
  }

  /** Nobody waits for an answer any more. */
  drop(): void {
    this.asked += 1;
  }
}
