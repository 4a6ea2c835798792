import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { defineConfig, type Plugin } from 'vite';
import { type BuildSettings, defaultBuildSettings as defaults } from './src/buildSettings.ts';
import { coverFirst } from './tools/coverFirst.ts';
import { gameFirst } from './tools/gameFirst.ts';
import { precompress } from './tools/precompress.ts';

function commit(): string {
  if (process.env.KESTROVA_COMMIT) return process.env.KESTROVA_COMMIT;
  try {
    return execFileSync('git', ['rev-parse', '--short=7', 'HEAD'], {
      encoding: 'utf8',
      stdio: 'pipe',
    }).trim();
  } catch {
    return 'local'; // built from an archive, without git
  }
}

const release: string = JSON.parse(readFileSync(new URL('package.json', import.meta.url), 'utf8')).version;

const env = process.env;
const settings: BuildSettings = {
  apiBase: env.KESTROVA_API_BASE ?? defaults.apiBase,
  signalUrl: env.KESTROVA_SIGNAL_URL ?? defaults.signalUrl,
  siteUrl: env.KESTROVA_SITE_URL ?? defaults.siteUrl,
  analyticsHost: env.KESTROVA_ANALYTICS_HOST ?? defaults.analyticsHost,
  analyticsKey: env.KESTROVA_ANALYTICS_KEY ?? defaults.analyticsKey,
  analyticsDashboard: env.KESTROVA_ANALYTICS_DASHBOARD ?? defaults.analyticsDashboard,
  analyticsName: env.KESTROVA_ANALYTICS_NAME ?? defaults.analyticsName,
  stunUrl: env.KESTROVA_STUN_URL ?? defaults.stunUrl,
  appVersion: `${release}+${commit()}`,
  platform: env.KESTROVA_PLATFORM === 'native' ? 'native' : 'web',
};

function analyticsAdapter(): 'console' | 'client' | '' {
  if (env.KESTROVA_ANALYTICS_DEBUG === '1') return 'console';
  return settings.analyticsKey ? 'client' : '';
}

/** Chats fetch the picture of a shared link by its whole address only. */
const sharePicture: Plugin = {
  name: 'share-picture',
  transformIndexHtml: (page) => page.replace('"/share.jpg"', `"${settings.siteUrl}/share.jpg"`),
};

type Graph = { getModuleInfo(id: string): { importers: readonly string[] } | null };

const gameStart = /src.client.bootPage\.ts$/;
const adminConsole = /src.admin./;

/** One file for all that is loaded with each of these: many small ones cost a round trip each on slow lines. */
const fileOf = (name: string, ...starts: readonly RegExp[]) => ({
  debugName: name,
  name: (id: string, graph: Graph) => (starts.every((start) => comesWith(id, start, graph)) ? name : null),
});

/** Whether a module is loaded whenever another one is. */
function comesWith(id: string, wanted: RegExp, graph: Graph, seen = new Set<string>()): boolean {
  if (wanted.test(id)) return true;
  if (seen.has(id)) return false;
  seen.add(id);
  return (graph.getModuleInfo(id)?.importers ?? []).some((other) => comesWith(other, wanted, graph, seen));
}

export default defineConfig(({ isSsrBuild }) => ({
  define: {
    KESTROVA_BUILD: JSON.stringify(settings),
    // Known while building, so that a build without them carries neither adapter.
    'import.meta.env.KESTROVA_NATIVE': JSON.stringify(settings.platform === 'native'),
    'import.meta.env.KESTROVA_ANALYTICS': JSON.stringify(analyticsAdapter()),
  },
  publicDir: isSsrBuild ? false : 'public',
  build: {
    target: 'es2022',
    outDir: 'dist/site',
    emptyOutDir: true,
    assetsInlineLimit: 0, // pictures and sounds are fetched by name, never inlined
    modulePreload: { polyfill: false },
    chunkSizeWarningLimit: 900,
    // The drawing library changes seldom: players keep it over many releases.
    rolldownOptions: isSsrBuild
      ? {}
      : {
          output: {
            codeSplitting: {
              groups: [
                { name: 'three', test: /node_modules.three./ },
                { name: 'load', test: /preload-helper/ }, // all that the entry needs at once
                fileOf('shared', gameStart, adminConsole), // with the base style sheet, which so stands before all others
                fileOf('game', gameStart),
              ],
            },
          },
        },
  },
  worker: { format: 'es' },
  plugins: [sharePicture, coverFirst(), gameFirst(), precompress()],
  server: {
    proxy: {
      '/api': 'http://localhost:8081',
      '/ws': { target: 'ws://localhost:8081', ws: true },
    },
  },
  test: {
    testTimeout: 60_000, // whole matches are played, on machines that have other work
    include: ['src/**/*.test.ts', 'server/**/*.test.ts'],
    root: fileURLToPath(new URL('.', import.meta.url)),
  },
}));
