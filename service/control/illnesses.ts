import type { Course, Illness, ItemFacts } from '../demo/illnesses/illness';
import { text } from '../demo/texts';

/** Illnesses that a test wants instead of the demo's. Numbers that are missing count as 0, unless they have a
 *  default. */
export interface TestIllnesses {
  /** number of past illnesses: the first ended yesterday, each further one a day earlier */
  past?: number;
  active?: number;
  /** number of symptoms of each illness */
  symptoms?: number;
  /** number of medicines with reminders, divided among the active illnesses */
  medicines?: number;
  /** number of doses of each medicine a day, by default one */
  timesADay?: number;
  /** days since the start of the medicines; all reminders since then were answered, except today's and those of the
   *  `forgotten` days */
  days?: number;
  /** number of days, up to yesterday, on which the patient answered no reminder */
  forgotten?: number;
}

const list = <Entry>(count: number, make: (number: number) => Entry): Entry[] =>
  Array.from({ length: count }, (_, index) => make(index + 1));

const DAY = 24;
/** Highest number of days since a test patient began or last renewed a treatment's reminders. Reminders end after a
 *  year unless the patient renews them. So if a treatment began longer ago than this, its test data says that the
 *  patient renewed the reminders 300 days ago, and they are still active during the test. */
const LONGEST_SCHEDULE = 300;

/** Creates illnesses with the names "Condition 1", "Past condition 1" and so on, which have "Symptom 1", "Medicine 1"
 *  and so on. */
export function testIllnesses(wishes: TestIllnesses): Illness[] {
  const { past = 0, active = 0, symptoms = 0, medicines = 0, timesADay = 1, days = 1, forgotten } = wishes;
  const illness = (name: string, began: number, ended?: number, items: ItemFacts[] = []): Illness => {
    const course: Course = [[began, 3]];
    const its = list(symptoms, (number) => ({ name: text(`Symptom ${number}`), course, ended }));
    return { name: text(name), course, ended, symptoms: its, items };
  };
  const items = list(medicines, (number): ItemFacts => {
    const hours = list(timesADay, (time) => Math.floor(((time - 1) * DAY) / timesADay));
    return {
      name: text(`Medicine ${number}`),
      type: 1,
      hours,
      forgotten,
      renewed: Math.min(days - 1, LONGEST_SCHEDULE),
    };
  });
  return [
    ...list(active, (number) => {
      const its = items.filter((_item, index) => index % active === number - 1);
      return illness(`Condition ${number}`, days, undefined, its);
    }),
    ...list(past, (number) => illness(`Past condition ${number}`, number + 10, number)),
  ];
}
