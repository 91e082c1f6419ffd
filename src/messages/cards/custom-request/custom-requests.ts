import { config } from '../../../config';
import type { DoctorRecord } from '../../../doctors';
import type { Services } from '../../../shell/services';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { ThreadPart } from '../../model/thread-part';
import type { ThreadRecord } from '../../model/thread-record';

interface CustomCase {
  /** True if nobody has answered the request yet. */
  isWaiting: boolean;
  isPharmacyCase: boolean;
}

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts {
    threadCustomCase?: CustomCase;
    /** True if the patient can send this doctor's prescriptions to a pharmacy. */
    allowSendToPharmacy: boolean;
  }
}

const WAITING = 1;
/** Code of the specialty "pharmacist". */
const PHARMACY = 72;

/** Requests without a particular recipient, such as those to any pharmacy. */
export class CustomRequests implements ThreadPart {
  constructor(
    private readonly thread: PatientThreadViewModel,
    private readonly services: Pick<Services, 'user'>,
  ) {}

  onThread({ originalShare, otherParticipant, requestStatus }: ThreadRecord): void {
    if (originalShare.isCustomRequest)
      this.thread.threadCustomCase = {
        isWaiting: requestStatus === WAITING,
        isPharmacyCase: Number(originalShare.requestData?.specialty) === PHARMACY,
      };
    this.thread.allowSendToPharmacy = this.checkSendToPharmacyEnabled(otherParticipant);
  }

  checkSendToPharmacyEnabled({ location }: Pick<DoctorRecord, 'location'>): boolean {
    const { sendToPharmacyEnabled } = this.services.user.customData as { sendToPharmacyEnabled?: boolean };
    return Boolean(sendToPharmacyEnabled) && config.pharmacyCountries.includes(location);
  }
}
