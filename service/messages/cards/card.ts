import type { Share } from '../../../src/doctors';
import type { ThreadMessage } from '../../../src/messages';
import type { PatientProfile } from '../../../src/profile';
import { type Text, text } from '../../demo/texts';
import type { Patient, Person } from '../../world';
import type { Finding } from '../findings/finding';

/** Conversation and time for which a card is written. */
export interface Scene {
  patient: Patient;
  /** patient's connection with the doctor; a card may change its fields, which are stored together with the message */
  share: Share;
  date: string;
  /** illness that the card is about; if it isn't set, the card looks for one in the patient's records */
  finding?: Finding;
  /** returns a text in the patient's language */
  say(value: Text): string;
}

/** Kind of message that doctors send. */
export interface Card {
  /** Patients of the demo get this card if they write only these words. */
  words?: Text;
  write(scene: Scene): Partial<ThreadMessage>;
}

/** Returns the person of the family whom the conversation is about. */
export const personOf = ({ patient, share }: Pick<Scene, 'patient' | 'share'>): Person =>
  patient.family.get(share.childId ?? '') ?? patient;

/** Returns a person's age in years on the day of the message. If only the year of birth is known, 31 December is taken
 *  as the birthday. */
export function ageIn(scene: Scene): number {
  const [{ birthYear, birthDate } = {}] = personOf(scene).records('profile') as PatientProfile[];
  const { year, month, day } = birthDate ?? { year: birthYear || Number.NaN, month: 12, day: 31 };
  const date = new Date(scene.date);
  return date.getFullYear() - year - Number(date < new Date(date.getFullYear(), month - 1, day));
}

/** Text in place of a card for which the demo has no content in this conversation. */
export const notPrepared = text(
  'There is nothing to send for that here. Try the same word with another doctor.',
  'Dafür gibt es hier nichts zu schicken. Versuchen Sie dasselbe Wort bei einem anderen Arzt.',
  'За това тук няма какво да се изпрати. Опитайте същата дума при друг лекар.',
);

/** Returns the doctor's price for a consultation. */
export const priceOf = ({ associatedDoctor }: Share) =>
  associatedDoctor?.doctorPrices?.[0] ?? { price: 45, sign: 'EUR' };

const DAY = 86_400_000;

/** Returns the time `hour` o'clock on the day that is `days` days after the message. */
export function daysAfter({ date }: Scene, days: number, hour = 10): string {
  const day = new Date(Date.parse(date) + days * DAY);
  day.setHours(hour, 0, 0, 0);
  return day.toISOString();
}
