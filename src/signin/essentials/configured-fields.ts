import { config } from '../../config';
import { texts } from '../../localization';
import { pageValues } from '../page-values';
import type { SignInServices } from '../services';
import type { ProfileData } from '../user-data';
import type { EssentialsViewModel } from './essentials-view-model';
import { type FieldId, isFilled, type RequiredField, ruleOf } from './fields';
import { preselect } from './lists';

/** Value of the feature flag `patientProps`: further fields that a clinic asks for. */
interface PatientProps {
  useCoreAddressFields?: boolean;
  usStatesField?: { enabled?: boolean };
  sexAtBirthField?: { enabled?: boolean };
}

/** Shows the fields that a partner's or a clinic's page asks for. Fills them with the data that the service already has
 *  about the person. */
export function showConfiguredFields(
  form: EssentialsViewModel,
  profile: ProfileData,
  { signUp, visitor }: Pick<SignInServices, 'signUp' | 'visitor'>,
): void {
  if (!profile.personalEmail) {
    form.personalEmail = signUp.current.getEmail();
    form.emailVisible = !form.personalEmail;
  }
  form.phoneVisible = true;
  const code = profile.patientPhone?.code?.replace('+', '');
  form.selectedCodeOption = code ? `+${code}` : String(visitor.getFeatureFlag('defaultPhoneCode') ?? '');
  form.phoneNumberText = profile.patientPhone?.phoneNumber ?? '';
  showSources(form);
  showSharedFields(form, profile, (visitor.getFeatureFlag('patientProps') ?? {}) as PatientProps);
  form.requiredFields = listRequired(form);
}

function showSources(form: EssentialsViewModel): void {
  const sources = config.featuresConfig.patientSources;
  form.sourcesVisible = sources.length > 0;
  if (!form.sourcesVisible) return;
  form.patientSources = [{ name: texts.clientChooseYourSource }, ...sources];
  form.selectedSource = form.patientSources[0];
}

function showSharedFields(
  form: EssentialsViewModel,
  { coreSharedProfile = {}, patientTimezone }: ProfileData,
  { sexAtBirthField, useCoreAddressFields, usStatesField }: PatientProps,
): void {
  // When the form is saved, the value of every visible field is written to the profile. A field without choices could
  // only be empty and would delete the value in the profile, so it stays hidden.
  const offered = (isAsked: unknown, list?: typeof pageValues.states) => (isAsked && list?.length ? list : null);
  form.regions = offered(config.featuresConfig.ordavioSharedFields.regions, pageValues.ordavioRegions);
  form.region = preselect(form.regions, coreSharedProfile.region);
  form.states = offered(usStatesField?.enabled, pageValues.states);
  form.state = preselect(form.states, coreSharedProfile.state);
  form.sexAtBirthOptions = offered(sexAtBirthField?.enabled, pageValues.sexAtBirthOptions);
  form.sexAtBirthValue = preselect(form.sexAtBirthOptions, coreSharedProfile.sexAtBirth);
  form.regionsVisible = form.regions !== null;
  form.statesVisible = form.states !== null;
  form.sexAtBirthVisible = form.sexAtBirthOptions !== null;
  form.patientTimezone = coreSharedProfile.patientTimezone || patientTimezone || form.patientTimezone;

  form.coreAddressFieldsVisible = Boolean(useCoreAddressFields);
  for (const field of ['address', 'address2', 'city', 'zipCode'] as const) form[field] = coreSharedProfile[field] ?? '';
}

/** Returns the required fields that the page checks before it sends the form. The service checks the others. */
function listRequired(form: EssentialsViewModel): RequiredField[] {
  const byRule = (id: FieldId) => form.isFieldRequired(ruleOf(id)!);
  const hasGenders = form.genders.some(({ value }) => value !== '');
  const fields: (RequiredField & { isAsked: boolean })[] = [
    { id: 'firstName', isAsked: byRule('firstName') },
    {
      id: 'middleName',
      isAsked: form.withMiddleName() && byRule('middleName'),
      customValidation: (value) => form.hasNoMiddleName || isFilled(value),
    },
    { id: 'lastName', isAsked: byRule('lastName') },
    { id: 'personalEmail', isAsked: form.emailVisible },
    { id: 'phoneNumberText', isAsked: byRule('phoneNumberText') },
    { id: 'birthDate', isAsked: byRule('birthDate'), customValidation: () => Boolean(form.birthDate?.dateObj) },
    { id: 'sex', isAsked: hasGenders && byRule('sex') },
    {
      id: 'patientSourceExtra',
      isAsked: form.sourcesVisible,
      customValidation: (value) => !form.showExtraSourceField || isFilled(value),
    },
  ];
  return fields.filter(({ isAsked }) => isAsked);
}
