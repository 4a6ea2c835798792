import type { CursorPage } from '#wire/admin/cursorPage';
import type { AdminContext } from './AdminContext';
import { loadMoreButton } from './blocks';

type Place = Pick<AdminContext, 'api' | 'fail' | 'repaint'>;

/** A list that is read page by page. What comes late never replaces anything newer. */
export class PagedList<Item, More = unknown> {
  items: readonly Item[] | null = null; // null until the first page is there
  private cursor: string | null = null;
  private isLoadingMore = false;
  private generation = 0;

  constructor(
    private readonly read: (ctx: Place, cursor: string | null) => Promise<CursorPage<Item> & More>,
    private readonly onMoreFailed = (ctx: Place, error: unknown): void => ctx.fail(error),
  ) {}

  /** Gives the first page, or null when it is no longer wanted. */
  async load(ctx: Place): Promise<(CursorPage<Item> & More) | null> {
    this.generation += 1;
    const { generation } = this;
    const page = await this.read(ctx, null);
    if (generation !== this.generation) return null;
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
    this.generation += 1;
    this.items = null;
    this.cursor = null;
  }

  private async loadMore(ctx: Place): Promise<void> {
    if (this.isLoadingMore) return;
    const { cursor, generation } = this;
    this.isLoadingMore = true;
    ctx.repaint();
    try {
      const page = await this.read(ctx, cursor);
      // A first page may have come meanwhile, and what follows it is something else.
      if (generation === this.generation && cursor === this.cursor) {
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
