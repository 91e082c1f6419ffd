import type { DoctorRecord, Share } from '../../doctors';

const REJECTED = 3;

/** Whether the patient may write, as far as the connection itself says. */
export function allowsNewMessage(share: Share, doctor: Pick<DoctorRecord, 'isAccepted' | 'isRejected'>): boolean {
  if (share.isSpecialistDeleted) return false;
  if (share.isVemoraRequest)
    return share.requestStatus !== REJECTED && !share.paymentRequired && !share.waitPaymentCase;
  if (share.isCustomRequest) return !doctor.isRejected;
  return !share._id || doctor.isAccepted;
}
