import { texts } from '../../localization';
import { MissingFileError } from '../../shell/helpers/missing-file';
import type { ImageRecord } from '../model/image-record';

/** What the viewers use of the home page around their frame: names that it publishes, and its own constructors. */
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
        /** the whole file */
        getImageDataUri(record: ImageRecord): Promise<string>;
        /** stores a new document */
        saveNewRawImage(file: File): Promise<ImageRecord[]>;
      };
    };
  };
  showMessage(message: unknown): Promise<void> | undefined;
  trackError(error: unknown): void;
}

/** Milliseconds for a small document, as for any request. */
const LEAST_TIME = 10_000;
/** Pages of a scan are large, and all of it travels back: as many characters come in a millisecond on a slow line. */
const PACE = 50;

interface MergeRequest {
  /** the changed pages alone */
  customFile: string;
  /** which ones they are, from 1 */
  pagesNumbers: number[];
  pagesCount: number;
  imageId: string;
}

const host = (): HostWindow => window.parent as unknown as HostWindow;

/** The home page around the frame. Its services do all that leaves the page. */
export const hostPage = {
  get document(): Document {
    return host().document;
  },

  showLoading: (): void => host().vemo.app.showLoading(),
  /** A frame that has left the page has no host. The loader went with it. */
  hideLoading: (): void => (host() as HostWindow | null)?.vemo.app.hideLoading(),

  /** A message may ask to sign what was deleted since. */
  readDocument: (record: ImageRecord): Promise<string> =>
    host()
      .vemo.client.imageService.getImageDataUri(record)
      .catch((error) => Promise.reject(error?.status === 404 ? texts.imageNotFound : error)),

  /** `length` is that of the whole document, as a data address. */
  async mergePages(request: MergeRequest, length: number): Promise<string> {
    const { SITE_ROOT, vemo } = host();
    const body = { ...request, privateKey: vemo.getUserPrivateKey() };
    const timeout = LEAST_TIME + (request.customFile.length + length) / PACE;
    return (await vemo.server.postJSON<{ file: string }>(`${SITE_ROOT}/mergePages`, body, { timeout })).file;
  },

  newFile: (data: Uint8Array<ArrayBuffer>, name: string): File =>
    new (host().File)([data], name, { type: 'application/pdf' }),

  /** Rejects with nothing: the user has read why. */
  saveNewDocument: (file: File): Promise<ImageRecord[]> =>
    host()
      .vemo.client.imageService.saveNewRawImage(file)
      .catch(() => Promise.reject()),

  /** A copy that outlives the frame. */
  ownCopy: <Value>(value: Value): Value => host().JSON.parse(JSON.stringify(value)),

  /** Tells the user what went wrong. Errors of this page are none of the home page's: it can't tell them from texts. */
  explain(error: unknown, text = texts.generalError): void {
    if (error === undefined) return;
    if (error instanceof Error) host().trackError(error);
    // What only some documents or a save need comes then, and not without a line.
    const ownText = error instanceof MissingFileError ? texts.timeoutMessage : text;
    void host().showMessage(error instanceof Error ? ownText : error);
  },

  report: (error: unknown): void => host().trackError(error),

  /** Resolves when the user has closed it. */
  showMessage: async (text: string): Promise<void> => host().showMessage(text),
};
