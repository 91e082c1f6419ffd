/*
 * Turns the fields of the current profile into display texts with units, localized names and
 * dates. `displayFormatters` keeps the `home` object rather than its record, and each function
 * reads `home.profile` when called, so a replaced record shows up without making new formatters.
 * Most fields go through `show`, which handles missing values once for all of them.
 */
import { formatDate, nomenclature, scheduledDatesHelper, texts } from '../../localization';
import { unitConverter } from '../../shell/helpers/unit-converter';
import { displayUnitOf } from '../display-units';
import type { PatientProfile } from '../model/patient-profile';
import type { ProfileHomeViewModel } from './profile-home-view-model';

const CENTIMETRES = 1;
const KILOGRAMS = 1;

/** Returns formatting functions for the profile's first screen. Only markup of clinics uses them. */
export function displayFormatters(home: Pick<ProfileHomeViewModel, 'profile' | 'getInitials'>) {
  // A record without the value gives "not set", whereas no record at all gives "not shared".
  const noData = () => (home.profile ? texts.notSet : texts.notShared);
  /** Returns a function that formats a field with `describe`. If the record has no value for the field, the function
   *  returns a text that says so. */
  const show =
    <Name extends keyof PatientProfile>(
      name: Name,
      describe: (value: NonNullable<PatientProfile[Name]>, profile: PatientProfile) => string,
    ) =>
    () => {
      const value = home.profile?.[name];
      // The test is for truthiness, so 0 and an empty string also count as missing. A truthy value
      // proves that the profile exists, which makes the assertion valid.
      return value ? describe(value, home.profile!) : noData();
    };

  return {
    hasInitials: () => home.getInitials !== '',
    getWeightFormated: show('weight', (pounds, record) =>
      displayUnitOf(record, 'weightUnit') === KILOGRAMS
        ? `${unitConverter.lbToKg(pounds)} ${texts.weightKg}`
        : `${pounds} ${texts.weightLb}`,
    ),
    getHeightFormated: show('height', (total, record) => {
      if (displayUnitOf(record, 'heightUnit') === CENTIMETRES)
        return `${unitConverter.inchesToCentimeters(total)} ${texts.centimetres}`;
      const { feet, inches } = unitConverter.inchesToFeetAndInches(total);
      // A part that is 0 is falsy and drops out: 70 inches give 5' 10", 12 give 1' and 11 give
      // 11".
      return [feet && `${feet}'`, inches && `${inches}"`].filter(Boolean).join(' ');
    }),
    getPatientPhoneFormatted() {
      const { code, phoneNumber } = home.profile?.patientPhone ?? {};
      // The number alone decides: a country code without a number still counts as not set.
      return phoneNumber ? `+${code} ${phoneNumber}` : texts.notSet;
    },
    getBirthYearFormated: show('birthYear', String),
    getBirthDateFormatted: show('birthDate', ({ day, month, year }) =>
      formatDate(new Date(year, month - 1, day), scheduledDatesHelper.FORMAT1),
    ),
    // The year is a fallback, hidden as soon as the full date of birth is known.
    isBirthYearVisible: () => Boolean(home.profile?.birthYear && !home.profile.birthDate),
    getGenderFormated: show('sex', (sex) => nomenclature.getText('sex', sex)),
    shouldShowAllergies: () => Boolean(home.profile?.allergies?.length),
  };
}
