import type { World } from '../World';

// A page in the menus says so every 30 s; one in a match says it once, and then nothing until the match ends.
const lapseMs = { menu: 90_000, match: 2 * 60 * 60 * 1000 } as const;
const mostPages = 200_000;

type PageState = keyof typeof lapseMs;

interface Page {
  state: PageState;
  signedIn: boolean;
  until: number;
}

/** The pages that are open now. Kept in memory: a page soon says again that it is there. */
export class Presence {
  private readonly pages = new Map<string, Page>();

  constructor(private readonly world: World) {}

  open(sid: string, state: PageState, signedIn: boolean): void {
    if (this.pages.size >= mostPages) this.forgetLapsed();
    if (this.pages.size >= mostPages) return;
    this.pages.set(sid, { state, signedIn, until: this.world.now() + lapseMs[state] });
  }

  close(sid: string): void {
    this.pages.delete(sid);
  }

  count(): { open: number; inMatch: number; inMenus: number; signedIn: number } {
    this.forgetLapsed();
    const pages = [...this.pages.values()];
    const inMatch = pages.filter((page) => page.state === 'match').length;
    return {
      open: pages.length,
      inMatch,
      inMenus: pages.length - inMatch,
      signedIn: pages.filter((page) => page.signedIn).length,
    };
  }

  private forgetLapsed(): void {
    const now = this.world.now();
    for (const [sid, page] of this.pages) if (page.until <= now) this.pages.delete(sid);
  }
}
