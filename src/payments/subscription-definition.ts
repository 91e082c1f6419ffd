import type { DoctorRecord } from '../doctors';
import { format, parseDate, texts } from '../localization';
import { serviceNow } from '../shell/requests/service-clock';
import type { Services } from '../shell/services';
import type { CurrentSubscription, SubscriptionDef, SubscriptionPlan } from './model/doctor-terms';

declare module '../shell/services' {
  interface Services {
    subscriptionDefinition: SubscriptionDefinition;
  }
}

/** Discounts up to this percentage aren't mentioned. */
const NAMED_DISCOUNT = 2;

/** Decides which plans a doctor offers, and whether the patient's subscription pays for the next consultation. */
export class SubscriptionDefinition {
  constructor(private readonly services: Pick<Services, 'consultationTimeChecker'>) {}

  /** Sets `subscriptionDef` in the doctor's record. `prepaymentDef` must be set before. */
  setSubscriptionDef(doctor: DoctorRecord): void {
    const { currentSubscription, isVemoraRequest } = doctor.originalShare;
    const isUnapproved = doctor.connectApproval && !doctor.shareId;
    if (isVemoraRequest || doctor.isRejected || doctor.isWaiting || isUnapproved) {
      doctor.subscriptionDef = {};
      return;
    }
    const plans = plansOf(doctor);
    const hasActiveSubscription = isActive(currentSubscription);
    doctor.subscriptionDef = {
      ...plans,
      hasActiveSubscription,
      isSubscribed: Boolean(currentSubscription),
      allowSubscribe: Boolean(plans.doctorPlans) && !hasActiveSubscription,
      inactiveSubscr: !hasActiveSubscription,
    };
    if (hasActiveSubscription) this.#payBySubscription(doctor, currentSubscription!);
  }

  #payBySubscription(doctor: DoctorRecord, { planConsultationSetting }: CurrentSubscription): void {
    // If the doctor accepts the patient's voucher, `doctorPaymentProvider` is already set. The voucher is then used
    // before the subscription.
    if (!doctor.doctorPaymentProvider) {
      doctor.doctorPaymentProvider = 'subscription_credit';
      doctor.patientSubscrAccepted = true;
    }
    if (planConsultationSetting)
      doctor.isPendingPrepayment = this.services.consultationTimeChecker.checkConsultationEnded(
        doctor,
        planConsultationSetting,
      );
  }
}

function isActive(subscription?: CurrentSubscription): boolean {
  if (!subscription || subscription.status === 'rejected' || subscription.remainingCount <= 0) return false;
  const end = parseDate(subscription.expiryDate);
  return end !== null && end.getTime() > serviceNow();
}

function plansOf(
  doctor: DoctorRecord,
): Pick<SubscriptionDef, 'doctorPlans' | 'approveSubscription' | 'maxDiscountText'> {
  const { subscriptionPlans, approveSubscription } =
    doctor.originalShare.associatedDoctor?.doctorSubscriptionSetting ?? {};
  if (!subscriptionPlans?.length) return { maxDiscountText: '' };
  const doctorPlans = subscriptionPlans
    .map((plan) => {
      const consultationDiscount = discountOf(plan, doctor.doctorConsultationPrice?.price);
      return { ...plan, consultationDiscount, planDiscountText: discountText(consultationDiscount) };
    })
    .sort((a, b) => Number(b.consultationDiscount) - Number(a.consultationDiscount));
  return {
    doctorPlans,
    approveSubscription: approveSubscription || doctor.onlyVisitedPatients,
    maxDiscountText: doctorPlans[0]!.planDiscountText,
  };
}

/** Returns the discount on a consultation under the plan, in whole percent. Returns '' if
 *  it is 0 or there is no price to compare. */
function discountOf({ consultationPrice }: SubscriptionPlan, price = 0): number | '' {
  const percent = (100 * (price - (consultationPrice?.price ?? Number.NaN))) / price;
  const rounded = Math.sign(percent) * Math.round(Math.abs(percent));
  return Number.isFinite(rounded) && rounded !== 0 ? rounded : '';
}

const discountText = (discount: number | ''): string =>
  Number(discount) > NAMED_DISCOUNT ? format(texts.planDiscountLabel, discount) : '';
