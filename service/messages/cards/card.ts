import type { Share } from '../../../src/doctors';
import type { ThreadMessage } from '../../../src/messages';
import type { PatientProfile } from '../../../src/profile';
import { type Text, text } from '../../demo/texts';
import type { Patient, Person } from '../../world';
import type { Finding } from '../findings/finding';

/** Where and when a message is written. */
export interface Scene {
  patient: Patient;
  /** A card may change it too: its date moves with the message. */
  share: Share;
  date: string;
  /** what it is about, when the record doesn't say */
  finding?: Finding;
  /** in the patient's language */
  say(value: Text): string;
}

/** A kind of message that doctors send. */
export interface Card {
  /** Patients of the demo get one when they write just this. */
  words?: Text;
  write(scene: Scene): Partial<ThreadMessage>;
}

/** whom of the family the conversation is about */
export const personOf = ({ patient, share }: Pick<Scene, 'patient' | 'share'>): Person =>
  patient.family.get(share.childId ?? '') ?? patient;

/** Whole years on the day of the message. Who tells only the year may still have the birthday before them. */
export function ageIn(scene: Scene): number {
  const [{ birthYear, birthDate } = {}] = personOf(scene).records('profile') as PatientProfile[];
  const { year, month, day } = birthDate ?? { year: birthYear || Number.NaN, month: 12, day: 31 };
  const date = new Date(scene.date);
  return date.getFullYear() - year - Number(date < new Date(date.getFullYear(), month - 1, day));
}

/** Said in place of a card that would have to be made up. */
export const notPrepared = text(
  'There is nothing to send for that here. Try the same word with another doctor.',
  'Dafür gibt es hier nichts zu schicken. Versuchen Sie dasselbe Wort bei einem anderen Arzt.',
  'За това тук няма какво да се изпрати. Опитайте същата дума при друг лекар.',
);

/** What the doctor takes for a consultation. */
export const priceOf = ({ associatedDoctor }: Share) =>
  associatedDoctor?.doctorPrices?.[0] ?? { price: 45, sign: 'EUR' };

const DAY = 86_400_000;

/** Days after the message, at a full hour. */
export function daysAfter({ date }: Scene, days: number, hour = 10): string {
  const day = new Date(Date.parse(date) + days * DAY);
  day.setHours(hour, 0, 0, 0);
  return day.toISOString();
}
