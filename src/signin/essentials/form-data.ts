import { texts } from '../../localization';
import { validateEmail } from '../../shell/helpers/email';
import { birthDateProblem, type CalendarDay } from '../../widgets/dates/chosen-day';
import { useEssentialsConfig } from '../page-address';
import type { CoreSharedProfile, ProfileData } from '../user-data';
import type { TermsData } from './essentials-base-view-model';
import type { EssentialsViewModel } from './essentials-view-model';
import type { Problems } from './fields';
import type { Entry } from './lists';

/** Data of the form, in the format of the service. */
export interface EssentialsData extends TermsData, Pick<ProfileData, 'firstName' | 'lastName' | 'sex'> {
  fullName?: { middleName: string };
  birthDate?: CalendarDay | null;
  personalEmail?: string;
  patientPhone?: { code: string; phoneNumber: string } | null;
  coreSharedProfile: CoreSharedProfile;
  patientSource?: string;
  /** additional data for the service, set by scripts of clinics */
  customEssentials: object;
  shouldValidateEssentials: boolean;
  isFromFamilyInvitation?: boolean;
}

/** Returns the data of all fields that were shown, and the e-mail address if it is known. For all other fields, the
 *  service keeps the stored values. */
export function collectFormData(form: EssentialsViewModel): EssentialsData {
  const email = emailOf(form);
  return {
    ...form.getTermsData(),
    ...(form.namesVisible && { firstName: form.firstName.trim(), lastName: form.lastName.trim() }),
    ...(form.withMiddleName() && { fullName: { middleName: form.hasNoMiddleName ? '' : form.middleName.trim() } }),
    ...(form.birthDateVisible && { birthDate: form.birthDate?.dateObj ?? null }),
    ...((form.emailVisible || email) && { personalEmail: email }),
    ...(form.phoneVisible && { patientPhone: phoneOf(form) }),
    ...(form.sexVisible && { sex: form.sex }),
    coreSharedProfile: collectSharedProfile(form),
    ...(form.patientSource && { patientSource: sourceOf(form) }),
    customEssentials: form.customEssentials,
    shouldValidateEssentials: useEssentialsConfig(),
  };
}

function collectSharedProfile(form: EssentialsViewModel): CoreSharedProfile {
  const { address, address2, city, zipCode } = form;
  return {
    ...(form.timezoneVisible && { patientTimezone: form.patientTimezone }),
    ...(form.regionsVisible && { region: chosen(form.region) }),
    ...(form.statesVisible && { state: chosen(form.state) }),
    ...(form.coreAddressFieldsVisible && { address, address2, city, zipCode }),
    ...(form.sexAtBirthVisible && { sexAtBirth: chosen(form.sexAtBirthValue) }),
  };
}

/** Returns the chosen entry of a list. The first entry, "Not set", is returned with an empty name. */
const chosen = (entry: Entry | null) => entry && { id: entry.id, name: entry.id === '' ? '' : entry.name };

const emailOf = ({ personalEmail }: EssentialsViewModel) => personalEmail.trim().toLowerCase();

function phoneOf(form: EssentialsViewModel) {
  const phoneNumber = form.phoneNumberText.trim();
  return phoneNumber ? { code: form.selectedCode(), phoneNumber } : null;
}

const sourceOf = ({ patientSource, patientSourceExtra, showExtraSourceField }: EssentialsViewModel) =>
  showExtraSourceField ? `${patientSource}: ${patientSourceExtra}`.trim() : patientSource!;

/** Returns error messages for entries that are invalid in every configuration, such as a malformed e-mail address. */
export function findWrongEntries(form: EssentialsViewModel): Problems {
  const email = emailOf(form);
  const problems: Problems = {};
  const wrongDay = form.birthDateVisible && birthDateProblem(form.birthDate ?? {});
  if (wrongDay) problems.birthDate = wrongDay;
  if (email && !validateEmail(email)) problems.personalEmail = texts.clientEnterValidEmail;
  if (form.phoneVisible && phoneOf(form)?.code === '') problems.selectedCodeOption = texts.clientMfaEmptyCountryCode;
  return problems;
}
