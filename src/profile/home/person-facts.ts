import { calendar, format, formatDate, nomenclature, scheduledDatesHelper, texts } from '../../localization';
import type { PatientProfile } from '../model/patient-profile';
import type { BirthDate } from '../model/person';

const dateOf = ({ year, month, day }: BirthDate) => new Date(year, month - 1, day);

/** Keeps a text on one line by means of non-breaking spaces. */
export const unbroken = (text: string): string => text.replaceAll(' ', '\u00a0');

/** Returns the age in years. If only the year of birth is known, the result may be one year too high. */
export function ageOf({ birthDate, birthYear }: PatientProfile, now = calendar.now()): number | undefined {
  if (!birthDate) return birthYear ? now.getFullYear() - birthYear : undefined;
  const hadBirthday = now >= new Date(now.getFullYear(), birthDate.month - 1, birthDate.day);
  return now.getFullYear() - birthDate.year - (hadBirthday ? 0 : 1);
}

export const bloodTypeOf = ({ bloodType, rhesusFactor }: PatientProfile): string =>
  bloodType ? bloodType + ({ 0: '+', 1: '−' }[String(rhesusFactor)] ?? '') : '';

export interface PersonFact {
  label: string;
  text: string;
  /** true for facts that a doctor must know first */
  isUrgent?: boolean;
}

/** Returns the known facts about a person. */
export function factsOf(profile: PatientProfile): PersonFact[] {
  const { allergies, birthDate, sex } = profile;
  const age = ageOf(profile);
  const born = birthDate ? formatDate(dateOf(birthDate), scheduledDatesHelper.FORMAT1) : '';
  const years = age === undefined ? '' : `${age} ${age === 1 ? texts.ageSingular : texts.agePlural}`;
  const facts: PersonFact[] = [
    { label: texts.age, text: years && born ? format('{0} ({1})', unbroken(years), unbroken(born)) : years },
    { label: texts.gender, text: sex ? nomenclature.getText('sex', sex) : '' },
    { label: texts.bloodType, text: bloodTypeOf(profile) },
    {
      label: texts.allergies,
      text: allergies?.join(', ') || (allergies === null ? texts.noAllergies : ''),
      isUrgent: Boolean(allergies?.length),
    },
  ];
  return facts.filter(({ text }) => text);
}
