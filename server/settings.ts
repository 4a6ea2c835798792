import { resolve } from 'node:path';

/** What the operator sets when the server starts. The README lists them. */
export interface ServerSettings {
  host: string;
  port: number;
  dataDir: string;
}

export function readSettings(env: NodeJS.ProcessEnv): ServerSettings {
  const port = Number(env.PORT || 8080);
  if (!Number.isInteger(port) || port < 0 || port > 65_535) {
    throw new Error(`PORT must be a number from 0 to 65535, not "${env.PORT}".`);
  }
  return { host: env.HOST || 'localhost', port, dataDir: resolve(env.DATA_DIR || 'data') };
}
