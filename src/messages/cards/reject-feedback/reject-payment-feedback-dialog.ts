/*
 * Runs the question about a payment that the patient has declined or has concerns about. Both ways
 * in, the link and the decline, end in `#ask`, which remembers the card and opens the reactive
 * `question`. `submit` then posts the selected reasons with a copy of the message. After a success
 * it writes the reasons into the cached message and redraws the card.
 */
import { reactive } from 'vue';
import { config } from '../../../config';
import { goneElsewhere } from '../../../shell/lifecycle/gone-elsewhere';
import type { Services } from '../../../shell/services';
import { plainCopy } from '../../../toolkit';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { PreparedMessage } from '../../model/prepared-message';
import type { ThreadPart } from '../../model/thread-part';

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts extends Members {
    rejectPaymentFeedback: RejectPaymentFeedbackDialog;
  }
}

interface Members {
  /** Handles a press on the link "Any concerns? Tell us" below a payment request. */
  onPaymentFeedback(press: { data: PreparedMessage }): void;
}

/** Asks patients why they don't want to pay for a consultation. The doctor doesn't see the answer. */
export class RejectPaymentFeedbackDialog implements ThreadPart {
  readonly question = reactive({
    isOpen: false,
    isSending: false,
    /** True if the patient has declined the payment, and false if they only have concerns. */
    isDeclined: false,
    /** Codes of the selected reasons. */
    reasons: [] as string[],
  });
  readonly members: Members = {
    onPaymentFeedback: ({ data }) => {
      this.services.reports.trackEvent('verifiedDoctors', 'DoctorPayment', 'open_feedback');
      this.show(data);
    },
  };
  /**
   * Card that the question was last opened for. `#ask` sets it before the dialog opens, so
   * `submit` can rely on it.
   */
  #card?: PreparedMessage;

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Pick<Services, 'activeProfileService' | 'dialogs' | 'pageLife' | 'reports' | 'requests'>,
  ) {}

  /**
   * A message that already has feedback doesn't bring up the question again. The link, which goes
   * through `show`, has no such check.
   */
  showAfterReject(card: PreparedMessage): void {
    if (!config.isWhiteLabel && !card.originalMessage.rejectFeedback) this.#ask(card, true);
  }

  show(card: PreparedMessage): void {
    this.#ask(card, false);
  }

  close(): void {
    this.question.isOpen = false;
  }

  async submit(): Promise<void> {
    const { question } = this;
    if (question.isSending) return;
    const { originalMessage, _id } = this.#card!;
    // Copied before the request, so that the reasons stored afterwards are the ones that were
    // sent, even if the selection changes meanwhile.
    const reasons = [...question.reasons];
    // Without a selected reason, the button just closes the dialog and nothing is sent.
    if (!reasons.length) {
      this.close();
      return;
    }
    question.isSending = true;
    try {
      await this.services.requests.postJSON('rejectPaymentFeedback', { reasons, message: plainCopy(originalMessage) });
    } catch (error) {
      const hasThread = () => this.thread.messageService.hasThread(this.thread.thread!);
      // If `goneElsewhere` has no message of its own for this failure, the error itself is shown.
      void this.services.dialogs.showMessage((await goneElsewhere(error, hasThread, this.services)) ?? error);
      return;
    } finally {
      // Also runs after the `return` in `catch`, so the dialog closes on failure too, and the
      // button can't stay blocked.
      question.isSending = false;
      this.close();
    }
    // Reached only after a successful request. The stored `rejectFeedback` is what makes
    // `showAfterReject` skip this message later.
    const change = { rejectFeedback: { reasons } };
    this.thread.messageService.updateCachedMessage(originalMessage, change);
    this.thread._refreshMessageUI({ _id }, { ...plainCopy(originalMessage), ...change });
  }

  #ask(card: PreparedMessage, isDeclined: boolean): void {
    this.#card = card;
    // Emptying `reasons` keeps a selection made for one card from being sent for another.
    Object.assign(this.question, { isOpen: true, isDeclined, reasons: [] });
  }
}
