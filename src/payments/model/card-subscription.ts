/** Subscription that the patient pays by card at regular intervals. */
export interface CardSubscription {
  id: string;
  product_name: string;
  product_description?: string;
  status: 'active' | 'trialing' | 'past_due' | 'unpaid' | 'canceled' | 'incomplete' | 'incomplete_expired';
  isActive: boolean;
  interval: 'day' | 'week' | 'month' | 'year';
  intervalCount: number;
  /** Price for one payment interval, in major units such as euros. */
  amount: number;
  /** Currency code in lower case. */
  currency: string;
  next_on_day?: number;
  /** Month, counted from 0, as in all fields here that end with `_month`. */
  next_on_month?: number;
  started_day?: number;
  started_month?: number | null;
  canceled_day?: number;
  canceled_month?: number | null;
  last_period_day?: number;
  last_period_month?: number;
  /** End of the current payment interval, in milliseconds. */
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

/** Product that patients can subscribe to. Each of its prices has its own payment interval. */
export interface SubscriptionProduct {
  id: string;
  name: string;
  description?: string;
  prices: Pick<CardSubscription, 'amount' | 'currency' | 'id' | 'interval' | 'intervalCount'>[];
}
