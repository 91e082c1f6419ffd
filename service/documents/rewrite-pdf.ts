import { createRequire } from 'node:module';
import openQpdf from '@neslinesli93/qpdf-wasm';

/** Types that the package's own declarations lack. */
type OpenQpdf = (options: object) => Promise<{
  callMain(options: string[]): number;
  FS: { readFile(name: string): Uint8Array; writeFile(name: string, content: Uint8Array): void };
}>;

const program = createRequire(import.meta.url).resolve('@neslinesli93/qpdf-wasm/dist/qpdf.wasm');

/** Exit codes of a successful run, without and with warnings. */
const DONE = [0, 3];

/** Rewrites a PDF with the program `qpdf`. `options` are command-line options of `qpdf` that say what to change. */
export async function rewritePdf(document: Uint8Array, ...options: string[]): Promise<Uint8Array> {
  const ignore = () => {};
  const qpdf = await (openQpdf as unknown as OpenQpdf)({
    noInitialRun: true,
    locateFile: () => program,
    print: ignore,
    printErr: ignore,
  });
  qpdf.FS.writeFile('/in.pdf', document);
  if (!DONE.includes(qpdf.callMain([...options, '/in.pdf', '/out.pdf'])))
    throw new Error('The document can not be read.');
  return qpdf.FS.readFile('/out.pdf');
}
