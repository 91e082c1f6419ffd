import type { Plugin } from 'vite';

/** Number of characters above which a file isn't compiled ahead. Only the library for medical pictures is larger, and
 *  showing a picture needs little of its code. */
const LARGEST = 1_000_000;

/** Adds a hint to the beginning of each file, so that the application starts faster. Browsers that know the hint
 *  compile the whole file while it arrives. Without it, they would compile each function only when it is called for the
 *  first time. */
export const compileAhead = (): Plugin => ({
  name: 'compile-ahead',
  apply: 'build',
  generateBundle: {
    // Runs after all other plugins, because the hint only works at the very beginning of a file.
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk' && file.code.length < LARGEST)
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
    },
  },
});
