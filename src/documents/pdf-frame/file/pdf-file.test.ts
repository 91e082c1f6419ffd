/*
 * Runs the opening of a document twice with fake workers: the first fails to load its file, which
 * must reject the opening, and the second must then be a new worker that succeeds.
 */
import { expect, test, vi } from 'vitest';
import { MissingFileError } from '../../../shell/helpers/missing-file';

test('a reader whose file did not arrive is said, and the next try has another one', async () => {
  const readers: Worker[] = [];
  const startReader = function (this: Worker) {
    readers.push(this);
  };
  vi.stubGlobal('Worker', vi.fn(startReader));
  vi.stubGlobal('ErrorEvent', class extends Event {});
  vi.doMock('pdfjs-dist/legacy/build/pdf.mjs', () => ({
    PDFWorker: { create: ({ port }: { port: Worker }) => port },
    // With the first worker the document never settles, so only the worker's `onerror` can end the
    // race in `open`.
    getDocument: ({ worker }: { worker: Worker }) => ({
      promise: worker === readers[0] ? new Promise(() => {}) : Promise.resolve({ numPages: 2 }),
    }),
  }));
  // Imported only now, because the module starts its first worker while it loads and needs the
  // stubs by then.
  const { PdfFile } = await import('./pdf-file');

  const opening = PdfFile.open(new Uint8Array());
  readers[0]!.onerror!(new Event('error') as ErrorEvent);
  await expect(opening).rejects.toBeInstanceOf(MissingFileError);
  expect((await PdfFile.open(new Uint8Array())).pagesCount).toBe(2);
});
