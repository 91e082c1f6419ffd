import type { DoctorRecord } from '../../doctors';
import { ViewModel } from '../../toolkit';

interface HelpEvents {
  openOurDoctor: { doctor: DoctorRecord };
  openOurDoctors: object;
  continueSendCase: object;
}

/** What a case is, and who answers it. */
export class SendCaseHelpViewModel extends ViewModel<HelpEvents> {
  ourDoctors: DoctorRecord[] = [];
  loaded = false;

  loadOurDoctors(doctors: DoctorRecord[]): void {
    this.ourDoctors = doctors;
    this.loaded = true;
  }

  openDoctor(doctor: DoctorRecord): void {
    this.trigger('openOurDoctor', { doctor });
  }

  onOurDoctors(): void {
    this.trigger('openOurDoctors', {});
  }

  onContinue(): void {
    this.trigger('continueSendCase', {});
  }
}
