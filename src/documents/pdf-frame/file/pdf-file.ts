import './older-browsers';
import * as pdfjs from 'pdfjs-dist/legacy/build/pdf.mjs';
import { MissingFileError } from '../../../shell/helpers/missing-file';
import { SupportFiles } from './support-files';

export interface PageSize {
  width: number;
  height: number;
}

/** Some words and where they stand: a matrix as PDF has them, with the page's origin at its lower left. */
export interface PlacedText {
  text: string;
  width: number;
  matrix: number[];
}

export interface Drawing {
  /** false when it was given up */
  done: Promise<boolean>;
  cancel(): void;
}

/** Browsers refuse larger canvases. */
const MOST_PIXELS = 16_000_000;

function startReader() {
  const port = new Worker(new URL('./reader-thread.ts', import.meta.url), { type: 'module' });
  const missing = new Promise<never>((_, reject) => {
    port.onerror = (event) => {
      // An error of the thread itself doesn't end it.
      if (event instanceof ErrorEvent) return;
      reader = undefined;
      reject(new MissingFileError('The reader of PDF files'));
    };
  });
  // Whoever opens a document hears of it.
  missing.catch(() => {});
  return { worker: pdfjs.PDFWorker.create({ port }), missing };
}

/** Started while the document is still on its way: that takes longer than reading a small one. */
let reader: ReturnType<typeof startReader> | undefined = startReader();

/** A document that can be drawn. Pages count from 0, sizes are those at 100 %. */
export class PdfFile {
  private constructor(private readonly document: pdfjs.PDFDocumentProxy) {}

  static async open(data: Uint8Array): Promise<PdfFile> {
    reader ??= startReader();
    const { missing, worker } = reader;
    const task = pdfjs.getDocument({ data, worker, BinaryDataFactory: SupportFiles, useWorkerFetch: false });
    return new PdfFile(await Promise.race([task.promise, missing]));
  }

  /** in the same reader, which this page has already */
  readonly openOther = PdfFile.open;

  get pagesCount(): number {
    return this.document.numPages;
  }

  close(): void {
    void this.document.loadingTask.destroy();
  }

  /** Each reader shows and prints other ones, and none tells to which of them a word belongs. */
  async hasLayers(): Promise<boolean> {
    return [...(await this.document.getOptionalContentConfig())].length > 0;
  }

  /** Whether nothing but links lies on the page. Fields and notes are drawn by each reader in its own way. */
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

  /** Lays the page's words over its picture, so that they can be selected and read aloud. */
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
