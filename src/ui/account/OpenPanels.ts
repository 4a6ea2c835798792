import { AccountForm } from './AccountForm';
import type { AccountHost } from './AccountScreens';

type PanelName = 'rename' | 'email' | 'password' | 'delete';

/**
 * Which parts of the account page stand open, each with its form. The page is drawn anew whenever the account changes;
 * what is open stays open, with what was typed, until the player leaves the page.
 */
export class OpenPanels {
  private readonly forms = new Map<PanelName, AccountForm>();
  private saved: PanelName | null = null; // may say so

  constructor(private readonly host: AccountHost) {}

  /** The panel's form; null while it is closed. */
  form(name: PanelName): AccountForm | null {
    this.forgetOtherVisits();
    return this.forms.get(name) ?? null;
  }

  wasSaved(name: PanelName): boolean {
    this.forgetOtherVisits();
    return this.saved === name;
  }

  open(name: PanelName, form = new AccountForm()): void {
    this.forms.set(name, form);
    this.saved = null;
    this.host.redrawSettings();
    form.select();
    form.reveal();
  }

  close(name: PanelName, saved = false): void {
    this.forms.delete(name);
    this.saved = saved ? name : null;
    this.host.redrawSettings();
  }

  private forgetOtherVisits(): void {
    if (this.host.isShown('settings-account')) return;
    this.forms.clear();
    this.saved = null;
  }
}
