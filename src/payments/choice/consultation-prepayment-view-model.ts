import { config } from '../../config';
import type { DoctorRecord } from '../../doctors';
import { format, texts } from '../../localization';
import type { ViewEntry } from '../../shell/navigation/view-service';
import type { StepViewModel, WizardContext } from '../../shell/steps/wizard-step';
import { stored } from '../../shell/storage/keys';
import type { PaymentDescription, PaymentProviderId } from '../model/payment-order';
import { keepChoices } from '../rules/keep-choices';
import { PayConsultationViewModel } from './pay-consultation-view-model';

/** How long the patient waits for an answer, in hours. */
const responseTypes = { Standard: 48, Urgent: 16, Unlimited: undefined };
export type ResponseTime = keyof typeof responseTypes;

export interface PrepaymentDescription extends PaymentDescription {
  isForDeposit?: boolean;
  /** pays in place of money */
  provider?: PaymentProviderId | '';
}

/** What a new conversation brings along. */
interface Context extends WizardContext {
  otherRecipient?: unknown;
  requiredDoctorPrepayment?: PrepaymentDescription;
  /** chosen on the doctor's page; empty when nothing was */
  paymentServiceData?: Partial<PaymentDescription>;
}

/** Pays a doctor before the patient writes: also says by when there has to be an answer. */
export class ConsultationPrepaymentViewModel extends PayConsultationViewModel implements StepViewModel<Context> {
  hasResponseTime = false;
  /** A busy doctor doesn't answer quickly. */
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

  /** What happens when no answer comes. */
  get expirationInfo(): string {
    const hours = this.responseType && responseTypes[this.responseType];
    if (!hours) return texts.receiveReplyNotLimit;
    const isMoney = !this.voucherEnabled && !this.subscrCreditPay;
    return format(isMoney ? texts.receiveReplyForHours : texts.receiveReplyOrConsultation, hours);
  }

  /** ePay gives no money back by itself, as an answer that comes too late would need. */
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

  selectResponseTime(type: ResponseTime): void {
    const named = responseTypes[type];
    const responseHours = testedHours() ?? named;
    this.responseType = type;
    this.otherData = responseHours ? { responseHours } : null;
  }

  override pay(press?: { isMada?: boolean; token?: string }): void {
    if (!this.epayDisabled) super.pay(press);
  }
}

/** Whoever tests a deployment doesn't want to wait for days. */
function testedHours(): number | undefined {
  if (config.vemoraEnvironment === 'production') return;
  return stored.testResponse.read() || undefined;
}
