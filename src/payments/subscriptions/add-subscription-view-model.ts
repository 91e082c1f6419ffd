import type { Services } from '../../shell/services';
import { ViewModel } from '../../toolkit';
import { pricePerPeriod, rhythmOf } from './subscription-formatter';
import { addSubscriptionView } from './views';

/** Row in the list of products. A product with several prices has a row for each price. */
interface ProductRow {
  /** id of the price */
  id: string;
  name: string;
  description: string;
  price_label: string;
  interval_label: string;
}

type Needs = Pick<
  Services,
  | 'appState'
  | 'page'
  | 'paymentService'
  | 'priceService'
  | 'subscriptionsService'
  | 'subscriptionViewModel'
  | 'viewService'
>;

/** Products that the patient can subscribe to. After the payment, the list of subscriptions opens. */
export class AddSubscriptionViewModel extends ViewModel {
  products: ProductRow[] = [];
  chosen = '';
  isLoaded = false;
  isPaying = false;
  #isOrdered = false;

  constructor(private readonly services: Needs) {
    super();
    // In the phone application, patients pay in the browser, so the list of subscriptions opens when they return.
    this.track(() =>
      services.appState.bind('running', () => {
        if (this.#isOrdered && services.page.isNativeShell) services.subscriptionViewModel.comeBack();
      }),
    );
  }

  render(): void {
    this.services.viewService.showLoading(addSubscriptionView, this.#read(), 'list');
  }

  async pay(): Promise<void> {
    if (this.isPaying || !this.chosen) return;
    this.isPaying = true;
    const otherOrderData = { subscriptionPriceId: this.chosen, noShareOrder: true };
    const description = this.products.find(({ id }) => id === this.chosen)?.name;
    await this.services.paymentService.startPayment('stripe', { otherOrderData, description });
    this.isPaying = false;
    this.#isOrdered = true;
  }

  async #read(): Promise<void> {
    const products = await this.services.subscriptionsService.getProducts();
    this.products = products.flatMap(({ description = '', name, prices }) =>
      prices.map((price) => ({
        id: price.id,
        name,
        description,
        price_label: pricePerPeriod(price, this.services),
        interval_label: rhythmOf(price),
      })),
    );
    this.chosen = this.products[0]?.id ?? '';
    this.isLoaded = true;
  }
}
