import type { ImageRecord } from '../model/image-record';
import type { PdfElement } from '../model/pdf-boxes';

/** Ways to use a document. The frame has a viewer for each. */
export type PdfAction = 'edit' | 'fill' | 'sign' | 'review';

/** Events by which a viewer returns its result to the code that has opened the document. */
export interface PdfResults {
  editPdfDone: { image: ImageRecord };
  filledPdfReady: { image: ImageRecord };
  signedPdfReady: { newImage?: ImageRecord[] };
}

/** Object through which a viewer in the frame uses the page around the frame. `PdfViewerViewModel` implements it. */
export interface PdfHost {
  readonly file: ImageRecord;
  /** file name of downloads and signed copies */
  readonly filename: string;
  readonly action: PdfAction;
  shouldShowNextButton(): boolean;
  set(field: 'nextButtonVisible' | 'backButtonVisible', value: boolean): void;
  /** Called before the viewer uploads the document. Rejects if the user has chosen to leave without saving. */
  startUpload(): Promise<void>;
  /** Despite its name, this function removes the frame. The viewer calls it after it has saved the document. */
  prepareIframe(): void;
  trigger<Name extends keyof PdfResults>(result: Name, record: PdfResults[Name]): void;
}

/** Members of the viewer that the page around the frame uses. */
export interface PdfViewer {
  init(): Promise<void>;
  prepareAndSave(): Promise<void>;
  /** returns the boxes of each page */
  getPageElements(): PdfElement[][];
  /** true if the user has entered something that would be lost by leaving */
  readonly hasEntries: boolean;
}

export type PdfViewers = Record<PdfAction, new (host: PdfHost) => PdfViewer>;
