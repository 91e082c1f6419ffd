import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

/** The build puts it around every `import()`. */
const HELPER = '\0vite/preload-helper.js';

/** Lets every `import()` of the built pages fetch its files before the browser links them, and again when that failed:
 *  see `lazy-files/load.ts`. */
export function lazyFiles(): Plugin {
  const load = fileURLToPath(new URL('./lazy-files/load.ts', import.meta.url));
  return {
    name: 'lazy-files',
    apply: 'build',
    enforce: 'pre',
    config: () => ({
      build: {
        modulePreload: {
          // A file that needs no other has an empty list otherwise.
          resolveDependencies: (file, needed, { hostType }) =>
            hostType === 'js' && !needed.includes(file) ? [file, ...needed] : needed,
        },
      },
    }),
    resolveId: (id) => (id === HELPER ? load : undefined),
  };
}
