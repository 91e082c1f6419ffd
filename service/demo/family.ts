/*
 * Gives the demo patient a family. The daughter and the mother become `Person` objects with their
 * own profile, vital signs, laboratory results and illnesses, and are stored in `patient.family`,
 * whereas the husband is only an entry in `patient.relatives`. The patient's own profile must
 * exist beforehand, because the members take the parent's name and phone from it. `listFamily`
 * runs last, when both collections are filled.
 */
import type { BirthDate } from '../../src/profile';
import { listFamily } from '../family/members';
import { newId, type Patient, Person } from '../world';
import { daughter, grandmother } from './illnesses/family';
import { giveIllnesses } from './illnesses/write';
import { demoLabResults } from './lab-results';
import { addRecord, lastName, yearOfBirth } from './profile';
import { inLanguage, text } from './texts';
import { ingridsArchive, ingridsVitals, sofiesVitals } from './vitals';

const CHILD = 1;
const PARENT = 11;
const SPOUSE = 6;

const childName = text('Sofie', 'Sofie', 'Софи');
const motherName = text('Ingrid', 'Ingrid', 'Ингрид');
const husbandName = text('Erik', 'Erik', 'Ерик');

/** Adds a daughter and a mother inside the patient's account, and a husband with an account of his own. Returns the
 *  daughter. */
export function addFamily(patient: Patient): Person {
  const { language } = patient;
  const [own] = patient.records('profile');
  // Takes `birthYear` from `birthDate`, so that the two agree. The given fields come last and
  // would replace a default of the same name.
  const member = (id: string, fields: { birthDate: BirthDate } & Record<string, unknown>) => ({
    _id: id,
    parentId: patient.id,
    parentFullName: `${own!.firstName} ${own!.lastName}`,
    birthYear: fields.birthDate.year,
    ...fields,
  });
  const [child, mother] = [new Person(), new Person()];
  child.relationship = CHILD;
  mother.relationship = PARENT;
  addRecord(
    child,
    patient,
    member(child.id, {
      firstName: inLanguage(childName, language),
      birthDate: { day: 2, month: 9, year: yearOfBirth(16) },
      allergies: null,
      personalEmail: patient.email,
      patientPhone: own!.patientPhone,
      ...sofiesVitals(),
      labResults: demoLabResults('daughter', language),
    }),
  );
  // The phone is a copy of the patient's with another number, so the patient's own object stays as
  // it is.
  addRecord(
    mother,
    patient,
    member(mother.id, {
      firstName: inLanguage(motherName, language),
      birthDate: { day: 21, month: 5, year: yearOfBirth(84) },
      allergies: [inLanguage(text('Aspirin', 'Aspirin', 'Аспирин'), language)],
      bloodType: 'O',
      rhesusFactor: 0,
      personalEmail: '',
      patientPhone: { ...(own!.patientPhone as object), phoneNumber: '2012349876' },
      ...ingridsVitals(),
      labResults: demoLabResults('grandmother', language),
    }),
  );
  giveIllnesses(child, daughter, language);
  giveIllnesses(mother, grandmother, language);
  mother.addOlder('vitalArchive', ingridsArchive);
  // The key is the same id that the member's profile has as `_id`.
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
