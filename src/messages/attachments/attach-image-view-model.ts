import { markRaw } from 'vue';
import type { DoctorRecord } from '../../doctors';
import { type ImageRecord, type PickOptions, type UploadAction, uploadActions } from '../../documents';
import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { plainCopy, ViewModel } from '../../toolkit';
import { sendFromDesktop } from './send-from-desktop';

type Needs = Pick<Services, 'dialogs' | 'imageService' | 'moduleService'>;

/** The patient chooses among their documents, or uploads new ones. */
export class AttachImageViewModel extends ViewModel<{ attachImageSelected: { selectedImages: ImageRecord[] } }> {
  imageModels: ImageRecord[] = [];
  hasImages = true;
  /** Neither the service nor the device could say what there is. */
  isUnread = false;
  /** unknown before the documents were read */
  doneVisible = false;
  readonly doneButtonText: string;
  /** The list of documents marks and edits it. */
  selectedImages: ImageRecord[];
  readonly #services: Needs;

  constructor(
    services: Needs,
    attachedImages: ImageRecord[],
    readonly recipient?: DoctorRecord,
    isNewMessage = false,
  ) {
    super();
    this.#services = services;
    this.selectedImages = [...attachedImages];
    this.doneButtonText = isNewMessage ? texts.done : texts.send;
  }

  get allowDesktopUpload(): boolean {
    return Boolean(this.recipient);
  }

  /** What others sent in conversations isn't offered, unless it was put among the documents. */
  async load(): Promise<void> {
    const { imageService } = this.#services;
    const images = await imageService.getImages();
    this.isUnread = imageService.images === undefined;
    this.imageModels = markRaw(images.filter(({ received, category }) => !received || category));
    this.hasImages = this.imageModels.length > 0;
    this.doneVisible = this.hasImages;
  }

  onDone(): void {
    const selectedImages = plainCopy(this.selectedImages);
    if (selectedImages.length) this.trigger('attachImageSelected', { selectedImages });
    else void this.#services.dialogs.showMessage(texts.selectImage);
  }

  async onAddNewImage({ uploadOptions }: { uploadOptions?: PickOptions } = {}): Promise<void> {
    try {
      this.selectedImages.push(...(await this.#services.imageService.uploadAndSaveImages(uploadOptions)));
    } catch {
      // The user has read why.
      return;
    }
    this.onDone();
  }

  getFileUploadActions(): UploadAction[] {
    return uploadActions();
  }

  onFileUploadAction({ action }: { action: Pick<UploadAction, 'mimeType'> }): void {
    void this.onAddNewImage({ uploadOptions: { mimeType: action.mimeType } });
  }

  onSendFromDesktop(): void {
    if (this.recipient) sendFromDesktop(this.#services, this.recipient);
  }
}
