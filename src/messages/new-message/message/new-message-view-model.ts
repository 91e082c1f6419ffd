import { DataVisibility, type DoctorRecord, type Share, type VemoraDoctor } from '../../../doctors';
import type { ImageRecord, PickOptions } from '../../../documents';
import { texts } from '../../../localization';
import type { ViewEntry } from '../../../shell/navigation/view-service';
import type { Services } from '../../../shell/services';
import type { StepEvents, StepViewModel } from '../../../shell/steps/wizard-step';
import { personShown } from '../../../shell/storage/person-shown';
import { plainCopy, ViewModel } from '../../../toolkit';
import { AttachImageService } from '../../attachments/attach-image-service';
import { isOwnDoctors, type NewMessageContext, type Recipient } from '../new-message-context';

const newShare = (isForMyself: boolean): Share =>
  ({
    profileVisible: isForMyself,
    dataVisibilityType: isForMyself ? DataVisibility.All : DataVisibility.None,
  }) as Share;

/** The service's own doctors as one recipient. `shares` says which data of each family member they can see. */
type OwnDoctors = VemoraDoctor & { originalShare?: Share; shares?: Record<string, Share> };

/** First message of a new conversation, with its documents. The text is stored as a draft. */
export class PatientNewMessageViewModel extends ViewModel<StepEvents> implements StepViewModel<NewMessageContext> {
  messageText = '';
  attachedImages: ImageRecord[] = [];
  /** Uploads that aren't finished yet. */
  imagePromises: Promise<ImageRecord[]>[] = [];
  problem = '';
  otherRecipient?: Recipient;
  doneButtonText = texts.next;
  progressHidden = false;
  /** True if the patient can choose which data the doctors see. */
  informationAllowed = false;
  profileVisible = false;
  healthDataVisible = false;
  /** Family member who was shown when this step opened. The message's documents belong to this person, even if another
   *  one is chosen in the profile later. */
  personId?: string;
  #context: NewMessageContext = {};
  #isWaiting = false;

  constructor(private readonly services: Services) {
    super();
  }

  get isForOwnDoctors(): boolean {
    return isOwnDoctors(this.otherRecipient);
  }

  /** Returns whether something was written. If so, the step stays open even if the person is removed from the family on
   *  another device. */
  get hasDraft(): boolean {
    return Boolean(this.messageText.trim());
  }

  load(view: ViewEntry | undefined, context: NewMessageContext): void {
    const { additionalData, images = [], imagePromises = [] } = context;
    const { otherRecipient, otherRecipientPreselected } = context;
    const isForMyself = Boolean(additionalData?.askForMyself);
    this.#context = context;
    this.personId = personShown(this.services);
    const recipient = otherRecipient as (DoctorRecord | OwnDoctors) & { originalShare?: Share };
    const isCase = isOwnDoctors(recipient);
    const person = this.#personOf(isForMyself);
    this.services.newMessageDraft.initViewModel(this, person);
    if (isCase) {
      const shares = (recipient as OwnDoctors).shares ?? {};
      shares[person] ??= newShare(isForMyself);
      Object.assign(recipient, { shares, originalShare: shares[person] });
    } else recipient.originalShare ??= newShare(isForMyself);
    this.otherRecipient = recipient;
    this.doneButtonText = isCase ? texts.next : texts.send;
    this.progressHidden = Boolean(otherRecipientPreselected) && !isCase;
    this.informationAllowed = isCase && isForMyself;
    this.#readVisibility();
    this.attachedImages = [...images];
    for (const saving of imagePromises) this.#addUpload(saving);
    this.services.viewService.navigateToView(view!, this);
  }

  onViewShown(): void {
    this.services.newMessageDraft.starSaving();
  }

  setMessage(text: string): void {
    this.messageText = text;
  }

  /** Waits until all photos are uploaded, and then finishes this step. */
  async onNewMessageSend(): Promise<void> {
    if (this.#isWaiting) return;
    const messageText = this.messageText.trim();
    if (!messageText) {
      this.problem = texts.emptyMessage;
      return;
    }
    this.problem = '';
    if (this.isForOwnDoctors) this.#track(messageText);
    if (this.imagePromises.length && !(await this.#uploaded())) return;
    this.services.newMessageDraft.save();
    const images = plainCopy(this.attachedImages);
    this.trigger('done', { result: { messageText, images, hasNewMessage: true } });
  }

  async onCancel(): Promise<void> {
    const isSure = await this.services.dialogs.showConfirmWithOptions({
      message: texts.cancelNewMessage_confirmMessage,
      confirmButtons: texts.cancelNewMessage_confirmButtons,
    });
    if (!isSure) return;
    this.services.newMessageDraft.forget();
    this.#dropUploads();
    this.trigger('exit', {});
  }

  /** Called when the patient goes back. Keeps the message in case the patient returns: `newMessageDraft.close()` stores
   *  the text, and `images` gets the documents that are already uploaded. The others are still in
   *  `#context.imagePromises`. */
  onNavigateBack(): void {
    this.#isWaiting = false;
    this.services.newMessageDraft.close();
    this.#context.images = plainCopy(this.attachedImages.filter(({ savingPromise }) => !savingPromise));
    this.trigger('view_closed', {});
  }

  onAttachNewImage({ uploadOptions }: { uploadOptions?: PickOptions } = {}): void {
    // Errors are ignored, because the user has already seen a message about them.
    this.#attach({ isNewImage: true, imageOptions: { uploadOptions } }).catch(() => {});
  }

  onAttachExistingImage(): void {
    void this.#attach({});
  }

  onImagesAttached(images: ImageRecord[]): void {
    this.attachedImages = images;
  }

  /** Lets the patient choose which data the recipient can see. */
  onEditShareInfo(): void {
    const { originalShare } = this.otherRecipient as DoctorRecord;
    this.services.doctorsBindingService.showShareData(plainCopy(originalShare), ({ updateData }) => {
      Object.assign(originalShare, updateData);
      this.#readVisibility();
    });
  }

  /** Returns for whom the patient asks: the id of a family member, an empty string for the account holder, or "other"
   *  for somebody outside the family. */
  #personOf(isForMyself: boolean): string {
    const { activeProfileService } = this.services;
    if (!activeProfileService.isMainProfileActive()) return activeProfileService.getId()!;
    return isForMyself ? '' : 'other';
  }

  #readVisibility(): void {
    const { dataVisibilityType, profileVisible } = (this.otherRecipient as DoctorRecord).originalShare;
    this.profileVisible = Boolean(profileVisible);
    this.healthDataVisible = dataVisibilityType !== DataVisibility.None;
  }

  /** Shows a placeholder until the photo is uploaded. */
  #addUpload(saving: Promise<ImageRecord[]>): void {
    const thumbnailSize = { width: 120, height: 120 };
    const place = { thumbnailSize, savingPromise: saving } as ImageRecord;
    const replace = (images: ImageRecord[]) => {
      const isPlace = (one: ImageRecord) => one.savingPromise === saving;
      // The same photo can be in the list twice. This happens if the patient leaves this step after an upload and comes
      // back, because `load` then adds the upload again. In this case, the older entry is removed, and the photo
      // appears only at the place that was reserved for it (`place`).
      const isTwice = (one: ImageRecord) => !isPlace(one) && images.some(({ _id }) => _id === one._id);
      this.attachedImages = this.attachedImages
        .filter((one) => !isTwice(one))
        .flatMap((one) => (isPlace(one) ? images : one));
      this.imagePromises = this.imagePromises.filter((one) => one !== saving);
    };
    this.attachedImages = [...this.attachedImages, place];
    this.imagePromises = [...this.imagePromises, saving];
    saving.then(replace, () => replace([]));
  }

  /** Waits for the photos. Resolves with false if one couldn't be uploaded, or if the patient has gone back. */
  async #uploaded(): Promise<boolean> {
    const { loadingTool } = this.services;
    this.#isWaiting = true;
    loadingTool.showLoading();
    const uploads = await Promise.allSettled(this.imagePromises);
    loadingTool.hideLoading();
    // `onNavigateBack` resets `#isWaiting`.
    const isWanted = this.#isWaiting;
    this.#isWaiting = false;
    return isWanted && uploads.every(({ status }) => status === 'fulfilled');
  }

  /** Deletes documents that were uploaded only for this message, unless the doctor may already have received the
   *  message. */
  #dropUploads(): void {
    const { imagePromises = [], uploads = [] } = this.#context;
    const { imageService, recordSender, server } = this.services;
    const dropOne = async ({ _id }: ImageRecord) => {
      if (!(await recordSender.mayHold(_id))) await imageService.deleteImage(_id, server);
    };
    const drop = (images: ImageRecord[]) => Promise.all(images.map(dropOne));
    // Errors are ignored, because `imageService` shows a message if an upload or a deletion fails.
    for (const saving of [...imagePromises, Promise.resolve(uploads)]) saving.then(drop).catch(() => {});
  }

  #attach(
    request: Pick<Parameters<AttachImageService['attachImageRequest']>[0], 'imageOptions' | 'isNewImage'>,
  ): Promise<void> {
    const recipient = this.otherRecipient as DoctorRecord;
    const attachedImages = plainCopy(this.attachedImages.filter(({ savingPromise }) => !savingPromise));
    return new AttachImageService(this.services).attachImageRequest({
      ...request,
      attachedImages,
      callback: (images) => {
        const { uploads = [] } = this.#context;
        if (request.isNewImage) this.#context.uploads = [...uploads, ...images.slice(attachedImages.length)];
        this.onImagesAttached([...images, ...this.attachedImages.filter(({ savingPromise }) => savingPromise)]);
      },
      otherParticipant: recipient.shareId ? recipient : undefined,
      isNewMessage: true,
    });
  }

  #track({ length }: string): void {
    const { reports } = this.services;
    const details = `${reports.getTrackDetails()} Text size: ${length}, Images: ${this.attachedImages.length}`;
    reports.trackEvent('createCase', 'NewMessageSend', details);
  }
}
