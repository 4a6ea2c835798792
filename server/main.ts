import { existsSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { createServer } from './createServer';
import { readSettings } from './settings';

/** One line instead of a stack for what an operator can mend. */
const startFaults: Readonly<Record<string, string>> = {
  EADDRINUSE: 'is taken by another program. Choose another with PORT.',
  EACCES: 'may not be opened by this user. Choose one above 1023 with PORT.',
  EADDRNOTAVAIL: 'is not an address of this machine. Check HOST.',
  ENOTFOUND: 'is not a known host. Check HOST.',
};

async function main(): Promise<void> {
  const settings = readSettings(process.env);
  const built = fileURLToPath(new URL('../site', import.meta.url));
  const app = await createServer(existsSync(built) ? built : null);

  for (const signal of ['SIGTERM', 'SIGINT'] as const) {
    process.once(signal, () => {
      void app.close().then(() => process.exit(0));
    });
  }

  try {
    const address = await app.listen({ host: settings.host, port: settings.port });
    const { port } = new URL(address);
    const shown = settings.host === '0.0.0.0' || settings.host === '::' ? 'localhost' : settings.host;
    console.info(`Kestrova is ready at http://${shown.includes(':') ? `[${shown}]` : shown}:${port}`);
  } catch (error) {
    const code = error instanceof Error && 'code' in error ? String(error.code) : '';
    const reason = startFaults[code];
    if (!reason) throw error;
    throw new Error(`${settings.host}:${settings.port} ${reason}`);
  }
}

main().catch((error: unknown) => {
  console.error(`Kestrova could not start: ${error instanceof Error ? error.message : error}`);
  process.exit(1);
});
