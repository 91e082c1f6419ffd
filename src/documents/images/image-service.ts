import { texts } from '../../localization';
import { WhiteLabelEventEmitter } from '../../shell/hooks/white-label-events';
import type { Address } from '../../shell/requests/operations';
import type { RestServices } from '../../shell/requests/rest-service';
import type { Services } from '../../shell/services';
import { RawService } from '../../toolkit';
import { isImageImg, isVideoImg } from '../model/document-kind';
import { downloadPath, filePath } from '../model/file-path';
import { getImageUI } from '../model/image-display-info';
import type { ImageRecord } from '../model/image-record';
import type { PickOptions } from '../upload/image-file-upload';
import { ImageUploadClient, type SaveOptions } from '../upload/image-upload-client';
import { previewFiles } from '../upload/preview/preview-files';
import { Avatars } from './avatars';
import { DocumentList } from './document-list';
import { KeptPictures } from './kept-pictures';

interface ImageEvents {
  /** A document was added, changed or removed, or the list was read anew. */
  imagesChanged: object;
}

export type ImageServices = Pick<
  Services,
  | 'activeProfileService'
  | 'cacheService'
  | 'dialogs'
  | 'imageFileUpload'
  | 'loadingTool'
  | 'navigation'
  | 'pageLife'
  | 'recordSender'
  | 'reports'
  | 'requests'
  | 'server'
  | 'user'
  | 'viewService'
>;

declare module '../../shell/services' {
  interface Services {
    imageService: ImageService;
  }
}

/** The patient's documents: the list, their files and small pictures, and how new ones come in. */
export class ImageService extends RawService<ImageEvents> {
  /** for scripts: they listen here */
  readonly events = this;
  readonly eventNames = { imagesChanged: 'imagesChanged' } as const;
  readonly isImageImg = isImageImg;
  readonly isVideoImg = isVideoImg;
  readonly getImageUI = getImageUI;
  readonly #list: DocumentList;
  readonly #client: ImageUploadClient;
  readonly #thumbnails: KeptPictures;
  readonly #avatars: Avatars;

  constructor(private readonly services: ImageServices) {
    super();
    this.#client = new ImageUploadClient(services);
    this.#thumbnails = new KeptPictures(services, 'thumbnails');
    this.#avatars = new Avatars(services, (url) => this.#client.getImageDataUri(url));
    this.#list = new DocumentList(services, (images) => this.#onRead(images));
  }

  get images(): ImageRecord[] | undefined {
    return this.#list.held;
  }

  /** Why neither the service nor the device could say what there is; otherwise empty. */
  get problem(): string {
    return this.images ? '' : this.services.cacheService.problemOf('images');
  }

  /** All documents, or those of a category: an empty text means those without one. Never rejects. */
  async getImages(category?: string): Promise<ImageRecord[]> {
    const images = (await this.#list.read()) ?? [];
    return images.filter((record) => category === undefined || (record.category || '') === category);
  }

  async refreshImages(force = false): Promise<void> {
    if (!force && this.#list.isCurrent) return;
    if (await (force ? this.#list.readAnew() : this.#list.read())) await this.#announce();
  }

  /** `server`: that of its person, who may not be shown any more */
  readImage(id: string, { person } = this.services.server): Promise<ImageRecord> {
    return this.services.requests.getJSON(`image/${encodeURIComponent(id)}`, { person });
  }

  /** Reads one document again and puts it into the list. */
  async refreshImageData(id: string): Promise<ImageRecord> {
    const { server } = this.services;
    const record = await this.readImage(id, server);
    await this.#list.read();
    await this.#change(server, () => this.#list.put(record));
    return record;
  }

  /** Answers the records given. Those made ready for signing stay out of the list. */
  async addNewImages(records: ImageRecord[]): Promise<ImageRecord[]> {
    if (!records.length || !(await this.#list.read())) return records;
    for (const record of records) if (!record.docPdfData?.forPatient) this.#list.put(record);
    await this.#announce();
    return records;
  }

  async updateImage(id: string, changes: Partial<ImageRecord>, server = this.services.server): Promise<ImageRecord> {
    const isThere = async () => {
      await this.refreshImages();
      return server !== this.services.server || (this.#list.held?.some(({ _id }) => _id === id) ?? true);
    };
    const record = await this.#client.updateImage(id, changes, server, isThere);
    await this.#change(server, () => this.#list.put(record));
    return record;
  }

  async deleteImage(id: string, server = this.services.server): Promise<void> {
    await this.#client.deleteImage(id, server);
    await this.#thumbnails.keepOnly((kept) => kept !== id);
    await this.#change(server, () => this.#list.remove(id));
  }

  /** A message has carried them. */
  markImagesSent(records?: readonly Pick<ImageRecord, '_id'>[]): void {
    if (!records?.length) return;
    const ids = new Set(records.map(({ _id }) => _id));
    for (const record of this.#list.held ?? []) if (ids.has(record._id)) record.sent = true;
    void this.#list.store();
  }

  /** The file that stands for the document. */
  async getImageDataUri(record: ImageRecord): Promise<string> {
    return this.#client.getImageDataUri(this.services.requests.apiUrl(filePath(record)));
  }

  async getImageThumbnailDataUri(record: ImageRecord): Promise<string> {
    if (!record?._id) return Promise.reject('');
    const kept = await this.#thumbnails.find(record._id);
    if (kept) return kept;
    const dataUri = await this.#client.getImageDataUri(this.services.requests.apiUrl(filePath(record, true)));
    this.#thumbnails.add(record._id, dataUri);
    return dataUri;
  }

  /** of a document that this device has just sent */
  keepThumbnail(id: string, dataUri: string): void {
    this.#thumbnails.add(id, dataUri);
  }

  /** The address holds the private key: it must never be logged or reported. */
  getDownloadUlr(record?: ImageRecord, privateKey?: string): string {
    const { requests, user } = this.services;
    const path = downloadPath(record, user.id, privateKey ?? user.getUserPrivateKey());
    return path && requests.apiUrl(path);
  }

  /** null: it has to be loaded */
  getAvatarDataUri(id: string): string | null {
    return this.#avatars.held(id);
  }

  loadAvatarDataUri(id: string): Promise<string> {
    return this.#avatars.load(id);
  }

  getImageFromServer(url: Address): Promise<string> {
    return this.#avatars.request(url);
  }

  /** The user chooses files, looks at them and uploads them. Stays open when they turn back before. */
  async uploadAndSaveImages(options: PickOptions & SaveOptions = {}): Promise<ImageRecord[]> {
    if (this.services.dialogs.checkForOffline()) return Promise.reject('');
    const { imageFileUpload, server } = this.services;
    await imageFileUpload.selectUploadImages(options);
    const files = [...imageFileUpload.fileUploadElement.files!];
    // What goes on its way at once is sent, without the text that is being typed.
    const leavePreview = await previewFiles(this.services, files, options.onStart && texts.send);
    const upload = this.saveNewImages({ server, ...options });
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

  /** Uploads the files chosen last. */
  saveNewImages(options: SaveOptions = {}): Promise<ImageRecord[]> {
    return this.#add(this.#client.saveUploadImages(options), options.server);
  }

  async saveNewRawImage(file: File, extraFields: Record<string, string> = {}): Promise<ImageRecord[]> {
    const upload = this.#client.saveRawImageData(file, extraFields);
    const isListed = this.#add(upload);
    isListed.catch(() => {});
    return upload;
  }

  /** New documents belong to whom the application showed when their upload began. */
  async #add(upload: Promise<ImageRecord[]>, server = this.services.server): Promise<ImageRecord[]> {
    const records = await upload;
    if (server === this.services.server) return this.addNewImages(records);
    await this.#change(server, () => {});
    return records;
  }

  /** The copy of somebody who isn't shown any more lacks the change: it is read anew. */
  async #change(server: RestServices, change: () => void): Promise<void> {
    if (server === this.services.server && this.#list.held) change();
    else this.services.cacheService.outdate('images');
    await this.#announce();
  }

  async #announce(): Promise<void> {
    await this.#list.store();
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
