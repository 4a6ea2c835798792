// The browser for the runs that need one: a setting, what is on PATH, or the system's own package.
import { spawnSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const names = ['chromium', 'google-chrome', 'google-chrome-stable', 'chromium-browser', 'microsoft-edge'];

function onPath() {
  for (const name of names) {
    for (const folder of (process.env.PATH ?? '').split(delimiter)) {
      const path = join(folder, name);
      try {
        accessSync(path, constants.X_OK);
        return path;
      } catch {
        // not here
      }
    }
  }
  return null;
}

function installPackage() {
  if (process.getuid?.() !== 0 || spawnSync('apt-get', ['--version']).status !== 0) return;
  console.info('No browser found: installing the chromium package.');
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  for (const args of [
    ['update'],
    ['install', '-y', '--no-install-recommends', 'chromium', 'fonts-liberation'],
  ]) {
    spawnSync('apt-get', ['-qq', ...args], { stdio: ['ignore', 'ignore', 'inherit'], env });
  }
}

/** Path of a Chromium-like browser; throws one clear line when there is none. */
export function findBrowser() {
  if (process.env.KESTROVA_BROWSER) return process.env.KESTROVA_BROWSER;
  const found = onPath();
  if (found) return found;
  installPackage();
  const installed = onPath();
  if (installed) return installed;
  throw new Error(
    'The browser runs need Chromium or Chrome: install it, or set KESTROVA_BROWSER to its path.',
  );
}
