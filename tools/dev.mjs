// npm run dev: the page with hot reload, the game's server restarted when its files change.
import { spawn } from 'node:child_process';
import { installPackages } from './install.mjs';

installPackages();
const start = (args, options) => spawn(process.execPath, args, options);
const children = [
  start(['node_modules/tsx/dist/cli.mjs', 'watch', 'server/main.ts'], {
    stdio: ['inherit', 'ignore', 'inherit'], // the address that it tells is not the one to open
    env: { ...process.env, PORT: '8081', HOST: 'localhost' },
  }),
  start(['node_modules/vite/bin/vite.js', '--port', process.env.PORT || '8080', '--strictPort'], {
    stdio: 'inherit',
  }),
];
const stop = () => {
  for (const child of children) child.kill();
};
for (const child of children) child.once('exit', stop);
for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, stop);
