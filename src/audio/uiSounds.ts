/** Gives every button, tab and error message its sound, without any screen knowing of it. */
import type { SoundEngine, UiSound } from './SoundEngine';

/**
 * Compared as whole ids, so a button whose id changes falls back to a plain click until it is
 * changed here too.
 */
const UI_CONFIRM_TESTIDS: readonly string[] = ['look-equip', 'look-redeem-confirm', 'reset-confirm'];
/**
 * Must be lower case, as the text is lowered before it is compared. The whole text has to match: "
 * Close " does, "Close the window" doesn't.
 */
const UI_BACK_WORDS: readonly string[] = ['back', 'cancel', 'menu', 'close'];

export interface PressedElement {
  tag: string; // upper case
  className: string;
  role: string | null;
  testid: string | null;
  text: string;
  disabled: boolean;
}

/**
 * The first rule that fits wins, so the order matters: a disabled tab stays silent, and a tab that
 * is also a BUTTON sounds as a tab.
 */
export function uiSoundFor({ tag, className, role, testid, text, disabled }: PressedElement): UiSound | null {
  if (disabled) return null;
  if (role === 'tab') return 'ui-tab';
  const isButton = tag === 'BUTTON' || role === 'button' || className.split(/\s+/).includes('btn');
  if (!isButton) return null;
  if (testid !== null && UI_CONFIRM_TESTIDS.includes(testid)) return 'ui-confirm';
  const leadsBack = testid !== null && /-(back|cancel)$/.test(testid);
  if (leadsBack || UI_BACK_WORDS.includes(text.trim().toLowerCase())) return 'ui-back';
  return 'ui-click';
}

function describe(element: Element): PressedElement {
  return {
    tag: element.tagName.toUpperCase(),
    className: element.getAttribute('class') ?? '',
    role: element.getAttribute('role'),
    testid: element.getAttribute('data-testid'),
    text: element.textContent ?? '',
    disabled: element instanceof HTMLButtonElement && element.disabled,
  };
}

/** Lasts as long as the page. */
export function bindUiSounds(root: HTMLElement, engine: Pick<SoundEngine, 'ui' | 'error'>): void {
  const onClick = ({ target }: Event) => {
    if (!(target instanceof Element)) return;
    // A click often lands on an icon or a label inside the button, so the nearest pressable
    // ancestor is taken, and only if it lies within `root`.
    const pressed = target.closest('button, [role="button"], [role="tab"], .btn');
    if (!pressed || !root.contains(pressed)) return;
    const sound = uiSoundFor(describe(pressed));
    if (sound) engine.ui(sound);
  };
  root.addEventListener('click', onClick, { capture: true }); // screens stop clicks on their way up

  const watcher = new MutationObserver((changes) => {
    // One sound for a whole batch of changes, however many messages appear in it.
    if (changes.some(showsError)) engine.error();
  });
  watcher.observe(root, { childList: true, characterData: true, subtree: true });
}

const errorMessage = '.error-text, [role="alert"]';

function showsError(change: MutationRecord): boolean {
  // A changed text is its own node; otherwise only added nodes count, so taking a message away is
  // silent.
  const nodes = change.type === 'characterData' ? [change.target] : [...change.addedNodes];
  return nodes.some((node) => {
    const element = node instanceof Element ? node : node.parentElement;
    // The message may lie around the changed node or inside it. An empty one makes no sound until
    // text is put in.
    const message = element?.closest(errorMessage) ?? element?.querySelector(errorMessage);
    return Boolean(message?.textContent?.trim());
  });
}
