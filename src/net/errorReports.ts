import { type ErrorReport, ErrorReporter } from './ErrorReporter';
import { onPageErrors } from './pageErrors';
import { sessionId } from './pageSession';

/** Reports what escapes the game's code, from now on. The first thing a page should do. */
export function startErrorReports(send: (report: ErrorReport) => void, release: string): void {
  try {
    const reporter = new ErrorReporter({ send, release, sid: sessionId });
    onPageErrors({ report: (error, stack) => reporter.report(error, stack) });
  } catch {
    // A game without error reports is still a game.
  }
}
