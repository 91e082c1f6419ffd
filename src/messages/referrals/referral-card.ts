/*
 * Turns a referral message into the fields that its card displays. The message type decides whose
 * details appear: a consent request shows the receiving doctor, and a plain request shows the
 * patient. The status then sets the flags and decides whether the other person can be viewed.
 * Messages of other types give undefined, which callers use to tell referrals apart.
 */
import { doctorHelper, getNames, nomenclature } from '../../localization';
import { ageOf, type BirthDate } from '../../profile';
import { type Referral, ReferralStatus } from '../model/referral';
import type { ThreadMessage } from '../model/thread-message';

export const REQUEST = 'referralRequestMessage';
export const CONSENT = 'referralConsentRequestMessage';

/** Fields of a referral's card. What the patient enters is stored here, not in the message. */
export interface ReferralCard {
  person: { name: string; initials: string; profilePic: string; detailsText: string };
  formattedNote?: string;
  isPending: boolean;
  isRejected: boolean;
  isAccepted: boolean;
  isCanceled: boolean;
  isAwaiting: boolean;
  shouldShowDeclineReason: boolean;
  viewPersonButtonVisible: boolean;
  /** True while the patient is declining the referral. The card then shows a field for the reason. */
  rejectActionsVisible: boolean;
  declineReason: string;
  /** True while the patient's decision about the referral is being sent. */
  isSending: boolean;
}

/**
 * Returns the message's own data object, not a copy, so writing to the result changes the message.
 * A message without data gives a new empty object that isn't attached to it.
 */
export const referralOf = ({ customMessageData }: ThreadMessage): Referral => (customMessageData ?? {}) as Referral;

/** Returns the fields for a referral's card, or undefined if the message isn't a referral. */
export function referralCardOf(message: ThreadMessage): ReferralCard | undefined {
  const isConsent = message.systemMessageType === CONSENT;
  if (!isConsent && message.systemMessageType !== REQUEST) return;
  const referral = referralOf(message);
  const { declineReason = '', note, shouldHideNote, status } = referral;
  return {
    person: isConsent ? doctorOf(referral) : patientOf(referral),
    formattedNote: shouldHideNote ? undefined : note,
    isPending: status === ReferralStatus.Pending,
    isRejected: status === ReferralStatus.Rejected,
    isAccepted: status === ReferralStatus.Accepted,
    isCanceled: status === ReferralStatus.Canceled,
    isAwaiting: status === ReferralStatus.Awaiting,
    shouldShowDeclineReason: status === ReferralStatus.Rejected && Boolean(declineReason),
    viewPersonButtonVisible: canView(referral, Boolean(message.isOutgoing), isConsent),
    rejectActionsVisible: false,
    declineReason,
    isSending: false,
  };
}

/**
 * An accepted referral can be viewed from both sides. Otherwise only the sender may view: a
 * cancelled one needs a chat between the doctors, an awaiting one always qualifies, and a rejected
 * one qualifies unless it is a consent request. A pending one never does.
 */
function canView({ doctorToDoctorChatShareId, status }: Referral, isOutgoing: boolean, isConsent: boolean): boolean {
  if (status === ReferralStatus.Accepted) return true;
  if (!isOutgoing) return false;
  if (status === ReferralStatus.Canceled) return Boolean(doctorToDoctorChatShareId);
  return status === ReferralStatus.Awaiting || (status === ReferralStatus.Rejected && !isConsent);
}

function doctorOf({ receivingDoctor = {} }: Referral): ReferralCard['person'] {
  const { name, initials, specialty } = doctorHelper.getDoctorDetails(receivingDoctor);
  const { profileImageId, userId } = receivingDoctor;
  return { name, initials, profilePic: profileImageId ? `${userId}-${profileImageId}` : '', detailsText: specialty };
}

function patientOf({ patient = {} }: Referral): ReferralCard['person'] {
  const { birthDate, birthYear, sex } = patient;
  const { name, initials } = getNames(patient.name);
  const isWhole = birthDate?.day && birthDate.month && birthDate.year;
  // A birth date that lacks its day, month or year gives no age, even if birthYear is known. For
  // example, month 12 of 1990 with birthYear 1990 leaves only the sex in the text. Without any
  // birthDate, the age comes from birthYear.
  const age = birthDate && !isWhole ? undefined : ageOf({ birthDate: birthDate as BirthDate, birthYear });
  // Missing parts are dropped before joining, so the separator appears only between two present
  // parts.
  const detailsText = [nomenclature.getText('sex', sex), age].filter(Boolean).join(' · ');
  return { name, initials, profilePic: '', detailsText };
}
