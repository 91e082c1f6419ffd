import { config } from '../../../config';
import { texts } from '../../../localization';
import { getUserEmail, validateEmail } from '../../../shell/helpers/email';
import type { Services } from '../../../shell/services';
import type { Prescription } from '../../model/conclusion';
import { PatientDetailsViewModel } from '../details/patient-details-view-model';
import { completeDetails, type EnteredDetails } from '../details/prescription-patient-details-store';

export interface PrescriptionMail {
  emailAddress: string;
  language: string;
  patientDetails: EnteredDetails;
}

/** Form for sending a prescription by email. It asks for the address, the language and the patient's details. */
export class GetPrescriptionViewModel extends PatientDetailsViewModel<{ send: PrescriptionMail }> {
  emailAddress = getUserEmail();
  language = texts._language;
  readonly prescriptionLanguages = config.supportedLanguages.map(({ id, text }) => ({ value: id, text }));
  readonly languagesVisible = this.prescriptionLanguages.length > 1;
  /** True if the form has a field for an email address at which the patient can be reached. */
  readonly contactEmailVisible = config.featuresConfig.externalPrescriptionMailMode;

  constructor(services: Services, { patientDetails }: Prescription) {
    super(services);
    // If no id number is stored for the patient, the form starts with the details in the prescription.
    if (!this.patientDetails.idNumber && patientDetails) this.patientDetails = completeDetails(patientDetails);
    if (this.contactEmailVisible) this.patientDetails.contactEmail ||= this.emailAddress;
  }

  send(): void {
    const emailAddress = this.emailAddress.trim();
    const { contactEmail, idNumber } = this.patientDetails;
    if (this.loading) return;
    if (this.contactEmailVisible && contactEmail.trim() && !validateEmail(contactEmail.trim()))
      this.refuse('patientDetails.contactEmail', texts.enteredEmailInvalid);
    else if (!idNumber.trim()) this.refuse('patientDetails.idNumber', texts.enterIdNumber);
    else if (!validateEmail(emailAddress))
      this.refuse('emailAddress', emailAddress ? texts.enteredEmailInvalid : texts.emptyEmail);
    else this.trigger('send', { emailAddress, language: this.language, patientDetails: this.keepDetails() });
  }
}
