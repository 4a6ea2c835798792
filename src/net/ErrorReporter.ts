/**
 * Errors that nobody caught, on their way to the operators. They carry no host, no query, no e-mail address and
 * no token, and a page tells of five different ones at most.
 */

import { reportLimits } from '#wire/reportLimits';

export interface ErrorReport {
  message: string;
  stack?: string;
  url: string; // the page's path
  release: string;
  sid: string;
}

interface ErrorReporterOptions {
  send: (report: ErrorReport) => void;
  release: string;
  sid: () => string;
  path?: () => string;
}

const mostReports = 5;
const mostStackLines = 30;

export class ErrorReporter {
  private readonly options: ErrorReporterOptions;
  private readonly seen = new Set<string>(); // messages

  constructor(options: ErrorReporterOptions) {
    this.options = options;
  }

  report(error: unknown, stack?: string): void {
    if (this.seen.size >= mostReports) return;
    const message = scrub(errorText(error).trim()).slice(0, reportLimits.message) || 'Unknown error';
    if (this.seen.has(message)) return;
    this.seen.add(message);
    const { send, release, sid, path = () => location.pathname } = this.options;
    const cleanStack = scrubStack(stack ?? (error instanceof Error ? error.stack : undefined));
    send({
      message,
      ...(cleanStack && { stack: cleanStack }),
      url: scrub(path()).slice(0, reportLimits.url),
      release,
      sid: sid(),
    });
  }
}

function errorText(error: unknown): string {
  if (error instanceof Error) return error.message || error.name;
  if (typeof error === 'string') return error;
  try {
    return JSON.stringify(error) ?? String(error);
  } catch {
    return String(error);
  }
}

/**
 * Cuts addresses down to their path, and blots out what is long enough to be a token. Some errors carry a whole file:
 * the patterns' bounds keep that from holding up the page.
 */
function scrub(text: string): string {
  return text
    .replace(origin, '')
    .replace(/[?#][^\s"'`()<>]*/g, '')
    .replace(/[^\s"'`()<>@]{1,64}@[^\s"'`()<>@]+\.[a-z]{2,}/gi, '…')
    .replace(/[A-Za-z0-9_-]{32,}/g, '…');
}

const origin = /(?:blob:)?\b[a-z][a-z\d+.-]{0,30}:\/\/[^/\s)"'`<>]*/gi;

function scrubStack(stack: string | undefined): string {
  const lines = (stack ?? '').split('\n').slice(0, mostStackLines);
  return lines.map(scrub).join('\n').slice(0, reportLimits.stack);
}
