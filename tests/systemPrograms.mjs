// Programs of the system that some tests need: looked up on PATH, installed where Debian's packages can be.
import { spawnSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

export const pathFolders = () => (process.env.PATH ?? '').split(delimiter);

/** The path of the first of these programs that one of the folders holds, or null. */
export function findProgram(names, folders = pathFolders()) {
  for (const name of names) {
    for (const folder of folders) {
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

/** Does nothing where this process may not install anything. */
export function installSystemPackages(names) {
  if (process.getuid?.() !== 0 || spawnSync('apt-get', ['--version']).status !== 0) return;
  console.info(`Installing ${names.join(', ')} for the tests.`);
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' };
  const stdio = ['ignore', 'ignore', 'pipe'];
  const apt = (...args) => spawnSync('apt-get', ['-qq', ...args], { stdio, encoding: 'utf8', env });
  // Fresh machines install things of their own meanwhile. `install` can wait for that, `update` can't.
  for (let tries = 0; tries < 60 && apt('update').stderr.includes('/lock'); tries++)
    spawnSync('sleep', ['5']);
  const options = ['-y', '--no-install-recommends', '-o', 'DPkg::Lock::Timeout=600'];
  const { status, stderr } = apt('install', ...options, ...names);
  if (status !== 0) console.error(stderr);
}
