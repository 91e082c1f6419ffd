import { reactive } from 'vue';
import { config } from '../../../config';
import { parseDate, texts } from '../../../localization';
import { getAppStoreLink } from '../../../shell/helpers/app-store';
import { serviceNow } from '../../../shell/requests/service-clock';
import type { Services } from '../../../shell/services';
import { plainCopy } from '../../../toolkit';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../../model/prepared-message';
import type { ThreadPart } from '../../model/thread-part';

declare module '../../model/prepared-message' {
  interface PreparedMessage {
    /** Text above the stars: "How would you rate …?" or "You rated …". */
    ratingMessage?: string;
    allowSetRating?: boolean;
    allowEditRating?: boolean;
    /** True if the form for the rating is open. */
    ratingExpanded?: boolean;
    ratingSending?: boolean;
    /** Number of stars that the patient has chosen but not sent yet. */
    doctorRating?: number;
    ratingText?: string;
  }
}

/** Press on a star. On a clinic's own card, `stars` is missing. The number of stars is then the position of `button` in
 *  its row. */
interface RatingPress {
  data: PreparedMessage;
  stars?: number;
  button?: Element;
}

interface Members {
  onRatingClick(press: RatingPress): void;
  onEditRating(press: RatingPress): void;
  makeRatingEditable(press: RatingPress): void;
  submitRating(press: RatingPress): Promise<void>;
}

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {
    ratingService: RatingService;
  }
}

type Needs = Pick<
  Services,
  'dialogs' | 'links' | 'nativeShell' | 'profileService' | 'recordSender' | 'reports' | 'requests' | 'server'
>;

/** Time in milliseconds during which the patient can rate a conclusion: 14 days. */
const TIME_TO_RATE = 1_209_600_000;
/** If the patient gives a doctor at least this number of stars, the application asks for a rating in the app store. */
const HIGH = 4;

const starsOf = ({ button, stars }: RatingPress): number | undefined =>
  stars ?? (button && [...button.parentElement!.children].indexOf(button) + 1);

/** Lets the patient rate a doctor's conclusion, such as a diagnosis. */
export class RatingService implements ThreadPart {
  readonly storeQuestion = reactive({ isOpen: false });
  readonly members: Members = {
    onRatingClick: (press) => this.onRatingClick(press.data, starsOf(press)!),
    onEditRating: ({ data }) => this.onEditRating(data),
    makeRatingEditable: (press) => this.makeRatingEditable(press.data, starsOf(press)),
    submitRating: ({ data }) => this.submitRating(data),
  };

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Needs,
  ) {}

  onCard(card: PreparedMessage): void {
    this.prepareRatingMessage(card);
  }

  prepareRatingMessage(card: PreparedMessage): void {
    const { otherName } = card;
    const { conclusion, rated = false, ratingText = '' } = card.originalMessage;
    if (!conclusion) return;
    const allowSetRating = this.#isOpen(card);
    Object.assign(card, {
      ratingMessage: rated ? `${texts.ratedMessage} ${otherName}` : `${texts.ratingMessage} ${otherName}?`,
      allowSetRating,
      allowEditRating: rated && allowSetRating,
      ratingText,
    });
  }

  onRatingClick(card: PreparedMessage, stars: number): void {
    const isShownOnly = card.originalMessage.rated && !card.ratingExpanded;
    if (!card.ratingSending && card.allowSetRating && !isShownOnly) this.makeRatingEditable(card, stars);
  }

  onEditRating(card: PreparedMessage): void {
    this.makeRatingEditable(card, card.originalMessage.rating);
  }

  makeRatingEditable(card: PreparedMessage, stars?: number): void {
    card.doctorRating = stars;
    if (card.ratingExpanded) return;
    card.ratingExpanded = true;
    this.thread.trigger('scrollMessageIntoView', { messageIndex: card.messageIndex });
  }

  hasUnsavedChanges(): boolean {
    return this.thread.threadMessages.some(
      ({ originalMessage, ratingExpanded, ratingText = '' }) =>
        ratingExpanded && ratingText.trim() !== (originalMessage.ratingText ?? ''),
    );
  }

  async submitRating(card: PreparedMessage): Promise<void> {
    const { dialogs, recordSender, requests, server } = this.services;
    const { _id: messageId, doctorRating: rating, originalMessage, ratingText = '', senderId } = card;
    if (card.ratingSending) return;
    if (!rating) {
      void dialogs.showMessage(texts.pleaseRateDoc);
      return;
    }
    const { doctorId: doctorOfThread, shareId } = this.thread.thread!;
    // The rating is for the doctor who wrote the message. In a private conversation, `senderId` isn't the doctor's id
    // but `shareId`, the id of the patient's connection with the doctor. Then the doctor's id is taken from the
    // conversation.
    const doctorId = senderId === shareId ? doctorOfThread : senderId;
    const change = { rated: true, rating, ratingText };
    card.ratingSending = true;
    try {
      await recordSender.change<unknown>({
        about: messageId,
        what: change,
        send: () => requests.postJSON('giveRating', { doctorId, shareId, rating, text: ratingText, messageId }),
        find: async () => {
          const stored = await server.message.getOne(messageId);
          return (stored.rating === rating && (stored.ratingText ?? '') === ratingText) || undefined;
        },
      });
    } catch (error) {
      card.ratingSending = false;
      void dialogs.showMessage(error);
      return;
    }
    this.thread.messageService.updateCachedMessage(originalMessage, change);
    this.thread._refreshMessageUI(card, { ...plainCopy(originalMessage), ...change });
    await this.askForAppReview(rating);
  }

  async askForAppReview(rating: number): Promise<void> {
    if (rating < HIGH || !this.services.nativeShell.isPresent) return;
    const profile = await this.services.profileService.profile();
    if (profile && !profile.askedForRating) this.showRatingDialog();
  }

  showRatingDialog(): void {
    this.storeQuestion.isOpen = true;
  }

  async redirectToAppStore(): Promise<void> {
    this.openAppStoreLink();
    this.storeQuestion.isOpen = false;
    await this.updateProfileRatingFlag();
  }

  openAppStoreLink(): void {
    this.services.links.openLink(getAppStoreLink(this.services.nativeShell.device), '_system');
  }

  async updateProfileRatingFlag(): Promise<void> {
    const { profileService, reports } = this.services;
    // Changes the profile on this device first. If the request fails, the patient still isn't asked again until the
    // profile is read from the service.
    Object.assign((await profileService.profile()) ?? {}, { askedForRating: true });
    try {
      await profileService.updateProfileEntity({ askedForRating: true });
    } catch (error) {
      reports.trackError(`The answer to the store's question can't be saved: ${error}`);
    }
  }

  #isOpen({ originalMessage }: PreparedMessage): boolean {
    const { conclusionType = '', date } = originalMessage;
    if (!config.featuresConfig.enableRatings || config.reverseConclusions.includes(conclusionType)) return false;
    const written = parseDate(date);
    if (written) return serviceNow() - written.getTime() < TIME_TO_RATE;
    this.services.reports.trackError(`A conclusion has the date "${date}".`);
    return true;
  }
}
