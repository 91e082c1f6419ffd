import type { Severity, TreatmentItem } from '../../../src/records';
import { medicines, withStrength } from '../../records/medicines';
import { type Text, text } from '../texts';

/** Severity over time. Each entry contains the day on which a severity began, counted back from today. */
export type Course = [day: number, severity: Severity][];

interface Observed {
  name: Text;
  course: Course;
  /** number of days since the condition or symptom ended; missing if it hasn't ended */
  ended?: number;
}

export interface ItemFacts {
  name: Text;
  type: TreatmentItem['type'];
  /** number of days since the treatment began; by default, it began together with the condition */
  from?: number;
  ended?: number;
  /** indexes of the symptoms that the treatment is for, in the list `symptoms` of the illness; by default only the
   *  first one */
  against?: number[];
  /** hours of the day at which the patient is reminded */
  hours?: number[];
  /** days of the week, where 0 is Sunday; by default every day */
  weekdays?: number[];
  /** number of days since the reminders were turned on; by default, this happened when the treatment began. The first
   *  reminder came one day later. */
  reminded?: number;
  /** Number of days since the patient last renewed the reminders. Reminders end after a year, so a patient has to renew
   *  them in a treatment that lasts longer. */
  renewed?: number;
  /** number of days, up to yesterday, on which the patient answered no reminder */
  forgotten?: number;
}

export interface Illness extends Observed {
  /** Number of days since the condition got its name, for example because a doctor made the diagnosis. Before that, the
   *  patient's record contained the condition without a name, only with its symptoms. */
  named?: number;
  symptoms: Observed[];
  notes?: { day: number; text: Text }[];
  items: ItemFacts[];
}

export const symptom = (name: Text, course: Course, ended?: number): Observed => ({ name, course, ended });

export const note = (day: number, ...words: Parameters<typeof text>) => ({ day, text: text(...words) });

/** Returns a treatment with a medicine. `id` is the medicine's id in the catalogue. */
export function medicine(id: string, strength: string, facts: Omit<ItemFacts, 'name' | 'type'>): ItemFacts {
  const entry = medicines.find((known) => known.id === id)!;
  const [en, de, bg] = ['en', 'de', 'bg'].map((language) => withStrength(entry, strength, language));
  return { name: text(en!, de, bg), type: 1, ...facts };
}
