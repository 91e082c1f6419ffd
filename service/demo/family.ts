import type { BirthDate } from '../../src/profile';
import { listFamily } from '../family/members';
import { newId, type Patient, Person } from '../world';
import { daughter, grandmother } from './illnesses/family';
import { giveIllnesses } from './illnesses/write';
import { demoLabResults } from './lab-results';
import { addRecord, lastName, oldValue, readings, wave, yearOfBirth } from './profile';
import { inLanguage, text } from './texts';

const CHILD = 1;
const PARENT = 11;
const SPOUSE = 6;

const childName = text('Sofie', 'Sofie', 'Софи');
const motherName = text('Ingrid', 'Ingrid', 'Ингрид');
const husbandName = text('Erik', 'Erik', 'Ерик');

/** 16, and grows. */
const childVitals = () => ({
  weight: 119,
  oldWeights: readings(24, 30, (step) => oldValue(101 + step * 0.75 + wave(step, 0.5))),
  height: 64.2,
  bodyTemperature: 98.2,
  oldBodyTemperatures: readings(10, 70, (step) => oldValue(step % 4 === 2 ? 101.8 : 98.1 + wave(step, 0.3))),
  pulseRate: 74,
  oldPulseRates: readings(12, 60, (step) => ({ oldValue: Math.round(76 + wave(step, 4)) })),
  bloodPressure: { systolic: 112, diastolic: 70 },
  oldBloodPressures: readings(4, 180, (step) => ({ oldSystolic: 108 + step, oldDiastolic: 68 + (step % 2) })),
});

/** 84, with high blood pressure and diabetes. */
const motherVitals = () => ({
  weight: 137.8,
  oldWeights: readings(24, 30, (step) => oldValue(145 - step * 0.3 + wave(step, 0.8))),
  height: 62.6,
  bodyTemperature: 97.5,
  oldBodyTemperatures: readings(6, 120, (step) => oldValue(97.5 + wave(step, 0.3))),
  pulseRate: 72,
  oldPulseRates: readings(52, 14, (step) => ({ oldValue: Math.round(76 + wave(step, 5)) })),
  bloodGlucose: 138,
  oldBloodGlucoses: readings(104, 7, (step) => ({ oldValue: Math.round(162 - step * 0.22 + wave(step, 11)) })),
  bloodPressure: { systolic: 142, diastolic: 78 },
  oldBloodPressures: readings(104, 7, (step) => ({
    oldSystolic: Math.round(158 - step * 0.15 + wave(step, 7)),
    oldDiastolic: Math.round(84 - step * 0.05 + wave(step, 4)),
  })),
});

/** The patient's daughter and mother inside the account, and a husband with his own. Answers the daughter. */
export function addFamily(patient: Patient): Person {
  const { language } = patient;
  const [own] = patient.records('profile');
  const member = (id: string, fields: { birthDate: BirthDate } & Record<string, unknown>) => ({
    _id: id,
    parentId: patient.id,
    parentFullName: `${own!.firstName} ${own!.lastName}`,
    birthYear: fields.birthDate.year,
    ...fields,
  });
  const [child, mother] = [new Person(), new Person()];
  addRecord(
    child,
    patient,
    member(child.id, {
      firstName: inLanguage(childName, language),
      relationship: CHILD,
      birthDate: { day: 2, month: 9, year: yearOfBirth(16) },
      allergies: null,
      personalEmail: patient.email,
      patientPhone: own!.patientPhone,
      ...childVitals(),
      labResults: demoLabResults('daughter', language),
    }),
  );
  addRecord(
    mother,
    patient,
    member(mother.id, {
      firstName: inLanguage(motherName, language),
      relationship: PARENT,
      birthDate: { day: 21, month: 5, year: yearOfBirth(84) },
      allergies: [inLanguage(text('Aspirin', 'Aspirin', 'Аспирин'), language)],
      bloodType: 'O',
      rhesusFactor: 0,
      personalEmail: '',
      patientPhone: { ...(own!.patientPhone as object), phoneNumber: '2012349876' },
      ...motherVitals(),
      labResults: demoLabResults('grandmother', language),
    }),
  );
  giveIllnesses(child, daughter, language);
  giveIllnesses(mother, grandmother, language);
  for (const person of [child, mother]) patient.family.set(person.id, person);
  patient.relatives.push({
    relatedProfileId: newId(),
    firstName: inLanguage(husbandName, language),
    lastName: inLanguage(lastName, language),
    relationship: SPOUSE,
    status: 'accepted',
    invitation: { email: 'erik.jensen@example.com' },
  });
  listFamily(patient);
  return child;
}
