// npm test: everything that must hold before a change lands.
import { preparePostgres } from '../tests/findPostgres.mjs';
import { buildSite, installPackages, runPackage } from './install.mjs';
import { checkTypes } from './types.mjs';

installPackages();
checkTypes();
runPackage('@biomejs/biome/bin/biome', ['ci', '--error-on-warnings', '.']);
preparePostgres();
runPackage('vitest/vitest.mjs', ['run']);
buildSite();
runPackage('vitest/vitest.mjs', ['run', '--config', 'tests/vitest.config.ts']);
