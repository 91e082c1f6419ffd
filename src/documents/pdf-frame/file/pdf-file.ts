import './older-browsers';
import * as pdfjs from 'pdfjs-dist/legacy/build/pdf.mjs';
import { MissingFileError } from '../../../shell/helpers/missing-file';
import { SupportFiles } from './support-files';

export interface PageSize {
  width: number;
  height: number;
}

/** Text and its place on a page: a PDF matrix, whose origin is the page's lower left corner. */
export interface PlacedText {
  text: string;
  width: number;
  matrix: number[];
}

export interface Drawing {
  /** resolves with false if the drawing was cancelled */
  done: Promise<boolean>;
  cancel(): void;
}

/** Size limit of a canvas, because browsers refuse larger ones. */
const MOST_PIXELS = 16_000_000;

function startReader() {
  const port = new Worker(new URL('./reader-thread.ts', import.meta.url), { type: 'module' });
  const missing = new Promise<never>((_, reject) => {
    port.onerror = (event) => {
      // An `ErrorEvent` is an error in the worker's code, and the worker goes on running. Any other event means that
      // the worker's file is missing.
      if (event instanceof ErrorEvent) return;
      reader = undefined;
      reject(new MissingFileError('The reader of PDF files'));
    };
  });
  // Prevents an unhandled rejection. `open` reports the error when it waits for this promise.
  missing.catch(() => {});
  return { worker: pdfjs.PDFWorker.create({ port }), missing };
}

/** Worker that runs the PDF reader. It starts while the document is still loading, because starting takes longer than
 *  reading a small document. */
let reader: ReturnType<typeof startReader> | undefined = startReader();

/** PDF document that can be drawn. Indexes of pages count from 0, and sizes are those at 100 % zoom. */
export class PdfFile {
  private constructor(private readonly document: pdfjs.PDFDocumentProxy) {}

  static async open(data: Uint8Array): Promise<PdfFile> {
    reader ??= startReader();
    const { missing, worker } = reader;
    const task = pdfjs.getDocument({ data, worker, BinaryDataFactory: SupportFiles, useWorkerFetch: false });
    return new PdfFile(await Promise.race([task.promise, missing]));
  }

  /** Opens another PDF. `copyDocument` uses this field instead of importing the class. With such an import, the build
   *  would put the large PDF reader into a file that the image viewer loads as well. */
  readonly openOther = PdfFile.open;

  get pagesCount(): number {
    return this.document.numPages;
  }

  close(): void {
    void this.document.loadingTask.destroy();
  }

  /** Resolves with true if the document has layers that a PDF reader can show or hide. */
  async hasLayers(): Promise<boolean> {
    return [...(await this.document.getOptionalContentConfig())].length > 0;
  }

  /** Resolves with true if a page has no annotations, such as form fields or notes, apart from plain links. */
  async isBare(index: number): Promise<boolean> {
    const page = await this.document.getPage(index + 1);
    const annotations = await page.getAnnotations({ intent: 'any' });
    return annotations.every(({ hasAppearance, subtype }) => subtype === 'Link' && !hasAppearance);
  }

  async size(index: number): Promise<PageSize> {
    const { width, height } = (await this.document.getPage(index + 1)).getViewport({ scale: 1 });
    return { width, height };
  }

  async draw(index: number, scale: number, canvas: HTMLCanvasElement): Promise<Drawing> {
    const page = await this.document.getPage(index + 1);
    const { width, height } = page.getViewport({ scale });
    const viewport = page.getViewport({ scale: scale * Math.min(1, Math.sqrt(MOST_PIXELS / (width * height))) });
    canvas.width = Math.floor(viewport.width);
    canvas.height = Math.floor(viewport.height);
    const task = page.render({ canvas, viewport });
    const done = task.promise.then(
      () => true,
      (error: Error) => {
        if (error.name === 'RenderingCancelledException') return false;
        throw error;
      },
    );
    return { done, cancel: () => task.cancel() };
  }

  /** Lays the page's text over its picture, so that the text can be selected and read aloud. */
  async layText(index: number, container: HTMLElement): Promise<void> {
    const page = await this.document.getPage(index + 1);
    const viewport = page.getViewport({ scale: 1 });
    await new pdfjs.TextLayer({ textContentSource: page.streamTextContent(), container, viewport }).render();
  }

  async words(index: number): Promise<PlacedText[]> {
    const page = await this.document.getPage(index + 1);
    const { transform, height } = page.getViewport({ scale: 1 });
    const toPage = pdfjs.Util.transform([1, 0, 0, -1, 0, height], transform);
    const { items } = await page.getTextContent();
    return items.flatMap((item) =>
      'str' in item && item.str.trim()
        ? { text: item.str, width: item.width, matrix: pdfjs.Util.transform(toPage, item.transform) }
        : [],
    );
  }
}
