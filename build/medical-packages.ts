import type { Plugin } from 'vite';

/** Packages that the library for medical pictures imports, but never uses in a browser: Node's functions for files, and
 *  a library that writes XML. */
const NAMES = ['fs', 'path', 'xmlbuilder2'];
const EMPTY = '\0unused-package';

/** Replaces the packages in `NAMES` by an empty module. The build would otherwise print a warning for each of them. */
export const unusedPackages = (): Plugin => ({
  name: 'unused-packages',
  enforce: 'pre',
  resolveId: (id) => (NAMES.includes(id) ? EMPTY : undefined),
  load: (id) => (id === EMPTY ? 'export const create = undefined; export default {};' : undefined),
});

const named = (names: string[]) => names.map((name) => `@cornerstonejs/${name}`);

/** Settings for the development server. */
export const medicalPackages = {
  rolldownOptions: { plugins: [unusedPackages()] },
  // Not bundled, because it looks for its worker beside its own file.
  exclude: named(['dicom-image-loader']),
  // Bundled, because some of these are CommonJS modules, which browsers can't load.
  include: [
    'dicom-parser',
    ...named([
      'core',
      'metadata',
      'tools',
      'codec-charls/decodewasmjs',
      'codec-libjpeg-turbo-8bit/decodewasmjs',
      'codec-libjxl/decodewasmjs',
      'codec-openjpeg/decodewasmjs',
      'codec-openjph/wasmjs',
      'jpeg-lossless-decoder-js',
    ]),
  ],
};
