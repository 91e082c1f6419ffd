/*
 * Works out from a doctor's share, price and terms what the patient must pay before writing, and
 * stores it in the doctor's record. setPrepaymentDef first sorts out the cases without a payment,
 * then builds the full definition and derives isPendingPrepayment from it, so the definition has
 * to come first. Paid services of the user count as a demand for full prepayment, even if the
 * doctor has no price.
 */
import type { DoctorRecord } from '../doctors';
import type { Services } from '../shell/services';
import type { ConsultationSetting, PrepaymentDef } from './model/doctor-terms';

declare module '../shell/services' {
  interface Services {
    prepaymentDefinition: PrepaymentDefinition;
  }
}

/**
 * In milliseconds, the unit in which the consultation's duration is divided below.
 */
const DAY = 86_400_000;

/** Decides what the patient must pay before writing to a doctor. */
export class PrepaymentDefinition {
  constructor(private readonly services: Pick<Services, 'consultationTimeChecker' | 'reports' | 'user'>) {}

  /** Sets in the doctor's record what the patient must pay before writing. */
  setPrepaymentDef(doctor: DoctorRecord): void {
    const { isCustomRequest, isVemoraRequest, payments, associatedDoctor = {} } = doctor.originalShare;
    // A custom request asks for nothing here only while it has no payments; with at least one it
    // is treated like other shares.
    if (isVemoraRequest || doctor.isRejected || (isCustomRequest && !payments?.length)) {
      doctor.prepaymentDef = {};
      return;
    }
    const prepaymentSetting = associatedDoctor.doctorPrepaymentSetting ?? {};
    // A price of 0 counts as no price.
    if (!doctor.doctorConsultationPrice?.price && !this.#hasPaidServices) {
      doctor.prepaymentDef = { prepaymentSetting };
      return;
    }
    doctor.prepaymentDef = this.#fullDefinition(doctor, prepaymentSetting);
    doctor.isPendingPrepayment = this.#shouldPay(doctor, doctor.prepaymentDef);
  }

  #fullDefinition(doctor: DoctorRecord, prepaymentSetting: ConsultationSetting): PrepaymentDef {
    const { consultationTimeChecker } = this.services;
    const { _id, isDetached, associatedDoctor = {} } = doctor.originalShare;
    const { doctorDepositPrice, doctorPrepaymentType, lastMessageDate } = associatedDoctor;
    const duration = doctorPrepaymentType && consultationTimeChecker.getConsultationDuration(prepaymentSetting);
    // Rounds down to whole days: 129,600,000 ms, or 36 hours, gives 1. Less than a day, or no
    // prepayment type, gives 0, which also hides the text about the period.
    const followupDays = Math.floor((duration || 0) / DAY);
    return {
      depositPrice: doctorDepositPrice && doctorDepositPrice.price > 0 ? doctorDepositPrice : undefined,
      requestFullPrepayment: doctorPrepaymentType === 'fullPrepayment' || this.#hasPaidServices,
      requestDepositPrepayment: doctorPrepaymentType === 'depositPrepayment',
      followupDays,
      shouldShowXdayPeriodText: followupDays > 0 && !consultationTimeChecker.isConsultationPatientCancelled(doctor),
      prepaymentSetting,
      isNextConsultation: Boolean(_id && !isDetached && lastMessageDate),
    };
  }

  /** Returns whether the patient must pay before writing to the doctor. */
  #shouldPay(doctor: DoctorRecord, definition: PrepaymentDef): boolean {
    const { isNextConsultation, prepaymentSetting, requestDepositPrepayment, requestFullPrepayment } = definition;
    // For a first consultation the doctor's terms decide alone. Later, payment is due only once
    // the previous consultation has ended.
    if (!isNextConsultation) return Boolean(requestFullPrepayment || requestDepositPrepayment);
    try {
      return this.services.consultationTimeChecker.checkConsultationEnded(doctor, prepaymentSetting);
    } catch (error) {
      // An invalid payment record must not keep the patient from writing.
      this.services.reports.trackError(error);
      return false;
    }
  }

  get #hasPaidServices(): boolean {
    return Boolean(this.services.user.customData.paidServices?.length);
  }
}
