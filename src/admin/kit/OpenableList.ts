import { PagedList } from './PagedList';

/** With one item opened. */
export class OpenableList<Item extends { id: number }, More = unknown> extends PagedList<Item, More> {
  private openId: number | null = null;

  isOpen({ id }: Item): boolean {
    return this.openId === id;
  }

  toggle(item: Item): void {
    this.openId = this.isOpen(item) ? null : item.id;
  }

  override reset(): void {
    super.reset();
    this.openId = null;
  }
}
