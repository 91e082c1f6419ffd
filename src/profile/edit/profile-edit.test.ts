/*
 * Exercises the profile form from opening to leaving, with a real weight and height service and
 * real tracking of unsaved changes, but fake requests and storage. `open` builds a form from a
 * record and hands out the fakes. A test then types into the form, may change what
 * `readStoredProfile` returns to imitate another device, and calls `onDone`. What reaches `save`
 * shows which entries count as the user's own changes, and `leave` shows whether the form closed.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { config } from '../../config';
import { featuresConfig } from '../../config/features-config';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import { ownChanges } from '../../shell/forms/own-changes';
import { UnsavedChangesService } from '../../shell/navigation/unsaved-changes-service';
import { RequestError } from '../../shell/requests/request-error';
import type { PatientProfile } from '../model/patient-profile';
import { valueConverter } from '../rules/value-converter';
import { ProfileSpecificFields } from '../specific/profile-specific-fields';
import { WeightHeightService } from '../weight-height/weight-height-service';
import { ProfileEditViewModel } from './profile-edit-view-model';

beforeEach(() => {
  Object.assign(texts, homeTable('en'), { _language: 'en' });
  // The clone keeps a test that switches on `profileMiddleNameEnabled` from changing the imported
  // defaults for later tests. With `isWhiteLabel` set, `contactInfoVisible` is true, and without
  // that the email address wouldn't be checked.
  Object.assign(config, { featuresConfig: structuredClone(featuresConfig), isWhiteLabel: true });
});

const martha: PatientProfile = {
  _id: 'profile-1',
  firstName: 'Martha',
  lastName: 'Jensen',
  birthYear: 1968,
  birthDate: { day: 14, month: 3, year: 1968 },
  sex: 2,
  allergies: ['Penicillin'],
  patientPhone: { code: '44', phoneNumber: '2012345678' },
  personalEmail: 'martha@example.com',
  weight: 150.03,
  weightUnit: 1,
  height: 70,
  heightUnit: 1,
  coreSharedProfile: {
    region: null,
    state: null,
    sexAtBirth: null,
    patientTimezone: 'Europe/London',
    insurances: [{ id: '7', name: 'Linden Health', code: 'LH-1' }],
    city: 'London',
  },
  eyeColor: 'Green',
  hairColor: '',
  bloodType: 'A',
  rhesusFactor: 0,
};

function open(record: PatientProfile = martha) {
  const postJSON = vi.fn(async (_url: string, _body: unknown): Promise<object> => ({ hasError: false }));
  // Receives only the first argument of `onEditProfileDone`, so the assertions needn't match the
  // form that is passed as the second.
  const save = vi.fn(async (_done: { updatedProfile: Partial<PatientProfile> | null }) => {});
  // By default the stored record is the one the form was opened with, as if no other device had
  // saved anything.
  const readStoredProfile = vi.fn(async () => record);
  const leave = vi.fn();
  const showMessage = vi.fn();
  const services = fakeServices({
    dialogs: { showMessage },
    loadingTool: { guardSlowSave: (work) => work, tellSaved: () => {} },
    profileBindingService: { onEditProfileDone: (done) => save(done) },
    profileNames: { specific: new ProfileSpecificFields() },
    profileService: { getDefaultCountryCode: () => '+359', readStoredProfile },
    requests: { postJSON: postJSON as never },
    viewService: { leave, unsavedChangesOf: () => changes },
    weightHeightService: new WeightHeightService(valueConverter),
  });
  const edit = new ProfileEditViewModel(services, record);
  // The form needs the services and this object needs the form, so `unsavedChangesOf` reads
  // `changes` only when it is called. A call from the form's constructor would fail, because the
  // constant isn't initialized by then.
  const changes = new UnsavedChangesService(services, edit);
  return { edit, leave, postJSON, readStoredProfile, save, showMessage };
}

test('nothing typed: nothing is sent and nobody is asked, however the values are rounded', async () => {
  const { edit, leave, postJSON, save } = open();
  expect(edit.hasUnsavedChanges()).toBe(false);
  await edit.onDone();
  expect([postJSON.mock.calls, save.mock.calls]).toEqual([[], []]);
  expect(leave).toHaveBeenCalledOnce();
});

test('a newcomer who has only looked isn’t asked either', () => {
  const { edit } = open({ _id: 'new', firstName: 'Nora', lastName: 'Lind', allergies: [], weight: null, height: null });
  expect(edit.hasUnsavedChanges()).toBe(false);
  // The weight was untouched, so `rebind` shows the new one and moves `opened` and the kept
  // entries along with it. Otherwise, the measured value would look like something the user had
  // typed.
  edit.rebind({ ...edit.profile, weight: 158.73 });
  expect([edit.weight, edit.hasUnsavedChanges()]).toEqual(['158.73', false]);
  edit.weight = '160';
  expect(edit.hasUnsavedChanges()).toBe(true);
});

test('a newcomer’s form closes when the record has by now what it lacked, from another device or a save without an answer', async () => {
  const nora = { _id: 'new', firstName: 'Nora', lastName: 'Lind' };
  const { edit, leave, readStoredProfile, save } = open(nora);
  // The stored record now has an email address, a phone number and more that the form still shows
  // as empty. These empty fields must neither be sent nor keep the form open after the save.
  readStoredProfile.mockResolvedValue({ ...martha, ...nora });
  edit.lastName = 'Berg';
  await edit.onDone();
  expect(save.mock.calls).toEqual([[{ updatedProfile: { lastName: 'Berg' } }]]);
  expect(leave).toHaveBeenCalledOnce();
});

test('only what differs is saved, in stored units; the service sees the whole record before', async () => {
  const { edit, postJSON, save } = open();
  // `noAllergiesExplicit` has an effect only when the list of allergies is empty, so the result is
  // null only because the one row is deleted below.
  Object.assign(edit, {
    lastName: 'Berg ',
    weight: '80',
    noAllergiesExplicit: true,
    selectedBloodType: edit.bloodTypes[8],
  });
  edit.onSelectedCodeOptionChange('Bulgaria +359');
  // An empty date without an error is accepted. It clears both stored fields: the date becomes
  // null and the year an empty string.
  edit.onDateBirthChange({ dateObj: null, validationError: null });
  edit.onDeleteAllergy({ data: edit.allergies[0]! });
  await edit.onDone();
  const updatedProfile = {
    lastName: 'Berg',
    weight: 176.37,
    allergies: null,
    birthDate: null,
    birthYear: '',
    patientPhone: { code: '359', phoneNumber: '2012345678' },
    bloodType: 'AB',
    rhesusFactor: 1,
  };
  expect(save).toHaveBeenCalledWith({ updatedProfile });
  // The check gets the stored record with the changes laid over it, so that rules about several
  // fields can see the unchanged ones too.
  expect(postJSON).toHaveBeenCalledWith('validateProfileFields', { profile: { ...martha, ...updatedProfile } });
});

// `#hasProblem` stops at the first problem, in the order date, email, names, measures, so each row
// breaks just one rule. The name rule applies only to records with a `parentId`, which is why that
// row adds one.
test.each<[string, Partial<ProfileEditViewModel>, PatientProfile, string, string]>([
  [
    'half a date',
    { editBirthDate: { dateObj: null, validationError: true } },
    {},
    'editBirthDate',
    'Enter a valid date of birth',
  ],
  ['no address', { personalEmail: 'martha@' }, {}, 'personalEmail', 'The email entered is invalid. Please try again.'],
  ['a member without a name', { lastName: '' }, { parentId: '1' }, 'lastName', 'Please enter a valid name'],
  ['8 metres', { height: '800' }, {}, 'height', 'Please enter a value between 30 and 250 in the height field'],
])('%s is refused beside the entry', async (_case, entries, record, field, text) => {
  const { edit, save } = open({ ...martha, ...record });
  Object.assign(edit, entries);
  await edit.onDone();
  expect([edit.problemWith(field), save.mock.calls.length]).toEqual([text, 0]);
});

// Each failure is set up for one call only, so that a second press of the button succeeds. In the
// first two rows the check stops `saveChanges` before it gets to the save.
test.each<[string, (parts: ReturnType<typeof open>) => void, unknown]>([
  [
    'the service refuses without a word',
    ({ postJSON }) => postJSON.mockResolvedValueOnce({ hasError: true }),
    new RequestError('Server error occurred. Please try again or contact our support.', 400),
  ],
  [
    'the check fails',
    ({ postJSON }) => postJSON.mockRejectedValueOnce(new RequestError('offline', 0)),
    new RequestError('offline', 0),
  ],
  [
    'the save fails',
    ({ save }) => save.mockRejectedValueOnce(new RequestError('offline', 0)),
    new RequestError('offline', 0),
  ],
])('%s: the screen stays with all that was typed, and still asks before it is left', async (_case, fail, message) => {
  const parts = open();
  const { edit, leave, showMessage } = parts;
  fail(parts);
  edit.firstName = 'Marta';
  await edit.onDone();
  expect(showMessage).toHaveBeenCalledExactlyOnceWith(message, undefined, { title: texts.notSaved, needsTitle: true });
  expect([edit.firstName, edit.loading, leave.mock.calls.length]).toEqual(['Marta', false, 0]);
  // The failed save must not mark the entries as saved. Otherwise, the user could leave without
  // being asked and lose the new name.
  expect(edit.unsavedChangesService.shouldInterrupt()).toBe(true);
  await edit.onDone();
  expect([leave.mock.calls.length, edit.unsavedChangesService.shouldInterrupt()]).toEqual([1, false]);
});

test('what is typed while a save runs is not lost with the screen', async () => {
  const { edit, leave, save } = open();
  edit.firstName = 'Marta';
  // Changes the form while the save is pending. `onDone` compares the entries again after the save
  // and leaves the screen only if nothing differs.
  save.mockImplementationOnce(async () => {
    edit.lastName = 'Berg';
  });
  await edit.onDone();
  expect([leave.mock.calls.length, edit.hasProfileChanges()]).toEqual([0, true]);
});

// “Martha” is the name the form was opened with. After “Marta” has been saved, going back to it is
// a change again, so the comparison has to start from the saved value and not from the one at
// opening.
test.each(['Marta Ann', 'Martha'])(
  'a name that becomes “%s” while another is saved goes out next, and is nobody else’s change',
  async (firstName) => {
    const { edit, leave, readStoredProfile, save } = open();
    edit.firstName = 'Marta';
    save.mockImplementationOnce(async () => {
      edit.firstName = firstName;
    });
    await edit.onDone();
    expect(leave).not.toHaveBeenCalled();
    // The store now holds what the first save wrote. This must not be taken for a change from
    // another device that competes with the new name.
    readStoredProfile.mockResolvedValue({ ...martha, firstName: 'Marta' });
    await edit.onDone();
    expect(save).toHaveBeenLastCalledWith({ updatedProfile: { firstName } });
    expect(leave).toHaveBeenCalledOnce();
  },
);

test('news of the person are not overwritten by entries that nobody touched', () => {
  const { edit } = open();
  edit.firstName = 'Marta';
  edit.rebind({ ...martha, firstName: 'M.', lastName: 'Berg', weight: 160 });
  // `ownChanges` compares with `opened`, not with the newer record. So “Jensen” on the form isn't
  // a change, although the record now says “Berg”. The new weight was taken over into both the
  // form and `opened`.
  expect(ownChanges(edit.opened, edit.entered).changes).toEqual({ firstName: 'Marta' });
  // A record with another `_id` is ignored, so `profile` keeps the “M.” from the call before.
  edit.rebind({ ...martha, _id: 'profile-2', firstName: 'Sofie' });
  expect(edit.profile.firstName).toBe('M.');
});

test('what the phone has measured meanwhile shows, but never in place of what was typed', async () => {
  const { edit, save } = open();
  edit.weight = '70';
  edit.rebind({ ...martha, weight: 160, height: 72 });
  expect([edit.weight, edit.height]).toEqual(['70', '183']);
  await edit.onDone();
  // The height isn't sent, although the form now shows another one, because `opened.height` was
  // updated with it. The typed 70 is converted to the stored unit, which gives 154.32.
  expect(save).toHaveBeenCalledWith({ updatedProfile: { weight: 154.32 } });
});

test('what was put back after a lost answer stays, and is saved', async () => {
  const { edit, readStoredProfile, save } = open();
  const { weight } = edit;
  edit.weight = '96';
  save.mockRejectedValueOnce(new RequestError('offline', 0));
  await edit.onDone();
  edit.weight = weight;
  // 211.64 is the typed 96 in the stored unit: the save had arrived, and only its answer was lost.
  // The older weight that the user has put back must not be replaced by it.
  const stored = { ...martha, weight: 211.64 };
  readStoredProfile.mockResolvedValue(stored);
  edit.rebind(stored);
  expect([edit.weight, edit.hasUnsavedChanges()]).toEqual([weight, true]);
  await edit.onDone();
  // The weight equals the one at opening but differs from what is stored now, so it still has to
  // be sent.
  expect(save).toHaveBeenLastCalledWith({ updatedProfile: { weight: martha.weight } });
});

test('no half of a blood group or a birthday is another device’s', async () => {
  const { edit, readStoredProfile, save } = open();
  const birthDate = { ...martha.birthDate!, month: 4 };
  // Only the rhesus factor changes here, from 0 to 1, and the group stays A. Saved field by field,
  // it would be combined with the B from the other device. As one `blood` entry, both halves are
  // sent.
  edit.selectedBloodType = edit.bloodTypes.find(({ text }) => text === '- A')!;
  // Likewise, only the month changes. The year 1968 is sent with it, or else `birthYear` would
  // remain 1969 beside a date in 1968.
  edit.onDateBirthChange({ dateObj: birthDate, validationError: false });
  const there = { rhesusFactor: 1, bloodType: 'B', birthYear: 1969, birthDate: { ...birthDate, year: 1969 } } as const;
  readStoredProfile.mockResolvedValue({ ...martha, ...there });
  await edit.onDone();
  const updatedProfile = { bloodType: 'A', rhesusFactor: 1, birthDate, birthYear: 1968 };
  expect(save).toHaveBeenCalledWith({ updatedProfile });
});

test('what is shared with the booking platform is saved whole, and insurances stay where they are not asked for', async () => {
  const { edit, save } = open();
  // The list has to be offered before the id is set, because `chosen` takes the name “Texas” from
  // it. The automatic selection of “Not set” doesn't count as the user's choice.
  edit.shared.state.offer([
    { id: '', name: 'Not set' },
    { id: 'tx', name: 'Texas' },
  ]);
  edit.shared.state.id = 'tx';
  await edit.onDone();
  const coreSharedProfile = { ...martha.coreSharedProfile, state: { id: 'tx', name: 'Texas' }, patientTimezone: '' };
  expect(save).toHaveBeenCalledWith({ updatedProfile: { coreSharedProfile } });
});

test('first and middle name are one name, and stand apart beside it', () => {
  // Has to be set before `open`, because the form reads it once, when it is constructed.
  config.featuresConfig.profileMiddleNameEnabled = true;
  const { edit } = open({ ...martha, fullName: { firstName: 'Martha', middleName: '', lastName: 'Jensen' } });
  edit.middleName = 'Ann';
  // `entered` joins both names into `firstName`, while `fullName` keeps them apart. The last name
  // is unchanged, so it appears only as part of `fullName`.
  expect(ownChanges(edit.opened, edit.entered).changes).toEqual({
    firstName: 'Martha Ann',
    fullName: { firstName: 'Martha', middleName: 'Ann', lastName: 'Jensen' },
  });
});

// The user's own changes are the same in each row: Penicillin is removed and Pollen is added after
// Latex. They are applied to the stored list, so Nuts stays, and a Latex removed elsewhere doesn't
// come back. A stored null acts as an empty list.
test.each<[string, string[] | null, string[]]>([
  ['nothing', ['Penicillin', 'Latex'], ['Latex', 'Pollen']],
  ['an allergy', ['Penicillin', 'Latex', 'Nuts'], ['Latex', 'Pollen', 'Nuts']],
  ['that one is none', ['Penicillin'], ['Pollen']],
  ['that there are none', null, ['Pollen']],
])('another device has entered %s: own changes of the allergies join what is stored', async (_what, stored, saved) => {
  const record = { ...martha, allergies: ['Penicillin', 'Latex'] };
  const { edit, readStoredProfile, save } = open(record);
  // Rows are found by identity, so this has to be the object from `allergies` and not a copy with
  // the same name.
  edit.onDeleteAllergy({ data: edit.allergies[0]! });
  edit.addAllergy('Pollen');
  readStoredProfile.mockResolvedValue({ ...record, allergies: stored });
  await edit.onDone();
  expect(save).toHaveBeenCalledWith({ updatedProfile: { allergies: saved } });
});
