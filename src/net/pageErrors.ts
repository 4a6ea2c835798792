/** The page's two error events, heard once for all who want to know. */

interface PageErrorListeners {
  count: (text: string) => void; // what went wrong, in the error's own words
  report: (error: unknown, stack?: string) => void;
}

const listeners: Partial<PageErrorListeners> = {};
let listening = false;

export function onPageErrors(more: Readonly<Partial<PageErrorListeners>>): void {
  Object.assign(listeners, more);
  if (listening) return;
  listening = true;
  addEventListener('error', ({ error, message }) => {
    const stack = error instanceof Error ? error.stack : undefined;
    guarded(() => listeners.count?.(error instanceof Error ? error.message : message));
    if (message) guarded(() => listeners.report?.(error ?? message, stack));
  });
  addEventListener('unhandledrejection', ({ reason }) => {
    guarded(() => listeners.count?.(reason instanceof Error ? reason.message : String(reason)));
    guarded(() => listeners.report?.(reason));
  });
}

/** An error in here would come back as the next page error. */
function guarded(tell: () => void): void {
  try {
    tell();
  } catch {
    // There is nobody left to tell.
  }
}
