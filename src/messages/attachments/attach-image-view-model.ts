import { markRaw } from 'vue';
import type { DoctorRecord } from '../../doctors';
import { type ImageRecord, type PickOptions, type UploadAction, uploadActions } from '../../documents';
import { texts } from '../../localization';
import { isDenied } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { plainCopy, ViewModel } from '../../toolkit';
import { sendFromDesktop } from './send-from-desktop';

type Needs = Pick<Services, 'dialogs' | 'imageService' | 'moduleService' | 'navigation' | 'pageLife'>;

/** The patient chooses among their documents, or uploads new ones. */
export class AttachImageViewModel extends ViewModel<{ attachImageSelected: { selectedImages: ImageRecord[] } }> {
  imageModels: ImageRecord[] = [];
  hasImages = true;
  /** Why neither the service nor the device could say what there is. */
  problem = '';
  /** unknown before the documents were read */
  doneVisible = false;
  readonly doneButtonText: string;
  /** The list of documents marks and edits it. */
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

  /** What others sent in conversations isn't offered, unless it was put among the documents. */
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
      // The user has read why.
      return;
    }
    await this.onDone();
  }

  /** Another device may have deleted some since the list was read. Answers whether it has. */
  async #leaveOutDeleted(images: ImageRecord[]): Promise<boolean> {
    const { imageService, pageLife } = this.#services;
    // Without a line the message itself says so.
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
