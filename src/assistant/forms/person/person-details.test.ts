/*
 * Checks how a view model for personal details combines the profile, the details saved earlier and
 * the settings of a form, and what it passes on at the end. `details` builds the view model on
 * stubbed services, loads it and waits for its data. The tests then edit `personalData` and call
 * `onContinue`, which either shows a message or triggers `done`. The stubs record these calls, so
 * `result` can read the outcome from the latest one.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import { homeTable } from '../../../localization/texts/tables';
import type { PatientProfile } from '../../../profile';
import { fakeServices } from '../../../shell/fake-services';
import type { PatientDetailsSettings } from '../../model/medical-form';
import type { MedicalFormSavingService } from '../medical-form-saving-service';
import { FillPersonDetailsViewModel } from './fill-person-details-view-model';

/**
 * One test writes the German table into the shared `texts` object. This copy is written back after
 * each test, or later tests would see German labels.
 */
const english = { ...texts };
afterEach(() => void Object.assign(texts, english));

const profile: PatientProfile = {
  firstName: 'Emma',
  lastName: ' Jensen ',
  sex: 2,
  birthDate: { day: 1, month: 3, year: 1986 },
  patientPhone: { code: '44', phoneNumber: '20 123' },
  personalEmail: 'emma@example.com',
  allergies: ['Nuts', 'Pollen'],
};

async function details(patientDetails: PatientDetailsSettings, saved: Record<string, string> | null = null) {
  const showMessage = vi.fn();
  const progress = { getPatientDetails: () => saved, savePatientDetails: vi.fn() };
  const services = fakeServices({
    dialogs: { showMessage },
    profileService: { profile: async () => profile },
    viewService: { navigateToView() {}, showLoading() {} } as never,
  });
  const vm = new FillPersonDetailsViewModel(services, progress as unknown as MedicalFormSavingService);
  const done = vi.fn();
  vm.bind('done', done);
  vm.load(undefined, { medicalFormData: { formName: '', patientDetails } });
  // `load` returns before the profile has arrived. The wait ends at a first name that isn't empty,
  // so the profile or `saved` has to contain one.
  await vi.waitFor(() => expect(vm.personalData.firstName).toBeTruthy());
  // Undefined as long as `done` hasn't been triggered.
  const result = () => done.mock.lastCall?.[0].result.patientData;
  return { progress, result, showMessage, vm };
}

test('the record of the person fills the form, and the form says what it shows', async () => {
  const { result, vm } = await details({
    customProps: { customProp1: { label: 'City', patientProp: 'address.city' } },
    customLabels: { customProp2: 'Shoe size' },
  });
  // `customProp3` is missing from its group because the settings give it neither a label nor a
  // property.
  expect(vm.groups[1]).toEqual(['dateOfBirth', 'gender', 'occupation', 'customProp1', 'customProp2']);
  expect(vm.hasUnsavedChanges()).toBe(false);
  vm.personalData.customProp2 = ' 39 ';
  expect(vm.hasUnsavedChanges()).toBe(true);
  await vm.onContinue();
  expect(vm.hasUnsavedChanges()).toBe(false);
  // The order is that of `visibleFields`: standard fields, then the names in `customLabels`, then
  // those in `customProps`. That puts `customProp2` before `customProp1`, whose value is empty
  // because the profile has no address.
  expect(result().patientProps.map(({ name, value }: Record<string, string>) => [name, value])).toEqual([
    ['firstName', 'Emma'],
    ['lastName', 'Jensen'],
    ['dateOfBirth', '01 Mar 1986'],
    ['gender', 'Female'],
    ['occupation', ''],
    ['knownAllergies', 'Nuts\nPollen'],
    ['phoneNumber', '+44 20 123'],
    ['email', 'emma@example.com'],
    ['address', ''],
    ['customProp2', '39'],
    ['customProp1', ''],
  ]);
});

test('what was entered before wins over the record', async () => {
  const { result, vm } = await details({ visibleProps: ['phoneNumber'] }, { firstName: 'Em', phoneNumber: '112' });
  await vm.onContinue();
  expect(result()).toEqual({ patientProps: [{ label: 'Phone number', name: 'phoneNumber', value: '112' }] });
});

// Each row has a title, the stored gender, the settings and the expected choice. A stored code
// such as "1" is shown in the current language. A stored name has to be in the current list, or
// the first choice replaces it.
test.each<[string, string, PatientDetailsSettings, string]>([
  ['the one that was chosen, in another language', '1', {}, 'Männlich'],
  ['as an earlier version has kept it', 'Männlich', {}, 'Männlich'],
  ['none that the list lacks', 'Male', {}, 'Nicht angegeben'],
  ['a doctor’s own list', 'Frau', { genderList: ['Bitte wählen', 'Frau'] }, 'Frau'],
])('the sex of a half-filled form: %s', async (_, kept, settings, expected) => {
  Object.assign(texts, homeTable('de'));
  const { progress, vm } = await details(settings, { firstName: 'Emma', gender: kept });
  expect(vm.personalData.gender).toBe(expected);
  await vm.onContinue();
  if (kept === '1') expect(progress.savePatientDetails.mock.lastCall![0]).toMatchObject({ gender: '1' });
});

test('required details and the terms are needed before the form goes on', async () => {
  const { progress, result, showMessage, vm } = await details({
    visibleProps: ['email'],
    requiredProps: ['firstName', 'gender', 'occupation'],
    genderList: ['Choose', 'Woman'],
    confirmShort: 'I agree',
    confirmationText: 'All the terms',
  });
  // Now three details are missing: a name of spaces only, the occupation, and the gender, because
  // "Female" from the profile isn't in the form's own list and gives way to its first choice,
  // "Choose".
  vm.personalData.firstName = ' ';
  await vm.onContinue();
  expect(showMessage).toHaveBeenLastCalledWith('Please fill: First name, Gender, Occupation');
  expect(vm.problemWith('occupation')).toBe('Please fill: Occupation');
  Object.assign(vm.personalData, { firstName: 'E', gender: 'Woman', occupation: 'Pilot' });
  expect(vm.problemWith('occupation')).toBe('');
  await vm.onContinue();
  expect(showMessage).toHaveBeenLastCalledWith("Please confirm you agree with the specialist's terms.");
  // Neither of the two refusals has saved anything or triggered `done`.
  expect([progress.savePatientDetails.mock.calls, result()]).toEqual([[], undefined]);
  vm.confirmed = true;
  await vm.onContinue();
  expect(result()).toMatchObject({ agreedText: 'All the terms', patientProps: [{ name: 'email' }] });
});

test('nobody has to agree where it is only offered', async () => {
  const { result, vm } = await details({ confirmShort: 'News?', confirmationText: 'All', confirmNotRequired: true });
  await vm.onContinue();
  expect(result()).not.toHaveProperty('agreedText');
});
