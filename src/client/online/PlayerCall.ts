/** Calls a player who looks elsewhere: by a sound, and by the page's title for as long as somebody waits. */
export class PlayerCall {
  private title: string | null = null; // as it was
  private hasSounded = false; // since the player last looked

  constructor(
    private readonly news: string,
    private readonly sound: () => void,
  ) {}

  begin(): void {
    this.title ??= document.title;
    document.title = this.news;
    if (!this.hasSounded) this.sound();
    this.hasSounded = true;
  }

  end(): void {
    if (this.title !== null) document.title = this.title;
    this.title = null;
  }

  /** The player looks at the page, and may be called anew. */
  answered(): void {
    this.end();
    this.hasSounded = false;
  }
}
