import type { Plugin } from 'vite';

const entry = /^ *<script type="module"[^>]*><\/script>\n/m;

/** Moves the page's entry from its head behind the boot cover, which then hears when it doesn't load. */
export function coverFirst(): Plugin {
  return {
    name: 'cover-first',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(page) {
        const [tag = ''] = entry.exec(page) ?? [];
        return page.replace(entry, '').replace(/^ *<\/body>/m, (end) => tag + end);
      },
    },
  };
}
