import { fileURLToPath } from 'node:url';
import type { Plugin } from 'vite';

/** Vite's module with the function that the build puts around every `import()`. */
const HELPER = '\0vite/preload-helper.js';

/** Lazy loading: makes every `import()` of the built pages fetch its files first, because a failed fetch can be
 *  repeated, but a failed import can't. `lazy-files/load.ts` does the work. */
export function lazyFiles(): Plugin {
  const load = fileURLToPath(new URL('./lazy-files/load.ts', import.meta.url));
  return {
    name: 'lazy-files',
    apply: 'build',
    enforce: 'pre',
    config: () => ({
      build: {
        modulePreload: {
          // `needed` is empty if the imported file needs no other files. The imported file must be fetched as well, so
          // it is added to the list.
          resolveDependencies: (file, needed, { hostType }) =>
            hostType === 'js' && !needed.includes(file) ? [file, ...needed] : needed,
        },
      },
    }),
    resolveId: (id) => (id === HELPER ? load : undefined),
  };
}
