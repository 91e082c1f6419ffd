import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

/** Vite's module with the function that the build puts around every `import()`. */
const HELPER = '\0vite/preload-helper.js';

/** Lazy loading: replaces the function around every `import()` by the one in `lazy-files/load.ts`. */
export function lazyFiles(): Plugin {
  const load = fileURLToPath(new URL('./lazy-files/load.ts', import.meta.url));
  return {
    name: 'lazy-files',
    apply: 'build',
    enforce: 'pre',
    config: () => ({
      build: {
        modulePreload: {
          // Adds `file` itself to the list of files that the browser fetches before it imports `file`. If the
          // connection fails, a fetch can be repeated, but browsers don't repeat a failed import.
          resolveDependencies: (file, needed, { hostType }) =>
            hostType === 'js' && !needed.includes(file) ? [file, ...needed] : needed,
        },
      },
    }),
    resolveId: (id) => (id === HELPER ? load : undefined),
  };
}
