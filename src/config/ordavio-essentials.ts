/**
 * Describes, for fields of a patient's profile, whether they are required, which limits their
 * values have and which messages belong to a missing or invalid value. The table is plain data and
 * checks nothing itself. It reaches the page as part of `featuresConfig`, which is merged only at
 * its top level, so an edition that sets `ordavioEssentials` replaces the whole table and must
 * repeat the rules it wants to keep.
 */
interface FieldRule {
  required: boolean;
  /**
   * Left out for fields without limits, such as `patientSource`.
   */
  condition?: { minLength?: number; maxLength?: number; minAge?: number };
  /** keys of the error messages in `texts` */
  requiredErrorKey: string;
  validationErrorKey: string;
}

/** Only clinics' scripts read these rules. The profile form of the sign-in page has its rules in
 *  `patientEssentialsConfig`. */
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
