import type { DoctorRecord } from '../../doctors';
import { texts } from '../../localization';
import type { PatientProfile } from '../../profile';
import { ScreenForm } from '../../shell/forms/screen-form';
import { getUserEmail } from '../../shell/helpers/email';
import { isMailAddress } from '../../shell/helpers/mail-address';
import type { Services } from '../../shell/services';
import type { StepEvents } from '../../shell/steps/wizard-step';
import { plainCopy } from '../../toolkit';
import type { PriceParts } from '../model/payment-message';
import type { OtherOrderData, PaymentDescription, PaymentOrder, PaymentProviderId } from '../model/payment-order';
import type { AllowedProviders } from '../providers/allowed-providers';
import { priceParts } from '../rules/price-parts';
import { isCardTokenized, onCardToken } from './card-token';

export interface PaymentChoice {
  provider?: PaymentProviderId;
  params: PaymentOrder;
}

interface PayEvents extends StepEvents {
  /** Triggered when the patient has pressed "Pay". The listener must set `loading`, so that a second press doesn't pay
   *  again. */
  pay: PaymentChoice;
  /** Triggered when the payment was made or declined elsewhere in the meantime. */
  settled: object;
}

/** Form with the price, what it is for, and the payment methods. It doesn't send the order. */
export class PayConsultationViewModel extends ScreenForm<keyof Services, PayEvents> {
  /** Doctor who is paid. */
  doctor?: DoctorRecord;
  doctorName = '';
  initials = '';
  profilePic = '';
  shareId?: string;
  payment?: PaymentDescription & PriceParts;
  paymentName = '';
  allowedProviders?: AllowedProviders;
  selectedProvider?: PaymentProviderId;
  /** True if the patient can't choose a payment method, for example because a voucher pays. */
  providersHidden = false;
  email = '';
  /** Data that this form adds to the order, such as the chosen response time or subscription plan. */
  otherData: OtherOrderData | null = null;
  #profile?: PatientProfile | null;
  #unfollow?: () => void;

  constructor(services: Services) {
    super(services);
    onCardToken((token) => this.pay({ token }));
  }

  get paymentCustomDesc(): string {
    return this.payment?.customDesc ?? '';
  }

  get cardProvider(): string {
    return this.allowedProviders?.cardProvider ?? '';
  }

  get demoPayEnabled(): boolean {
    return Boolean(this.services.user.customData.isDemoUser);
  }

  get voucherEnabled(): boolean {
    return this.selectedProvider === 'vemoravoucher';
  }

  get subscrCreditPay(): boolean {
    return this.selectedProvider === 'subscription_credit';
  }

  /** Full price and the deposit that was already paid; undefined without a deposit. */
  get deposit(): { priceFormatted: string; depositFormatted: string } | undefined {
    const { availableDeposit, currency, price, requestPrice = price } = this.payment ?? {};
    if (!availableDeposit) return undefined;
    const { priceService } = this.services;
    return {
      priceFormatted: priceService.formatPrice(requestPrice!, currency!),
      depositFormatted: `- ${priceService.formatPrice(availableDeposit.price, availableDeposit.currency)}`,
    };
  }

  initView(doctor: DoctorRecord, payment: PaymentDescription): void {
    const { displayName, initials, location, profilePic, shareId } = doctor;
    Object.assign(this, { doctor, doctorName: displayName, initials, profilePic, shareId });
    this.paymentName = payment.name || texts.doctorConsultation;
    this.setPayment(payment);
    this.allowedProviders = this.services.paymentService.getAllowedProviders(location);
    const { names } = this.allowedProviders;
    if (!names.includes(this.selectedProvider!)) this.selectedProvider = names[0];
    if (this.demoPayEnabled) this.forceProvider('demopay');
    void this.#fillEmail();
    this.track(() => {
      const due = { ...payment, shareId };
      this.#unfollow = this.services.owedPayments.follow(due, this, () => this.trigger('settled', {}));
      return this.#unfollow;
    });
  }

  selectProvider(provider: PaymentProviderId): void {
    this.selectedProvider = provider;
  }

  /** Called by the form's button, and by the script of "1merchant" when it has read a card. */
  pay({ isMada, token }: { isMada?: boolean; token?: string } = {}): void {
    if (this.loading) return;
    // If this provider's script is loaded (`isCardTokenized`), a click on the form's button needs no action here. The
    // script notices the click by itself, asks for the card, and then calls `pay` again with a `token`.
    if (this.selectedProvider === '1merchant' && !token && isCardTokenized()) return;
    if (this.email && !isMailAddress(this.email)) {
      this.refuse('email', texts.enteredEmailInvalid);
      return;
    }
    const params = this.getPaymentParams();
    if (this.selectedProvider === 'hyperpay') params.isMadaPayment = Boolean(isMada);
    if (token) params.paymentToken = token;
    this.#unfollow?.();
    this.trigger('pay', { provider: this.selectedProvider, params });
  }

  getPaymentParams(): PaymentOrder {
    const { currency, id, isPaidService, name, paymentOtherOrderData, price, purpose, availableDeposit } =
      this.payment!;
    const others = { ...(availableDeposit && { depositUsed: true }), ...this.otherData, ...paymentOtherOrderData };
    const order: PaymentOrder = {
      id,
      price,
      currency,
      paymentPurpose: purpose,
      shareId: this.shareId,
      email: this.email,
      otherOrderData: Object.keys(others).length ? others : null,
      name,
      isPaidService,
    };
    if (this.selectedProvider === '1merchant') {
      const { firstName, lastName } = this.#profile ?? {};
      Object.assign(order, { firstName, lastName });
    }
    return plainCopy(order);
  }

  override onNavigateBack(): void {
    super.onNavigateBack();
    this.trigger('view_closed', {});
  }

  protected setPayment(payment: PaymentDescription): void {
    this.payment = { ...payment, ...priceParts(payment) };
  }

  protected forceProvider(provider: PaymentProviderId): void {
    this.selectedProvider = provider;
    this.providersHidden = true;
  }

  async #fillEmail(): Promise<void> {
    this.#profile = await this.services.profileService.profile().catch(() => undefined);
    // Keeps an address that the patient has typed in the meantime.
    this.email ||= this.#profile?.personalEmail || getUserEmail();
  }
}
