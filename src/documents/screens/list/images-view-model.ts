import { computed, markRaw } from 'vue';
import { texts } from '../../../localization';
import type { Services } from '../../../shell/services';
import { ViewModel } from '../../../toolkit';
import type { ImageRecord } from '../../model/image-record';
import { imagesView } from '../../views';
import { type DocumentCategory, textOf } from '../document-category';
import { type UploadAction, uploadActions } from './upload-actions';

type Needs = Pick<Services, 'activeProfileService' | 'imageBindingService' | 'imageService' | 'page' | 'viewService'>;

/** The documents of one category. */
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

  /** On a computer the upload page opens at once, and knows only the account holder. A phone's code says whose it is. */
  get allowsLargeFiles(): boolean {
    const { activeProfileService, page } = this.services;
    return !page.isDesktopApp || activeProfileService.isMainProfileActive();
  }

  /** nothing before the first answer */
  get images(): ImageRecord[] | undefined {
    return this.services.imageService.imagesOf(this.category.name);
  }

  get shownImages(): ImageRecord[] {
    return this.#shown.value;
  }

  /** Why neither the service nor the device could say what there is. */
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

  /** Whoever comes back may have left before they were there. */
  onViewShown(): void {
    if (!this.images) this.read();
  }

  async onFileUploadAction({ action: { mimeType } }: { action: Pick<UploadAction, 'mimeType'> }): Promise<void> {
    const newImageData = { category: this.category.name };
    try {
      await this.services.imageService.uploadAndSaveImages({ newImageData, mimeType });
    } catch {
      // The user has read why.
      return;
    }
    // What is new must not stay hidden behind it.
    this.currentFilter = texts.imagesAllItems;
  }

  onUploadFromDesktop(): void {
    this.services.imageBindingService.navigateToDesktopUpload();
  }

  onImageClick({ dataItem }: { dataItem: ImageRecord }): void {
    this.services.imageBindingService.openImageView(dataItem);
  }
}
