import { createServer } from 'vite';
import type { TestProject } from 'vitest/node';
import { findBrowser } from './findBrowser.mjs';
import { startSite } from './site';

declare module 'vitest' {
  export interface ProvidedContext {
    address: string; // of the built game
    gallery: string; // of the pages that show screens by themselves
    browser: string; // path of the program
  }
}

/** Once for all runs: the browser, a server of the game and one of its galleries. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  project.provide('browser', findBrowser());
  const site = await startSite();
  const sources = await createServer({
    logLevel: 'error',
    server: { port: 0, hmr: false, watch: null },
    define: { 'import.meta.env.KESTROVA_ANALYTICS': '"console"' }, // shows what would be sent
  });
  await sources.listen();
  project.provide('address', site.address);
  project.provide('gallery', `${sources.resolvedUrls?.local[0]}src/ui/gallery/`);
  return async () => {
    await Promise.all([site.stop(), sources.close()]);
  };
}
