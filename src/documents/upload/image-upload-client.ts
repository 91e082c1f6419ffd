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
/** Status of the error that is thrown if a response contains no documents. */
const NO_CONTENT = 204;
const UNTYPED = 'data:application/octet-stream;base64,';

export interface SaveOptions {
  newImageData?: UploadFields;
  /** true if the caller shows the progress itself */
  hideLoading?: boolean;
  /** Called with the files when the upload starts. At this moment, the preview in which the user has checked the chosen
   *  files closes. From then on, the caller must show the files. */
  onStart?: (files: File[]) => void;
  /** Called with the part that has been sent, from 0 to 1. */
  onProgress?: (part: number) => void;
  /** files to upload; by default, those of the user's latest choice in the file picker */
  files?: File[];
  /** REST services of the person to whom the documents belong. By default, this is the person who is shown when the
   *  function with these options is called. Set this field if the user may switch to another family member before that
   *  call. */
  server?: RestServices;
}

/** Resolves with all documents of a person, except recordings of calls. */
export const readDocuments = ({ image }: RestServices): Promise<ImageRecord[]> =>
  image.getWhere({ isRecording: { $ne: true } });

/** Uploads, changes and deletes documents, and shows errors to the user. Callers must show the errors of downloads. */
export class ImageUploadClient {
  constructor(private readonly services: ImageServices) {}

  /** Resolves with the file at an address, as a data URL. */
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

  /** Changes a document. `isThere` resolves with whether the server still has the document. If not, a message tells the
   *  user that it was deleted. */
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

  /** Uploads a form with files. Shows an error to the user before it rejects. */
  async #save(form: FormData, options: SaveOptions = {}): Promise<ImageRecord[]> {
    try {
      return await this.#send(form, options);
    } catch (error) {
      const { status, message } = error as RequestError;
      if (status === NO_CONTENT) {
        void this.services.dialogs.showMessage(error);
        return Promise.reject();
      }
      // The upload may have failed because this person was removed from the family on another device.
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
      // Ids of the documents before the upload, so that `find` can recognise the new ones. If they can't be read, the
      // upload starts all the same.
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

  /** Resolves with the records of all files, or with nothing if one is missing. */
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

  /** Finds the stored record of a file. An archive is never found, because the service unpacks it. */
  async #recordOf(file: File, added: ImageRecord[], person: string): Promise<ImageRecord | undefined> {
    const options = { addPrivateKey: true, person, reply: 'blob', timeout: FILE_TIMEOUT } as const;
    for (const record of added.filter(({ images }) => images[0]?.name === file.name)) {
      const path = plainFilePath(record._id, record.images[0]!);
      const stored = await this.services.requests.ajax<Blob>(path, options).catch(() => undefined);
      // Phones give many photos the same name.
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

/** Resolves with a file as a data URL without its type, so that a browser never opens it as a web page. */
const readDataUri = (file: Blob): Promise<string> =>
  new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve((reader.result as string).replace(/^data:.*?;base64,/, UNTYPED));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
