const files = import.meta.glob<string>(
  [
    '/node_modules/pdfjs-dist/cmaps/*.bcmap',
    '/node_modules/pdfjs-dist/standard_fonts/*.{pfb,ttf}',
    '/node_modules/pdfjs-dist/wasm/{jbig2,openjpeg}.wasm',
  ],
  { eager: true, query: '?url', import: 'default' },
);

/** addresses of the PDF reader's additional files, by file name */
export const addresses: Record<string, string> = Object.fromEntries(
  Object.entries(files).map(([path, address]) => [path.split('/').at(-1)!, address]),
);
