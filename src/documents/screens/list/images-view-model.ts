import { computed, markRaw } from 'vue';
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { ImageRecord } from '../../model/image-record';
import { imagesView } from '../../views';
import { type DocumentCategory, textOf } from '../document-category';
import { type UploadAction, uploadActions } from './upload-actions';

type Needs = Pick<Services, 'activeProfileService' | 'imageBindingService' | 'imageService' | 'page' | 'viewService'>;

/** View model of the list of documents in one category. */
export class ImagesViewModel extends ViewModel {
  readonly title: string;
  readonly appearHereText: string;
  readonly disableFileUpload: boolean;
  readonly filters = [texts.imagesAllItems, texts.imagesMyUploads, texts.imagesFromProvider];
  currentFilter = texts.imagesAllItems;
  readonly #shown = computed(() => {
    const { currentFilter, images = [] } = this;
    if (currentFilter === texts.imagesAllItems) return images;
    return markRaw(images.filter(({ received }) => Boolean(received) === (currentFilter === texts.imagesFromProvider)));
  });

  constructor(
    private readonly services: Needs,
    readonly category: DocumentCategory,
  ) {
    super();
    this.title = textOf(category.titleKey);
    this.appearHereText = textOf(category.appearHereKey);
    this.disableFileUpload = category.disableFileUpload ?? false;
  }

  /** On a computer, large files can be uploaded only for the account holder. The upload page that opens there isn't
   *  told which family member is shown, so the files could get among the account holder's documents. On a phone, the
   *  upload is always for the person who is shown. */
  get allowsLargeFiles(): boolean {
    const { activeProfileService, page } = this.services;
    return !page.isDesktopApp || activeProfileService.isMainProfileActive();
  }

  /** documents of the category; undefined until they are read */
  get images(): ImageRecord[] | undefined {
    return this.services.imageService.imagesOf(this.category.name);
  }

  get shownImages(): ImageRecord[] {
    return this.#shown.value;
  }

  /** Error message if neither the service nor the device's cache could provide the documents. */
  get problem(): string {
    return this.services.imageService.problem;
  }

  getFileUploadActions(): UploadAction[] {
    return uploadActions();
  }

  read(): void {
    const { imageService, viewService } = this.services;
    viewService.showLoading(imagesView, imageService.getImages());
  }

  /** If the user returns to this screen before the documents have arrived, `read` shows the loading indicator again. */
  onViewShown(): void {
    if (!this.images) this.read();
  }

  async onFileUploadAction({ action: { mimeType } }: { action: Pick<UploadAction, 'mimeType'> }): Promise<void> {
    const newImageData = { category: this.category.name };
    try {
      await this.services.imageService.uploadAndSaveImages({ newImageData, mimeType });
    } catch {
      // The image service has already shown the error.
      return;
    }
    // Removes the filter, because it might hide the new document.
    this.currentFilter = texts.imagesAllItems;
  }

  onUploadFromDesktop(): void {
    this.services.imageBindingService.navigateToDesktopUpload();
  }

  onImageClick({ dataItem }: { dataItem: ImageRecord }): void {
    this.services.imageBindingService.openImageView(dataItem);
  }
}
