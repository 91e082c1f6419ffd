import { PatientDetailsViewModel } from '../details/patient-details-view-model';
import type { EnteredDetails } from '../details/prescription-patient-details-store';

/** Form with the patient's details for the pharmacy. The details are sent without being checked. */
export class SendToPharmacyViewModel extends PatientDetailsViewModel<{ send: { patientDetails: EnteredDetails } }> {
  send(): void {
    if (!this.loading) this.trigger('send', { patientDetails: this.keepDetails() });
  }
}
