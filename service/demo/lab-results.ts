import type { LabResult, LabResultValue } from '../../src/profile/model/lab-results';
import { catalogueItem, panelOf, testOf } from '../labs/catalogue';
import { labSheet } from '../labs/lab-sheet';
import { newId } from '../world';
import { daysAgo } from './texts';

/** Former and present results by the test's id, the oldest first. */
type Course = Record<number, (number | string)[]>;

const everybody = {
  /** The cholesterol has fallen, and the blood sugar is at its limit. */
  martha: {
    101: [128, 131, 134],
    102: [39, 39.5, 40.2],
    103: [4.3, 4.4, 4.5],
    104: [6.1, 11.4, 5.8],
    105: [241, 268, 236],
    106: [90, 90, 89],
    111: [6.9, 6.4, 5.9, 5.4],
    112: [4.6, 4.2, 3.8, 3.5],
    113: [1.3, 1.3, 1.4, 1.5],
    114: [2.1, 1.9, 1.6, 1.4],
    121: [68, 71],
    122: [5.1, 5.4],
    123: [92, 88],
    124: [4.2, 4.4],
    125: [140, 139],
    141: [4.6, 2.8, 2.1],
    161: [6.1, 5.9, 5.8, 5.5],
    171: [6.2, 6.1, 6, 5.8],
    172: [18, 2],
    173: [38, 71],
  },
  /** The iron was too low. */
  daughter: {
    101: [108, 117, 126],
    102: [33, 35.4, 38],
    103: [4, 4.2, 4.4],
    104: [6.8, 7.2, 6.5],
    105: [310, 295, 280],
    106: [76, 81, 86],
    151: [6, 13],
    152: [8, 24],
    173: [44],
  },
  /** The diabetes is treated, and the kidneys are monitored. */
  grandmother: {
    101: [118, 116, 119],
    102: [35.5, 35, 36.2],
    103: [3.9, 3.8, 3.9],
    104: [7.4, 6.9, 7.1],
    105: [221, 214, 230],
    106: [91, 92, 92],
    111: [5.8, 5.1, 4.7, 4.5],
    112: [3.7, 3, 2.6, 2.4],
    113: [1.1, 1.1, 1.2, 1.3],
    114: [2.4, 2.2, 2, 1.9],
    121: [88, 92],
    122: [7.9, 8.3],
    123: [56, 53],
    124: [4.8, 5],
    125: [138, 137],
    161: [9.1, 8.6, 8, 7.7],
    171: [8.4, 7.9, 7.5, 7.2],
    173: [31, 64],
  },
} satisfies Record<string, Course>;

/** Age of the latest result in days, and the number of days between two results, by the id of a panel or test. */
const schedule: Record<number, [latest: number, every: number]> = {
  1: [34, 290],
  2: [48, 215],
  3: [48, 380],
  6: [48, 160],
  141: [90, 270],
  161: [48, 215],
  171: [48, 215],
  172: [310, 14],
  173: [60, 330],
};

/** Returns the lab results of two years, in the form in which the service stores them. */
export function demoLabResults(whose: keyof typeof everybody, language: string): LabResult[] {
  const course: Course = everybody[whose];
  const write = (value: number | string) =>
    typeof value === 'number' ? new Intl.NumberFormat(language, { useGrouping: false }).format(value) : value;
  const results: LabResult[] = [];
  const add = (id: number, day: number, values: LabResultValue[]) => {
    const { loinc, panel } = catalogueItem(id, language)!;
    results.push({
      _id: newId(),
      id,
      name: loinc.longName,
      isPanel: Boolean(panel),
      isActive: true,
      dateCreated: daysAgo(day),
      values,
    });
  };
  for (const [key, [latest, every]] of Object.entries(schedule)) {
    const id = Number(key);
    const tests = panelOf(id)?.tests ?? [id];
    if (!tests.every((test) => test in course)) continue;
    const isPanel = tests[0] !== id;
    const count = Math.min(...tests.map((test) => course[test]!.length));
    for (let step = 0; step < count; step++)
      add(
        id,
        latest + (count - 1 - step) * every,
        tests.map((test) => {
          const value = write(course[test]!.at(step - count)!);
          return isPanel ? { id: test, value, isPanel } : { id, value, isPanel, units: testOf(id)!.units };
        }),
      );
  }
  if (whose === 'martha') results.push(scanned(language));
  return results;
}

/** Returns the results of an old lab sheet that Martha has photographed. */
function scanned(language: string): LabResult {
  const { name, values } = labSheet(language);
  return {
    _id: newId(),
    id: 0,
    name,
    isPanel: true,
    isActive: true,
    dateCreated: daysAgo(640),
    values: values.map((value) => ({ id: 0, ...value })),
  };
}
