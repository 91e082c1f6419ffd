import { texts } from '../../localization';
import { goneElsewhere } from '../../shell/lifecycle/gone-elsewhere';
import type { Address } from '../../shell/requests/operations';
import { failureText, RequestError } from '../../shell/requests/request-error';
import type { RestServices } from '../../shell/requests/rest-service';
import { sendForm } from '../../shell/requests/send-form';
import type { ImageServices } from '../images/image-service';
import { plainFilePath } from '../model/file-path';
import type { ImageRecord } from '../model/image-record';
import type { UploadFields } from './upload-form';

const FILE_TIMEOUT = 20_000;
/** The answer says nothing of the documents, whatever its status. */
const NO_CONTENT = 204;
const UNTYPED = 'data:application/octet-stream;base64,';

export interface SaveOptions {
  newImageData?: UploadFields;
  /** The caller shows by itself that something is saved. */
  hideLoading?: boolean;
  /** The caller shows these files from now on: the user is back where they came from while the upload runs. */
  onStart?: (files: File[]) => void;
  /** the part that has left the device, from 0 to 1 */
  onProgress?: (part: number) => void;
  /** instead of those chosen last */
  files?: File[];
  /** that of their person, if somebody else may be shown by now */
  server?: RestServices;
}

/** All of the person. What was recorded of their calls isn't among them. */
export const readDocuments = ({ image }: RestServices): Promise<ImageRecord[]> =>
  image.getWhere({ isRecording: { $ne: true } });

/** Sends documents and their changes to the server, and fetches their files. Says itself what went wrong, except for
 *  files. */
export class ImageUploadClient {
  constructor(private readonly services: ImageServices) {}

  /** Answers the file as a data address. */
  async getImageDataUri(url: Address, person?: string): Promise<string> {
    try {
      const file = await this.services.requests.ajax<Blob>(url, {
        addPrivateKey: true,
        person,
        reply: 'blob',
        timeout: FILE_TIMEOUT,
      });
      return await readDataUri(file);
    } catch (error) {
      const { status } = error as RequestError;
      throw new RequestError(failureText({ status }), status);
    }
  }

  saveUploadImages({ newImageData, files, ...options }: SaveOptions = {}): Promise<ImageRecord[]> {
    const form = this.services.imageFileUpload.getUploadData(newImageData);
    if (files) form.delete('image');
    for (const file of files ?? []) form.append('image', file);
    return this.#save(form, options);
  }

  saveRawImageData(file: File, extraFields: Record<string, string> = {}): Promise<ImageRecord[]> {
    const form = new FormData();
    form.append('image', file);
    for (const [name, value] of Object.entries(extraFields)) form.append(name, value);
    return this.#save(form);
  }

  /** `isThere`: whether the server still has the document. */
  updateImage(
    id: string,
    changes: Partial<ImageRecord>,
    server: RestServices,
    isThere: () => Promise<boolean>,
  ): Promise<ImageRecord> {
    const { loadingTool } = this.services;
    const saving = server.image.updateOne(id, changes).catch(async (error) => {
      throw (await goneElsewhere(error, isThere, this.services)) ?? error;
    });
    return this.#explain(loadingTool.guardSlowSave(saving));
  }

  async deleteImage(id: string, server: RestServices): Promise<void> {
    const { loadingTool } = this.services;
    await this.#explain(loadingTool.guardSlowDelete(server.image.deleteOne(id)));
  }

  /** Rejects once the user has read why. */
  async #save(form: FormData, options: SaveOptions = {}): Promise<ImageRecord[]> {
    try {
      return await this.#send(form, options);
    } catch (error) {
      const { status, message } = error as RequestError;
      if (status === NO_CONTENT) {
        void this.services.dialogs.showMessage(error);
        return Promise.reject();
      }
      // Another device may have removed the person whose documents these are.
      const gone = await goneElsewhere(error, () => true, this.services);
      await this.services.dialogs.showMessage(gone ?? uploadFailureText(status, message));
      return Promise.reject(`${status} - image upload error`);
    }
  }

  #send(
    form: FormData,
    { hideLoading, onProgress, server = this.services.server }: SaveOptions,
  ): Promise<ImageRecord[]> {
    const { loadingTool, recordSender } = this.services;
    const { person } = server;
    const files = form.getAll('image') as File[];
    const showProgress = (part: number) => {
      if (!hideLoading) loadingTool.savingProgress = part;
      onProgress?.(part);
    };
    const sending = recordSender.send({
      what: ['documents', person, files.map(({ lastModified, name, size }) => [name, size, lastModified])],
      lasts: Number.POSITIVE_INFINITY,
      // Who can't look sends all the same, and finds nothing later.
      before: () =>
        readDocuments(server).then(
          (images) => images.map(({ _id }) => _id),
          () => undefined,
        ),
      send: async () => {
        const records = await sendForm<ImageRecord[] | undefined>(this.services, 'saveImage', form, {
          onProgress: showProgress,
          person,
        });
        if (!records) throw RequestError.of({ status: NO_CONTENT });
        return records;
      },
      find: async (known, given) => {
        if (!known) return;
        const added = (await readDocuments(server)).filter(
          ({ _id, received }) => !received && !known.includes(_id) && !given.has(_id),
        );
        return this.#documentsOf(files, added, person);
      },
    });
    return hideLoading ? sending : loadingTool.guardSlowSave(sending);
  }

  /** The records of all files, or nothing. */
  async #documentsOf(files: File[], added: ImageRecord[], person: string): Promise<ImageRecord[] | undefined> {
    const found: ImageRecord[] = [];
    for (const file of files) {
      const left = added.filter((record) => !found.includes(record));
      const own = await this.#recordOf(file, left, person);
      if (!own) return;
      found.push(own);
    }
    return found;
  }

  /** Phones give all photos one name: only the bytes tell. What came out of an archive is no longer known by anything, and what
   *  can't be read back isn't either: rather stored twice than never. */
  async #recordOf(file: File, added: ImageRecord[], person: string): Promise<ImageRecord | undefined> {
    const options = { addPrivateKey: true, person, reply: 'blob', timeout: FILE_TIMEOUT } as const;
    for (const record of added.filter(({ images }) => images[0]?.name === file.name)) {
      const path = plainFilePath(record._id, record.images[0]!);
      const stored = await this.services.requests.ajax<Blob>(path, options).catch(() => undefined);
      if (stored && (await hasSameBytes(stored, file))) return record;
    }
  }

  async #explain<Value>(work: Promise<Value>): Promise<Value> {
    try {
      return await work;
    } catch (error) {
      void this.services.dialogs.showMessage(error);
      throw error;
    }
  }
}

async function hasSameBytes(one: Blob, other: Blob): Promise<boolean> {
  if (one.size !== other.size) return false;
  const [first, second] = await Promise.all([one, other].map(async (file) => new Uint8Array(await file.arrayBuffer())));
  return first!.every((byte, index) => byte === second![index]);
}

function uploadFailureText(status: number, message: string): string {
  if (status === 0 || status === 401) return message;
  return status === 400 ? texts.selectValidImageFiles : texts.imageErrorMessage;
}

/** Without a type of its own no file can pass for a page. */
const readDataUri = (file: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve((reader.result as string).replace(/^data:.*?;base64,/, UNTYPED));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
