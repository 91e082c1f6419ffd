import { markRaw } from 'vue';
import type { ImageRecord } from '../../../documents';
import { ObservableObject, plainCopy } from '../../../toolkit';
import { type ListedDocument, nameOf } from '../../../widgets/pictures';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { MessageFields } from '../../rules/new-message-body';
import { readPicture, shrinkPicture } from './local-picture';
import type { OutboxServices } from './outbox';

/** The documents of one message, from the moment that the user has chosen them until the message is there. */
export class OutgoingDocuments extends ObservableObject {
  state: 'uploading' | 'sending' | 'failed' = 'uploading';
  /** the part that has left the device, from 0 to 1 */
  progress = 0;
  /** as lists show them */
  documents: ListedDocument[];
  /** once they are stored */
  #images?: ImageRecord[];
  readonly #files: File[];
  /** By file name. Phones give many photos one name, and the service doesn't say which of them became which document: their
   *  pictures come from there. */
  readonly #pictures = new Map<string, HTMLImageElement>();
  readonly #services: OutboxServices;
  readonly #end: (images?: ImageRecord[]) => void;

  constructor(
    services: OutboxServices,
    /** It sends them also when the user has left it. */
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

  /** They are stored: now the message goes out. */
  async send(images: ImageRecord[]): Promise<void> {
    this.#images = images;
    this.state = 'sending';
    this.#keepPictures(images);
    const message = { ...this.message, messageText: '', images: plainCopy(images) };
    if (await this.conversation.sendThreadMessage(message)) this.#close(images);
    else this.fail();
  }

  /** The user has read why. */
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

  /** Pictures stand in the form that they will have in the message. */
  async #readPictures(): Promise<void> {
    for (const document of this.documents) {
      if (!document.localSrc) continue;
      const picture = await readPicture(document.localSrc).catch(() => undefined);
      // One that the browser can't draw can be sent all the same.
      if (!picture) continue;
      document.thumbnailSize = { width: picture.naturalWidth, height: picture.naturalHeight };
      const namesakes = this.documents.filter((one) => nameOf(one) === nameOf(document));
      if (namesakes.length === 1) this.#pictures.set(nameOf(document), markRaw(picture));
    }
  }

  /** The message shows them at once, without asking the service for what was here a moment ago. */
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
