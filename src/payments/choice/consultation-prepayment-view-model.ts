import { config } from '../../config';
import type { DoctorRecord } from '../../doctors';
import { format, texts } from '../../localization';
import type { ViewEntry } from '../../shell/navigation/view-service';
import type { StepViewModel, WizardContext } from '../../shell/steps/wizard-step';
import { stored } from '../../shell/storage/keys';
import type { PaymentDescription, PaymentProviderId } from '../model/payment-order';
import { keepChoices } from '../rules/keep-choices';
import { PayConsultationViewModel } from './pay-consultation-view-model';

/** Hours within which the doctor has to answer. Undefined means that there is no limit. */
const responseTypes = { Standard: 48, Urgent: 16, Unlimited: undefined };
export type ResponseTime = keyof typeof responseTypes;

export interface PrepaymentDescription extends PaymentDescription {
  isForDeposit?: boolean;
  /** Set if a voucher or a subscription pays for the consultation. The patient then can't choose another payment
   *  method. Otherwise empty. */
  provider?: PaymentProviderId | '';
}

/** The data that this step uses while the patient begins a new conversation. */
interface Context extends WizardContext {
  otherRecipient?: unknown;
  requiredDoctorPrepayment?: PrepaymentDescription;
  /** Paid service that was chosen on the doctor's page; empty without a choice. */
  paymentServiceData?: Partial<PaymentDescription>;
}

/** Step in which the patient pays before writing to a doctor. For a consultation, the patient also chooses a response
 *  time. */
export class ConsultationPrepaymentViewModel extends PayConsultationViewModel implements StepViewModel<Context> {
  hasResponseTime = false;
  /** True if the doctor is busy and so offers no urgent answers. */
  urgentDisabled = false;
  responseType?: ResponseTime;

  load(view: ViewEntry | undefined, context: Context): void {
    keepChoices(this, context, ['email', 'responseType', 'selectedProvider']);
    const { paymentServiceData: service, requiredDoctorPrepayment } = context;
    const payment = service?.price ? (service as PaymentDescription) : requiredDoctorPrepayment;
    if (payment) this.loadDoctorAndPrepayment(context.otherRecipient as DoctorRecord, payment);
    this.services.viewService.navigateToView(view!, this);
  }

  loadDoctorAndPrepayment(doctor: DoctorRecord, payment: PrepaymentDescription): void {
    this.initView(doctor, payment);
    if (!payment.name && payment.isForDeposit) this.paymentName = texts.consultationDeposit;
    this.hasResponseTime = !payment.isForDeposit && !payment.isPaidService;
    if (this.hasResponseTime) {
      this.urgentDisabled = Boolean(doctor.doctorPatientSetting?.isBusyDoctor);
      this.selectResponseTime(this.responseType ?? (config.featuresConfig.defaultResponseTime as ResponseTime));
    }
    if (payment.provider) this.forceProvider(payment.provider);
  }

  /** Text that says what happens if the doctor doesn't answer in time. */
  get expirationInfo(): string {
    const hours = this.responseType && responseTypes[this.responseType];
    if (!hours) return texts.receiveReplyNotLimit;
    const isMoney = !this.voucherEnabled && !this.subscrCreditPay;
    return format(isMoney ? texts.receiveReplyForHours : texts.receiveReplyOrConsultation, hours);
  }

  /** True if ePay is chosen but can't be used. ePay can't refund money automatically when a doctor answers too late,
   *  so it requires the response time "Unlimited". */
  get epayDisabled(): boolean {
    return this.selectedProvider === 'epay' && this.responseType !== 'Unlimited';
  }

  get responseChoices(): { id: ResponseTime; text: string }[] {
    const types = (Object.keys(responseTypes) as ResponseTime[]).filter(
      (type) => type !== 'Urgent' || !this.urgentDisabled,
    );
    return types.map((id) => {
      const hours = responseTypes[id];
      return { id, text: hours ? `${hours} ${texts.hours}` : texts.expectedTimeUnlimited };
    });
  }

  /** Selects a response time. If this doctor doesn't offer it, the first one that the doctor offers is selected. */
  selectResponseTime(type: ResponseTime): void {
    const { responseChoices } = this;
    this.responseType = (responseChoices.find(({ id }) => id === type) ?? responseChoices[0]!).id;
    const responseHours = testedHours() ?? responseTypes[this.responseType];
    this.otherData = responseHours ? { responseHours } : null;
  }

  override pay(press?: { isMada?: boolean; token?: string }): void {
    if (!this.epayDisabled) super.pay(press);
  }
}

/** Returns the number of hours within which the doctor must answer, if a tester has stored such a number in the
 *  browser. Returns undefined if there is none, and always in production. */
function testedHours(): number | undefined {
  if (config.vemoraEnvironment === 'production') return;
  return stored.testResponse.read() || undefined;
}
