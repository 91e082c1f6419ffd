import type { Course, Illness, ItemFacts } from '../demo/illnesses/illness';
import { text } from '../demo/texts';

/** Illnesses that a test asks for in place of the demo's. What isn't named isn't there. */
export interface TestIllnesses {
  /** past ones, each ended a day before the last */
  past?: number;
  active?: number;
  /** of each illness */
  symptoms?: number;
  /** reminded ones, shared out among the active illnesses */
  medicines?: number;
  /** how often a day each of them is taken; once without it */
  timesADay?: number;
  /** days since the medicines were begun; all doses until yesterday were answered */
  days?: number;
  /** the last days without any answer */
  forgotten?: number;
}

const list = <Entry>(count: number, make: (number: number) => Entry): Entry[] =>
  Array.from({ length: count }, (_, index) => make(index + 1));

const DAY = 24;
/** A schedule ends after a year, so an older one was renewed since. */
const LONGEST_SCHEDULE = 300;

/** "Condition 1" and on, "Past condition 1" and on, with "Symptom 1", "Medicine 1" … */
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
