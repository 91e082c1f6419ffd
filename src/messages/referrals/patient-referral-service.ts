import { texts } from '../../localization';
import type { OwnOperation } from '../../shell/requests/operations';
import { isRefused, RequestError } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import { plainCopy } from '../../toolkit';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';
import { ReferralStatus } from '../model/referral';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadPart } from '../model/thread-part';
import { CONSENT, type ReferralCard, referralCardOf, referralOf } from './referral-card';

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts {
    patientReferralService: PatientReferralService;
  }
}
declare module '../model/prepared-message' {
  interface PreparedMessage {
    referral?: ReferralCard;
  }
}

interface AnsweredThread {
  thread?: { shareId?: string; _id?: string };
}

/** When the patient answers a referral, the answer is a message that contains the same id as the doctor's request.
 *  There are two types of such answers, and each stores this id in another field. This table gives the field for each
 *  type. */
const LINKS: Record<string, 'referralPromptId' | 'referralConsentId'> = {
  referralResponseMessage: 'referralPromptId',
  referralConsentResponseMessage: 'referralConsentId',
};

/** Lets the patient accept or decline a referral to another doctor. */
export class PatientReferralService implements ThreadPart {
  /** Running requests that reload a card, by the card's id. */
  readonly #reads = new Map<string, Promise<void>>();
  /** When the patient accepts a referral, the service starts a conversation with the other doctor. These are the
   *  running requests that ask for the id of that conversation, by the id of the referral's card. */
  readonly #outcomes = new Map<string, Promise<void>>();

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Services,
  ) {}

  onCard(card: PreparedMessage): void {
    const referral = referralCardOf(card.originalMessage);
    if (referral) card.referral = referral;
  }

  /** Reloads the card of a request when the message with the answer arrives. The patient may have answered on another
   *  device. */
  beforeNew(messages: ThreadMessage[]): void {
    for (const message of messages) {
      const link = LINKS[message.systemMessageType ?? ''];
      const id = link && referralOf(message)[link];
      const card =
        id &&
        this.thread.threadMessages.find(
          ({ originalMessage, referral }) => referral && referralOf(originalMessage)[link] === id,
        );
      if (card) void this.#readAgain(card);
    }
  }

  openRejectReferralMenu(card: PreparedMessage): void {
    Object.assign(card.referral!, { isPending: false, rejectActionsVisible: true });
    this.thread.trigger('scrollMessageIntoView', { messageIndex: card.messageIndex });
  }

  closeRejectReferralMenu(card: PreparedMessage): void {
    Object.assign(card.referral!, { isPending: true, rejectActionsVisible: false });
  }

  acceptReferral(card: PreparedMessage): Promise<void> {
    return this.#answer(card, 'acceptReferralConsentRequest', ReferralStatus.Accepted);
  }

  rejectReferral(card: PreparedMessage): Promise<void> {
    return this.#answer(card, 'declineReferralConsentRequest', ReferralStatus.Rejected);
  }

  /** Opens the conversation with the doctor to whom the patient was referred. */
  async viewReferredPerson({ _id }: PreparedMessage): Promise<void> {
    const { dialogs, doctorService, messageController, navigation } = this.services;
    const open = async () => {
      await this.#outcomes.get(_id);
      const card = this.thread.threadMessages.find((shown) => shown._id === _id);
      const { patient, receivingDoctor } = card ? referralOf(card.originalMessage) : {};
      const { childId } = this.thread.thread!.originalShare;
      const { userId } = receivingDoctor ?? {};
      // The card contains the id of a conversation with this doctor. That conversation may have been deleted since, and
      // the patient may have a newer one with the same doctor. So the list of doctors is searched first.
      const doctor = userId ? await doctorService.findConnectedDoctor(userId, childId) : undefined;
      // A new conversation may still be missing in the list of doctors.
      const shareId = doctor?.shareId ?? patient?.shareId;
      if (!shareId) throw texts.generalError;
      const thread = await messageController.findThread(shareId);
      if (this.thread.isInFront()) await messageController.openThread(thread);
    };
    await navigation.guardSlowPromise(open()).catch((error) => dialogs.showMessage(error));
  }

  async #answer(card: PreparedMessage, consentPath: OwnOperation, status: ReferralStatus): Promise<void> {
    const { dialogs, navigation, reports } = this.services;
    const { referral } = card;
    if (!referral || referral.isSending) return;
    referral.isSending = true;
    const message = plainCopy(card.originalMessage);
    if (status === ReferralStatus.Rejected)
      message.customMessageData = { ...message.customMessageData, declineReason: referral.declineReason.trim() };
    const sending = this.#send(message, consentPath, status);
    try {
      await navigation.guardSlowPromise(sending);
    } catch (error) {
      referral.isSending = false;
      void dialogs.showMessage(error);
      // The patient may have answered on another device, so the card is reloaded.
      if (isRefused(error)) await this.#readAgain(card);
      return;
    }
    // Shows the patient's decision first, because reloading the card below may fail.
    this.#show(card, { ...message.customMessageData, status });
    const outcome = this.#refreshThreads(await sending)
      .catch((error) => reports.trackError(error))
      .then(() => this.#readAgain(card))
      .finally(() => this.#outcomes.delete(card._id));
    this.#outcomes.set(card._id, outcome);
    await outcome;
  }

  /** Sends the answer. Rejects if the referral was already answered on another device: the first answer counts. */
  #send(message: ThreadMessage, consentPath: OwnOperation, status: ReferralStatus): Promise<AnsweredThread[]> {
    const { recordSender, requests, server } = this.services;
    const { _id, shareId } = message;
    const post = <Reply>(path: OwnOperation, body: object) =>
      requests.postJSON<Reply>(path, body, { addPrivateKey: true });
    const statusNow = async () => referralOf(await server.message.getOne(_id)).status;
    return recordSender.change<AnsweredThread[]>({
      about: _id,
      what: { status },
      send: async () => {
        if ((await statusNow()) !== ReferralStatus.Pending) throw new RequestError(texts.answeredElsewhere, 400);
        if (message.systemMessageType !== CONSENT)
          return post<AnsweredThread[]>('sendReferralResponse', { status, originalCardMessage: message });
        return [await post<AnsweredThread>(consentPath, consentBody(message))];
      },
      find: async () => ((await statusNow()) === status ? [{ thread: { shareId } }] : undefined),
    });
  }

  async #refreshThreads(answered: AnsweredThread[]): Promise<void> {
    for (const { thread } of answered) {
      const shareId = thread?.shareId ?? thread?._id;
      if (shareId) await this.services.messageController.refreshThreadView(shareId, { forceRefreshThread: true });
    }
  }

  #readAgain(card: PreparedMessage): Promise<void> {
    const running = this.#reads.get(card._id);
    if (running) return running;
    const read = this.#read(card).finally(() => this.#reads.delete(card._id));
    this.#reads.set(card._id, read);
    return read;
  }

  async #read(card: PreparedMessage): Promise<void> {
    const { reports, server } = this.services;
    try {
      this.#show(card, (await server.message.getOne(card._id)).customMessageData);
    } catch (error) {
      // No message to the patient is needed, because the card keeps its current state.
      reports.trackError(error);
    }
  }

  #show(card: PreparedMessage, customMessageData: ThreadMessage['customMessageData']): void {
    const { messageService } = this.services.messageController;
    const changed = messageService.updateCachedMessage(card.originalMessage, { customMessageData });
    this.thread._refreshMessageUI(card, changed ?? { ...plainCopy(card.originalMessage), customMessageData });
  }
}

function consentBody(message: ThreadMessage): object {
  const referral = referralOf(message);
  return {
    referralConsentId: referral.referralConsentId,
    receivingDoctor: referral.receivingDoctor,
    sendingDoctorId: referral.sendingDoctor?.userId,
    tempPatientShareId: referral.patient?.shareId,
    updateMessageShareId: message.shareId,
    originalPatientShareId: referral.originalPatientShareId,
    declineReason: referral.declineReason,
    note: referral.note,
  };
}
