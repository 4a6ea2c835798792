import type { OpenPages } from '#wire/admin/live';
import { utcDay } from '../utcDay';
import type { World } from '../World';

// A page in the menus says so every 30 s; one in a match says it once, and then nothing until the match ends.
const lapseMs = { menu: 90_000, match: 2 * 60 * 60 * 1000 } as const;
const mostPages = 200_000;

type PageState = keyof typeof lapseMs;

interface Page {
  signedIn: boolean;
  until: number;
}

/** The pages that are open now. Kept in memory: a page soon says again that it is there. */
export class Presence {
  // Whoever speaks goes to the end, so that those who lapse next stand first.
  private readonly pages = { menu: new Map<string, Page>(), match: new Map<string, Page>() };
  private peak = { day: 0, open: 0, at: 0 };

  constructor(private readonly world: World) {}

  open(sid: string, state: PageState, signedIn: boolean): void {
    this.close(sid);
    this.forgetLapsed();
    if (this.size >= mostPages) return;
    this.pages[state].set(sid, { signedIn, until: this.world.now() + lapseMs[state] });
    this.notePeak();
  }

  has(sid: string): boolean {
    return Object.values(this.pages).some((pages) => pages.has(sid));
  }

  close(sid: string): void {
    for (const pages of Object.values(this.pages)) pages.delete(sid);
  }

  count(): OpenPages {
    this.forgetLapsed();
    this.notePeak();
    const { menu, match } = this.pages;
    const { open, at } = this.peak;
    return {
      open: this.size,
      inMatch: match.size,
      inMenus: menu.size,
      signedIn: [...menu.values(), ...match.values()].filter((page) => page.signedIn).length,
      peakToday: open,
      peakAt: open > 0 ? at : null,
    };
  }

  private get size(): number {
    return this.pages.menu.size + this.pages.match.size;
  }

  /** Of each day anew, from midnight UTC on. */
  private notePeak(): void {
    const now = this.world.now();
    const day = utcDay(now);
    if (day !== this.peak.day || this.size > this.peak.open) this.peak = { day, open: this.size, at: now };
  }

  private forgetLapsed(): void {
    const now = this.world.now();
    for (const pages of Object.values(this.pages)) {
      for (const [sid, page] of pages) {
        if (page.until > now) break;
        pages.delete(sid);
      }
    }
  }
}
