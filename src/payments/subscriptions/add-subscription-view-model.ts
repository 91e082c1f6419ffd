import { texts } from '../../localization';
import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import { pricePerPeriod } from './subscription-formatter';
import { addSubscriptionView } from './views';

/** One price of a product. */
interface ProductRow {
  id: string;
  name: string;
  description: string;
  price_label: string;
  interval_label: string;
}

type Needs = Pick<Services, 'paymentService' | 'priceService' | 'subscriptionsService' | 'viewService'>;

/** What can be subscribed to. The payment comes back to the list of subscriptions. */
export class AddSubscriptionViewModel extends ViewModel {
  products: ProductRow[] = [];
  chosen = '';
  isLoaded = false;
  isPaying = false;

  constructor(private readonly services: Needs) {
    super();
  }

  render(): void {
    this.services.viewService.showLoading(addSubscriptionView, this.#read(), 'list');
  }

  async pay(): Promise<void> {
    if (this.isPaying || !this.chosen) return;
    this.isPaying = true;
    const otherOrderData = { subscriptionPriceId: this.chosen, noShareOrder: true };
    await this.services.paymentService.startPayment('stripe', { otherOrderData, description: texts.subscriptionTitle });
    this.isPaying = false;
  }

  async #read(): Promise<void> {
    const products = await this.services.subscriptionsService.getProducts();
    this.products = products.flatMap(({ description = '', name, prices }) =>
      prices.map((price) => ({
        id: price.id,
        name,
        description,
        price_label: pricePerPeriod(price, this.services),
        interval_label: texts.subscriptionInterval[price.interval],
      })),
    );
    this.chosen = this.products[0]?.id ?? '';
    this.isLoaded = true;
  }
}
