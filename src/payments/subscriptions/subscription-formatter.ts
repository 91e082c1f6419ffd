import { format, formatDate, texts } from '../../localization';
import { serviceNow } from '../../shell/requests/service-clock';
import type { Services } from '../../shell/services';
import type { CardPaymentMethod, CardSubscription } from '../model/card-subscription';

export interface FormattedSubscription extends CardSubscription {
  interval_description: string;
  subscription_status: string;
  amount_description: string;
  period_description?: string;
}

export interface FormattedPaymentMethod {
  card_brand: string;
  last_4_description: string;
  expires_on_description: string;
}

type Needs = Pick<Services, 'priceService'>;

const SEPARATOR = ' · ';

/** Returns a day without its year, such as "29 February". The year 2024 is only used for formatting: it is a leap year,
 *  so it has every day. */
const dayText = (day?: number, month?: number | null): string =>
  day && typeof month === 'number' ? formatDate(new Date(2024, month, day), 'd MMMM') : '';

/** Returns a price with its interval, such as "€10/Month". */
export function pricePerPeriod(
  {
    amount,
    currency,
    interval,
    intervalCount,
  }: Pick<CardSubscription, 'amount' | 'currency' | 'interval' | 'intervalCount'>,
  { priceService }: Needs,
): string {
  const one = {
    day: texts.clientDateFormatDay,
    week: texts.clientDateFormatWeek,
    month: texts.clientDateFormatMonth,
    year: texts.clientDateFormatYear,
  };
  const many = {
    day: texts.planDaysLabel,
    week: texts.planWeeksLabel,
    month: texts.planMonthsLabel,
    year: texts.planYearsLabel,
  };
  const period = intervalCount > 1 ? format(many[interval], intervalCount) : one[interval];
  return `${priceService.formatPrice(amount, currency.toUpperCase())}/${period}`;
}

/** Returns a word such as "Monthly" or "Yearly". Returns '' if `intervalCount` isn't 1, as for "3 months". */
export const rhythmOf = ({ interval, intervalCount }: Pick<CardSubscription, 'interval' | 'intervalCount'>): string =>
  intervalCount === 1 ? texts.subscriptionInterval[interval] : '';

/** Adds the texts for the screen to the subscription. */
export function formatSubscription(subscription: CardSubscription, services: Needs): FormattedSubscription {
  const amount = format(texts.subscriptionDescription, pricePerPeriod(subscription, services));
  return Object.assign(subscription, {
    interval_description: rhythmOf(subscription),
    subscription_status: texts.subscriptionState[subscription.status],
    ...(subscription.isActive
      ? { amount_description: amount, period_description: nextPayment(subscription) }
      : { amount_description: [amount, ...history(subscription)].join(SEPARATOR) }),
  });
}

const nextPayment = ({ next_on_day: day, next_on_month: month }: CardSubscription): string =>
  day ? `${texts.nextOn} ${dayText(day, month)}` : '';

function history(subscription: CardSubscription): string[] {
  const { canceled_day, canceled_month, currentPeriodEnd, last_period_day, last_period_month } = subscription;
  const { started_day, started_month } = subscription;
  const dated = (label: string, day: string) => (day ? [`${label} ${day}`] : []);
  const end = currentPeriodEnd > serviceNow() ? texts.endsOn : texts.endedOn;
  return [
    ...dated(texts.startedOn, dayText(started_day, started_month)),
    ...dated(texts.canceledOn, dayText(canceled_day, canceled_month)),
    `${end} ${dayText(last_period_day, last_period_month)}`,
  ];
}

/** Returns the patient's card as a list with one entry. Without a card, the entry has an empty brand. */
export function buildPaymentMethod(method?: CardPaymentMethod): FormattedPaymentMethod[] {
  return [
    {
      card_brand: method?.card_brand ?? '',
      last_4_description: method ? `···· ${method.last4}${SEPARATOR}` : '',
      expires_on_description: `${texts.expiresOn} ${method?.expires_on ?? ''}`,
    },
  ];
}
