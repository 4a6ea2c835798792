/** What the operators write to a player. Times are ms since the epoch. */

import { isRecord } from '#core/maths/canonicalJson';
import { isNumber, listOf, numberOr, textOr, textsOf } from './readFields';

export const messageKinds = ['gift', 'warning', 'notice'] as const;
export type MessageKind = (typeof messageKinds)[number];

export interface InboxMessage {
  id: number;
  kind: MessageKind;
  title: string;
  body: string;
  bolts: number;
  looks: string[];
  createdAt: number;
  seenAt: number | null;
}

export function parseInbox(value: unknown): InboxMessage[] {
  return listOf(value)
    .map(parseInboxMessage)
    .filter((message) => message !== null);
}

function parseInboxMessage(value: unknown): InboxMessage | null {
  if (!isRecord(value)) return null;
  const kind = messageKinds.find((known) => known === value.kind);
  if (!isNumber(value.id) || !kind) return null;
  return {
    id: value.id,
    kind,
    title: textOr('', value.title),
    body: textOr('', value.body),
    bolts: Math.max(0, numberOr(0, value.bolts)),
    looks: textsOf(value.looks),
    createdAt: numberOr(0, value.createdAt),
    seenAt: numberOr(null, value.seenAt),
  };
}
