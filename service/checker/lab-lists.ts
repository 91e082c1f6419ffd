import type { CommonLabTest, CommonLabTests } from '../../src/assistant';
import { text } from '../demo/texts';
import { type LabPanel, type LabTest, labPanels, labTests, testOf } from '../labs/catalogue';

/** Answers for patients who don't know the value of a lab test, but only whether it was in range, too low or too
 *  high. */
const options: CommonLabTests['options'] = [
  { optionId: 0, name: { ...text('In range', 'Im Normbereich', 'В норма') } },
  { optionId: -1, name: { ...text('Low', 'Zu niedrig', 'Под нормата') } },
  { optionId: 1, name: { ...text('High', 'Zu hoch', 'Над нормата') } },
];

/** LOINC codes of the tests that most people have had. */
const COMMON = ['718-7', '2276-4', '15074-8', '2093-3', '1988-5', '3016-3', '1989-3'];

/** Returns the results that a patient can choose for a lab test: 0 for in range, -1 for low, 1 for high. Without a
 *  range, 1 means that the substance was found. */
const optionsOf = ({ range: [from, to] = [undefined, 0] }: LabTest): number[] => [
  0,
  ...(from === undefined ? [] : [-1]),
  ...(to === undefined ? [] : [1]),
];

export const measured = (test: LabTest, name: CommonLabTest['name'] = { ...test.longName }): CommonLabTest => ({
  name,
  tests: [{ loinc: test.code, options: optionsOf(test) }],
});

export const membersOf = ({ tests }: LabPanel): LabTest[] => tests.map((id) => testOf(id)!);

export function commonLabTests(): CommonLabTests {
  const members = new Set(labPanels.flatMap(membersOf));
  return {
    options,
    tests: labTests.filter(({ code }) => COMMON.includes(code)).map((test) => measured(test)),
    panelTests: [...members].map((test) => measured(test)),
    panels: labPanels.map((panel) => ({
      name: { ...panel.name },
      tests: membersOf(panel).map(({ code }) => code),
    })),
  };
}
