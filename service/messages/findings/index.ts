import type { Condition, Treatment } from '../../../src/records';
import { specialtyOf } from '../../demo/property-tags';
import { asTyped } from '../../demo/texts';
import { medicineNamed } from '../../records/medicines';
import { ageIn, personOf, type Scene } from '../cards/card';
import type { PrescribedMedicine } from '../cards/prescriptions';
import { bloodPressure } from './blood-pressure';
import { dust } from './dust';
import type { Finding } from './finding';
import { knee } from './knee';
import { rash } from './rash';
import { thyroid } from './thyroid';

const findings = [bloodPressure, thyroid, knee, rash, dust];

const DAY = 86_400_000;
/** Age in years below which children need doses of their own. */
const CHILDHOOD = 12;

/** Returns the patient's present illnesses that this doctor treats. Returns none for children, who need other doses, or
 *  if the age isn't known. */
function findingsOf(scene: Scene): Finding[] {
  const person = personOf(scene);
  if (!(ageIn(scene) >= CHILDHOOD)) return [];
  const field = specialtyOf(scene.share.associatedDoctor?.doctorSpecialty?.[0]);
  const conditions = (person.records('condition') as unknown as Condition[])
    .filter(({ isActive }) => isActive)
    .map(({ name }) => asTyped(name));
  return findings.filter(
    ({ fields, name }) =>
      field && fields.includes(field) && Object.values(name).some((one) => conditions.includes(asTyped(one))),
  );
}

export const findingOf = (scene: Scene): Finding | undefined => scene.finding ?? findingsOf(scene)[0];

/** Returns the medicines that the doctor prescribes again for these illnesses. Only medicines that the patient still
 *  takes a day after the message are prescribed again. */
function renewedFor(scene: Scene, found: Finding[]): PrescribedMedicine[] {
  const time = Date.parse(scene.date) + DAY;
  const treatments = personOf(scene).records('treatment') as unknown as Treatment[];
  const taken = treatments
    .flatMap(({ items }) => items)
    .filter(
      ({ dateCompleted, dateCreated, isActive }) =>
        Date.parse(dateCreated) <= time && (isActive || Date.parse(dateCompleted ?? '') > time),
    );
  return taken.flatMap(({ name }) => {
    const { id = '', name: ingredients } = medicineNamed(name) ?? {};
    const dosage = found.map(({ renewed }) => renewed?.[id]).find(Boolean);
    return ingredients && dosage ? [{ name, ingredients, dosage }] : [];
  });
}

export function medicinesFor(scene: Scene, found = findingsOf(scene)): PrescribedMedicine[] {
  const renewed = renewedFor(scene, found);
  return renewed.length ? renewed : (found[0]?.medicines ?? []);
}
