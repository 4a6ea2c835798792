// PostgreSQL's own programs, with which tests start a database of theirs.
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { findProgram, installSystemPackages, pathFolders } from './systemPrograms.mjs';

const debianHome = '/usr/lib/postgresql'; // one folder a version, none of them on PATH

function debianFolders() {
  try {
    const versions = readdirSync(debianHome).sort((a, b) => Number(b) - Number(a));
    return versions.map((version) => join(debianHome, version, 'bin'));
  } catch {
    return [];
  }
}

/** The folder that holds `initdb` and `postgres`, or null: then the tests that need them are left out. */
export function findPostgres() {
  if (process.env.KESTROVA_POSTGRES) return process.env.KESTROVA_POSTGRES;
  const folders = [...debianFolders(), ...pathFolders()];
  const complete = folders.find((folder) =>
    ['initdb', 'postgres'].every((name) => findProgram([name], [folder])),
  );
  return complete ?? null;
}

/** Installs PostgreSQL where it is missing and may be installed; says so where the tests go without it. */
export function preparePostgres() {
  if (findPostgres()) return;
  installSystemPackages(['postgresql']);
  if (findPostgres()) return;
  console.info(
    'No PostgreSQL: the tests on it are left out. Install it, or set KESTROVA_POSTGRES to its bin folder.',
  );
}
