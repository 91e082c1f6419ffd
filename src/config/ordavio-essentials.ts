interface FieldRule {
  required: boolean;
  condition?: { minLength?: number; maxLength?: number; minAge?: number };
  /** text keys */
  requiredErrorKey: string;
  validationErrorKey: string;
}

/** What the partner booking platform asks of a patient, by path of the profile field. Read by scripts only: the form's
 *  rules come from the service. */
export const ordavioEssentials: Record<string, FieldRule> = {
  firstName: {
    required: true,
    condition: { minLength: 2, maxLength: 50 },
    requiredErrorKey: 'clientFillFirstName',
    validationErrorKey: 'fillOrdavioValidFirstName',
  },
  lastName: {
    required: true,
    condition: { minLength: 2, maxLength: 50 },
    requiredErrorKey: 'clientFillLastName',
    validationErrorKey: 'fillOrdavioValidLastName',
  },
  'patientPhone.phoneNumber': {
    required: true,
    condition: { minLength: 6, maxLength: 15 },
    requiredErrorKey: 'clientFillPhone',
    validationErrorKey: 'fillOrdavioValidPhoneNumber',
  },
  birthDate: {
    required: false,
    condition: { minAge: 18 },
    requiredErrorKey: 'clientFillCompleteBirthday',
    validationErrorKey: 'fillOrdavioValidBirthDate',
  },
  'coreSharedProfile.region.name': {
    required: false,
    requiredErrorKey: 'clientFillRegion',
    validationErrorKey: '',
  },
  patientSource: { required: false, requiredErrorKey: 'clientFillSpecifiedSource', validationErrorKey: '' },
};
