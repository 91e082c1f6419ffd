/*
 * Reads the stored patient details once, when the form is created, and exposes them as
 * `patientDetails` for editing. They are written back through `keepDetails`, which is called here
 * on navigating back.
 */
import { type FormServices, ScreenForm } from '../../../shell/forms/screen-form';
import { plainCopy } from '../../../toolkit';
import { type EnteredDetails, PrescriptionPatientDetailsStore } from './prescription-patient-details-store';

/** Form with data that identifies the patient. The data is stored, and filled in when the form opens again. */
export abstract class PatientDetailsViewModel<Events extends object> extends ScreenForm<
  'activeProfileService' | 'storageService',
  Events
> {
  patientDetails: EnteredDetails;
  readonly #store: PrescriptionPatientDetailsStore;
  readonly #first: string;

  constructor(services: FormServices<'activeProfileService' | 'storageService'>) {
    super(services);
    this.#store = new PrescriptionPatientDetailsStore(services);
    this.patientDetails = this.#store.GetPatientDetails();
    // Kept as text because fields of `patientDetails` can be edited in place, and a second
    // reference to the same object would look unchanged. Leaving an untouched form therefore
    // writes nothing.
    this.#first = JSON.stringify(this.patientDetails);
  }

  override onNavigateBack(): void {
    super.onNavigateBack();
    if (JSON.stringify(this.patientDetails) !== this.#first) this.keepDetails();
  }

  protected keepDetails(): EnteredDetails {
    const details = plainCopy(this.patientDetails);
    this.#store.Store(details);
    return details;
  }
}
