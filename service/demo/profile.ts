/*
 * Builds profile records for the demo and stores each one with the person it belongs to. The
 * patient's own profile is put together first and then handed to the general function, which adds
 * defaults and lets the given fields replace them. Address, time zone and names follow the
 * patient's language, while birth years are counted back from the current year.
 */
import { emptyProfile } from '../accounts';
import type { Entity, Patient, Person } from '../world';
import { newId } from '../world';
import { demoLabResults } from './lab-results';
import { daysAgo, inLanguage, text } from './texts';
import { marthasVitals } from './vitals';

const firstName = text('Martha', 'Martha', 'Марта');
export const lastName = text('Jensen', 'Jensen', 'Йенсен');
const homes = {
  en: { address: '14 Maple Road', city: 'London', zipCode: 'N1 9GU', country: 'gb', code: '44', zone: 'Europe/London' },
  de: { address: 'Lindenweg 14', city: 'Kiel', zipCode: '24103', country: 'de', code: '49', zone: 'Europe/Berlin' },
  bg: { address: 'ул. Шипка 14', city: 'Варна', zipCode: '9000', country: 'bg', code: '359', zone: 'Europe/Sofia' },
};

const AGE = 58;
/**
 * Only the year is computed, so the exact age depends on the birthday. In 2025 an age of 58 gives
 * 1967, and someone born on 14 March is still 57 until that day.
 */
export const yearOfBirth = (age: number) => new Date().getFullYear() - age;

/** Adds the profile of `person` to their records. Language and address are those of `patient`. */
export function addRecord(person: Person, patient: Patient, fields: object): Entity {
  const home = homes[patient.language as keyof typeof homes] ?? homes.en;
  const metric = 1;
  const created = daysAgo(400);
  // The caller's fields are spread last and win over every default here, even `_id`. The `!` only
  // quiets the type checker, so `person.dates.profile` has to be set beforehand.
  const entity = {
    _id: newId(),
    userId: person.id,
    dateCreated: created,
    dateUpdated: person.dates.profile!,
    language: patient.language,
    lastName: inLanguage(lastName, patient.language),
    sex: 2,
    eyeColor: '',
    hairColor: '',
    locationCountry: home.country,
    coreSharedProfile: {
      region: null,
      state: null,
      sexAtBirth: null,
      patientTimezone: home.zone,
      insurances: [],
      address: home.address,
      address2: '',
      city: home.city,
      zipCode: home.zipCode,
    },
    weightUnit: metric,
    heightUnit: metric,
    temperatureUnit: metric,
    bloodGlucoseUnit: metric,
    ordavio: [],
    asked: true,
    askedForRating: true,
    ...fields,
  };
  // The stored and the returned entity are one object, so a later change to the result also
  // changes the record.
  person.records('profile').push(entity);
  return entity;
}

/** Adds the patient's own profile with two years of vital signs. */
export function addProfile(patient: Patient): Entity {
  const { language, email } = patient;
  const home = homes[language as keyof typeof homes] ?? homes.en;
  return addRecord(patient, patient, {
    ...emptyProfile(patient),
    firstName: inLanguage(firstName, language),
    birthYear: yearOfBirth(AGE),
    birthDate: { day: 14, month: 3, year: yearOfBirth(AGE) },
    allergies: [inLanguage(text('Penicillin', 'Penicillin', 'Пеницилин'), language)],
    personalEmail: email,
    patientPhone: { code: home.code, phoneNumber: '2012345678' },
    bloodType: 'A',
    rhesusFactor: 0,
    ...marthasVitals(),
    labResults: demoLabResults('martha', language),
  });
}
