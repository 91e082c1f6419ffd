import type { FamilyMember } from '../../src/profile';
import { connectionsOf } from '../doctors/connections';
import { collection } from '../entities/kinds';
import type { Entity, Patient } from '../world';
import { Person } from '../world';
import { memberOf } from './member-of';

/** Fields of a family member that the application's form sends, besides the relationship. */
const FIELDS = [
  'firstName',
  'lastName',
  'birthDate',
  'sex',
  'weight',
  'weightUnit',
  'height',
  'heightUnit',
  'personalEmail',
  'patientPhone',
] as const;

export type MemberFields = Partial<Pick<FamilyMember, (typeof FIELDS)[number] | 'relationship'>>;

export const profileOf = (person: Person): Entity => collection(person, 'profile').records[0]!;

const pick = (source: MemberFields | Entity) =>
  Object.fromEntries(FIELDS.map((name) => [name, (source as MemberFields)[name] ?? null]));

const ownFields = (fields: MemberFields) => ({ ...pick(fields), birthYear: fields.birthDate?.year ?? '' });

/** Updates the family list in all profiles of the family, and the names in their connections. The source is each
 *  member's own profile. */
export function listFamily(patient: Patient): void {
  const familyMembers = [...patient.family.values()].map((member) => ({
    _id: member.id,
    parentId: patient.id,
    relationship: member.relationship ?? null,
    ...pick(profileOf(member)),
  }));
  for (const person of [patient, ...patient.family.values()])
    collection(person, 'profile').update(profileOf(person), { familyMembers });
  for (const share of connectionsOf(patient)) {
    const { firstName, lastName } = profileOf(patient.family.get(share.childId!) ?? patient);
    if (share.firstName !== firstName || share.lastName !== lastName)
      collection(patient, 'share').update(share, { firstName, lastName });
  }
}

/** Adds a family member, who gets records of their own inside the patient's account. */
export function addMember(patient: Patient, fields: MemberFields): void {
  const { coreSharedProfile, firstName, language, lastName, locationCountry } = profileOf(patient);
  const member = new Person();
  member.relationship = fields.relationship;
  const record = collection(member, 'profile').add({
    userId: member.id,
    parentId: patient.id,
    parentFullName: `${firstName ?? ''} ${lastName ?? ''}`.trim(),
    language,
    locationCountry,
    coreSharedProfile: { ...(coreSharedProfile as object), insurances: [] },
    allergies: [],
    bloodPressure: {},
    labResults: [],
    ordavio: [],
    ...ownFields(fields),
  });
  // Person and profile get the same id, because the application knows a family member by a single one.
  record._id = member.id;
  patient.family.set(member.id, member);
  listFamily(patient);
}

export function editMember(patient: Patient, id: unknown, fields: MemberFields): void {
  const member = memberOf(patient, id);
  member.relationship = fields.relationship;
  const record = profileOf(member);
  // Unchanged values are left out, because they would count as new measurements.
  const isChanged = ([name, value]: [string, unknown]) => JSON.stringify(record[name]) !== JSON.stringify(value);
  collection(member, 'profile').update(record, Object.fromEntries(Object.entries(ownFields(fields)).filter(isChanged)));
  listFamily(patient);
}

/** Removes a family member and their conversations, so that doctors no longer see their records. */
export function removeMember(patient: Patient, id: unknown): void {
  const member = memberOf(patient, id);
  const shares = collection(patient, 'share');
  for (const share of connectionsOf(patient).filter(({ childId }) => childId === member.id)) shares.remove(share);
  patient.family.delete(member.id);
  listFamily(patient);
}
