// Runs on a fresh clone, before any package is there: Node's own modules only.
import { spawnSync } from 'node:child_process';
import { accessSync, constants, existsSync, mkdirSync, readFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = fileURLToPath(new URL('..', import.meta.url));
process.chdir(root);

const wanted = [20, 19];
const [major, minor] = process.versions.node.split('.').map(Number);
if (major < wanted[0] || (major === wanted[0] && minor < wanted[1])) {
  console.error(`Kestrova needs Node ${wanted.join('.')} or newer; this is ${process.versions.node}.`);
  process.exit(1);
}

/** Runs a command in the project's folder; ends this process with its status when it fails. */
export function run(command, args, options = {}) {
  const windows = process.platform === 'win32';
  const env = hasHome() ? process.env : { ...process.env, HOME: root };
  const { status, error } = spawnSync(command, args, { stdio: 'inherit', shell: windows, env, ...options });
  if (error) console.error(`${command} could not be started: ${error.message}`);
  if (status !== 0) process.exit(status ?? 1);
}

/** Where npm can keep what it has fetched. The user of a service may have none. */
function hasHome() {
  try {
    const kept = join(homedir(), '.npm');
    mkdirSync(kept, { recursive: true });
    accessSync(kept, constants.W_OK);
    return true;
  } catch {
    return false;
  }
}

/** Runs a program of an installed package. */
export const runPackage = (name, args, options) =>
  run(process.execPath, [`node_modules/${name}`, ...args], options);

/** Installs what package-lock.json names, unless that was done already. */
export function installPackages() {
  if (!isInstalled()) run('npm', ['ci', '--no-audit', '--no-fund']);
}

/** By npm's own list of what it has installed. Optional packages are for other systems too. */
function isInstalled() {
  const list = 'node_modules/.package-lock.json';
  if (!existsSync(list)) return false;
  const [locked, there] = ['package-lock.json', list].map(
    (path) => JSON.parse(readFileSync(path, 'utf8')).packages,
  );
  return Object.entries(locked).every(
    ([path, { integrity, optional }]) => path === '' || optional || there[path]?.integrity === integrity,
  );
}

export function buildSite() {
  runPackage('vite/bin/vite.js', ['build', '--logLevel', 'warn']);
  runPackage('vite/bin/vite.js', [
    'build',
    '--logLevel',
    'warn',
    '--ssr',
    'server/main.ts',
    '--outDir',
    'dist/server',
  ]);
}
