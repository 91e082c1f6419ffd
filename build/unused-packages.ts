import type { Plugin } from 'vite';

/** What the imaging library names and never runs in a browser: files of Node for its decoders, a writer of XML for its
 *  meshes. */
const NAMES = ['fs', 'path', 'xmlbuilder2'];
const EMPTY = '\0unused-package';

/** Leaves them out, without a warning for each. */
export const unusedPackages = (): Plugin => ({
  name: 'unused-packages',
  enforce: 'pre',
  resolveId: (id) => (NAMES.includes(id) ? EMPTY : undefined),
  load: (id) => (id === EMPTY ? 'export const create = undefined; export default {};' : undefined),
});
