import { texts } from '../../localization';
import { MissingFileError } from '../../shell/helpers/missing-file';
import type { ImageRecord } from '../model/image-record';

/** Parts of the `window` around this frame that the viewers use. */
interface HostWindow {
  document: Document;
  JSON: typeof JSON;
  File: typeof File;
  SITE_ROOT: string;
  vemo: {
    app: { showLoading(): void; hideLoading(): void };
    server: { postJSON<Reply>(url: string, body: unknown, options: { timeout: number }): Promise<Reply> };
    getUserPrivateKey(): string | undefined;
    client: {
      imageService: {
        /** Resolves with the whole file as a data URL. */
        getImageDataUri(record: ImageRecord): Promise<string>;
        /** Stores a new document. */
        saveNewRawImage(file: File): Promise<ImageRecord[]>;
      };
    };
  };
  showMessage(message: unknown): Promise<void> | undefined;
  trackError(error: unknown): void;
}

/** Shortest time-out in milliseconds. The time for sending the document is added to it. */
const LEAST_TIME = 10_000;
/** characters per millisecond on a slow connection */
const PACE = 50;

interface MergeRequest {
  /** PDF with only the new pages */
  customFile: string;
  /** numbers of the pages that the new ones replace, from 1 */
  pagesNumbers: number[];
  pagesCount: number;
  imageId: string;
}

const host = (): HostWindow => window.parent as unknown as HostWindow;

/** Adapter through which the viewers use the page around this frame and its services. */
export const hostPage = {
  get document(): Document {
    return host().document;
  },

  showLoading: (): void => host().vemo.app.showLoading(),
  /** Hides the loading indicator of the page around this frame. If the frame has been removed meanwhile, `host()` is
   *  null. */
  hideLoading: (): void => (host() as HostWindow | null)?.vemo.app.hideLoading(),

  /** Resolves with the document as a data URL. A conversation may still show a document that was deleted. In that case,
   *  the error says that it was deleted. */
  readDocument: (record: ImageRecord): Promise<string> =>
    host()
      .vemo.client.imageService.getImageDataUri(record)
      .catch((error) => Promise.reject(error?.status === 404 ? texts.imageNotFound : error)),

  /** Resolves with a copy of the stored document in which the pages of `request.customFile` replace the old ones. */
  async mergePages(request: MergeRequest, length: number): Promise<string> {
    const { SITE_ROOT, vemo } = host();
    const body = { ...request, privateKey: vemo.getUserPrivateKey() };
    // The service returns the whole document, which has about `length` characters.
    const timeout = LEAST_TIME + (request.customFile.length + length) / PACE;
    return (await vemo.server.postJSON<{ file: string }>(`${SITE_ROOT}/mergePages`, body, { timeout })).file;
  },

  newFile: (data: Uint8Array<ArrayBuffer>, name: string): File =>
    new (host().File)([data], name, { type: 'application/pdf' }),

  /** Stores a new document. If that fails, the page around this frame shows the error, and the promise rejects without
   *  a reason. */
  saveNewDocument: (file: File): Promise<ImageRecord[]> =>
    host()
      .vemo.client.imageService.saveNewRawImage(file)
      .catch(() => Promise.reject()),

  /** Returns a deep clone that outlives this frame, because the page around the frame makes it. */
  ownCopy: <Value>(value: Value): Value => host().JSON.parse(JSON.stringify(value)),

  /** Shows an error to the user. If a fault in this frame's own code has caused it, the message is `text`. */
  explain(error: unknown, text = texts.generalError): void {
    if (error === undefined) return;
    // `instanceof` is true only for errors of this frame's own code, because each frame has an `Error` class of its
    // own.
    if (error instanceof Error) host().trackError(error);
    // Some files of the viewer are loaded only when they are needed. If that fails, the message asks the user to try
    // again.
    const ownText = error instanceof MissingFileError ? texts.timeoutMessage : text;
    // Any other error is a text for the user, or comes from the page around this frame. It is passed on as it is,
    // because that page's `showMessage` finds the right message for it.
    void host().showMessage(error instanceof Error ? ownText : error);
  },

  report: (error: unknown): void => host().trackError(error),

  /** Resolves when the user has closed the message. */
  showMessage: async (text: string): Promise<void> => host().showMessage(text),
};
