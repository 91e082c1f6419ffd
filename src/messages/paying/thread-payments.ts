import { texts } from '../../localization';
import { type PaymentDescription, PaymentPurpose, PaymentStatus } from '../../payments';
import type { Services } from '../../shell/services';
import { plainCopy } from '../../toolkit';
import type { AppointmentCard } from '../appointments/appointment-card';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../model/prepared-message';
import type { ThreadMessage } from '../model/thread-message';
import type { ThreadPart } from '../model/thread-part';
import { checkPaymentUpdates, checkPendingPayment, preparePaymentMessage } from './payment-card';

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts extends PaymentMembers {
    paymentService: ThreadPayments;
  }
}

interface PaymentMembers {
  /** Handlers for the buttons "Accept" and "Decline" of a payment request. */
  acceptPayment(press: { data: PreparedMessage }): void;
  rejectPayment(press: { data: PreparedMessage }): Promise<void>;
  /** Handler for the link "What does a consultation include and why do I have to pay?". */
  openConsultationDescription(): void;
}

const DECLINE = 3;

/** Payments in a conversation. The patient can pay or decline the doctor's requests, and pay for appointments. */
export class ThreadPayments implements ThreadPart {
  readonly members: PaymentMembers = {
    acceptPayment: ({ data }) => this.#accept(data),
    rejectPayment: ({ data }) => this.#reject(data),
    openConsultationDescription: () => this.thread.trigger('openConsultationHelp', {}),
  };

  readonly checkPaymentUpdates = checkPaymentUpdates;
  readonly checkPendingPayment = checkPendingPayment;

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Services,
  ) {}

  onCard(card: PreparedMessage): void {
    this.preparePaymentMessage(card);
  }

  preparePaymentMessage(card: PreparedMessage, thread = this.thread.thread!): void {
    preparePaymentMessage(card, thread, this.services);
  }

  /** Called when the conversation's record was loaded or updated. The record contains the status of the payment
   *  requests, which may have changed, so their cards are drawn again. */
  onThread(): void {
    for (const card of this.thread.threadMessages) if (card.isPaymentRequest) this.thread._refreshMessageUI(card);
  }

  beforeNew(messages: ThreadMessage[]): void {
    for (const card of this.checkPaymentUpdates(this.thread.threadMessages, messages))
      this.thread._refreshMessageUI(card);
  }

  blocksWriting(): boolean {
    return this.isPending;
  }

  /** Returns whether the patient must pay before they can write. */
  get isPending(): boolean {
    const { thread } = this.thread;
    return Boolean(thread && (this.checkPendingPayment(thread) || thread.otherParticipant.isPendingPrepayment));
  }

  /** Starts the payment for a video appointment. */
  payAppointment({ aptVideoDesc, od_id, videoPriceInfo }: AppointmentCard): void {
    if (!videoPriceInfo) return;
    this.#pay({
      price: videoPriceInfo.price,
      currency: videoPriceInfo.sign,
      purpose: PaymentPurpose.DoctorConsultation,
      customDesc: aptVideoDesc,
      paymentOtherOrderData: { payForApt: od_id },
    });
  }

  navigateToPaymentScreen(
    ...payment: Parameters<Services['paymentService']['navigateToPaymentScreen']>
  ): Promise<void> {
    return this.services.paymentService.navigateToPaymentScreen(...payment);
  }

  #accept(card: PreparedMessage): void {
    this.#track('accept');
    const { price = 0, currency = 'EUR', ...request } = plainCopy(card.originalMessage.paymentMessage!);
    const purpose = PaymentPurpose.DoctorConsultation;
    const { paidServiceName: name, serviceDesc: customDesc } = request;
    this.#pay({ ...request, name, price, currency, purpose, customDesc }, card);
  }

  /** Starts a payment. In a group, the doctor's name and picture come from the card `request`, because any doctor of
   *  the group may have requested the payment. */
  #pay(payment: PaymentDescription, request?: PreparedMessage): void {
    const thread = plainCopy(this.thread.thread!);
    if (request && !thread.isPrivateChat) {
      const { otherAvatarId: profilePic = '', otherInitials: initials = '', otherName: displayName = '' } = request;
      Object.assign(thread.otherParticipant, { displayName, initials, profilePic });
    }
    const { doctorPaymentProvider } = thread.otherParticipant;
    void this.navigateToPaymentScreen(thread, payment, doctorPaymentProvider);
  }

  async #reject(card: PreparedMessage): Promise<void> {
    const { dialogs } = this.services;
    this.#track('open_reject');
    const isDeclined = await dialogs.showConfirmWithOptions({
      message: texts.confirmReject,
      title: texts.doctorConsultation,
      confirmButtons: [texts.paymentReject, texts.paymentLater].join(','),
    });
    if (!isDeclined || !(await this.#isOwed(card))) return;
    this.#track('reject');
    const { originalMessage } = card;
    const answer = {
      ...plainCopy(originalMessage.paymentMessage!),
      type: DECLINE,
      status: PaymentStatus.Rejected,
    } as const;
    try {
      const sent = await this.thread.getMessageController().sendMessage({
        otherParticipant: this.thread.thread!.otherParticipant,
        allowEmptyText: true,
        paymentMessage: answer,
      });
      this.thread._beforeNewMessagesReceived([{ ...sent, paymentMessage: answer }]);
      this.thread.rejectPaymentFeedback.showAfterReject(card);
    } catch (error) {
      void dialogs.showMessage(error);
    }
  }

  /** Resolves with true if the request still has to be paid. This is checked before the patient's refusal is sent,
   *  because a request that was paid on another device in the meantime can't be declined any more. */
  async #isOwed({ originalMessage: { paymentMessage } }: PreparedMessage): Promise<boolean> {
    const { dialogs, messageController, owedPayments } = this.services;
    const { shareId } = this.thread.thread!;
    try {
      const isOwed = await owedPayments.isOwed({ id: paymentMessage!.id, shareId });
      if (!isOwed) void messageController.refreshThreadView(shareId!);
      return isOwed;
    } catch (error) {
      void dialogs.showMessage(error);
      return false;
    }
  }

  #track(action: string): void {
    this.services.reports.trackEvent('verifiedDoctors', 'DoctorPayment', action);
  }
}
