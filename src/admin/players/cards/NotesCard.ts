import { type Draft, draftArea, emptying, sendButton, sendingForm } from '#admin/kit/formParts';
import { formatDateTime } from '#admin/kit/times';
import { DossierCard } from '#admin/players/DossierCard';
import { type Child, makeElement } from '#elements/makeElement';
import { longest } from '#wire/admin/formLimits';
import type { AdminPlayer } from '#wire/admin/players';

const msgKey = 'notes';

/** Open to every operator, whatever the rank of the account. */
export class NotesCard extends DossierCard {
  private readonly note: Draft = { text: '' };

  protected body({ id, notes = [] }: AdminPlayer): readonly Child[] {
    const field = draftArea(
      {
        rows: 2,
        maxlength: longest.playerNote,
        placeholder: 'Add a private note (only admins see it)',
        'aria-label': 'New note',
        testid: 'admin-note-input',
      },
      this.note,
    );
    const add = sendButton('Add note', 'admin-note-add');
    add.disabled = this.busy;
    const items = notes.map(({ text, adminName, createdAt }) =>
      makeElement(
        'li',
        {},
        makeElement('p', { class: 'adm-text' }, text),
        makeElement(
          'p',
          { class: 'adm-dim' },
          `${adminName ?? 'a removed admin'} · ${formatDateTime(createdAt)}`,
        ),
      ),
    );
    const testid = 'admin-player-notes';
    return [
      sendingForm(() => this.add(id), field, makeElement('div', {}, add)),
      this.msgLine(msgKey),
      items.length > 0
        ? makeElement('ul', { class: 'adm-items', testid }, ...items)
        : makeElement('p', { class: 'adm-dim', testid }, 'No notes.'),
    ];
  }

  private add(id: string): void {
    const text = this.note.text.trim();
    if (!text) return;
    const options = { msgKey, onDone: emptying(this.note) };
    void this.run(() => this.env.ctx().api.addPlayerNote(id, text), 'Note added.', options);
  }
}
