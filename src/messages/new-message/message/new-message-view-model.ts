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

/** The service's own doctors, with what they may see of each person whom a case was begun for: however often the patient
 *  goes back, that stays as it was chosen. */
type OwnDoctors = VemoraDoctor & { originalShare?: Share; shares?: Record<string, Share> };

/** What the patient writes in the first message of a case, and what belongs to it. The text is kept as a draft. */
export class PatientNewMessageViewModel extends ViewModel<StepEvents> implements StepViewModel<NewMessageContext> {
  messageText = '';
  attachedImages: ImageRecord[] = [];
  /** uploads that are still under way */
  imagePromises: Promise<ImageRecord[]>[] = [];
  problem = '';
  otherRecipient?: Recipient;
  doneButtonText = texts.next;
  progressHidden = false;
  /** The patient may decide what the doctors see. */
  informationAllowed = false;
  profileVisible = false;
  healthDataVisible = false;
  /** The documents that it offers and stores are theirs, whoever was chosen in the profile since. */
  personId?: string;
  #context: NewMessageContext = {};
  #isWaiting = false;

  constructor(private readonly services: Services) {
    super();
  }

  get isForOwnDoctors(): boolean {
    return isOwnDoctors(this.otherRecipient);
  }

  /** Another device may take the person out of the family: what was written about them stays until it is left. */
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

  /** Waits for the photos that are still on their way. */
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

  /** What was written and attached is there again when the patient comes back. */
  onNavigateBack(): void {
    this.#isWaiting = false;
    this.services.newMessageDraft.close();
    this.#context.images = plainCopy(this.attachedImages.filter(({ savingPromise }) => !savingPromise));
    this.trigger('view_closed', {});
  }

  onAttachNewImage({ uploadOptions }: { uploadOptions?: PickOptions } = {}): void {
    // The user has read what went wrong.
    this.#attach({ isNewImage: true, imageOptions: { uploadOptions } }).catch(() => {});
  }

  onAttachExistingImage(): void {
    void this.#attach({});
  }

  onImagesAttached(images: ImageRecord[]): void {
    this.attachedImages = images;
  }

  /** What the service's own doctors may see of the patient. */
  onEditShareInfo(): void {
    const { originalShare } = this.otherRecipient as DoctorRecord;
    this.services.doctorsBindingService.showShareData(plainCopy(originalShare), ({ updateData }) => {
      Object.assign(originalShare, updateData);
      this.#readVisibility();
    });
  }

  /** One of the family, who is shown since they were chosen, or somebody whom the application doesn't know. */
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

  /** Its place is there before the photo is. */
  #addUpload(saving: Promise<ImageRecord[]>): void {
    const thumbnailSize = { width: 120, height: 120 };
    const place = { thumbnailSize, savingPromise: saving } as ImageRecord;
    const replace = (images: ImageRecord[]) => {
      const isPlace = (one: ImageRecord) => one.savingPromise === saving;
      // Who has come back may have it among the others already.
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

  /** Answers false for a patient who has gone elsewhere meanwhile, or has just read that a photo couldn't be stored: nobody pays
   *  for a case without seeing what is in it. */
  async #uploaded(): Promise<boolean> {
    const { loadingTool } = this.services;
    this.#isWaiting = true;
    loadingTool.showLoading();
    const uploads = await Promise.allSettled(this.imagePromises);
    loadingTool.hideLoading();
    const isWanted = this.#isWaiting;
    this.#isWaiting = false;
    return isWanted && uploads.every(({ status }) => status === 'fulfilled');
  }

  /** What was stored for this message alone goes with it, unless the doctor may have it. */
  #dropUploads(): void {
    const { imagePromises = [], uploads = [] } = this.#context;
    const { imageService, recordSender, server } = this.services;
    const dropOne = async ({ _id }: ImageRecord) => {
      if (!(await recordSender.mayHold(_id))) await imageService.deleteImage(_id, server);
    };
    const drop = (images: ImageRecord[]) => Promise.all(images.map(dropOne));
    // Of a photo that couldn't be stored or deleted, the user has read why.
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
