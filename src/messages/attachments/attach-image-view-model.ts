import { markRaw } from 'vue';
import type { DoctorRecord } from '../../doctors';
import { type ImageRecord, type PickOptions, type UploadAction, uploadActions } from '../../documents';
import { texts } from '../../localization';
import { isDenied } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { plainCopy, ViewModel } from '../../toolkit';
import { sendFromDesktop } from './send-from-desktop';

type Needs = Pick<Services, 'dialogs' | 'imageService' | 'moduleService' | 'navigation' | 'pageLife'>;

/** View model of the screen on which the patient chooses stored documents, or uploads new ones. */
export class AttachImageViewModel extends ViewModel<{ attachImageSelected: { selectedImages: ImageRecord[] } }> {
  imageModels: ImageRecord[] = [];
  hasImages = true;
  /** Reason why the documents couldn't be loaded. */
  problem = '';
  /** True if the button that ends the selection is shown. The button is hidden until the documents are loaded, and if
   *  there are none. */
  doneVisible = false;
  readonly doneButtonText: string;
  /** Documents that are selected. The list on the screen changes this array. */
  selectedImages: ImageRecord[];
  readonly #services: Needs;
  #isChecking = false;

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

  /** Loads the patient's documents. Leaves out documents that somebody else has sent in a conversation, unless they
   *  have a category. */
  async load(): Promise<void> {
    const { imageService } = this.#services;
    const images = await imageService.getImages();
    this.problem = imageService.problem;
    this.imageModels = markRaw(images.filter(({ received, category }) => !received || category));
    this.hasImages = this.imageModels.length > 0;
    this.doneVisible = this.hasImages;
  }

  async onDone(): Promise<void> {
    const selectedImages = plainCopy(this.selectedImages);
    const { dialogs, navigation } = this.#services;
    if (!selectedImages.length) {
      void dialogs.showMessage(texts.selectImage);
      return;
    }
    if (this.#isChecking) return;
    this.#isChecking = true;
    const checking = this.#leaveOutDeleted(selectedImages);
    await navigation.guardSlowPromise(checking);
    this.#isChecking = false;
    if (await checking) void dialogs.showMessage(texts.goneElsewhere);
    else this.trigger('attachImageSelected', { selectedImages });
  }

  async onAddNewImage({ uploadOptions }: { uploadOptions?: PickOptions } = {}): Promise<void> {
    try {
      this.selectedImages.push(...(await this.#services.imageService.uploadAndSaveImages(uploadOptions)));
    } catch {
      // The user has already seen an error message.
      return;
    }
    await this.onDone();
  }

  /** Deselects documents that were deleted on another device. Resolves with true if there were any. */
  async #leaveOutDeleted(images: ImageRecord[]): Promise<boolean> {
    const { imageService, pageLife } = this.#services;
    // A document counts as deleted if the service has no record of it or denies access to it. After other errors, such
    // as a missing connection, the document stays selected. The user then sees the error when the message is sent.
    const isGone = ({ _id }: ImageRecord) => imageService.readImage(_id).then((record) => !record, isDenied);
    const answers = await Promise.all(images.map(isGone));
    if (!answers.includes(true)) return false;
    this.selectedImages = images.filter((_image, index) => !answers[index]);
    await pageLife.catchUp();
    await this.load();
    return true;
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
