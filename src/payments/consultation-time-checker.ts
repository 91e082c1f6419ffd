import type { DoctorRecord } from '../doctors';
import { parseDate } from '../localization';
import { serviceNow } from '../shell/requests/service-clock';
import type { Services } from '../shell/services';
import type { ConsultationSetting } from './model/doctor-terms';
import { PaymentStatus, type SharePayment } from './model/share-payments';

declare module '../shell/services' {
  interface Services {
    consultationTimeChecker: ConsultationTimeChecker;
  }
}

type PaidDoctor = Pick<DoctorRecord, 'originalShare' | 'prepaymentDef'>;

/** Knows how long a paid consultation lasts, and whether the patient has to pay for the next one. */
export class ConsultationTimeChecker {
  constructor(private readonly services: Pick<Services, 'reports' | 'user'>) {}

  /** Returns how long a paid consultation lasts, in milliseconds. Returns undefined if neither the doctor nor the
   *  service limits it. */
  getConsultationDuration(setting?: ConsultationSetting | null): number | undefined {
    return setting?.consultationDuration || this.services.user.customData.consultationEndTime;
  }

  /** Returns whether the patient has cancelled the latest payment. */
  isConsultationPatientCancelled({ originalShare }: Pick<DoctorRecord, 'originalShare'>): boolean {
    return Boolean(originalShare.payments?.at(-1)?.patientCancelled);
  }

  /** Returns whether the patient must pay the full price, because the last paid consultation is over or there was none.
   *  Always returns false if the doctor doesn't request full prepayment, or if the service hasn't set how long a
   *  consultation lasts (`consultationEndTime`). With `noConsultationEnd`, a paid consultation never ends. */
  checkConsultationEnded({ originalShare, prepaymentDef }: PaidDoctor, setting: ConsultationSetting = {}): boolean {
    if (!prepaymentDef?.requestFullPrepayment || !this.services.user.customData.consultationEndTime) return false;
    const last = originalShare.payments?.findLast(({ status }) => status !== PaymentStatus.Rejected);
    return !last || (!setting.noConsultationEnd && !this.#isInProgress(last, setting));
  }

  /** Returns all times at which the state of the payments may change. Unknown times are NaN. */
  getEnds({ originalShare, prepaymentDef }: PaidDoctor): number[] {
    const { currentSubscription, payments } = originalShare;
    const settings = [prepaymentDef?.prepaymentSetting, currentSubscription?.planConsultationSetting];
    const timeOf = (date?: string) => parseDate(date)?.getTime() ?? Number.NaN;
    return [
      timeOf(currentSubscription?.expiryDate),
      ...(payments ?? []).flatMap(({ paymentEndDate, settleDate }) => [
        timeOf(paymentEndDate),
        // Either duration can apply: the doctor's or the subscription's.
        ...settings.map((setting) => timeOf(settleDate) + (this.getConsultationDuration(setting) ?? Number.NaN)),
      ]),
    ];
  }

  #isInProgress(payment: SharePayment, setting: ConsultationSetting): boolean {
    const { patientCancelled, settleDate, status } = payment;
    if (status === PaymentStatus.Pending) return true;
    if (status !== PaymentStatus.Paid) {
      this.services.reports.trackError(`ERROR: Unknown status: + ${JSON.stringify(payment)}`);
      return true;
    }
    const start = parseDate(settleDate);
    if (!start) return true;
    return !patientCancelled && serviceNow() < start.getTime() + this.getConsultationDuration(setting)!;
  }
}
