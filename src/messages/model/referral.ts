import type { DoctorTitle, SpecialtyCode } from '../../doctors';
import type { BirthDate, Sex } from '../../profile';
import type { MultilingualText } from '../../shell/requests/wire-types';

export const ReferralStatus = { Pending: 1, Rejected: 2, Accepted: 3, Canceled: 4, Awaiting: 5 } as const;
export type ReferralStatus = (typeof ReferralStatus)[keyof typeof ReferralStatus];

/** What a message carries that asks for a referral, or for the patient's consent to one. */
export interface Referral {
  status?: ReferralStatus;
  /** links a request and its answer */
  referralPromptId?: string;
  /** links a question for consent and its answer */
  referralConsentId?: string;
  patient?: {
    name?: string;
    sex?: Sex;
    birthDate?: Partial<BirthDate>;
    birthYear?: number;
    /** their conversation with the doctor who receives them */
    shareId?: string;
  };
  sendingDoctor?: { userId: string };
  receivingDoctor?: {
    userId?: string;
    profileImageId?: string;
    title?: DoctorTitle;
    name?: MultilingualText;
    specialty?: SpecialtyCode[];
    customSpecialty?: MultilingualText;
  };
  note?: string;
  shouldHideNote?: boolean;
  declineReason?: string;
  doctorToDoctorChatShareId?: string;
  originalPatientShareId?: string;
}
