import type { AdminContext } from '#admin/shell/AdminContext';
import { ApiError } from '#net/ApiError';
import { errorText } from './formats';
import { adminToast } from './toasts';

/** What an operator asked for didn't happen. The shell takes over when the session has ended. */
export function tellFailure({ fail }: Pick<AdminContext, 'fail'>, error: unknown): void {
  if (error instanceof ApiError && error.status === 401) fail(error);
  else adminToast(errorText(error), 'bad');
}
