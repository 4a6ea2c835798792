/**
 * The console around its tabs: who is signed in, which tab stands, what loads.
 *
 * Each repaint builds the whole page anew from what shell and tabs remember. A load belongs to the place where it began:
 * what comes late never replaces anything newer.
 */

import { AdminApi } from '#admin/api/AdminApi';
import { clearOps } from '#admin/api/RetryingOperation';
import type { AdminContext, AdminRoute, AdminTab } from '#admin/kit/AdminContext';
import { errorText } from '#admin/kit/formats';
import { keepPlace } from '#admin/kit/keepPlace';
import { Latest } from '#admin/kit/Latest';
import { parseRoute, routeHash } from '#admin/kit/routes';
import { buildSettings } from '#buildSettings';
import { makeElement } from '#elements/makeElement';
import { ApiClient } from '#net/ApiClient';
import { ApiError } from '#net/ApiError';
import type { AccountUser } from '#wire/account';
import { adminTabs } from './adminTabs';
import { openCommandPalette } from './commandPalette';
import { adminHeader, adminNavigation, refreshBar } from './navigation';
import { signInForm } from './signInForm';

export class Shell {
  private readonly account = new ApiClient();
  private readonly api = new AdminApi(this.account);
  private readonly meta: AdminContext['meta'] = { beVersion: null };
  private route: AdminRoute = parseRoute(location.hash, []);
  private error = '';
  private loading = 0; // loads under way
  private updatedAt: number | null = null;
  private readonly places = new Latest();

  constructor(private readonly root: HTMLElement) {}

  async start(): Promise<void> {
    addEventListener('hashchange', () => {
      if (!this.admin) return;
      this.follow();
      this.error = '';
      this.reload();
    });
    document.addEventListener('keydown', (event) => this.onKey(event), true);
    this.account.onEnded = () => {
      this.resetAll();
      this.afterSignIn();
    };
    this.repaint();
    await this.account.init();
    this.afterSignIn();
  }

  private get admin(): AccountUser | null {
    const { me } = this.account;
    return me?.isAdmin ? me : null;
  }

  private get tabs(): readonly AdminTab[] {
    return adminTabs.filter(({ role }) => role === 'admin' || this.admin?.role === 'superadmin');
  }

  private get tab(): AdminTab {
    return this.tabs.find(({ id }) => id === this.route.tab) ?? adminTabs[0];
  }

  private follow(): void {
    this.route = parseRoute(
      location.hash,
      this.tabs.map(({ id }) => id),
    );
  }

  // Painting

  private readonly repaint = (): void => {
    keepPlace(this.root, () => this.root.replaceChildren(...this.page()));
  };

  private page(): HTMLElement[] {
    const { account, admin } = this;
    const { me } = account;
    const header = adminHeader(me, { search: () => this.search(), signOut: () => this.signOut() });
    if (!me) return [header, signInForm((name, password) => this.signIn(name, password))];
    if (!admin) {
      return [
        header,
        makeElement(
          'section',
          { class: 'adm-card', testid: 'admin-forbidden' },
          makeElement('h2', {}, 'Admins only'),
          makeElement('p', {}, `Signed in as ${me.username}, which is not an admin account.`),
        ),
      ];
    }
    const { error, tab } = this;
    const page = [header, adminNavigation(this.tabs, tab)];
    if (tab.load) page.push(refreshBar(this.loading > 0, this.updatedAt, () => void this.refresh(tab)));
    if (error) {
      page.push(
        makeElement('p', { class: 'adm-error adm-banner', role: 'alert', testid: 'admin-error' }, error),
      );
    }
    const note = tab.note?.();
    page.push(
      makeElement('main', { class: 'adm-main' }, ...tab.render(this.context(admin))),
      makeElement(
        'footer',
        { class: 'adm-footer' },
        `FE ${buildSettings.appVersion} · BE ${this.meta.beVersion ?? '–'}${note ? ` · ${note}` : ''}`,
      ),
    );
    return page;
  }

  private context(me: AccountUser): AdminContext {
    const { api, error, meta, route, tab } = this;
    return {
      api,
      me,
      route,
      error,
      meta,
      go: (next) => this.go(next),
      repaint: this.repaint,
      refresh: () => void this.refresh(tab),
      fail: (problem) => void this.fail(problem),
    };
  }

  private go(route: AdminRoute): void {
    location.hash = routeHash(route); // which is heard like any other change of the address
  }

  // Loading

  private reload(): void {
    this.places.drop();
    this.loading = 0;
    this.updatedAt = null;
    this.repaint();
    void this.refresh(this.tab);
  }

  private async refresh(tab: AdminTab): Promise<void> {
    const { admin } = this;
    const isHere = this.places.current;
    if (!tab.load || !admin) return;
    this.loading++;
    this.repaint();
    try {
      await tab.load(this.context(admin));
      if (isHere()) {
        this.updatedAt = Date.now();
        this.error = '';
      }
    } catch (error) {
      await this.fail(error, isHere); // of an old load too: the session may have ended
    }
    if (!isHere()) return;
    this.loading--;
    this.repaint();
  }

  /** What a place that was left has to tell of itself no longer matters. */
  private async fail(error: unknown, isHere = this.places.current): Promise<void> {
    const status = error instanceof ApiError ? error.status : null;
    if (status === 401) {
      if (this.account.loggedIn) this.signOut(); // else the server has ended it, and `onEnded` has followed
      return;
    }
    if (status === 403 || status === 404) {
      await this.account.init(); // the operator's rights may have changed
      if (!this.admin) {
        this.resetAll();
        this.afterSignIn();
        return;
      }
    }
    if (!isHere()) return;
    this.error = errorText(error);
    this.repaint();
  }

  // Who is here

  private async signIn(name: string, password: string): Promise<void> {
    await this.account.login(name, password);
    this.afterSignIn();
  }

  private signOut(): void {
    this.resetAll();
    void this.account.logout(); // at once here, however long the server takes
    this.afterSignIn();
  }

  private afterSignIn(): void {
    if (!this.admin) {
      this.repaint();
      return;
    }
    this.follow();
    this.reload();
  }

  private resetAll(): void {
    for (const tab of adminTabs) tab.reset?.();
    clearOps();
    this.places.drop();
    this.error = '';
    this.updatedAt = null;
  }

  private search(): void {
    openCommandPalette({ api: this.api, tabs: this.tabs, go: (route) => this.go(route) });
  }

  /** Heard before any dialog that keeps its keys to itself: the browser's own search would open over it. */
  private onKey(event: KeyboardEvent): void {
    const isSearch = event.key.toLowerCase() === 'k' && (event.ctrlKey || event.metaKey) && !event.altKey;
    if (!isSearch) return;
    event.preventDefault();
    if (this.admin) this.search();
  }
}
