import type { Plugin } from 'vite';

/** Size above which a file is left out. Only the library for medical pictures is larger, and a picture needs little of
 *  it. */
const LARGEST = 1_000_000;

/** Tells browsers to compile whole files in the background while they arrive. Otherwise they stop at the first call of
 *  each function, at every visit. That took a sixth of the wait for the first conversation. */
export const compileAhead = (): Plugin => ({
  name: 'compile-ahead',
  apply: 'build',
  generateBundle: {
    // Runs last, because the hint only works at the very beginning of a file.
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk' && file.code.length < LARGEST)
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
    },
  },
});
