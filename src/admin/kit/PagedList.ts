import type { CursorPage } from '#wire/admin/cursorPage';
import type { AdminContext } from './AdminContext';
import { loadMoreButton } from './blocks';
import { Latest } from './Latest';

type Place = Pick<AdminContext, 'api' | 'fail' | 'repaint'>;

/** A list that is read page by page. What comes late never replaces anything newer. */
export class PagedList<Item, More = unknown> {
  items: readonly Item[] | null = null; // null until the first page is there
  private cursor: string | null = null;
  private isLoadingMore = false;
  private readonly lists = new Latest();

  constructor(
    private readonly read: (ctx: Place, cursor: string | null) => Promise<CursorPage<Item> & More>,
    private readonly onMoreFailed = (ctx: Place, error: unknown): void => ctx.fail(error),
  ) {}

  /** Gives the first page, or null when it is no longer wanted. */
  async load(ctx: Place): Promise<(CursorPage<Item> & More) | null> {
    const isWanted = this.lists.ask();
    const page = await this.read(ctx, null);
    if (!isWanted()) return null;
    this.items = page.items;
    this.cursor = page.nextCursor;
    return page;
  }

  pager(ctx: Place, testid: string, count = this.items ? `${this.items.length} shown` : ''): HTMLElement {
    return loadMoreButton({
      testid,
      hasMore: this.cursor !== null,
      loading: this.isLoadingMore,
      count,
      onMore: () => void this.loadMore(ctx),
    });
  }

  reset(): void {
    this.lists.drop();
    this.items = null;
    this.cursor = null;
  }

  private async loadMore(ctx: Place): Promise<void> {
    if (this.isLoadingMore) return;
    const { cursor } = this;
    const isWanted = this.lists.current;
    this.isLoadingMore = true;
    ctx.repaint();
    try {
      const page = await this.read(ctx, cursor);
      // A first page may have come meanwhile, and what follows it is something else.
      if (isWanted() && cursor === this.cursor) {
        this.items = [...(this.items ?? []), ...page.items];
        this.cursor = page.nextCursor;
      }
    } catch (error) {
      this.onMoreFailed(ctx, error);
    }
    this.isLoadingMore = false;
    ctx.repaint();
  }
}
