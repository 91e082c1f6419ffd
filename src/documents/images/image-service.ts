import { markRaw } from 'vue';
import { readDate, texts } from '../../localization';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import type { Address } from '../../shell/requests/operations';
import type { Services } from '../../shell/services';
import { PersonRecords, type RecordNeeds } from '../../shell/storage/person-records';
import { RawService } from '../../toolkit';
import { isImageImg, isVideoImg } from '../model/document-kind';
import { downloadPath, filePath } from '../model/file-path';
import { getImageUI } from '../model/image-display-info';
import type { ImageRecord } from '../model/image-record';
import type { PickOptions } from '../upload/image-file-upload';
import { ImageUploadClient, readDocuments, type SaveOptions } from '../upload/image-upload-client';
import { previewFiles } from '../upload/preview/preview-files';
import { Avatars } from './avatars';
import { KeptPictures } from './kept-pictures';

interface ImageEvents {
  /** Triggered when a document was added, changed or removed here, or when `refreshImages` has read the list again. */
  imagesChanged: object;
}

export type ImageServices = RecordNeeds &
  Pick<
    Services,
    | 'dialogs'
    | 'imageFileUpload'
    | 'loadingTool'
    | 'navigation'
    | 'recordSender'
    | 'reports'
    | 'requests'
    | 'viewService'
  >;

declare module '../../shell/services' {
  interface Services {
    imageService: ImageService;
  }
}

/** Manages the patient's documents: keeps the list, provides files and thumbnails, and uploads new documents. */
export class ImageService extends RawService<ImageEvents> {
  /** event emitter, under the name that scripts of clinics use */
  readonly events = this;
  readonly eventNames = { imagesChanged: 'imagesChanged' } as const;
  readonly isImageImg = isImageImg;
  readonly isVideoImg = isVideoImg;
  readonly getImageUI = getImageUI;
  readonly #records: PersonRecords<ImageRecord>;
  readonly #client: ImageUploadClient;
  readonly #thumbnails: KeptPictures;
  readonly #avatars: Avatars;

  constructor(private readonly services: ImageServices) {
    super();
    this.#client = new ImageUploadClient(services);
    this.#thumbnails = new KeptPictures(services, 'thumbnails');
    this.#avatars = new Avatars(services, (url) => this.#client.getImageDataUri(url));
    this.#records = new PersonRecords<ImageRecord>(services, { key: 'images', read: readDocuments });
    this.#records.bind('read', () => this.#onRead(this.images!));
  }

  get images(): ImageRecord[] | undefined {
    return this.imagesOf();
  }

  /** Error message if some or all documents are missing, because the service couldn't be reached and the device has no
   *  complete copy of the list. Otherwise empty. */
  get problem(): string {
    return this.#records.isIncomplete ? this.#records.problem : '';
  }

  /** Returns the documents of the person shown, newest first, or undefined before they have been read. */
  imagesOf(category?: string): ImageRecord[] | undefined {
    const { isRead, items } = this.#records;
    if (!isRead) return;
    const images = items.filter((record) => category === undefined || (record.category || '') === category);
    return markRaw(images.sort((one, other) => timeOf(other) - timeOf(one)));
  }

  /** Resolves with the documents as `imagesOf` returns them. If they have changed on the service, they are read again
   *  first. Never rejects. */
  async getImages(category?: string): Promise<ImageRecord[]> {
    await this.#records.refresh();
    return this.imagesOf(category) ?? [];
  }

  /** Reads the documents again if they have changed on the service, or if `force` is true. */
  async refreshImages(force = false): Promise<void> {
    const before = this.#records.items;
    if (force) {
      // Lets an older read end first, because the next `refresh` would join it and could miss a new document.
      await this.#records.refresh();
      this.services.cacheService.outdate('images');
    }
    if ((await this.#records.refresh()) !== before) this.#announce();
  }

  /** Reads a document. Pass its owner's id as `person` if another family member may be shown by now. */
  readImage(id: string, { person } = this.services.server): Promise<ImageRecord> {
    return this.services.requests.getJSON(`image/${encodeURIComponent(id)}`, { person });
  }

  /** Reads one document again and updates it in the list. */
  async refreshImageData(id: string): Promise<ImageRecord> {
    const { server } = this.services;
    const record = await this.readImage(id, server);
    await this.#records.refresh();
    this.#take(put(record), server);
    return record;
  }

  /** Adds documents to the list, except those prepared for the patient to sign (`forPatient`). */
  async addNewImages(records: ImageRecord[], server = this.services.server): Promise<ImageRecord[]> {
    this.#take(put(...records.filter(({ docPdfData }) => !docPdfData?.forPatient)), server);
    return records;
  }

  async updateImage(id: string, changes: Partial<ImageRecord>, server = this.services.server): Promise<ImageRecord> {
    const isThere = async () => {
      await this.refreshImages();
      return server !== this.services.server || this.#records.isUnread || Boolean(this.#records.find(id));
    };
    const record = await this.#client.updateImage(id, changes, server, isThere);
    this.#take(put(record), server);
    return record;
  }

  async deleteImage(id: string, server = this.services.server): Promise<void> {
    await this.#client.deleteImage(id, server);
    await this.#thumbnails.keepOnly((kept) => kept !== id);
    this.#take((images) => images.filter(({ _id }) => _id !== id), server);
  }

  /** Marks documents as sent in a message. */
  markImagesSent(records?: readonly Pick<ImageRecord, '_id'>[]): void {
    if (!records?.length) return;
    const ids = new Set(records.map(({ _id }) => _id));
    this.#records.takeChange((images) =>
      images.map((image) => (ids.has(image._id) ? { ...image, sent: true } : image)),
    );
  }

  /** Resolves with the document's file, as a data URL. If the document has several files, this is the one whose
   *  thumbnail is shown in lists. `person` is the id of the person to whom the document belongs, by default the person
   *  shown. */
  async getImageDataUri(record: ImageRecord, { person } = this.services.server): Promise<string> {
    return this.#client.getImageDataUri(this.services.requests.apiUrl(filePath(record)), person);
  }

  async getImageThumbnailDataUri(record: ImageRecord): Promise<string> {
    if (!record?._id) return Promise.reject('');
    const kept = await this.#thumbnails.find(record._id);
    if (kept) return kept;
    const dataUri = await this.#client.getImageDataUri(this.services.requests.apiUrl(filePath(record, true)));
    this.#thumbnails.add(record._id, dataUri);
    return dataUri;
  }

  /** Caches the thumbnail of a document that this device has just sent. */
  keepThumbnail(id: string, dataUri: string): void {
    this.#thumbnails.add(id, dataUri);
  }

  /** Returns the address for downloading a document. It contains the private key, so it must never be logged or
   *  reported. */
  getDownloadUlr(record?: ImageRecord, privateKey?: string): string {
    const { requests, user } = this.services;
    const path = downloadPath(record, user.id, privateKey ?? user.getUserPrivateKey());
    return path && requests.apiUrl(path);
  }

  /** Returns a person's picture from the cache, or null if it must be loaded first. */
  getAvatarDataUri(id: string): string | null {
    return this.#avatars.held(id);
  }

  loadAvatarDataUri(id: string): Promise<string> {
    return this.#avatars.load(id);
  }

  getImageFromServer(url: Address): Promise<string> {
    return this.#avatars.request(url);
  }

  /** Lets the user choose files and preview them, and then uploads them. Never settles if the user goes back before the
   *  upload. */
  async uploadAndSaveImages(options: PickOptions & SaveOptions = {}): Promise<ImageRecord[]> {
    if (this.services.dialogs.checkForOffline()) return Promise.reject('');
    const { imageFileUpload, server } = this.services;
    await imageFileUpload.selectUploadImages(options);
    const files = [...imageFileUpload.fileUploadElement.files!];
    // Only conversations pass `onStart`. There, the preview's button sends the files at once, so it is labelled "Send".
    const leavePreview = await previewFiles(this.services, files, options.onStart && texts.send);
    const upload = this.saveNewImages({ server, ...options, files });
    options.onStart?.(files);
    if (options.onStart) leavePreview();
    try {
      return await upload;
    } finally {
      if (!options.onStart) leavePreview();
    }
  }

  async selectAndSaveVideo(options: SaveOptions = {}): Promise<ImageRecord[]> {
    if (this.services.dialogs.checkForOffline()) return Promise.reject('');
    const { imageFileUpload, server } = this.services;
    await imageFileUpload.selectVideo();
    const upload = this.saveNewImages({ server, ...options });
    options.onStart?.([...imageFileUpload.fileUploadElement.files!]);
    return upload;
  }

  /** Uploads `options.files`, or by default the files that the user has chosen in `imageFileUpload`. Adds the new
   *  documents to the list. */
  async saveNewImages(options: SaveOptions = {}): Promise<ImageRecord[]> {
    const { server = this.services.server } = options;
    return this.addNewImages(await this.#client.saveUploadImages(options), server);
  }

  async saveNewRawImage(file: File, extraFields: Record<string, string> = {}): Promise<ImageRecord[]> {
    const { server } = this.services;
    return this.addNewImages(await this.#client.saveRawImageData(file, extraFields), server);
  }

  #take(...change: Parameters<PersonRecords<ImageRecord>['takeChange']>): void {
    this.#records.takeChange(...change);
    this.#announce();
  }

  #announce(): void {
    this.trigger('imagesChanged', {});
  }

  #onRead(images: ImageRecord[]): void {
    const { activeProfileService, reports } = this.services;
    try {
      WhiteLabelEventEmitter.Get().trigger('files.afterFilesRead', { files: images });
    } catch (error) {
      reports.trackError(error);
    }
    if (!activeProfileService.isMainProfileActive()) return;
    const ids = new Set(images.map(({ _id }) => _id));
    void this.#thumbnails.keepOnly((id) => ids.has(id));
  }
}

const timeOf = ({ date }: ImageRecord): number => readDate(date)?.getTime() ?? 0;

/** Returns a function that adds records to a list, and replaces those with the same ids. */
const put =
  (...records: ImageRecord[]) =>
  (images: readonly ImageRecord[]): ImageRecord[] => [
    ...images.filter(({ _id }) => !records.some((record) => record._id === _id)),
    ...records,
  ];
