import { config } from '../../config';
import { saveFile } from '../../shell/helpers/download';
import type { ApiPath } from '../../shell/requests/operations';
import { offlineError, RequestError } from '../../shell/requests/request-error';
import { operationPath } from '../../shell/requests/rest-path';
import { findSiteRoot } from '../../shell/site/site-root';
import { stored } from '../../shell/storage/keys';
import { RawService } from '../../toolkit';
import { plainFilePath } from '../model/file-path';
import type { ViewedFile } from './model/image-groups';

/** Request that takes headers, such as an `XMLHttpRequest`. The page's `setVemoraHeaders` adds the service's headers to
 *  it. */
export interface OpenRequest {
  setRequestHeader(name: string, value: string): void;
}

/** Error for a file that was downloaded but can't be displayed. */
export class FileUnreadable extends Error {}

const loseConnection = () => Promise.reject(offlineError());

/** Sends all requests of the viewer page. This page runs without the application, which has passed the service's
 *  address and the private key to it. */
export class ServiceFiles extends RawService {
  readonly root = findSiteRoot(stored.vemoraUrl.read(), location);
  readonly headers: Record<string, string> = {};
  readonly canSave: boolean;
  /** Value of `shareId` in the page's address. A visitor who has opened a link to shared records has no private key,
   *  and reads the files with this id. */
  readonly #share = new URLSearchParams(location.search).get('shareId');

  constructor(
    private readonly recordId: string,
    privateKey: string | undefined,
    isNativeShell: boolean,
  ) {
    super();
    this.canSave = !isNativeShell;
    if (privateKey) this.headers['X-Vemora-User-Key'] = privateKey;
    if (!isNativeShell) return;
    this.headers['X-Vemora-Session'] = stored.sessionCookie.read() ?? '';
    this.headers['X-Vemora-Version'] = config.vemoraBuildVersion ?? '';
  }

  /** Downloads a file. `onProgress` gets the part that has arrived (0 to 1), if the service states the file's
   *  length. */
  async read({ id, name }: ViewedFile, onProgress?: (part: number) => void): Promise<Blob> {
    const reply = await this.#send(plainFilePath(this.recordId, { _id: id, name }));
    const length = Number(reply.headers.get('Content-Length'));
    const chunks: BlobPart[] = [];
    let arrived = 0;
    for (const reader = reply.body!.getReader(); ; ) {
      const { done, value } = await reader.read().catch(loseConnection);
      if (done) break;
      chunks.push(value);
      arrived += value.length;
      if (length) onProgress?.(Math.min(1, arrived / length));
    }
    return new Blob(chunks, { type: reply.headers.get('Content-Type') ?? '' });
  }

  /** Resolves with a preview that the service draws: a thumbnail, or for a medical file a picture in full size. */
  async readPreview({ id, name, isDicom }: ViewedFile): Promise<Blob> {
    const path = plainFilePath(this.recordId, { _id: id, name });
    return (await this.#send(`${path}/${isDicom ? 'dcmimg' : 'thumbnail'}`)).blob();
  }

  async save(file: ViewedFile): Promise<void> {
    saveFile(await this.read(file), file.name);
  }

  /** Resolves with false if the service is still processing the upload of these files. */
  async checkImages(files: ViewedFile[]): Promise<boolean> {
    const body = new URLSearchParams(files.map(({ id }) => ['fileIds[]', id]));
    const reply = await this.#send(operationPath('checkImages', this.recordId), { method: 'POST', body });
    return !['', 'false', '0', 'null', '""'].includes((await reply.text()).trim());
  }

  async #send(path: ApiPath, options: RequestInit = {}): Promise<Response> {
    const headers = new Headers();
    // The headers come from the page's global function, because a clinic's script may have replaced it.
    const { setVemoraHeaders } = globalThis as unknown as { setVemoraHeaders(request: OpenRequest): void };
    setVemoraHeaders({ setRequestHeader: (name, value) => headers.set(name, value) });
    const query = this.#share ? `?shareId=${encodeURIComponent(this.#share)}` : '';
    // The headers contain secrets, such as the user's private key. If the browser followed a redirect to another
    // server, it would send them there, too. So a redirect counts as an error.
    const reply = await fetch(`${this.root}/api/v1/${path}${query}`, { ...options, headers, redirect: 'error' }).catch(
      loseConnection,
    );
    if (!reply.ok) throw RequestError.of(reply);
    return reply;
  }
}
