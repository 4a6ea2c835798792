// npm run dev: the page with hot reload, the game's server restarted when its files change.
import { spawn } from 'node:child_process';
import { installPackages } from './install.mjs';

installPackages();
const start = (args, env) =>
  spawn(process.execPath, args, { stdio: 'inherit', env: { ...process.env, ...env } });
const children = [
  start(['node_modules/tsx/dist/cli.mjs', 'watch', 'server/main.ts'], { PORT: '8081', HOST: 'localhost' }),
  start(['node_modules/vite/bin/vite.js', '--port', process.env.PORT || '8080', '--strictPort']),
];
const stop = () => {
  for (const child of children) child.kill();
};
for (const child of children) child.once('exit', stop);
for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, stop);
