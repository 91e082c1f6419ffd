import type { Services } from '../../shell/services';
import type { CardSubscription, SubscriptionProduct, SubscriptionsReply } from '../model/card-subscription';
import { type FormattedSubscription, formatSubscription } from './subscription-formatter';

declare module '../../shell/services' {
  interface Services {
    subscriptionsService: SubscriptionsService;
  }
}

/** What the patient pays by card again and again. */
export class SubscriptionsService {
  constructor(private readonly services: Pick<Services, 'priceService' | 'requests'>) {}

  getSubscriptions(): Promise<SubscriptionsReply> {
    return this.services.requests.getJSON('subscriptions');
  }

  buildSubscriptions(list: CardSubscription[]): FormattedSubscription[] {
    return list.map((subscription) => formatSubscription(subscription, this.services));
  }

  cancelSubscription(id: string): Promise<CardSubscription> {
    return this.services.requests.postJSON('cancelSubscription', { id });
  }

  getProducts(): Promise<SubscriptionProduct[]> {
    return this.services.requests.getJSON('subscriptionProducts');
  }
}
