import type { Share, SpecialtyCode } from '../../doctors';
import { nomenclature, texts } from '../../localization';
import { getUserEmail, validateEmail } from '../../shell/helpers/email';
import type { ViewEntry } from '../../shell/navigation/view-service';
import { asOffline, unreadText } from '../../shell/requests/request-error';
import type { Services } from '../../shell/services';
import type { StepEvents, StepViewModel, WizardContext } from '../../shell/steps/wizard-step';
import { FormViewModel, plainCopy } from '../../toolkit';
import type { CasePaymentResult, CasePrice } from '../model/case-payment';
import { type PaymentProviderId, PaymentPurpose } from '../model/payment-order';
import type { PromoCode } from '../price-service';
import type { AllowedProviders } from '../providers/allowed-providers';
import { keepChoices } from '../rules/keep-choices';

interface PayEvents extends StepEvents {
  done: { result: CasePaymentResult; share?: Share };
  /** Triggered when the case that is waiting for its payment was paid elsewhere in the meantime. */
  settled: object;
}

/** Data that the earlier steps of a new case have collected. */
interface CaseContext extends WizardContext {
  specialty?: SpecialtyCode;
  patientSpecialty?: string;
  specialtyText?: string;
  language?: string;
}

type Needs = Pick<
  Services,
  | 'loadingTool'
  | 'owedPayments'
  | 'page'
  | 'paymentService'
  | 'priceService'
  | 'reports'
  | 'requests'
  | 'user'
  | 'viewService'
>;

/** Step in which the patient chooses the response time and the payment method of a case. */
export class AskPaymentViewModel extends FormViewModel<PayEvents> implements StepViewModel<CaseContext> {
  currency = '';
  urgentSelected = false;
  /** Prices from the newest request; undefined while they are loading. */
  casePrices?: CasePrice[];
  codeText = '';
  codeVisible = false;
  promoCode?: PromoCode;
  email = '';
  paymentProvider?: PaymentProviderId;
  selectedLanguage = 'en';
  patientSpecialty = '';
  /** Conversation of a case that was sent already and waits for its payment. */
  share?: Share;
  readonly allowedProviders: AllowedProviders;
  readonly currencies: { value: string; text: string }[];
  #specialty?: SpecialtyCode;
  #view?: ViewEntry;
  #requests = 0;
  #unfollow?: () => void;

  constructor(private readonly services: Needs) {
    super();
    this.currencies = services.priceService.getCaseCurrencies();
    this.allowedProviders = services.paymentService.getAllowedProviders(services.user.patientLocation || 'bg');
    this.paymentProvider = this.allowedProviders.names[0];
  }

  get requestLanguage(): string {
    return (texts.requestLanguage as Record<string, string>)[this.selectedLanguage] ?? '';
  }

  get isFreeCase(): boolean {
    return this.promoCode?.discount === 100;
  }

  get discountText(): string {
    return this.promoCode ? `${this.promoCode.discount}% ${texts.discount}` : '';
  }

  /** Formatted prices of both response times. `before` is the price without the discount. */
  get prices(): { price: string; before?: string }[] {
    const { casePrices = [], promoCode } = this;
    const { priceService } = this.services;
    const [regular, urgent] = casePrices.map(({ originalAmount }) => originalAmount);
    const reduced = promoCode && regular && urgent && priceService.calculatePromoPrices(regular, urgent, promoCode);
    return casePrices.map(({ originalAmount, originalCurrency }, index) => {
      // Prices can be in another currency than the one that the patient has chosen.
      const format = (amount: number | string) => priceService.formatPrice(amount, originalCurrency);
      if (!reduced) return { price: format(originalAmount) };
      return { price: format(index ? reduced.urgent : reduced.regular), before: format(originalAmount) };
    });
  }

  load(view: ViewEntry | undefined, context: CaseContext): void {
    const { language, patientSpecialty, specialty, specialtyText } = context;
    keepChoices(this, context, ['currency', 'email', 'paymentProvider', 'promoCode', 'urgentSelected']);
    this.#specialty = specialty;
    this.#show(view!, patientSpecialty, language, specialtyText);
  }

  /** Shows this step for a case that was sent already, but not paid. */
  loadForShare(view: ViewEntry, share: Share): void {
    const { currency = '', requestData = {}, requestUrgent = false } = share;
    Object.assign(this, { share: plainCopy(share), currency, urgentSelected: requestUrgent });
    const due = { isWaitingCase: true, shareId: share._id };
    this.track(() => {
      this.#unfollow = this.services.owedPayments.follow(due, this, () => this.trigger('settled', {}));
      return this.#unfollow;
    });
    this.#specialty = requestData.specialty;
    const item = nomenclature.specialty.find(({ value }) => `${value}` === `${requestData.specialty}`);
    this.#show(view, item?.key, requestData.language, item?.text);
  }

  selectCurrency(currency: string): void {
    this.currency = currency;
    this.#track('AskPayment_CurrencyChange');
    this.#readPrices();
  }

  selectResponseTime(urgent: boolean): void {
    this.urgentSelected = urgent;
    this.#track('AskPayment_Type', urgent ? 'Urgent' : 'Standard');
  }

  addCode(): void {
    this.#track('AskPayment_AddCode');
    this.codeVisible = true;
  }

  /** Checks the entered promo code. If the text field is empty, it is hidden again. */
  onCodeEntered(by: 'Code_Enter' | 'Code_ClickCheck' | 'Code_Paste' = 'Code_ClickCheck'): void {
    this.#track(by);
    const code = this.codeText.trim();
    if (code) void this.submit(() => this.#validate(code));
    else this.codeVisible = false;
  }

  removeCode(): void {
    this.promoCode = undefined;
    this.#readPrices();
  }

  continueToPay(): void {
    const { currency, email, paymentProvider: provider, urgentSelected: urgent } = this;
    const chosen = this.casePrices?.[urgent ? 1 : 0];
    if (this.loading || !chosen) return;
    this.#track('AskPayment_Continue', provider);
    if (email && !validateEmail(email.trim())) {
      this.refuse('email', texts.enteredEmailInvalid);
      return;
    }
    this.#track('OrderPayment', provider, this.services.page.isNativeShell ? 'app' : 'Web');
    this.#finish({
      urgent,
      transactionId: '',
      email: email.trim(),
      currency,
      caseTransaction: {
        price: chosen.originalAmount,
        currency: chosen.originalCurrency,
        provider,
        paymentPurpose: PaymentPurpose.DoctorConsultation,
      },
      isPaymentOrder: true,
    });
  }

  submitFreeCase(): void {
    if (this.loading || !this.isFreeCase) return;
    this.#track('AskPayment_SubmitFree');
    const { currency, urgentSelected: urgent } = this;
    this.#finish({ urgent, email: '', currency, isFreeCase: true });
  }

  override onNavigateBack(): void {
    super.onNavigateBack();
    this.trigger('view_closed', {});
  }

  protected override fail(error: unknown): void {
    this.refuse('codeText', unreadText(asOffline(error)));
  }

  #show(view: ViewEntry, specialtyKey = '', language = 'en', specialtyText = ''): void {
    const { priceService, viewService } = this.services;
    this.selectedLanguage = language;
    this.patientSpecialty = specialtyText || ((texts as object as Record<string, string>)[specialtyKey] ?? '');
    this.currency ||= priceService.getDefaultCurrency(language);
    this.#track('AskPayment_Load');
    this.#view = view;
    viewService.navigateToView(view, this);
    this.#readPrices();
  }

  /** Loads the prices. If that fails, an error message appears and this step closes. */
  #readPrices(): void {
    this.casePrices = undefined;
    this.services.viewService.showLoading(this.#view!, this.#read());
  }

  /** Loads the prices in the chosen currency. The patient may choose another currency in the meantime, so only the
   *  newest request counts, even if it fails. */
  async #read(): Promise<void> {
    this.#requests++;
    const request = this.#requests;
    const { currency, selectedLanguage: commLanguage } = this;
    const body = { specialty: this.#specialty, currency, commLanguage, email: getUserEmail() };
    try {
      const prices = await this.services.requests.postJSON<CasePrice[]>('getCasePrices', body);
      if (request === this.#requests) this.casePrices = prices;
    } catch (error) {
      if (request === this.#requests) throw error;
    }
  }

  async #validate(text: string): Promise<void> {
    this.#track('Code_Validate', text);
    const promo = await this.services.priceService.validatePromoCode(text);
    if (!promo.code) {
      this.refuse('codeText', texts.codeNotFound);
      return;
    }
    Object.assign(this, { promoCode: promo, codeVisible: false, codeText: '' });
  }

  /** Ends the step. The result has empty values for all that wasn't chosen, so that they replace the values of an
   *  earlier attempt. */
  #finish(chosen: CasePaymentResult): void {
    const code = this.promoCode?.code;
    const nothing = { caseTransaction: undefined, isFreeCase: false, isPaymentOrder: false };
    const result = { ...nothing, ...chosen, promoCode: code };
    if (code) {
      // Tells the service that the code is used. The payment doesn't depend on this request, so it may fail.
      this.services.requests.getJSON(`deletePromoCode?code=${encodeURIComponent(code)}`).catch(() => {});
    }
    this.#unfollow?.();
    this.trigger('done', { result, share: this.share });
  }

  #track(action: string, ...details: (string | undefined)[]): void {
    const { reports } = this.services;
    const label = [reports.getTrackDetails(), this.share && 'WaitingCase', ...details].filter(Boolean).join(' ');
    reports.trackEvent('createCase', action, label);
  }
}
