// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test } from 'vitest';
import { completeConfiguration, config } from '../../config';
import { fakeServices } from '../../shell/fake-services';
import { NoteList } from '../conditions/notes/note-list';
import { SymptomEditViewModel } from '../conditions/symptom/symptom-edit-view-model';
import type { Condition, Symptom } from '../model/condition';

const NOON = '2024-01-05T12:00:00.000Z';
const dates = { dateCreated: NOON, dateUpdated: NOON };

interface Facts {
  /** `lasts`: whether the condition is active. `isFelt`: whether the symptom is active. */
  lasts?: boolean;
  isFelt?: boolean;
  /**
   * Unless `canWrite` is given as well, a share also takes away the right to write.
   */
  isShare?: boolean;
  canWrite?: boolean;
  /**
   * switches off deleting for the whole configuration
   */
  keepsAll?: boolean;
}

beforeEach(() => completeConfiguration());
// `open` writes to the shared configuration, so the value would otherwise outlast the test.
afterEach(() => {
  config.featuresConfig.disableDeleteData = false;
});

/**
 * Later defaults build on earlier ones: `{ lasts: false }` also ends the symptom, unless `isFelt`
 * is given.
 */
function open({ lasts = true, isFelt = lasts, isShare = false, canWrite = !isShare, keepsAll = false }: Facts) {
  config.featuresConfig.disableDeleteData = keepsAll;
  const symptom: Symptom = { _id: 's1', name: 'Fever', isActive: isFelt, severity: 2, ...dates };
  const condition: Condition = {
    _id: 'c1',
    name: 'Flu',
    isActive: lasts,
    severity: 3,
    ...dates,
    symptoms: [symptom],
    notes: [],
  };
  const services = fakeServices({
    conditionRecords: { active: { bind: () => () => {} } as never, find: () => condition },
    user: { canWrite, isShare },
  });
  return {
    notes: new NoteList(services, {} as never, () => condition),
    symptom: new SymptomEditViewModel(services, {} as never, condition, symptom),
  };
}

/**
 * Names keep the order of the object's keys, so the expected texts must list them in that order.
 * No ability at all gives an empty text.
 */
const namesOf = (abilities: Record<string, boolean>) =>
  Object.keys(abilities)
    .filter((name) => abilities[name])
    .join(', ');

// Writing needs both an active condition and the user's right to write. Deleting also needs the
// configuration to allow it.
test.each<[string, Facts, string]>([
  ['the patient', {}, 'write, delete'],
  ['the patient where nothing is deleted', { keepsAll: true }, 'write'],
  ['the patient, once the condition is over,', { lasts: false }, ''],
  ['whoever looks at a share', { isShare: true }, ''],
  ['a patient whose record only others write', { canWrite: false }, ''],
])('what %s may do with notes', (_who, facts, expected) => {
  const { canDelete, canWrite } = open(facts).notes;
  expect(namesOf({ write: canWrite, delete: canDelete })).toBe(expected);
});

// An ended symptom can be resumed only while its condition is active, and an active symptom can't
// be changed once the condition is over. The last two rows both have `canWrite` false and differ
// only in `isShare`: without a share, "change" stays true next to "only read".
test.each<[string, Facts, string]>([
  ['the patient', {}, 'change'],
  ['the patient, once it is gone,', { isFelt: false }, 'resume'],
  ['the patient, once the condition is over,', { lasts: false }, ''],
  ['the patient, when it outlasts its condition,', { lasts: false, isFelt: true }, ''],
  ['whoever looks at a share', { isShare: true }, 'only read'],
  ['a patient whose record only others write', { canWrite: false }, 'change, only read'],
])('what %s may do with a symptom', (_who, facts, expected) => {
  const { canChangeItem, canRecreateItem, isReadOnly } = open(facts).symptom;
  expect(namesOf({ change: canChangeItem, resume: canRecreateItem, 'only read': isReadOnly })).toBe(expected);
});
