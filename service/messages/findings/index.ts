import type { Condition, Treatment } from '../../../src/records';
import { specialtyOf } from '../../demo/property-tags';
import { medicineNamed } from '../../records/medicines';
import type { Scene } from '../cards/card';
import type { PrescribedMedicine } from '../cards/prescriptions';
import { holds } from '../words';
import { bloodPressure } from './blood-pressure';
import { dust } from './dust';
import type { Finding } from './finding';
import { knee } from './knee';
import { rash } from './rash';
import { thyroid } from './thyroid';

const findings = [bloodPressure, thyroid, knee, rash, dust];

const DAY = 86_400_000;

const personOf = ({ patient, share }: Scene) => patient.family.get(share.childId ?? '') ?? patient;

const ofField = ({ share }: Scene): Finding[] => {
  const field = specialtyOf(share.associatedDoctor?.doctorSpecialty?.[0]);
  return findings.filter(({ fields }) => field && fields.includes(field));
};

/** What this doctor has found: nothing that isn't of their own field, or that nobody has told them. */
export function findingOf(scene: Scene): Finding | undefined {
  const conditions = (personOf(scene).records('condition') as unknown as Condition[])
    .filter(({ isActive }) => isActive)
    .map(({ name }) => name);
  const letters = scene.patient
    .records('message')
    .filter(({ isOutgoing, shareId }) => isOutgoing && shareId === scene.share._id)
    .map(({ message }) => String(message ?? ''))
    .reverse();
  const known = ofField(scene).filter(({ isTold, signs }) =>
    (isTold ? letters : conditions).some((words) => holds(words, signs)),
  );
  // What was written about last comes first.
  return letters.map((letter) => known.find(({ signs }) => holds(letter, signs))).find(Boolean) ?? known[0];
}

/** What the record says that is taken by the next day, as far as it is for one of these. */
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

/** What goes with a finding. */
export function medicinesFor(scene: Scene, finding: Finding): PrescribedMedicine[] {
  const renewed = renewedFor(scene, [finding]);
  return renewed.length ? renewed : (finding.medicines ?? []);
}

/** All that this doctor prescribes. */
export function prescribedBy(scene: Scene): PrescribedMedicine[] {
  const renewed = renewedFor(scene, ofField(scene));
  return renewed.length ? renewed : (findingOf(scene)?.medicines ?? []);
}
