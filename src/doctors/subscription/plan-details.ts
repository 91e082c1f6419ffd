/*
 * Turns a stored subscription into texts and flags for display. `planDetails` first works out
 * whether the plan is over, by date or by rejection, and the states and the consultation signs
 * follow from that. Whether a new plan can be added is decided separately.
 */
import { format, formatDate, parseDate, scheduledDatesHelper, texts } from '../../localization';
import type { CurrentSubscription } from '../../payments';
import { serviceNow } from '../../shell/requests/service-clock';
import type { Services } from '../../shell/services';
import { type PaidConsultation, paidConsultations, remainingText } from '../../widgets/displays/paid-consultations';

/** Details of a subscription to a doctor, ready for display. */
export interface PlanDetails {
  myPlanConsultations: string;
  myPlanMonthsText: string;
  remainingText: string;
  startedOn: string;
  expiryDate: string;
  rejected: boolean;
  /**
   * Also true if the plan has no end date.
   */
  expired: boolean;
  /**
   * False together with `depletedState` once the plan has expired or was rejected.
   */
  activeState: boolean;
  depletedState: boolean;
  /**
   * Follows the stored flag `expired` or a count of 0, not the end date: a plan past its date with
   * 2 of 5 left gives false.
   */
  allowAddNew: boolean;
  subscriptionConsultations: PaidConsultation[];
}

const dayText = (date: Date | null) => (date ? formatDate(date, scheduledDatesHelper.FORMAT1) : '');

export function planDetails({ priceService }: Pick<Services, 'priceService'>, plan: CurrentSubscription): PlanDetails {
  // A missing count is taken as 0, so such a plan counts as used up.
  const { planConsultations, planMonths, remainingCount = 0, subscriptionPrice } = plan;
  const end = parseDate(plan.expiryDate);
  const expired = !end || end.getTime() < serviceNow();
  const rejected = plan.status === 'rejected';
  const isOver = expired || rejected;
  return {
    myPlanConsultations: format(texts.planConsultationsLabel, planConsultations),
    myPlanMonthsText: planMonths === 1 ? texts.planOneMonthLabel : format(texts.planMonthsLabel, planMonths),
    remainingText: remainingText(planConsultations, remainingCount),
    startedOn: format(
      texts.subscriptionPaidLabel,
      priceService.formatPrice(subscriptionPrice.price, subscriptionPrice.currency),
      dayText(parseDate(plan.date)),
    ),
    expiryDate: dayText(end),
    rejected,
    expired,
    activeState: !isOver && remainingCount > 0,
    depletedState: !isOver && !remainingCount,
    allowAddNew: Boolean(plan.expired) || remainingCount === 0,
    subscriptionConsultations: paidConsultations(planConsultations, remainingCount, isOver),
  };
}
