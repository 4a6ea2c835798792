// npm run types: each part of the tree with the platform that it runs on, then all of it.
import { pathToFileURL } from 'node:url';
import { runPackage } from './install.mjs';

export function checkTypes() {
  for (const part of ['core.', 'worker.', 'page.', 'server.', '']) {
    runPackage('typescript/bin/tsc', ['-p', `tsconfig.${part}json`]);
  }
}

if (import.meta.url === pathToFileURL(process.argv[1]).href) checkTypes();
