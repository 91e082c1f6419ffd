import { config } from '../../../config';
import type { DoctorRecord } from '../../../doctors';
import type { Services } from '../../../shell/services';
import type { PatientThreadViewModel } from '../../conversation/patient-thread-view-model';
import type { ThreadPart } from '../../model/thread-part';
import type { ThreadRecord } from '../../model/thread-record';

interface CustomCase {
  /** Nobody has answered yet. */
  isWaiting: boolean;
  isPharmacyCase: boolean;
}

declare module '../../conversation/patient-thread-view-model' {
  interface ThreadParts {
    threadCustomCase?: CustomCase;
    /** Prescriptions of this doctor can go to a pharmacy. */
    allowSendToPharmacy: boolean;
  }
}

const WAITING = 1;
/** A specialty like the others, but the one who answers is a pharmacist. */
const PHARMACY = 72;

/** Requests to somebody who isn't known yet, such as a pharmacy. */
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
