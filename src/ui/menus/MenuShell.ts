import './menus.css';
import type { PlayerSettings } from '#device/playerSettings';
import { takeFocus } from '#elements/coverPage';
import { makeElement } from '#elements/makeElement';
import { productScreen } from '#net/productAnalytics';
import type { MenuActions } from '#ui/menuActions';

/** What a screen does when something that it tells of has changed. It falls away with the screen. */
export interface ScreenNews {
  readonly account?: () => void; // who is signed in, and what that player has
  readonly service?: () => void; // what the operators set
}

const tickMs = 250;
const levelToastMs = 2600;

/**
 * The place where the screens stand, one at a time.
 *
 * A screen is an element whose test id is its identity. Showing one drops the one before with all it held, so
 * whatever must outlive a screen is rebuilt from the game's state, never kept.
 */
export class MenuShell {
  readonly root = makeElement('div', { class: 'menus' });
  private readonly levelToast = makeElement('div', {
    class: 'level-toast',
    testid: 'level-toast',
    role: 'status',
    'aria-live': 'polite',
  });
  private levelToastTimer = 0;
  private news: ScreenNews = {};
  private pauseTimer = 0;

  constructor(
    readonly parent: HTMLElement,
    readonly actions: MenuActions,
    readonly getSettings: () => PlayerSettings,
  ) {
    parent.append(this.root, this.levelToast);
  }

  /** The shown screen. Decorations may stand beside it. */
  get screen(): HTMLElement | null {
    return this.root.querySelector<HTMLElement>(':scope > .screen');
  }

  isShown(testId: string): boolean {
    return !this.root.hidden && this.screen?.dataset.testid === testId;
  }

  show(screen: HTMLElement, news: ScreenNews = {}): void {
    this.stopTimers();
    this.news = news;
    prepare(screen);
    this.root.replaceChildren(screen);
    this.setShown(true);
    takeFocus(screen);
    if (screen.dataset.testid) productScreen(screen.dataset.testid);
  }

  /** Puts a newer form of the shown screen in its place; the player's scroll and focus stay where they were. */
  redraw(screen: HTMLElement, news: ScreenNews = {}): void {
    const old = this.screen;
    if (!old || old.dataset.testid !== screen.dataset.testid) {
      this.show(screen, news);
      return;
    }
    this.stopTimers();
    this.news = news;
    const focused = old.contains(document.activeElement) ? document.activeElement : null;
    const focusedId = focused === old ? null : focused?.getAttribute('data-testid');
    const scroll = old.scrollTop;
    prepare(screen);
    screen.classList.add('redrawn');
    old.replaceWith(screen);
    this.setShown(true);
    screen.scrollTop = scroll;
    if (!focused) return;
    const target = focusedId && screen.querySelector<HTMLElement>(`[data-testid="${CSS.escape(focusedId)}"]`);
    (target || screen).focus({ preventScroll: true });
    if (focused instanceof HTMLInputElement && target instanceof HTMLInputElement)
      keepCursor(focused, target);
  }

  /** Lets the shown screen follow. */
  tell(what: keyof ScreenNews): void {
    this.news[what]?.();
  }

  hide(): void {
    this.stopTimers();
    this.news = {};
    this.setShown(false);
    this.root.replaceChildren();
  }

  stopTimers(): void {
    clearInterval(this.pauseTimer);
    this.pauseTimer = 0;
  }

  /** Calls now and every quarter of a second, for as long as the shown screen stands. */
  tickPause(tick: () => void): void {
    this.stopTimers();
    tick();
    this.pauseTimer = window.setInterval(tick, tickMs);
  }

  levelUp(level: number): void {
    clearTimeout(this.levelToastTimer);
    const toast = this.levelToast;
    toast.replaceChildren(
      makeElement('span', { class: 'tl-k' }, 'Level up! '),
      makeElement('span', { class: 'tl-n' }, level),
    );
    toast.classList.remove('show');
    void toast.offsetWidth; // lets the entrance start anew
    toast.classList.add('show');
    this.levelToastTimer = window.setTimeout(() => toast.classList.remove('show'), levelToastMs);
  }

  private setShown(shown: boolean): void {
    this.root.hidden = !shown;
    this.parent.classList.toggle('menu-open', shown); // the match display clears the stage
  }
}

/** Lets the keyboard start at the top of the screen, and names it for who listens to it. */
function prepare(screen: HTMLElement): void {
  screen.tabIndex = -1;
  screen.setAttribute('role', 'group');
  const title = screen.querySelector('h1, h2')?.textContent;
  if (title) screen.setAttribute('aria-label', title);
}

/** Some kinds of fields don't tell where the cursor is. */
function keepCursor({ selectionStart, selectionEnd }: HTMLInputElement, field: HTMLInputElement): void {
  if (selectionStart !== null) field.setSelectionRange(selectionStart, selectionEnd);
}
