/*
 * Turns a doctor's subscription plans into rows of text and keeps the payment in line with the
 * selected row. `load` first restores earlier choices, then builds the rows and the payment, and
 * shows the view last. Loading and a later selection by the patient both end in `onPlanSelect`,
 * which sets the price, the purpose and the extra order data together.
 */
import type { DoctorRecord } from '../../doctors';
import { format, getLanguageText, texts } from '../../localization';
import type { ViewEntry } from '../../shell/navigation/view-service';
import type { StepViewModel, WizardContext } from '../../shell/steps/wizard-step';
import { plainCopy } from '../../toolkit';
import type { SubscriptionPlan } from '../model/doctor-terms';
import { PaymentPurpose } from '../model/payment-order';
import { keepChoices } from '../rules/keep-choices';
import { PayConsultationViewModel } from './pay-consultation-view-model';

/**
 * One plan as it is shown. The texts are ready for display, while `originalPlan` keeps the data
 * from which the order is made.
 */
export interface PlanRow {
  originalPlan: SubscriptionPlan;
  description: string;
  planPrice: string;
  consultationsCountText: string;
  monthsCountText: string;
  planDiscountText: string;
}

interface Context extends WizardContext {
  otherRecipient?: unknown;
  isSubscriptionRequest?: boolean;
}

/** Step in which the patient subscribes to a doctor by choosing one of the doctor's plans. */
export class SubscriptionPlanViewModel extends PayConsultationViewModel implements StepViewModel<Context> {
  /** True if the doctor has to approve the subscription. */
  isSubscriptionRequest = false;
  plans: PlanRow[] = [];
  selectedPlan = 0;

  load(view: ViewEntry | undefined, context: Context): void {
    // Has to come before the doctor is loaded, since that step selects the plan at `selectedPlan`.
    // The same holds for `isSubscriptionRequest`, which ends up in the order.
    keepChoices(this, context, ['email', 'selectedPlan', 'selectedProvider']);
    this.isSubscriptionRequest = Boolean(context.isSubscriptionRequest);
    this.loadDoctorAndPrepayment(context.otherRecipient as DoctorRecord);
    this.services.viewService.navigateToView(view!, this);
  }

  loadDoctorAndPrepayment(doctor: DoctorRecord): void {
    const plans = doctor.subscriptionDef?.doctorPlans ?? [];
    this.plans = plans.map((plan) => ({
      originalPlan: plan,
      description: getLanguageText(plan.description) ?? '',
      planPrice: this.services.priceService.formatPrice(plan.price.price, plan.price.currency),
      consultationsCountText: format(texts.planConsultationsLabel, plan.consultations),
      monthsCountText: plan.months === 1 ? texts.planOneMonthLabel : format(texts.planMonthsLabel, plan.months),
      planDiscountText: plan.planDiscountText,
    }));
    const [first] = plans;
    // Without plans the rows stay empty, and neither the view's data nor a payment is set up.
    if (!first) return;
    const name = texts.subscriptionTitle;
    // The first plan merely gives the base step a price to start with. The next call replaces it:
    // with plans for 130 and 350 and a restored index of 1, the payment ends at 350.
    this.initView(doctor, { ...first.price, name, purpose: PaymentPurpose.ForSubscription });
    this.onPlanSelect(this.selectedPlan);
  }

  /**
   * `index` is a position in `plans` and must exist there, so the rows have to be built first.
   */
  onPlanSelect(index: number): void {
    const { isSubscriptionRequest, plans } = this;
    const paidSubscriptionPlan = plainCopy(plans[index]!.originalPlan);
    this.selectedPlan = index;
    this.otherData = { paidSubscriptionPlan, isSubscriptionRequest };
    const purpose = isSubscriptionRequest ? 'doctorSubscriptionRequest' : PaymentPurpose.ForSubscription;
    // `name` is also shown on the provider's payment page.
    this.setPayment({ ...paidSubscriptionPlan.price, name: texts.subscriptionTitle, purpose });
  }
}
