import * as pdfjs from 'pdfjs-dist/legacy/build/pdf.mjs';
import workerUrl from 'pdfjs-dist/legacy/build/pdf.worker.min.mjs?url';
import { SupportFiles } from './support-files';

pdfjs.GlobalWorkerOptions.workerSrc = workerUrl;

export interface PageSize {
  width: number;
  height: number;
}

export interface Drawing {
  /** false when it was given up */
  done: Promise<boolean>;
  cancel(): void;
}

/** Browsers refuse larger canvases. */
const MOST_PIXELS = 16_000_000;

/** Starts the reader's own thread, which takes longer than a small document. */
const startWorker = () => new pdfjs.PDFWorker({});

/** A document that can be drawn. Pages count from 0, sizes are those at 100 %. */
export class PdfFile {
  static #worker = startWorker();

  private constructor(private readonly document: pdfjs.PDFDocumentProxy) {}

  static async open(data: Uint8Array): Promise<PdfFile> {
    const worker = PdfFile.#worker;
    const task = pdfjs.getDocument({ data, worker, BinaryDataFactory: SupportFiles, useWorkerFetch: false });
    return new PdfFile(await task.promise);
  }

  get pagesCount(): number {
    return this.document.numPages;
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
}
