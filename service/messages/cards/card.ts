import type { Share } from '../../../src/doctors';
import type { ThreadMessage } from '../../../src/messages';
import type { Text } from '../../demo/texts';
import type { Patient } from '../../world';

/** Where and when a message is written. */
export interface Scene {
  patient: Patient;
  /** A card may change it too: its date moves with the message. */
  share: Share;
  date: string;
  /** in the patient's language */
  say(value: Text): string;
}

/** A kind of message that doctors send. */
export interface Card {
  /** Patients of the demo ask for one with such a word; the beginnings of words are enough. */
  words?: Text;
  write(scene: Scene): Partial<ThreadMessage>;
}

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
