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

const named = (names: string[]) => names.map((name) => `@cornerstonejs/${name}`);

/** For the development server. The loader finds its worker beside its own file, so it stays where it is; what it imports
 *  is written for Node and has to be converted. */
export const medicalPackages = {
  rolldownOptions: { plugins: [unusedPackages()] },
  exclude: named(['dicom-image-loader']),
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
