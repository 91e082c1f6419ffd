import type { DoctorRecord, SpecialtyCode, VemoraDoctor } from '../../doctors';
import type { ImageRecord } from '../../documents';
import type { CasePaymentResult, PaidService, PrepaymentDescription } from '../../payments';
import type { WizardContext } from '../../shell/steps/wizard-step';
import type { CaseAnswers } from '../model/case-answers';

/** A doctor, or the service's own doctors together. */
export type Recipient = DoctorRecord | VemoraDoctor;

export const isOwnDoctors = (recipient?: Recipient): recipient is VemoraDoctor =>
  Boolean(recipient && 'isVemoraDoctor' in recipient);

/** Details of a payment, for the screens that explain it. */
export interface PaymentFacts {
  priceFormatted: string;
  isForDeposit?: boolean;
  /** True if a voucher is used instead of money. */
  voucherEnabled?: boolean;
}

/** Data that is shared by the steps of a new conversation. */
export interface NewMessageContext extends WizardContext, Partial<CasePaymentResult> {
  otherRecipient?: Recipient;
  /** True if the recipient was known before the first step. */
  otherRecipientPreselected?: boolean;
  /** True if the first step asks which family member the conversation is about. */
  hasFamilyMembers?: boolean;
  childId?: string;
  startPayDoctorWizard?: boolean;
  /** Value of `startPayDoctorWizard` before the first step. The steps can change that field. */
  isPaymentWanted?: boolean;
  startSubscriptionWizard?: boolean;
  /** True if the patient and the doctor weren't connected before these steps. */
  isNewConnection?: boolean;
  /** `shareId`s of the connections that were created in these steps. */
  madeConnections?: string[];
  /** True if a step must explain how a consultation works, even if the patient already knows the doctor. */
  showHelpStep?: boolean;
  showServicesDialog?: boolean;
  /** Paid service that the patient has chosen on the doctor's page. */
  paymentServiceData?: Partial<PaidService>;
  requiredDoctorPrepayment?: PrepaymentDescription;
  wizardPaymentData?: PaymentFacts;
  /** True if the doctor must approve the subscription. */
  isSubscriptionRequest?: boolean;
  /** Specialties of the service's own doctors. */
  availableSpecialties?: SpecialtyCode[];

  /** Medical specialty that the patient has chosen for a case. */
  specialty?: SpecialtyCode;
  specialtyText?: string;
  /** Key of the specialty's name in `texts`. */
  patientSpecialty?: string;
  /** Language in which the doctors write to the patient. */
  language?: string;
  additionalData?: CaseAnswers;
  /** Photos that are still being uploaded. */
  imagePromises?: Promise<ImageRecord[]>[];
  /** Documents that were uploaded while the message was written. */
  uploads?: ImageRecord[];

  messageText?: string;
  images?: ImageRecord[];
  hasNewMessage?: boolean;
  hasNewMessageImages?: boolean;
  forms?: Record<string, object>;
}
