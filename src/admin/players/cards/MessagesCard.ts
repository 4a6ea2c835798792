import type { NewMessage } from '#admin/api/AdminApi';
import { opFor } from '#admin/api/RetryingOperation';
import { type BadgeLevel, inlineField, smallButton, statusBadge } from '#admin/kit/blocks';
import { reasonDialog } from '#admin/kit/dialogs';
import {
  type Draft,
  draftArea,
  draftInput,
  draftSelect,
  emptying,
  sendButton,
  sendingForm,
} from '#admin/kit/formParts';
import { formatDateTime } from '#admin/kit/times';
import { DossierCard } from '#admin/players/DossierCard';
import { type Child, makeElement } from '#elements/makeElement';
import { longest, mostGiftBolts } from '#wire/admin/formLimits';
import type { AdminPlayer, SentMessage } from '#wire/admin/players';
import type { MessageKind } from '#wire/inbox';

const levels: Readonly<Record<MessageKind, BadgeLevel>> = { notice: 'dim', warning: 'bad', gift: 'ok' };

export class MessagesCard extends DossierCard {
  private list: readonly SentMessage[] | null = null; // until it is fetched
  private readonly kind: Draft = { text: 'notice' };
  private readonly titleText: Draft = { text: '' };
  private readonly message: Draft = { text: '' };
  private readonly bolts: Draft = { text: '' };
  private readonly looks: Draft = { text: '' };

  protected override async fetch(): Promise<void> {
    this.list = await this.env.ctx().api.messages(this.env.player().id);
  }

  protected override titleExtra({ unreadMessages }: AdminPlayer): Child {
    return Boolean(unreadMessages) && statusBadge(`${unreadMessages} unread`, 'warn');
  }

  protected body(player: AdminPlayer): readonly Child[] {
    return [this.guard(), this.writes(this.form(player)), this.sentList()];
  }

  private form(player: AdminPlayer): HTMLElement {
    const kinds = [
      ['notice', 'Notice'],
      ['warning', 'Warning'],
      ...(this.env.isSuper() ? ([['gift', 'Gift']] as const) : []),
    ] as const;
    const kind = draftSelect({ testid: 'admin-msg-kind' }, kinds, this.kind);
    kind.addEventListener('change', () => this.paint()); // a gift has more fields
    const title = draftInput(
      { maxlength: longest.messageTitle, placeholder: 'Title', testid: 'admin-msg-title' },
      this.titleText,
    );
    const placeholder = 'Message (the player reads it in the game)';
    const body = draftArea(
      { rows: 3, maxlength: longest.messageBody, placeholder, testid: 'admin-msg-body' },
      this.message,
    );
    const bolts = draftInput(
      { type: 'number', min: 0, max: mostGiftBolts, placeholder: '0', testid: 'admin-msg-bolts' },
      this.bolts,
    );
    const looks = draftInput(
      { placeholder: 'look ids, comma separated', testid: 'admin-msg-looks' },
      this.looks,
    );
    const gift = this.kind.text === 'gift' ? [inlineField('Bolts', bolts), inlineField('Looks', looks)] : [];
    const form = sendingForm(
      () => void this.send(player, { title, body, bolts }),
      inlineField('Kind', kind),
      inlineField('Title', title),
      makeElement(
        'label',
        { class: 'adm-stack' },
        makeElement('span', { class: 'adm-dim' }, 'Message'),
        body,
      ),
      ...gift,
      makeElement('div', {}, sendButton('Send', 'admin-msg-send', 'primary')),
    );
    form.noValidate = true; // the card says which field is wrong by going there
    return form;
  }

  private async send(
    { id, username }: AdminPlayer,
    fields: Readonly<Record<'title' | 'body' | 'bolts', HTMLElement>>,
  ): Promise<void> {
    const kind = this.kind.text as MessageKind;
    const isGift = kind === 'gift';
    const title = this.titleText.text.trim();
    const body = this.message.text.trim();
    const bolts = isGift ? Math.round(Number(this.bolts.text)) : 0;
    const lookIds = isGift ? this.looks.text.split(/[\s,]+/).filter(Boolean) : [];
    if (!title) return fields.title.focus();
    if (!body) return fields.body.focus();
    const isEmptyGift = isGift && bolts === 0 && lookIds.length === 0;
    if (isEmptyGift || !(bolts >= 0 && bolts <= mostGiftBolts)) return fields.bolts.focus();

    const { ok, reason: why } = await reasonDialog({
      title: `Send a ${kind}`,
      body: `${username} sees “${title}” in their inbox${giftText(bolts, lookIds.length)}.`,
      ok: 'Send',
      reasonRequired: true,
    });
    if (!ok) return;
    const message = {
      kind,
      title,
      body,
      ...(bolts > 0 && { bolts }),
      ...(lookIds.length > 0 && { lookIds }),
    };
    const { api } = this.env.ctx();
    await this.runOp(
      opFor(`message:${id}`),
      message,
      why,
      (opId, reason) => api.sendMessage(id, { ...message, reason } satisfies NewMessage, opId),
      'Message sent.',
      {
        onDone: () => {
          emptying(this.titleText, this.message, this.bolts, this.looks)();
          this.kind.text = 'notice';
        },
      },
    );
  }

  private sentList(): HTMLElement | null {
    const { list } = this;
    if (!list) return this.loadingLine();
    if (list.length === 0) {
      return makeElement('p', { class: 'adm-dim', testid: 'admin-msgs-none' }, 'No messages sent.');
    }
    const items = list.map((message) => this.sentItem(message));
    return makeElement('ul', { class: 'adm-items', testid: 'admin-msgs' }, ...items);
  }

  private sentItem({
    id,
    kind,
    title,
    body,
    bolts,
    looks,
    seenAt,
    createdAt,
    adminName,
  }: SentMessage): HTMLElement {
    const gifts = [bolts > 0 && `${bolts} Bolts`, looks.length > 0 && looks.join(', ')].filter(Boolean);
    const remove = () =>
      this.ask(
        {
          title: 'Remove the message',
          body: 'It leaves their inbox before they read it. Bolts or looks already granted stay.',
          ok: 'Remove',
          danger: true,
        },
        (reason) => this.env.ctx().api.deleteMessage(id, reason),
        'Message removed.',
      );
    return makeElement(
      'li',
      { testid: 'admin-msg', 'data-row': id },
      makeElement(
        'p',
        { class: 'adm-row' },
        statusBadge(kind, levels[kind]),
        makeElement('b', {}, title),
        seenAt === null ? statusBadge('unseen', 'warn') : statusBadge(`seen ${formatDateTime(seenAt)}`),
      ),
      makeElement('p', { class: 'adm-text' }, body),
      gifts.length > 0 && makeElement('p', {}, gifts.join(' · ')),
      makeElement('p', { class: 'adm-dim' }, formatDateTime(createdAt), adminName && ` · ${adminName}`),
      seenAt === null &&
        this.env.isSuper() &&
        this.writes(makeElement('div', {}, smallButton('Remove', 'admin-msg-delete', remove))),
    );
  }
}

function giftText(bolts: number, looks: number): string {
  const parts = [bolts > 0 && `${bolts} Bolts`, looks > 0 && `${looks} look${looks === 1 ? '' : 's'}`];
  const given = parts.filter(Boolean).join(' and ');
  return given && ` with ${given}`;
}
