/*
 * Connects the conversation's view model with the patient's subscription to the doctor. When a
 * thread arrives, onThread turns the doctor's subscriptionDef into plain flags on the view model.
 * The two members run later and read the doctor from the view model at that moment, so they act on
 * the thread that is current then, and a thread must already be set.
 */
import type { Services } from '../../shell/services';
import type { PatientThreadViewModel } from '../conversation/patient-thread-view-model';
import type { ThreadPart } from '../model/thread-part';
import type { ThreadRecord } from '../model/thread-record';

declare module '../conversation/patient-thread-view-model' {
  interface ThreadParts extends SubscriptionMembers {
    subscriptionService: ThreadSubscription;
    hasActiveSubscription?: boolean;
    subscriptionInfo?: { showPayWithSubscription: boolean; allowSubscribe: boolean };
  }
}

interface SubscriptionMembers {
  proceedToDoctorSubscription(): void;
  subscrCreditPrepayment(): Promise<void>;
}

/** The patient's subscription to this doctor. It can pay for the next consultation. */
export class ThreadSubscription implements ThreadPart {
  readonly members: SubscriptionMembers = {
    proceedToDoctorSubscription: () =>
      this.thread.trigger('subscribeDoctorSelected', { doctor: this.thread.thread!.otherParticipant }),
    subscrCreditPrepayment: () =>
      this.services.prepaymentService.subscrCreditPrepayment(this.thread.thread!.otherParticipant),
  };

  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Services,
  ) {}

  onThread({ otherParticipant }: ThreadRecord): void {
    // A doctor without a subscriptionDef gives undefined for both fields, which Boolean turns into
    // false. Both properties are written on every call, so nothing remains from an earlier thread.
    const { allowSubscribe, hasActiveSubscription } = otherParticipant.subscriptionDef ?? {};
    this.thread.hasActiveSubscription = Boolean(hasActiveSubscription);
    this.thread.subscriptionInfo = {
      showPayWithSubscription: Boolean(hasActiveSubscription),
      allowSubscribe: Boolean(allowSubscribe),
    };
  }
}
