import { adminSection, explained } from '#admin/kit/blocks';
import { makeElement } from '#elements/makeElement';
import { parseBannedWords } from '#wire/settingsRules';

export const wordsInput = (): HTMLTextAreaElement =>
  makeElement('textarea', {
    class: 'adm-mono',
    rows: 6,
    placeholder: 'one word per line',
    'aria-label': 'Banned words',
    autocapitalize: 'off',
    spellcheck: 'false',
    testid: 'admin-banned-words',
  });

/** The text stays as it was typed while it holds these words; `change` is handed what it holds then. */
export function wordsSection(
  input: HTMLTextAreaElement,
  words: readonly string[],
  change: (words: string[]) => void,
): HTMLElement {
  if (parseBannedWords(input.value).join() !== words.join()) input.value = words.join('\n');
  const count = explained(`${words.length} words`);
  input.oninput = () => {
    const typed = parseBannedWords(input.value);
    count.textContent = `${typed.length} words`;
    change(typed);
  };
  return adminSection(
    'Banned words',
    explained(
      'A username containing any of these is refused at sign-up and rename (2–32 characters each, case ignored).',
    ),
    input,
    count,
  );
}
