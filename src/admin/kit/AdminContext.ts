import type { AdminApi } from '#admin/api/AdminApi';
import type { AccountUser } from '#wire/account';

/** Where the console stands, as the address tells it: `#players/0a1b…`. */
export interface AdminRoute {
  readonly tab: string;
  readonly id: string; // '' for the tab itself
}

/** What the shell hands a tab. */
export interface AdminContext {
  readonly api: AdminApi;
  readonly me: AccountUser;
  readonly route: AdminRoute;
  readonly error: string; // of the banner above the tab; '' for none
  readonly meta: { beVersion: string | null }; // of the server; set by the Live tab
  go(route: AdminRoute): void;
  repaint(): void;
  refresh(): void;
  fail(error: unknown): void; // ends the session if that is what the error says, else shows the banner
}

export interface AdminTab {
  readonly id: string;
  readonly label: string;
  readonly group: TabGroup;
  readonly role: 'admin' | 'superadmin';
  load?(ctx: AdminContext): Promise<void>;
  render(ctx: AdminContext): HTMLElement[];
  reset?(): void; // forgets everything: the next operator may see less
  note?(): string; // for the footer
}

export const tabGroups = ['Overview', 'People', 'Economy', 'Ops'] as const;
type TabGroup = (typeof tabGroups)[number];
