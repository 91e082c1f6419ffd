import type { DoctorRecord } from '../../doctors';
import { format, parseDate, texts } from '../../localization';
import { getPrepaymentInfo, type PrepaymentInfo, type SharePayment } from '../../payments';
import { serviceNow } from '../../shell/requests/service-clock';
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { ThreadPart } from '../model/thread-part';
import type { ThreadRecord } from '../model/thread-record';
import type { MessageData } from '../rules/new-message-body';
import { expectedBy } from './payment-card';

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts extends PrepaymentMembers {
    prepaymentService: ThreadPrepayment;
    prepaymentInfo?: PrepaymentInfo;
    /** True if the doctor was paid but hasn't answered in time. The patient can then cancel the consultation. */
    allowCancelPayment?: boolean;
    extendButtonText?: string;
  }
}

interface PrepaymentMembers {
  onExtendPrepayment(): Promise<void>;
  onCancelPrepayment(): Promise<void>;
  proceedToDoctorPrepayment(): void;
}

const HOUR = 3_600_000;
const USUAL_HOURS = 16;

/** Returns the number of hours in which the doctor should answer. The service may send it as a string or as a negative
 *  number. */
export const responseHoursOf = (hours?: number | string): number =>
  Math.abs(Number.parseInt(String(hours), 10)) || USUAL_HOURS;

/** Returns the patient's payment if the doctor hasn't answered in time and the patient hasn't cancelled. */
export function overduePayment({ originalShare }: Pick<DoctorRecord, 'originalShare'>): SharePayment | undefined {
  const { dateAnswered, doctorPrepayment, payments } = originalShare;
  if (!doctorPrepayment?.paymentEndDate || dateAnswered) return;
  const payment = payments?.find(({ paymentId }) => String(paymentId) === String(doctorPrepayment.paymentId));
  const end = parseDate(payment?.paymentEndDate);
  return payment && !payment.patientCancelled && end && end.getTime() < serviceNow() ? payment : undefined;
}

/** Returns a text that tells the patient what happens to the payment after the consultation is cancelled. The text
 *  depends on the payment method. */
function refundText({ provider }: SharePayment): string {
  if (provider === 'vemoravoucher') return texts.voucherNotUsed;
  return provider === 'subscription_credit' ? texts.creditNotUsed : texts.cardNotUsed;
}

/** Payments to doctors who must be paid before the patient writes. If the doctor doesn't answer in time, the patient
 *  can cancel or extend the consultation. */
export class ThreadPrepayment implements ThreadPart {
  readonly members: PrepaymentMembers = {
    onExtendPrepayment: () => this.#once(() => this.#extend()),
    onCancelPrepayment: () => this.#once(() => this.#cancel()),
    proceedToDoctorPrepayment: () => this.#proceed(),
  };
  #isAsking = false;

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Services,
  ) {}

  onThread({ isVemoraRequest, otherParticipant }: ThreadRecord): void {
    if (isVemoraRequest) return;
    this.thread.prepaymentInfo = this.getPrepaymentInfo();
    this.thread.allowCancelPayment = Boolean(overduePayment(otherParticipant));
    this.thread.extendButtonText = format(texts.extendResponseWith, this.#hours);
  }

  getPrepaymentInfo(): PrepaymentInfo | undefined {
    return getPrepaymentInfo(this.#doctor);
  }

  get #doctor(): DoctorRecord {
    return this.thread.thread!.otherParticipant;
  }

  get #hours(): number {
    return responseHoursOf(this.#doctor.originalShare.doctorPrepayment?.responseHours);
  }

  /** Opens the payment. If there are paid services that the patient can buy, the doctor's page opens instead. The
   *  patient chooses a service there. */
  #proceed(): void {
    const { thread } = this.thread;
    if (this.services.user.customData.paidServices?.length)
      this.thread.trigger('otherParticipantInfo', { otherParticipant: thread!.otherParticipant });
    else this.thread.trigger('continuePrepayment', { thread: thread! });
  }

  async #extend(): Promise<void> {
    const hours = this.#hours;
    const confirmed = await this.services.dialogs.showConfirmWithOptions({
      message: format(texts.confirmExtendPayment, hours),
      confirmButtons: texts.backContinueButtons,
    });
    const payment = confirmed && (await this.#readOverdue());
    if (!payment) return;
    const end = new Date(serviceNow() + hours * HOUR);
    await this.#send({
      messageText: expectedBy(end),
      systemMessageType: 'prepaymentExtended',
      paymentMessage: { paymentEndDate: end.toISOString(), id: payment.id },
    });
  }

  async #cancel(): Promise<void> {
    const confirmed = await this.services.dialogs.showConfirmWithOptions({
      message: texts.confirmCancelPayment,
      confirmButtons: texts.backContinueButtons,
      modalClass: 'confirm-big-win',
    });
    const payment = confirmed && (await this.#readOverdue());
    if (!payment) return;
    await this.#send({
      messageText: `${texts.consultationCancelled}\n${refundText(payment)}`,
      systemMessageType: 'prepaymentCancelled',
      paymentMessage: { patientCancelled: true, id: payment.id },
    });
    const { reports, voucherService } = this.services;
    // Loads the voucher again. It wasn't used, so it can pay for the next consultation.
    if (payment.provider === 'vemoravoucher')
      await voucherService.takeNewest().catch((error) => reports.trackError(error));
  }

  /** Reloads the conversation, and resolves with the payment for which the doctor's reply is overdue. If the doctor has
   *  answered in the meantime, there is no such payment any more. The patient is then told so, and the function
   *  resolves with undefined. */
  async #readOverdue(): Promise<SharePayment | undefined> {
    const { dialogs, messageController } = this.services;
    const { shareId } = this.thread.thread!;
    try {
      const { otherParticipant } = await messageController.messageService.refreshThread(shareId!);
      const payment = overduePayment(otherParticipant);
      if (!payment) {
        void messageController.refreshThreadView(shareId!);
        void dialogs.showMessage(texts.noLongerOverdue);
      }
      return payment;
    } catch (error) {
      void dialogs.showMessage(error);
    }
  }

  async #send(message: Omit<MessageData, 'otherParticipant'>): Promise<void> {
    try {
      await this.thread.getMessageController().sendMessage({ ...message, otherParticipant: this.#doctor });
    } catch (error) {
      void this.services.dialogs.showMessage(error);
    }
  }

  /** Ignores further calls until `act` is finished, because the patient may press a button twice. */
  async #once(act: () => Promise<void>): Promise<void> {
    if (this.#isAsking) return;
    this.#isAsking = true;
    try {
      await act();
    } finally {
      this.#isAsking = false;
    }
  }
}
