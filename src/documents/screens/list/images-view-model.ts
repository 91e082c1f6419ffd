import { markRaw } from 'vue';
import { texts } from '../../../localization';
import { ViewModel } from '../../../toolkit';
import type { ImageRecord } from '../../model/image-record';
import { type DocumentCategory, textOf } from '../document-category';
import { type UploadAction, uploadActions } from './upload-actions';

interface ImagesEvents {
  newImage: { category: string; mimeType?: string };
  imageSelected: { image: ImageRecord; category: string };
  uploadFromDesktop: { category: string };
  /** The list could not be read, and the user tries again. */
  readAgain: object;
}

/** The documents of one category. */
export class ImagesViewModel extends ViewModel<ImagesEvents> {
  readonly title: string;
  readonly appearHereText: string;
  readonly disableFileUpload: boolean;
  imageModels: ImageRecord[] = [];
  shownImages: ImageRecord[] = [];
  noImages = false;
  dataLoaded = false;
  /** Why neither the service nor the device could say what there is. */
  problem = '';
  enableFamilyAccounts = false;
  readonly filters = [texts.imagesAllItems, texts.imagesMyUploads, texts.imagesFromProvider];
  currentFilter = texts.imagesAllItems;

  /** `allowsLargeFiles`: what is uploaded from a computer would come into this list. */
  constructor(
    readonly category: DocumentCategory,
    readonly allowsLargeFiles = true,
  ) {
    super();
    this.title = textOf(category.titleKey);
    this.appearHereText = textOf(category.appearHereKey);
    this.disableFileUpload = category.disableFileUpload ?? false;
  }

  /** Raw, or each of hundreds of records would be watched. What is new must not stay hidden behind a filter. */
  refreshImages(images: ImageRecord[], problem = ''): void {
    this.imageModels = markRaw(images);
    this.shownImages = this.imageModels;
    this.noImages = images.length === 0;
    this.problem = problem;
    this.dataLoaded = true;
  }

  setEnableFamilyAccountsFlag(isEnabled: boolean): void {
    this.enableFamilyAccounts = isEnabled;
  }

  onFilterChange(): void {
    const { currentFilter, imageModels } = this;
    if (currentFilter === texts.imagesFromProvider)
      this.shownImages = markRaw(imageModels.filter(({ received }) => received));
    else if (currentFilter === texts.imagesMyUploads)
      this.shownImages = markRaw(imageModels.filter(({ received }) => !received));
    else this.shownImages = imageModels;
  }

  getFileUploadActions(): UploadAction[] {
    return uploadActions();
  }

  onReadAgain(): void {
    this.trigger('readAgain', {});
  }

  onFileUploadAction({ action }: { action: Pick<UploadAction, 'mimeType'> }): void {
    this.trigger('newImage', { category: this.category.name, mimeType: action.mimeType });
  }

  onCreateImage(): void {
    this.trigger('newImage', { category: this.category.name });
  }

  onUploadFromDesktop(): void {
    this.trigger('uploadFromDesktop', { category: this.category.name });
  }

  onImageClick({ dataItem }: { dataItem: ImageRecord }): void {
    this.trigger('imageSelected', { image: dataItem, category: this.category.name });
  }
}
