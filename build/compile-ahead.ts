import type { Plugin } from 'vite';

/** Only the library for medical pictures is larger, and what one picture needs of it is little. */
const LARGEST = 1_000_000;

/** Tells browsers to compile whole files in the background while they arrive. They would otherwise stop at each function that
 *  is called for the first time, at every visit: what runs later than the file itself isn't kept. Of the wait for the first
 *  conversation that was a sixth. */
export const compileAhead = (): Plugin => ({
  name: 'compile-ahead',
  apply: 'build',
  generateBundle: {
    // The hint counts only at the very beginning.
    order: 'post',
    handler(_options, bundle) {
      for (const file of Object.values(bundle))
        if (file.type === 'chunk' && file.code.length < LARGEST)
          file.code = `//# allFunctionsCalledOnLoad\n${file.code}`;
    },
  },
});
