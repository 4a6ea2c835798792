// npm start: installs what is missing, builds, serves.
import { buildSite, installPackages } from './install.mjs';

installPackages();
buildSite();
await import('../dist/server/main.js');
