/*
 * Forwards requests for pictures and documents to `imageService` as soon as the feature part that
 * provides it is ready. The asynchronous methods wait for this in `#images`, which also sets
 * `#isReady`. The synchronous `getAvatarDataUri` can't wait, so it relies on that flag.
 */
import type { Services } from '../shell/services';
import type { ListedDocument, PictureSource } from '../widgets/pictures';
import { getImageUI } from './model/image-display-info';
import type { ImageRecord } from './model/image-record';

/** Lets widgets request pictures before the code of `imageService` has loaded. */
export class LatePictures implements PictureSource {
  readonly getImageUI = getImageUI as PictureSource['getImageUI'];
  #isReady = false;

  constructor(private readonly services: Pick<Services, 'featureParts' | 'imageService'>) {}

  getAvatarDataUri(id: string): string | null {
    // Stays null until an asynchronous call here has got through, even if the part is already
    // loaded.
    return this.#isReady ? this.services.imageService.getAvatarDataUri(id) : null;
  }

  async loadAvatarDataUri(id: string): Promise<string> {
    return (await this.#images()).loadAvatarDataUri(id);
  }

  async getImageThumbnailDataUri(record: ListedDocument): Promise<string> {
    return (await this.#images()).getImageThumbnailDataUri(record as ImageRecord);
  }

  async getImages(): Promise<ListedDocument[]> {
    return (await this.#images()).getImages();
  }

  async refreshImageData(id: string): Promise<ListedDocument> {
    return (await this.#images()).refreshImageData(id);
  }

  async #images(): Promise<Services['imageService']> {
    await this.services.featureParts.ready('documents');
    // If `ready` rejects, the flag stays false and the caller gets the error.
    this.#isReady = true;
    return this.services.imageService;
  }
}
