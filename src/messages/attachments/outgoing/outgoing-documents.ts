import { markRaw } from 'vue';
import type { ImageRecord } from '../../../documents';
import { ObservableObject, plainCopy } from '../../../toolkit';
import { type ListedDocument, nameOf } from '../../../widgets/pictures';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { MessageFields } from '../../rules/new-message-body';
import { readPicture, shrinkPicture } from './local-picture';
import type { OutboxServices } from './outbox';

/** Documents of one message, from the user's selection until the message is sent. */
export class OutgoingDocuments extends ObservableObject {
  state: 'uploading' | 'sending' | 'failed' = 'uploading';
  /** Uploaded part, from 0 to 1. */
  progress = 0;
  /** Documents with the fields that a list on the screen needs. */
  documents: ListedDocument[];
  /** Stored documents, available after the upload. */
  #images?: ImageRecord[];
  readonly #files: File[];
  /** Pictures from the device, by file name. */
  readonly #pictures = new Map<string, HTMLImageElement>();
  readonly #services: OutboxServices;
  readonly #end: (images?: ImageRecord[]) => void;

  constructor(
    services: OutboxServices,
    /** conversation to which the documents are sent, even if the user opens another conversation meanwhile */
    readonly conversation: PatientThreadViewModel,
    what: File[] | ImageRecord[],
    private readonly message: MessageFields,
    end: (images?: ImageRecord[]) => void,
  ) {
    super();
    this.#services = services;
    this.#end = end;
    this.#files = what.filter((one) => one instanceof File);
    this.documents = what.map((one) => (one instanceof File ? listedFile(one) : one));
    void this.#readPictures();
  }

  /** Sends the message. `images` are its documents, which must already be stored on the service. */
  async send(images: ImageRecord[]): Promise<void> {
    this.#images = images;
    this.state = 'sending';
    this.#keepPictures(images);
    const message = { ...this.message, messageText: '', images: plainCopy(images) };
    if (await this.conversation.sendThreadMessage(message)) this.#close(images);
    else this.fail();
  }

  /** Marks the message as failed. No error message is shown here, because the user has already seen one. */
  fail(): void {
    this.state = 'failed';
  }

  async onTryAgain(): Promise<void> {
    if (this.#images) {
      await this.send(this.#images);
      return;
    }
    this.state = 'uploading';
    this.progress = 0;
    try {
      const onProgress = (part: number) => {
        this.progress = part;
      };
      const files = this.#files;
      await this.send(await this.#services.imageService.saveNewImages({ files, hideLoading: true, onProgress }));
    } catch {
      this.fail();
    }
  }

  holds(images: ImageRecord[]): boolean {
    const own = this.#images?.map(({ _id }) => _id).join();
    return own === images.map(({ _id }) => _id).join();
  }

  onArrived(): void {
    this.#close(this.#images);
  }

  onRemove(): void {
    this.#close();
  }

  async #readPictures(): Promise<void> {
    for (const document of this.documents) {
      if (!document.localSrc) continue;
      const picture = await readPicture(document.localSrc).catch(() => undefined);
      // A picture that the browser can't display can still be sent.
      if (!picture) continue;
      document.thumbnailSize = { width: picture.naturalWidth, height: picture.naturalHeight };
      // If two files have the same name, nothing tells which stored document belongs to which file.
      const namesakes = this.documents.filter((one) => nameOf(one) === nameOf(document));
      if (namesakes.length === 1) this.#pictures.set(nameOf(document), markRaw(picture));
    }
  }

  /** Keeps thumbnails on the device. The sent message can then show them without a request. */
  #keepPictures(images: ImageRecord[]): void {
    for (const image of images) {
      const picture = this.#pictures.get(nameOf(image));
      const small = picture && shrinkPicture(picture);
      if (small) this.#services.imageService.keepThumbnail(image._id, small);
    }
  }

  #close(images?: ImageRecord[]): void {
    this.#end(images);
    for (const { localSrc } of this.documents) if (localSrc) URL.revokeObjectURL(localSrc);
  }
}

const listedFile = (file: File): ListedDocument => ({
  images: [{ name: file.name }],
  ...(file.type.startsWith('image/') ? { localSrc: URL.createObjectURL(file) } : { docType: 'file_doc' }),
});
