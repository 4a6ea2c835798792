/**
 * What players and server agree on about the rooms in which two meet: invite codes, pauses, the form of messages,
 * how long each stands. The parsers never throw.
 */

import { isRecord } from '#core/maths/canonicalJson';
import { listOf } from './readFields';

/** Without the letters and digits that are easily mistaken for each other. */
export const inviteAlphabet = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';
export const inviteLength = 6;

export function isInviteCode(value: unknown): value is string {
  return (
    typeof value === 'string' &&
    value.length === inviteLength &&
    [...value].every((character) => inviteAlphabet.includes(character))
  );
}

/** Turns typed text toward an invite code, also a link with one in it; what comes out may still not be one. */
export function normalizeInviteCode(text: string): string {
  const linked = /[?&]join=([^&#\s]*)/i.exec(text)?.[1];
  return (linked ?? text)
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, inviteLength);
}

export const pausesPerSide = 2;

/** The pauses that side 0 and side 1 have left. */
export function parsePausesLeft(value: unknown): [number, number] {
  const [first, second] = listOf(value);
  return [pausesOf(first), pausesOf(second)];
}

function pausesOf(entry: unknown): number {
  const valid = typeof entry === 'number' && Number.isInteger(entry) && entry >= 0 && entry <= pausesPerSide;
  return valid ? entry : pausesPerSide;
}

/** A message of the signalling socket; `t` names its type. */
export interface Envelope {
  t: string;
  [member: string]: unknown;
}

export function parseEnvelope(text: string): Envelope | null {
  let value: unknown;
  try {
    value = JSON.parse(text);
  } catch {
    return null;
  }
  return isEnvelope(value) ? value : null;
}

function isEnvelope(value: unknown): value is Envelope {
  return isRecord(value) && typeof value.t === 'string';
}

export const maxReportedHits = 100_000; // hits of a match, as told to the server
export const idleRoomMs = 900_000; // a room in which nobody plays closes
export const unjoinedRoomMs = 1_800_000; // a room that nobody joined closes
export const rematchOfferMs = 20_000;
export const rejoinBaseMs = 15_000; // how long a stored online match may be rejoined, before the app's grace
