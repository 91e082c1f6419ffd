import type { Services } from '../../shell/services';
import type { CardSubscription, SubscriptionProduct, SubscriptionsReply } from '../model/card-subscription';
import { type FormattedSubscription, formatSubscription } from './subscription-formatter';

declare module '../../shell/services' {
  interface Services {
    subscriptionsService: SubscriptionsService;
  }
}

const TERMS = ['product_name', 'amount', 'currency', 'interval', 'intervalCount'] as const;

/** Reads, compares and cancels the patient's card subscriptions. */
export class SubscriptionsService {
  constructor(private readonly services: Pick<Services, 'priceService' | 'recordSender' | 'requests'>) {}

  getSubscriptions(): Promise<SubscriptionsReply> {
    return this.services.requests.getJSON('subscriptions');
  }

  /** Resolves with whether the patient has already subscribed at this price. A subscription doesn't contain the id
   *  of its price, so the terms are compared. */
  async isSubscribed(priceId: string): Promise<boolean> {
    const [products, { subscriptions = [] }] = await Promise.all([this.getProducts(), this.getSubscriptions()]);
    const offers = products.flatMap(({ name, prices }) => prices.map((price) => ({ ...price, product_name: name })));
    const offer = offers.find(({ id }) => id === priceId);
    return subscriptions.some((one) => one.isActive && offer && TERMS.every((term) => one[term] === offer[term]));
  }

  buildSubscriptions(list: CardSubscription[]): FormattedSubscription[] {
    return list.map((subscription) => formatSubscription(subscription, this.services));
  }

  /** Cancels a subscription. Resolves with the subscription as it is after that. */
  cancelSubscription(id: string): Promise<CardSubscription> {
    return this.services.recordSender.change<CardSubscription>({
      about: id,
      what: { isActive: false },
      send: () => this.services.requests.postJSON('cancelSubscription', { id }),
      find: async () => {
        const { subscriptions = [] } = await this.getSubscriptions();
        return subscriptions.find((one) => one.id === id && !one.isActive);
      },
    });
  }

  getProducts(): Promise<SubscriptionProduct[]> {
    return this.services.requests.getJSON('subscriptionProducts');
  }
}
