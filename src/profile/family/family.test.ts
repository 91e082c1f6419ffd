/*
 * Runs the real family service, list and forms against a backend that exists only in memory. A
 * test that needs them calls `open`, which builds fresh fakes around one `family` object. The test
 * then changes that object to play another device or a slow service, and makes single requests
 * fail to play a bad connection. What counts afterwards is which requests were posted, which rows
 * the list has, and whether the form was left. The last three tests call the functions for rows
 * and texts directly.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import { heldBy, waysOut } from '../../shell/navigation/opened-form';
import { RequestError } from '../../shell/requests/request-error';
import type { FamilyMember, RelatedProfile, Relationship } from '../model/family';
import type { PatientProfile } from '../model/patient-profile';
import { valueConverter } from '../rules/value-converter';
import { WeightHeightService } from '../weight-height/weight-height-service';
import { birthDateText } from './details/nested-member-view-model';
import { RelatedProfileViewModel } from './details/related-profile-view-model';
import { FamilyMemberEditViewModel } from './edit/family-member-edit-view-model';
import { type Family, FamilyService } from './family-service';
import { FamilyViewModel } from './list/family-view-model';
import { dependsOn, makeFamilyMemberFromObj, relatedRow } from './relatives';

// The expectations compare English texts, so the shared `texts` object is filled with the English
// table before each test.
beforeEach(() => Object.assign(texts, homeTable('en'), { _language: 'en' }));

const member = (fields: Partial<FamilyMember>) => makeFamilyMemberFromObj(fields);
const sofie = member({ _id: 's', firstName: 'Sofie', lastName: 'Jensen', relationship: 1, height: 64, heightUnit: 1 });
/**
 * The id and the address are the same for each relative made here. The service recognizes
 * invitations by the address, so two of these objects count as two invitations to one person.
 */
const invited = (relationship: Relationship, status?: string): RelatedProfile => ({
  relatedProfileId: 'r',
  firstName: '',
  lastName: '',
  relationship,
  status,
  invitation: { email: 'nina@example.com' },
});

function open() {
  const family: Family = { subAccounts: [sofie], individualAccounts: [invited(5)] };
  const postJSON = vi.fn(async (_path: string, _body?: object) => ({ profile: { familyMembers: [sofie] } }));
  // Each read returns a copy, as a real response would. Without it, a list read before a save
  // would change together with `family`, and the service couldn't tell an entry that arrived later
  // from one that it knew before.
  const getJSON = vi.fn(async () => structuredClone(family));
  /** data that the members' own records have in addition to the family's list */
  const own: PatientProfile = {};
  const [leave, showConfirm, showMessage] = [vi.fn(), vi.fn(async () => true), vi.fn()];
  const guard = <Value>(work: Promise<Value>) => work;
  // `getViewModel` names `list` before its declaration. That works because it is called only after
  // `open` has created the list. It ignores which view is asked for, so the service finds this
  // list without any navigation.
  const services = fakeServices({
    activeProfileService: { getId: () => null },
    dialogs: { showConfirm, showConfirmWithOptions: showConfirm, showMessage },
    loadingTool: { guardSlowSave: guard, guardSlowDelete: guard, tellSaved: () => {} },
    profileService: { current: { patientPhone: { code: '44', phoneNumber: '1' } }, updateProfileObject: vi.fn() },
    reports: { trackError: vi.fn() },
    requests: {
      ajax: (async () => [own]) as never,
      apiUrl: (path) => path,
      getJSON: getJSON as never,
      postJSON: postJSON as never,
    },
    user: { getFeatureFlag: async (name) => name === 'enableRelatedAccounts' },
    viewService: { getViewModel: (() => list) as never, leave },
    weightHeightService: new WeightHeightService(valueConverter),
  });
  // Heights are typed in centimetres from here on, while the requests carry the converted value.
  services.weightHeightService.initConfig({ isImperial: false });
  services.familyService = new FamilyService(services);
  const list = new FamilyViewModel(services);
  // Builds the form as `showAddEditFamilyMember` does, but without reading the member first. So a
  // test decides with `source` how old the form's data is.
  const edit = async (source: Partial<FamilyMember> = {}, onSaved?: (saved: FamilyMember) => void) => {
    const form = new FamilyMemberEditViewModel(services, member(source), onSaved);
    await form.load();
    return form;
  };
  return { edit, family, getJSON, list, leave, own, postJSON, services, showConfirm, showMessage };
}

test('a new member is a child until somebody says otherwise, and needs both names', async () => {
  const { edit, leave, postJSON } = open();
  const form = await edit();
  expect([form.relationship, form.sex, form.phoneCode, form.showTypeOfAccount]).toEqual([1, '', '+44', true]);
  // The space at the end must be gone in the request below.
  form.firstName = 'Jonas ';
  await form.onDone();
  expect([form.problemWith('lastName'), postJSON.mock.calls.length]).toEqual(['Please enter a valid name', 0]);
  form.lastName = 'Jensen';
  form.height = '20';
  await form.onDone();
  expect(form.problemWith('height')).toMatch(/between 30 and 250/);
  form.height = '178';
  await form.onDone();
  // The height is 178 / 2.54 = 70.08, rounded to two decimals. The fields have no `_id`, which is
  // why the service adds a member and doesn't edit one.
  expect(postJSON).toHaveBeenCalledWith('addFamilyMember', {
    firstName: 'Jonas',
    lastName: 'Jensen',
    birthDate: null,
    sex: '',
    relationship: 1,
    weight: null,
    weightUnit: 1,
    height: 70.08,
    heightUnit: 1,
    personalEmail: '',
    patientPhone: { code: '44', phoneNumber: '' },
  });
  expect(leave).toHaveBeenCalledWith(form);
});

test('a failed save keeps all that was typed, and the next try sends it, and asks for the conversations’ new names', async () => {
  const { edit, leave, postJSON, services, showMessage } = open();
  // The service calls `catchUp` only after a save has succeeded, so the count shows whether the
  // failed try was mistaken for a success.
  const catchUp = vi.spyOn(services.pageLife, 'catchUp');
  const onSaved = vi.fn();
  const form = await edit(sofie, onSaved);
  form.firstName = 'Sophie';
  // Applies to the next call only. The second `onDone` gets the normal answer again.
  postJSON.mockRejectedValueOnce(new RequestError('offline', 0));
  await form.onDone();
  expect([showMessage.mock.calls.length, leave.mock.calls.length, onSaved.mock.calls.length]).toEqual([1, 0, 0]);
  expect([form.firstName, form.loading, catchUp.mock.calls.length]).toEqual(['Sophie', false, 0]);
  await form.onDone();
  expect(catchUp).toHaveBeenCalledOnce();
  expect(postJSON).toHaveBeenLastCalledWith(
    'editFamilyMember',
    expect.objectContaining({ _id: 's', firstName: 'Sophie' }),
  );
  expect(onSaved).toHaveBeenCalledWith(expect.objectContaining({ firstName: 'Sophie' }));
});

test('what another device has changed of a member stays, and the list shows it', async () => {
  const { edit, family, postJSON } = open();
  const onSaved = vi.fn();
  const form = await edit(sofie, onSaved);
  form.firstName = 'Sophie';
  // The form has already loaded, so Holm and 5 can reach the request only if the family is read
  // again during the save.
  family.subAccounts = [member({ ...sofie, lastName: 'Holm', relationship: 5 })];
  await form.onDone();
  const both = expect.objectContaining({ _id: 's', firstName: 'Sophie', lastName: 'Holm', relationship: 5 });
  expect(postJSON).toHaveBeenCalledWith('editFamilyMember', both);
  expect(onSaved).toHaveBeenCalledWith(both);
});

test('a weight that the family’s list doesn’t know yet stays when the height is entered', async () => {
  const { edit, own, postJSON } = open();
  const form = await edit({ ...sofie, height: null });
  // Changes the object that the fake already returns as the member's own record. `readMember`
  // spreads that record over the entry from the family's list, so its weight wins.
  Object.assign(own, { weight: 27.56, weightUnit: 1 });
  form.height = '88';
  await form.onDone();
  expect(postJSON).toHaveBeenCalledWith('editFamilyMember', expect.objectContaining({ weight: 27.56, height: 34.65 }));
});

// Names and birth date decide whether two members are the same. Neither this form nor Sofie has a
// birth date, so they match, and the check before sending throws before anything is posted.
test('who was added on another device isn’t added again', async () => {
  const { edit, leave, postJSON, showMessage } = open();
  const form = Object.assign(await edit(), { firstName: 'Sofie', lastName: 'Jensen' });
  await form.onDone();
  expect(showMessage).toHaveBeenCalledWith(expect.objectContaining({ message: texts.alreadyInList }));
  expect([postJSON.mock.calls, leave.mock.calls, form.firstName]).toEqual([[], [], 'Sofie']);
});

test('nobody is born tomorrow', async () => {
  const { edit, postJSON } = open();
  const form = Object.assign(await edit(), { firstName: 'Emil', lastName: 'Jensen' });
  const tomorrow = new Date(Date.now() + 86_400_000);
  // `getMonth` counts from 0, the form's dates from 1.
  const dateObj = { day: tomorrow.getDate(), month: tomorrow.getMonth() + 1, year: tomorrow.getFullYear() };
  form.birthDate = { dateObj, validationError: false };
  await form.onDone();
  expect([form.problemWith('birthDate'), postJSON.mock.calls]).toEqual(['The date of birth must be in the past', []]);
});

test('nobody is held by a form that they only looked at, everybody by what they typed', async () => {
  const { edit } = open();
  const form = await edit(sofie);
  expect(heldBy(form)).toEqual([]);
  form.lastName = 'Holm';
  expect(heldBy(form)).toEqual(waysOut);
});

test('an invitation needs an address, and is there for another try', async () => {
  const { edit, postJSON, showMessage } = open();
  const form = await edit();
  form.isSubAccount = false;
  expect(form.inviteIsDisabled).toBe(true);
  form.relatedProfileEmail = 'nina@';
  await form.onDone();
  expect([form.problemWith('relatedProfileEmail'), postJSON.mock.calls.length]).toEqual([
    'The entered email is invalid',
    0,
  ]);
  // The request gets the address without the space, but the field keeps what was typed.
  form.relatedProfileEmail = 'nina@example.com ';
  form.relationship = 5;
  postJSON.mockRejectedValueOnce(new RequestError('offline', 0));
  await form.onDone();
  expect([showMessage.mock.calls.length, form.relatedProfileEmail]).toEqual([1, 'nina@example.com ']);
  await form.onDone();
  const invitation = { precreationData: {}, relationship: 5, relatedProfileEmail: 'nina@example.com' };
  expect(postJSON).toHaveBeenCalledWith('addRelatedProfile', invitation);
});

test('an invitation that arrives after the time-out goes out once', async () => {
  vi.useFakeTimers();
  const { edit, family, leave, postJSON } = open();
  const form = Object.assign(await edit(), { isSubAccount: false, relatedProfileEmail: 'nina@example.com' });
  postJSON.mockRejectedValueOnce(new RequestError('too slow', 0, '', true));
  await form.onDone();
  // Not awaited yet, because this try waits on the fake timers, which move only in the lines
  // below.
  const again = form.onDone();
  await vi.advanceTimersByTimeAsync(5000);
  // The service compares counts for the address: 1 before the first try, 2 now, so the invitation
  // has arrived and isn't posted again. The relationship plays no part in this, though the form
  // has another one.
  family.individualAccounts!.push(invited(5));
  await vi.runAllTimersAsync();
  await again;
  vi.useRealTimers();
  expect([postJSON.mock.calls.length, leave.mock.calls.length]).toEqual([1, 1]);
});

test('who was added without a clear answer is there once, as last typed', async () => {
  const { edit, family, leave, postJSON } = open();
  const form = Object.assign(await edit(), { firstName: 'Jonas', lastName: 'Jensen' });
  postJSON.mockRejectedValueOnce(new RequestError('gateway', 504));
  await form.onDone();
  expect(leave).not.toHaveBeenCalled();
  // The request seemed to fail, but the slow service has stored the member in the meantime.
  family.subAccounts!.push(member({ _id: 'j', firstName: 'Jonas', lastName: 'Jensen' }));
  // The relationship isn't part of what identifies a member. So the second try still recognizes
  // Jonas as the one it added, and corrects him with an edit under the id `j`.
  form.relationship = 5;
  await form.onDone();
  expect(postJSON.mock.calls.map(([path]) => path)).toEqual(['addFamilyMember', 'editFamilyMember']);
  expect(postJSON).toHaveBeenLastCalledWith('editFamilyMember', expect.objectContaining({ _id: 'j', relationship: 5 }));
  expect(leave).toHaveBeenCalledWith(form);
});

// The order matters: the second read hangs, the removal starts a third one, and then the second
// one answers with Sofie still in it. Its number is no longer the latest, so the answer is
// dropped.
test('a read that began before a removal doesn’t bring the person back', async () => {
  const { family, getJSON, list, postJSON } = open();
  await list.load();
  let answer!: (family: Family) => void;
  getJSON.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
  const reading = list.load();
  // `load` waits for the feature flag before it reads. Without this wait, the removal's own read
  // could take the hanging answer instead.
  await vi.waitFor(() => expect(getJSON).toHaveBeenCalledTimes(2));
  postJSON.mockResolvedValueOnce({ profile: { familyMembers: [] } });
  // The read after the removal fails, so the empty list can come only from the response to the
  // removal. That response has no relatives, whose row therefore stays.
  getJSON.mockRejectedValueOnce(new RequestError('offline', 0));
  await list.remove(list.familyMembers[0]!);
  answer(family);
  await reading;
  expect([list.familyMembers.length, list.relatedProfiles.length]).toEqual([0, 1]);
});

test('who can’t be removed stays in the list, and the text says why', async () => {
  const { list, postJSON, showMessage } = open();
  await list.load();
  // After the failure the service reads the family again. The invitation is still in it, so the
  // error stands and the row isn't taken out.
  postJSON.mockRejectedValueOnce(new RequestError('offline', 0));
  await list.remove(list.relatedProfiles[0]!);
  expect([list.relatedProfiles.length, showMessage.mock.calls.length]).toEqual([1, 1]);
});

test('an invitation that was taken back elsewhere can’t be sent again, and leaves the list', async () => {
  const { family, leave, list, postJSON, services, showMessage } = open();
  await list.load();
  const relative = new RelatedProfileViewModel(services, list.relatedProfiles[0]!);
  // The invitation still exists here, so this failure must not close the screen.
  postJSON.mockRejectedValueOnce(new RequestError('Too many at once', 429));
  await relative.sendAgain();
  expect(leave).not.toHaveBeenCalled();
  family.individualAccounts = [];
  postJSON.mockRejectedValueOnce(new RequestError('This invitation does not exist any more.', 400));
  await relative.sendAgain();
  expect(showMessage).toHaveBeenCalledWith(expect.objectContaining({ status: 400 }));
  expect([leave.mock.lastCall, list.relatedProfiles]).toEqual([[relative], []]);
  family.individualAccounts = [invited(5, 'accepted')];
  // Coming back to the foreground starts a read that nobody awaits, hence the `waitFor`.
  services.appState.trigger('running', {});
  await vi.waitFor(() => expect(list.relatedProfiles).toMatchObject([{ isAccepted: true }]));
});

test('the patient can’t part from those who look after them', () => {
  const all: Relationship[] = [1, 2, 3, 4, 5, 6, 7, 8, 11, 12, 13, 14];
  expect(all.filter(dependsOn)).toEqual([11, 12, 13, 14]);
});

// A missing status counts as accepted. Both names are empty, so the address takes the place of the
// name, and there are no initials.
test.each([
  [undefined, true],
  ['accepted', true],
  ['pending', false],
])('an invitation with the status %s', (status, isAccepted) => {
  const row = relatedRow(invited(5, status));
  expect([row.isAccepted, row.fullName, row.initials]).toEqual([isAccepted, 'nina@example.com', '']);
});

test.each([
  [{ day: 14, month: 3, year: 1968 }, '14 Mar 1968 (58 years old)'],
  [{ day: 23, month: 12, year: 2025 }, '23 Dec 2025 (1 year old)'],
  [{ day: 24, month: 12, year: 2025 }, '24 Dec 2025 (< 1 year old)'],
  [{ day: 24, month: 12 }, 'Not set'],
  [null, 'Not set'],
])('somebody born on %j', (birthDate, text) => {
  // Today is 23 December 2026, as months count from 0 here. Somebody born on 23 December 2025
  // turns 1 on this very day, and somebody born a day later is still under 1. The text has
  // non-breaking spaces, which are replaced so that the table can use normal ones.
  expect(birthDateText(birthDate, new Date(2026, 11, 23)).replaceAll('\u00a0', ' ')).toBe(text);
});
