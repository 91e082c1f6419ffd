import type { Severity, TreatmentItem } from '../../../src/records';
import { medicines, withStrength } from '../../records/medicines';
import { type Text, text } from '../texts';

/** How bad something was, from which day on; days count back from today. */
export type Course = [day: number, severity: Severity][];

interface Observed {
  name: Text;
  course: Course;
  /** day of the end; still there without it */
  ended?: number;
}

export interface ItemFacts {
  name: Text;
  type: TreatmentItem['type'];
  /** since the condition began, when nothing is said */
  from?: number;
  ended?: number;
  /** places of the symptoms that it is for; the first one when nothing is said */
  against?: number[];
  /** hours of the day at which the patient is reminded */
  hours?: number[];
  /** days of the week, 0 is Sunday; every day without them */
  weekdays?: number[];
  /** the day of the first reminder, when it isn't that of the treatment */
  reminded?: number;
  /** the first day of the present schedule */
  renewed?: number;
  /** the last days on which no reminder was answered */
  forgotten?: number;
}

export interface Illness extends Observed {
  /** It had no name before this day. */
  named?: number;
  symptoms: Observed[];
  notes?: { day: number; text: Text }[];
  items: ItemFacts[];
}

export const symptom = (name: Text, course: Course, ended?: number): Observed => ({ name, course, ended });

export const note = (day: number, ...words: Parameters<typeof text>) => ({ day, text: text(...words) });

/** A medicine of the catalogue, so that its leaflet is found. */
export function medicine(id: string, strength: string, facts: Omit<ItemFacts, 'name' | 'type'>): ItemFacts {
  const entry = medicines.find((known) => known.id === id)!;
  const [en, de, bg] = ['en', 'de', 'bg'].map((language) => withStrength(entry, strength, language));
  return { name: text(en!, de, bg), type: 1, ...facts };
}
