// npm run bench [name …]: prints the figures of the files in bench/.
import { buildSite, installPackages, run } from './install.mjs';

installPackages();
buildSite();
run(process.execPath, ['--import', 'tsx', 'bench/run.ts', ...process.argv.slice(2)]);
