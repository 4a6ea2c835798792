import { levelFromXp } from '#core/match/levelCurve';
import { type FlagPlatform, type FlagSubject, flagPlatforms } from '#wire/flagModel';
import { isText } from '#wire/readFields';
import type { Account } from '../database/tables';

type Device = Pick<FlagSubject, 'platform' | 'clientVersion'>;

export const playerSubject = ({ id, role, country, xp }: Account, device: Device): FlagSubject => ({
  userId: id,
  sid: null,
  role,
  country,
  level: levelFromXp(xp).level,
  signedIn: true,
  ...device,
});

/** Nothing is known of guests, unless an operator asks what one of such a country or level would get. */
export const guestSubject = (
  sid: string | null,
  device: Device,
  { country = null, level = 1 }: { country?: string | null; level?: number } = {},
): FlagSubject => ({ userId: null, sid, role: null, country, level, signedIn: false, ...device });

export const readPlatform = (value: unknown): FlagPlatform | null =>
  flagPlatforms.find((platform) => platform === value) ?? null;

/** PostgreSQL takes no NUL, not even to look for it. */
export const textOrNull = (value: unknown): string | null =>
  isText(value) && value && !value.includes('\0') ? value : null;
