/*
 * Keeps the doctors for a help screen and turns the user's choices into events; moving to another
 * screen is left to the code that binds them.
 */
import type { DoctorRecord } from '../../doctors';
import { ViewModel } from '../../toolkit';

interface HelpEvents {
  openOurDoctor: { doctor: DoctorRecord };
  openOurDoctors: object;
  continueSendCase: object;
}

/** Explains what a case is, and which doctors answer it. */
export class SendCaseHelpViewModel extends ViewModel<HelpEvents> {
  ourDoctors: DoctorRecord[] = [];
  /**
   * Tells a loaded but empty list from one that hasn't arrived yet.
   */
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
