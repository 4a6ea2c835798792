import type { Plugin } from 'vite';

const needsTheCover = /^ *<(?:link rel="stylesheet"|script type="module")[^>]*>(?:<\/script>)?\n/gm;

/**
 * Moves the page's style sheet and script from its head behind the boot cover: a browser paints nothing and runs no
 * inline script before the style sheets above them have arrived.
 */
export function coverFirst(): Plugin {
  return {
    name: 'cover-first',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(page) {
        const tags = page.match(needsTheCover) ?? [];
        return page.replace(needsTheCover, '').replace(/^ *<\/body>/m, (end) => tags.join('') + end);
      },
    },
  };
}
