import type { Share } from '../../../src/doctors';
import type { ThreadMessage } from '../../../src/messages';
import { type Text, text } from '../../demo/texts';
import type { Patient } from '../../world';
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

/** Said in place of a card that would have to be made up. */
export const notPrepared = text(
  'The record has nothing for that here. Try the same word with another doctor.',
  'Dafür steht hier nichts in der Akte. Versuchen Sie dasselbe Wort bei einem anderen Arzt.',
  'За това тук няма нищо в досието. Опитайте същата дума при друг лекар.',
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
