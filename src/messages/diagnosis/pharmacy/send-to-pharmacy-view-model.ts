import type { PatientDetails } from '../../model/conclusion';
import { PatientDetailsViewModel } from '../details/patient-details-view-model';

/** Asks whom the pharmacy delivers to. It goes out as it was filled in. */
export class SendToPharmacyViewModel extends PatientDetailsViewModel<{ send: { patientDetails: PatientDetails } }> {
  send(): void {
    if (!this.loading) this.trigger('send', { patientDetails: this.keepDetails() });
  }
}
