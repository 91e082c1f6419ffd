/*
 * Checks how a clinic's page sorts, filters and offers deletion, handing the doctors straight to
 * `showDoctors` so that no test calls `load` or needs a working service.
 */
import { beforeEach, expect, test } from 'vitest';
import { installTexts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import type { DoctorRecord } from '../model/doctor-record';
import { HospitalDetailsViewModel } from './hospital-details-view-model';

// Must run before a view model is created, because its fields copy `texts.allSpecialties` on
// construction.
beforeEach(() => installTexts(homeTable('en')));

const doctor = (name: string, specialtyText = '') => ({ name, specialtyText }) as DoctorRecord;

const staff = [
  doctor('Öztürk', 'Cardiology, Surgery'),
  doctor('Zimmer', 'Surgery'),
  doctor('Adams (Jr.)', 'Cardiology'),
  doctor('Dr Ng'),
];

function open(doctors = staff, hospital: Partial<DoctorRecord> = {}) {
  const viewModel = new HospitalDetailsViewModel(fakeServices({}), { name: 'Clinic', ...hospital } as DoctorRecord);
  viewModel.showDoctors(doctors);
  return viewModel;
}

// The search text is trimmed and matched literally, so " (" finds "Adams (Jr.)". An empty
// specialty counts as a filter in `hasSpecialtyFilter`, but `filterDoctors` lets it match
// everyone.
test.each<[string, Partial<HospitalDetailsViewModel>, string[]]>([
  ['nothing chosen', {}, ['Adams (Jr.)', 'Dr Ng', 'Öztürk', 'Zimmer']],
  ['one of two specialties', { selectedSpecialty: 'Surgery' }, ['Öztürk', 'Zimmer']],
  ['no specialty', { selectedSpecialty: '' }, ['Adams (Jr.)', 'Dr Ng', 'Öztürk', 'Zimmer']],
  ['a bracket', { searchText: ' (' }, ['Adams (Jr.)']],
  ['a dot', { searchText: '.' }, ['Adams (Jr.)']],
  ['both', { searchText: 'z', selectedSpecialty: 'Cardiology' }, ['Öztürk']],
])('with %s', (_case, choice, names) => {
  const viewModel = Object.assign(open(), choice);
  expect(viewModel.hospitalDoctors.map(({ name }) => name)).toEqual(names);
});

test('only long lists are searched', () => {
  const many = (count: number) => Array.from({ length: count }, (_, index) => doctor(`Doctor ${index}`));
  expect([open(many(10)).showFilter, open(many(11)).showFilter]).toEqual([false, true]);
  // The empty entry comes from "Dr Ng": splitting an empty `specialtyText` gives one empty string,
  // which sorts first.
  expect(open().allSpecialties).toEqual(['All specialties', '', 'Cardiology', 'Surgery']);
});

test('a clinic of the directory can’t be deleted, even when it is connected', () => {
  const viewModel = open([], { shareId: 's1' });
  // Without a `viewMode`, the `shareId` alone allows deletion.
  expect(viewModel.allowDelete).toBe(true);
  viewModel.setOptions({ viewMode: 'foundVerifiedDoctorMode' });
  expect(viewModel.allowDelete).toBe(false);
});
