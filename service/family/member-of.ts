import { inLanguage, text } from '../demo/texts';
import { Refusal } from '../http/refusal';
import type { Patient, Person } from '../world';

const GONE = text(
  'This person is not in your family any more.',
  'Diese Person gehört nicht mehr zu Ihrer Familie.',
  'Този човек вече не е в семейството Ви.',
);

/** Returns a family member. Throws if there is none with this id, which happens after another device has removed
 *  them. */
export function memberOf(patient: Patient, id: unknown): Person {
  const member = patient.family.get(String(id));
  if (!member) throw new Refusal(400, inLanguage(GONE, patient.language));
  return member;
}
