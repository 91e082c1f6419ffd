import type { ImageRecord } from '../model/image-record';
import type { PdfElement } from '../model/pdf-boxes';

/** What the user does with the document. Each has a viewer of its own in the frame. */
export type PdfAction = 'edit' | 'fill' | 'sign' | 'review';

/** How the viewers hand their work to whoever opened the document. */
export interface PdfResults {
  editPdfDone: { image: ImageRecord };
  filledPdfReady: { image: ImageRecord };
  signedPdfReady: { newImage?: ImageRecord[] };
}

/** The home page's side, as the viewer in the frame knows it. */
export interface PdfHost {
  readonly file: ImageRecord;
  /** name of downloads and of signed copies */
  readonly filename: string;
  readonly action: PdfAction;
  shouldShowNextButton(): boolean;
  set(field: 'nextButtonVisible' | 'backButtonVisible', value: boolean): void;
  /** Before a copy leaves the device for good. Rejects with nothing when the user leaves instead. */
  startUpload(): Promise<void>;
  /** empties the frame, which ends the viewer */
  prepareIframe(): void;
  trigger<Name extends keyof PdfResults>(result: Name, record: PdfResults[Name]): void;
}

/** The frame's side, as the home page knows it. */
export interface PdfViewer {
  init(): Promise<void>;
  prepareAndSave(): Promise<void>;
  /** the boxes of each page */
  getPageElements(): PdfElement[][];
  /** The user has entered something that leaving would lose. */
  readonly hasEntries: boolean;
}

export type PdfViewers = Record<PdfAction, new (host: PdfHost) => PdfViewer>;
