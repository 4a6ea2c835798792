import { buildSettings } from '#buildSettings';
import { reportLimits } from '#wire/reportLimits';
import type { World } from '../World';
import type { Reports } from './Reports';

/** `where` it came up: a route, "online play". */
export type TellFault = (error: unknown, where: string) => void;

/**
 * Every fault of ours ends here, wherever it comes up: a line in the server's output, and a row among the errors that
 * operators read. What players typed must not be in it.
 */
export function faultTeller(world: World, reports: Reports, log: (line: string) => void): TellFault {
  return (error, where) => {
    const { message, stack = message } = error instanceof Error ? error : new Error(String(error));
    log(`${where}: ${stack}`);
    reports.addError({
      source: 'server',
      message: message.slice(0, reportLimits.message),
      detail: JSON.stringify({ url: where, stack }),
      release: buildSettings.appVersion,
      at: world.now(),
    });
  };
}
