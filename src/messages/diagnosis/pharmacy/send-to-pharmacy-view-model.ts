import { PatientDetailsViewModel } from '../details/patient-details-view-model';
import type { EnteredDetails } from '../details/prescription-patient-details-store';

/** Asks whom the pharmacy delivers to. It goes out as it was filled in. */
export class SendToPharmacyViewModel extends PatientDetailsViewModel<{ send: { patientDetails: EnteredDetails } }> {
  send(): void {
    if (!this.loading) this.trigger('send', { patientDetails: this.keepDetails() });
  }
}
