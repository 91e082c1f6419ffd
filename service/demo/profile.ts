import { emptyProfile } from '../accounts';
import type { Entity, Patient, Person } from '../world';
import { newId } from '../world';
import { demoLabResults } from './lab-results';
import { daysAgo, inLanguage, text } from './texts';

const firstName = text('Martha', 'Martha', 'Марта');
export const lastName = text('Jensen', 'Jensen', 'Йенсен');
const homes = {
  en: { address: '14 Maple Road', city: 'London', zipCode: 'N1 9GU', country: 'gb', code: '44', zone: 'Europe/London' },
  de: { address: 'Lindenweg 14', city: 'Kiel', zipCode: '24103', country: 'de', code: '49', zone: 'Europe/Berlin' },
  bg: { address: 'ул. Шипка 14', city: 'Варна', zipCode: '9000', country: 'bg', code: '359', zone: 'Europe/Sofia' },
};

const AGE = 58;
export const yearOfBirth = (age: number) => new Date().getFullYear() - age;

/** Former values, oldest first: a slow trend with small ups and downs, the same for everybody. */
export const readings = (count: number, everyDays: number, valueAt: (step: number) => object) =>
  Array.from({ length: count }, (_, step) => ({
    ...valueAt(step),
    dateChanged: daysAgo((count - step) * everyDays, 7, 30),
  }));

export const wave = (step: number, size: number) => Math.round(Math.sin(step * 1.7) * size * 10) / 10;
export const oldValue = (value: number) => ({ oldValue: Math.round(value * 10) / 10 });

/** Always in US units, whatever the patient sees. Two years back; what the doctor asks for is measured more often. */
const vitals = () => ({
  weight: 152.1,
  oldWeights: readings(52, 14, (step) => oldValue(163 - step * 0.2 + wave(step, 0.6))),
  height: 65.7,
  bodyTemperature: 97.9,
  oldBodyTemperatures: readings(12, 60, (step) => oldValue(step === 8 ? 101.3 : 97.9 + wave(step, 0.4))),
  pulseRate: 68,
  oldPulseRates: readings(104, 7, (step) => ({ oldValue: Math.round(74 - step * 0.05 + wave(step, 4)) })),
  respiratoryRate: 15,
  oldRespiratoryRates: readings(12, 60, (step) => ({ oldValue: 15 + (step % 2) })),
  bloodGlucose: 96,
  oldBloodGlucoses: readings(24, 30, (step) => ({ oldValue: Math.round(107 - step * 0.4 + wave(step, 4)) })),
  bloodPressure: { systolic: 128, diastolic: 81 },
  oldBloodPressures: readings(150, 5, (step) => ({
    oldSystolic: Math.round(150 - step * 0.14 + wave(step, 5)),
    oldDiastolic: Math.round(94 - step * 0.08 + wave(step, 3)),
  })),
});

/** Puts somebody's own record into their collections. */
export function addRecord(person: Person, patient: Patient, fields: object): Entity {
  const home = homes[patient.language as keyof typeof homes] ?? homes.en;
  const metric = 1;
  const created = daysAgo(400);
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
  person.records('profile').push(entity);
  return entity;
}

/** The patient's own profile with two years of vital signs. */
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
    ...vitals(),
    labResults: demoLabResults('martha', language),
  });
}
