import type { DoctorRecord, Share } from '../../doctors';

const REJECTED = 3;

/** Returns whether the patient's connection with the doctor allows new messages. */
export function allowsNewMessage(share: Share, doctor: Pick<DoctorRecord, 'isAccepted' | 'isRejected'>): boolean {
  if (share.isSpecialistDeleted) return false;
  if (share.isVemoraRequest)
    return share.requestStatus !== REJECTED && !share.paymentRequired && !share.waitPaymentCase;
  if (share.isCustomRequest) return !doctor.isRejected;
  return !share._id || doctor.isAccepted;
}
