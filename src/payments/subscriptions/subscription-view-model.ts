import { config } from '../../config';
import { texts } from '../../localization';
import type { PushPayload } from '../../shell/notifications/payloads';
import type { Services } from '../../shell/services';
import { ObservableObject, plainCopy } from '../../toolkit';
import type { CardPaymentMethod, CardSubscription } from '../model/card-subscription';
import { AddSubscriptionViewModel } from './add-subscription-view-model';
import { buildPaymentMethod, type FormattedPaymentMethod, type FormattedSubscription } from './subscription-formatter';
import { addSubscriptionView, subscriptionsView } from './views';

declare module '../../shell/services' {
  interface Services {
    subscriptionViewModel: SubscriptionViewModel;
  }
}

type Cancelled = Pick<CardSubscription, 'id'>;

/** The patient's card subscriptions. This view model exists as long as the page, because
 *  notifications can change the lists at any time. */
export class SubscriptionViewModel extends ObservableObject {
  subscriptions: FormattedSubscription[] = [];
  /** Card that pays for the subscriptions. The list has one entry at most. */
  paymentMethod: FormattedPaymentMethod[] = [];
  isLoading = false;
  isLoaded = false;
  /** Id of the subscription that is being cancelled. */
  cancelling = '';
  #reading = 0;

  constructor(private readonly services: Services) {
    super();
    services.appState.bind('running', () => {
      // In the phone's application, the patient changes the payment card in the phone's browser, which doesn't tell the
      // application about it. So the subscriptions are loaded again each time the patient returns to the application.
      const isOld = !this.isLoaded || services.page.isNativeShell;
      if (isOld && this.#isShown) void this.loadSubscriptions();
    });
  }

  get addSubscriptionsVisible(): boolean {
    return config.featuresConfig.enableSubscriptionsSelfSubscribe;
  }

  get #isShown(): boolean {
    return this.services.viewService.getCurrentViewId() === subscriptionsView.viewId;
  }

  /** Shows the list of subscriptions, for example after a payment. */
  comeBack(): void {
    const { navigation, sectionService, viewService } = this.services;
    const { elementId } = subscriptionsView;
    // Both the provider's page and the service report the payment, so this function may be called twice. At the second
    // call, the list is open already.
    if (sectionService.getCurrentSectionView() !== elementId) {
      if (sectionService.getPreviousView() === elementId) navigation.goBack(1);
      else viewService.navigateToView(subscriptionsView, this);
    }
    this.render();
  }

  render(): void {
    void this.loadSubscriptions();
  }

  async loadSubscriptions(): Promise<void> {
    const { dialogs, subscriptionsService } = this.services;
    this.#reading++;
    const reading = this.#reading;
    this.isLoading = true;
    this.isLoaded = false;
    this.subscriptions = [];
    this.paymentMethod = [];
    try {
      const { paymentMethod, subscriptions } = await subscriptionsService.getSubscriptions();
      if (reading !== this.#reading) return;
      if (subscriptions?.length) {
        this.subscriptions = subscriptionsService.buildSubscriptions(subscriptions);
        this.paymentMethod = buildPaymentMethod(paymentMethod);
      }
      this.isLoaded = true;
    } catch (error) {
      if (reading === this.#reading) void dialogs.showMessage(error);
    } finally {
      if (reading === this.#reading) this.isLoading = false;
    }
  }

  async onAddClick(): Promise<void> {
    if (!this.addSubscriptionsVisible) return;
    await this.services.navigation.delayHandler();
    const viewModel = new AddSubscriptionViewModel(this.services);
    this.services.viewService.navigateToView(addSubscriptionView, viewModel);
    viewModel.render();
  }

  /** Handles a press on "Cancel" beside a subscription. Scripts of clinics pass the press event, which has the
   *  subscription in `data`. */
  async onCancelClick(pressed: Cancelled | { data: Cancelled }): Promise<void> {
    const { id } = 'data' in pressed ? pressed.data : pressed;
    const { dialogs, subscriptionsService } = this.services;
    const confirmed = await dialogs.showConfirmWithOptions({
      message: texts.confirmCancelSubscription,
      confirmButtons: texts.confirmButtonsYesNo,
    });
    if (!confirmed || this.cancelling) return;
    this.cancelling = id;
    try {
      this.#take(await subscriptionsService.cancelSubscription(id), false);
    } catch (error) {
      void dialogs.showMessage(error);
    } finally {
      this.cancelling = '';
    }
  }

  /** Opens the provider's page on which the patient changes the card for all subscriptions. */
  onEditClick(): void {
    const otherOrderData = { setupLaterPayment: true, noShareOrder: true, isSubscriptionPaymentMethodChange: true };
    const order = { otherOrderData, language: texts._language, description: texts.subscriptionsTitle };
    void this.services.paymentService.startPayment('stripe', order);
  }

  /** Handles a notification about subscriptions, which the service sends to every device. */
  handleSubscriptionNotification({ operation, paymentMethod, subscription }: PushPayload): void {
    if (subscription) this.#take(plainCopy(subscription) as CardSubscription, operation === 'created');
    if (paymentMethod) this.paymentMethod = buildPaymentMethod(paymentMethod as CardPaymentMethod);
    if (operation !== 'created') return;
    // The patient may have subscribed on another device. In that case, `onSubscribed` closes the payment page on this
    // device, so that the patient doesn't pay again.
    void this.services.owedPayments.onSubscribed();
    if (this.services.viewService.getCurrentViewId() === addSubscriptionView.viewId) this.comeBack();
  }

  #take(changed: CardSubscription, isNew: boolean): void {
    const isKnown = this.subscriptions.some(({ id }) => id === changed.id);
    if (isKnown && isNew) return;
    const [formatted] = this.services.subscriptionsService.buildSubscriptions([changed]) as [FormattedSubscription];
    this.subscriptions = isKnown
      ? this.subscriptions.map((old) => (old.id === changed.id ? formatted : old))
      : [...this.subscriptions, formatted];
  }
}
