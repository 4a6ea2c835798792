import type { Plugin } from 'vite';

type Bundle = NonNullable<import('vite').IndexHtmlTransformContext['bundle']>;

/**
 * The page's entry loads the game on demand, which alone would cost a round trip: its files would be asked for only
 * once the entry has run. So the page's head names them at once, on the game's path and not on the operators'.
 */
export function gameFirst(): Plugin {
  return {
    name: 'game-first',
    apply: 'build',
    transformIndexHtml: {
      order: 'post',
      handler(page, { bundle }) {
        if (!bundle) return page;
        const { scripts, styles } = filesOf(bundle, '/client/bootPage.ts');
        const ask = `    <script>
      if (!/^\\/admin\\/*$/.test(location.pathname)) {
        const ask = (rel, as) => (name) =>
          document.head.append(Object.assign(document.createElement('link'), { rel, as, crossOrigin: '', href: '/' + name }));
        ${JSON.stringify(styles)}.forEach(ask('preload', 'style'));
        ${JSON.stringify(scripts)}.forEach(ask('modulepreload', 'script'));
      }
    </script>
  </head>`;
        return page.replace(/^ *<\/head>/m, () => ask);
      },
    },
  };
}

/** A module's chunk, with all that it imports at once. */
function filesOf(bundle: Bundle, source: string): { scripts: string[]; styles: string[] } {
  const scripts = new Set<string>();
  const styles = new Set<string>();
  const take = (name: string): void => {
    const chunk = bundle[name];
    if (scripts.has(name) || chunk?.type !== 'chunk') return;
    scripts.add(name);
    for (const style of chunk.viteMetadata?.importedCss ?? []) styles.add(style);
    chunk.imports.forEach(take);
  };
  const entry = Object.values(bundle).find(
    (file) => file.type === 'chunk' && file.moduleIds.some((id) => id.endsWith(source)),
  );
  if (!entry) throw new Error(`No chunk holds ${source}.`);
  take(entry.fileName);
  return { scripts: [...scripts], styles: [...styles] };
}
