// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { texts } from '../../../localization';
import { fakeServices } from '../../../shell/fake-services';
import type { Condition, Symptom } from '../../model/condition';
import { SymptomList } from './symptom-list';

const dates = { dateCreated: '2024-01-05T12:00:00.000Z', dateUpdated: '2024-01-05T12:00:00.000Z' };

// Each row holds the name of the case, whether the condition is active, whether the symptom is
// active, and the expected text.
test.each([
  ['lasts as long as its condition', true, true, 'Medium'],
  ['has ended with its condition', false, true, 'Completed'],
  ['has ended before', true, false, 'Completed'],
])('a symptom %s', (_what, isConditionActive, isActive, expected) => {
  // The symptom below has severity 3, so its text is the entry at index 3, "Medium".
  Object.assign(texts, { severities: ['', '', '', 'Medium'], completedForSymptom: 'Completed' });
  const symptom: Symptom = { _id: 's1', name: 'Fever', isActive, severity: 3, ...dates };
  const flu: Condition = { ...symptom, isActive: isConditionActive, symptoms: [symptom], notes: [] };
  const list = new SymptomList(fakeServices({}), {} as never, () => flu);
  // `isLasting` has to agree with the text: it is true just where the severity is shown.
  expect([list.detailsOf(symptom), list.isLasting(symptom)]).toEqual([expected, expected === 'Medium']);
});
