/*
 * Adds a last step to a Vite build that writes a .br and a .gz copy beside the larger text files.
 * Vite calls configResolved first, and closeBundle depends on the config kept there.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { readdir } from 'node:fs/promises';
import { join, resolve } from 'node:path';
import { brotliCompressSync, gzipSync } from 'node:zlib';
import type { Plugin, ResolvedConfig } from 'vite';

const text = /\.(?:html|js|css|json|svg|txt|webmanifest|hdr)$/;

/** Compresses the built site's text once, so that the server only picks the file that the browser takes. */
export function precompress(): Plugin {
  let config: ResolvedConfig;
  return {
    name: 'precompress',
    apply: 'build',
    configResolved(resolved) {
      config = resolved;
    },
    async closeBundle() {
      if (config.build.ssr) return;
      const folder = resolve(config.root, config.build.outDir);
      for (const name of await readdir(folder, { recursive: true })) {
        // Copies from an earlier run end in .br or .gz, so they do not match and are not
        // compressed again.
        if (!text.test(name)) continue;
        const path = join(folder, name);
        const content = readFileSync(path);
        if (content.length < 1024) continue;
        writeFileSync(`${path}.br`, brotliCompressSync(content));
        writeFileSync(`${path}.gz`, gzipSync(content, { level: 9 }));
      }
    },
  };
}
