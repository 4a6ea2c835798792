import { PlatformError } from '#device/shellErrors';
import { ApiError } from '#net/ApiError';

/** What to tell the player about a failure. Only some errors speak to players. */
export function messageOf(error: unknown, fallback = 'Something went wrong.'): string {
  const isForPlayers = error instanceof ApiError || error instanceof PlatformError;
  return (isForPlayers && error.message) || fallback;
}
