import type { DoctorRecord, SpecialtyCode, VemoraDoctor } from '../../doctors';
import type { ImageRecord } from '../../documents';
import type { CasePaymentResult, PaidService, PrepaymentDescription } from '../../payments';
import type { WizardContext } from '../../shell/steps/wizard-step';
import type { CaseAnswers } from '../model/case-answers';

/** A doctor, or the service's own doctors together. */
export type Recipient = DoctorRecord | VemoraDoctor;

export const isOwnDoctors = (recipient?: Recipient): recipient is VemoraDoctor =>
  Boolean(recipient && 'isVemoraDoctor' in recipient);

/** What the pages before a payment say about it. */
export interface PaymentFacts {
  priceFormatted: string;
  isForDeposit?: boolean;
  /** pays in place of money */
  voucherEnabled?: boolean;
}

/** What is known of a conversation that is about to begin. */
export interface NewMessageContext extends WizardContext, Partial<CasePaymentResult> {
  otherRecipient?: Recipient;
  /** The caller has named the recipient. */
  otherRecipientPreselected?: boolean;
  /** Asks for whom of them it is. */
  hasFamilyMembers?: boolean;
  childId?: string;
  startPayDoctorWizard?: boolean;
  /** The caller has begun with the payment. */
  isPaymentWanted?: boolean;
  startSubscriptionWizard?: boolean;
  /** The two have never had anything to do with each other here. */
  isNewConnection?: boolean;
  /** `shareId`s of those that began on this way */
  madeConnections?: string[];
  /** Says how a consultation works, also to whoever knows the doctor. */
  showHelpStep?: boolean;
  showServicesDialog?: boolean;
  /** chosen on the doctor's page */
  paymentServiceData?: Partial<PaidService>;
  requiredDoctorPrepayment?: PrepaymentDescription;
  wizardPaymentData?: PaymentFacts;
  /** The doctor decides about the subscription. */
  isSubscriptionRequest?: boolean;
  /** of the service's own doctors */
  availableSpecialties?: SpecialtyCode[];

  /** of a case: its field, also by the name that patients know, and the language of the answer */
  specialty?: SpecialtyCode;
  specialtyText?: string;
  patientSpecialty?: string;
  language?: string;
  additionalData?: CaseAnswers;
  /** photos that are still being stored */
  imagePromises?: Promise<ImageRecord[]>[];
  /** documents that were uploaded while the message was written */
  uploads?: ImageRecord[];

  messageText?: string;
  images?: ImageRecord[];
  hasNewMessage?: boolean;
  hasNewMessageImages?: boolean;
  /** what was sent on this way: see `formOf` */
  forms?: Record<string, object>;
}
