/** Something that the patient pays by card again and again. */
export interface CardSubscription {
  id: string;
  product_name: string;
  product_description?: string;
  status: 'active' | 'trialing' | 'past_due' | 'unpaid' | 'canceled' | 'incomplete' | 'incomplete_expired';
  isActive: boolean;
  interval: 'day' | 'week' | 'month' | 'year';
  intervalCount: number;
  /** major units */
  amount: number;
  /** in lower case */
  currency: string;
  /** Months count from 0. */
  next_on_day?: number;
  next_on_month?: number;
  started_day?: number;
  started_month?: number | null;
  canceled_day?: number;
  canceled_month?: number | null;
  last_period_day?: number;
  last_period_month?: number;
  /** time in milliseconds */
  currentPeriodEnd: number;
}

export interface CardPaymentMethod {
  card_brand: string;
  last4: string;
  expires_on: string;
}

export interface SubscriptionsReply {
  subscriptions: CardSubscription[];
  paymentMethod?: CardPaymentMethod;
}

/** What can be subscribed to; each price has a period of its own. */
export interface SubscriptionProduct {
  id: string;
  name: string;
  description?: string;
  prices: Pick<CardSubscription, 'amount' | 'currency' | 'id' | 'interval' | 'intervalCount'>[];
}
