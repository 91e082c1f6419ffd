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

/** The patient's card subscriptions. Lives as long as the page: notifications change the lists at any time. */
export class SubscriptionViewModel extends ObservableObject {
  subscriptions: FormattedSubscription[] = [];
  /** one entry, or none */
  paymentMethod: FormattedPaymentMethod[] = [];
  isLoading = false;
  isLoaded = false;
  /** the one that is being cancelled */
  cancelling = '';
  #reading = 0;

  constructor(private readonly services: Services) {
    super();
    services.appState.bind('running', () => {
      // The phone's browser may have changed the card.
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

  /** From the new subscription, once it is paid. The list lies below it, unless the page was loaded anew. */
  comeBack(): void {
    const { navigation, sectionService, viewService } = this.services;
    const { elementId } = subscriptionsView;
    // The provider's page and the service both tell of it: the second finds the list already.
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

  /** Scripts of editions hand over the press. */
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

  /** Another card for all of them. */
  onEditClick(): void {
    const otherOrderData = { setupLaterPayment: true, noShareOrder: true, isSubscriptionPaymentMethodChange: true };
    const order = { otherOrderData, language: texts._language, description: texts.subscriptionsTitle };
    void this.services.paymentService.startPayment('stripe', order);
  }

  /** The service tells of it on every device. */
  handleSubscriptionNotification({ operation, paymentMethod, subscription }: PushPayload): void {
    if (subscription) this.#take(plainCopy(subscription) as CardSubscription, operation === 'created');
    if (paymentMethod) this.paymentMethod = buildPaymentMethod(paymentMethod as CardPaymentMethod);
    if (operation !== 'created') return;
    // It may have been taken on another device: here it would be paid again.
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
