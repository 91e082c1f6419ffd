import type { DoctorTitle, SpecialtyCode } from '../../doctors';
import type { BirthDate, Sex } from '../../profile';
import type { MultilingualText } from '../../shell/requests/wire-types';

export const ReferralStatus = { Pending: 1, Rejected: 2, Accepted: 3, Canceled: 4, Awaiting: 5 } as const;
export type ReferralStatus = (typeof ReferralStatus)[keyof typeof ReferralStatus];

/** Data of a message about a referral to another doctor. */
export interface Referral {
  status?: ReferralStatus;
  /** Id that is the same in a request for a referral and in the message that answers it. */
  referralPromptId?: string;
  /** Id that is the same in a request for consent and in the message that answers it. */
  referralConsentId?: string;
  patient?: {
    name?: string;
    sex?: Sex;
    birthDate?: Partial<BirthDate>;
    birthYear?: number;
    /** Id of the patient's conversation with the receiving doctor. */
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
