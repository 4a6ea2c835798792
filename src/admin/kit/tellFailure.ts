import { ApiError } from '#net/ApiError';
import type { AdminContext } from './AdminContext';
import { errorText } from './formats';
import { adminToast } from './toasts';

/** Then the shell takes over. */
export const isSignedOut = (error: unknown): boolean => error instanceof ApiError && error.status === 401;

/** What an operator asked for didn't happen. */
export function tellFailure({ fail }: Pick<AdminContext, 'fail'>, error: unknown): void {
  if (isSignedOut(error)) fail(error);
  else adminToast(errorText(error), 'bad');
}
