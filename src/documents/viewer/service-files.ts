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

/** Whatever opens a request: the imaging code asks the page for the headers. */
export interface OpenRequest {
  setRequestHeader(name: string, value: string): void;
}

/** The file is there, but nothing here can draw it. */
export class FileUnreadable extends Error {}

const loseConnection = () => Promise.reject(offlineError());

/** The page's only ways to the service. It stands alone, so it knows host and key from what it was given. */
export class ServiceFiles extends RawService {
  readonly root = findSiteRoot(stored.vemoraUrl.read(), location);
  readonly headers: Record<string, string> = {};
  /** The phone's application saves from the document's own screen. */
  readonly canSave: boolean;
  /** Whoever came by the link of a share has no key: the page's address names the share. */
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

  /** `onProgress` gets the part that has arrived, where the service says how long the file is. */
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

  /** A picture of the file, drawn by the service: a small one, except of medical files. */
  async readPreview({ id, name, isDicom }: ViewedFile): Promise<Blob> {
    const path = plainFilePath(this.recordId, { _id: id, name });
    return (await this.#send(`${path}/${isDicom ? 'dcmimg' : 'thumbnail'}`)).blob();
  }

  async save(file: ViewedFile): Promise<void> {
    saveFile(await this.read(file), file.name);
  }

  /** Whether the service has unpacked all files of a group. */
  async checkImages(files: ViewedFile[]): Promise<boolean> {
    const body = new URLSearchParams(files.map(({ id }) => ['fileIds[]', id]));
    const reply = await this.#send(operationPath('checkImages', this.recordId), { method: 'POST', body });
    return !['', 'false', '0', 'null', '""'].includes((await reply.text()).trim());
  }

  async #send(path: ApiPath, options: RequestInit = {}): Promise<Response> {
    const headers = new Headers();
    // Replaceable, as all that the page publishes.
    const { setVemoraHeaders } = globalThis as unknown as { setVemoraHeaders(request: OpenRequest): void };
    setVemoraHeaders({ setRequestHeader: (name, value) => headers.set(name, value) });
    // A redirect would take the private key along.
    const query = this.#share ? `?shareId=${encodeURIComponent(this.#share)}` : '';
    const reply = await fetch(`${this.root}/api/v1/${path}${query}`, { ...options, headers, redirect: 'error' }).catch(
      loseConnection,
    );
    if (!reply.ok) throw RequestError.of(reply);
    return reply;
  }
}
