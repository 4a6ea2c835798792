// npm test: everything that must hold before a change lands.
import { findBrowser } from '../tests/findBrowser.mjs';
import { preparePostgres } from '../tests/findPostgres.mjs';
import { buildSite, installPackages, runPackage } from './install.mjs';
import { checkTypes } from './types.mjs';

installPackages();
// Before the long part: whoever has to install something learns so at once.
preparePostgres();
try {
  findBrowser();
} catch (error) {
  console.error(error.message);
  process.exit(1);
}
checkTypes();
runPackage('@biomejs/biome/bin/biome', ['ci', '--error-on-warnings', '.']);
runPackage('vitest/vitest.mjs', ['run']);
buildSite();
runPackage('vitest/vitest.mjs', ['run', '--config', 'tests/vitest.config.ts']);
