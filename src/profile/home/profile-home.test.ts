import { beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import type { FamilyMember } from '../model/family';
import type { PatientProfile } from '../model/patient-profile';
import { ageOf, bloodTypeOf } from './person-facts';
import { ProfileHomeViewModel } from './profile-home-view-model';
import { readingsOf } from './readings';

beforeEach(() => Object.assign(texts, homeTable('en'), { _language: 'en' }));

const sofie = { _id: 'sofie', firstName: 'Sofie', lastName: 'Jensen' } as FamilyMember;
const martha: PatientProfile = { userId: 'martha', firstName: ' Martha ', lastName: '', familyMembers: [sofie] };

function open(activeId: string) {
  const state = { activeId };
  const announce = vi.fn();
  const services = fakeServices({
    activeProfileService: {
      getId: () => state.activeId,
      setId: (id) => {
        state.activeId = id;
      },
      setHasFamilyMembers: () => {},
    },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    profileRows: [],
    profileService: {
      bind: () => () => {},
      profile: async () => (state.activeId === 'sofie' ? { ...sofie, parentId: 'martha' } : martha) as PatientProfile,
      updateProfileObject: announce,
    },
    user: { id: 'martha', isShare: false, getFeatureFlag: async () => true },
  });
  return { announce, home: new ProfileHomeViewModel(services) };
}

const chosen = (home: ProfileHomeViewModel) => home.formattedFamilyMembers.find(({ selected }) => selected)?.name;

test('the switcher names the user first, and somebody who left the family leaves the user chosen', async () => {
  const { home } = open('removed');
  await home.load();
  expect(home.formattedFamilyMembers.map(({ name }) => name)).toEqual(['You', 'Sofie']);
  expect([chosen(home), home.getName, home.getInitials]).toEqual(['You', 'Martha', 'M']);
});

test('the person already shown is not read again; another one is announced to all screens', async () => {
  const { announce, home } = open('martha');
  await home.load();
  await home.selectFamilyMember('martha');
  expect(announce).not.toHaveBeenCalled();
  await home.selectFamilyMember('sofie');
  expect([chosen(home), announce.mock.lastCall?.[0].firstName]).toEqual(['Sofie', 'Sofie']);
});

test('a share without the profile says so, and offers no family', async () => {
  const { home } = open('martha');
  home.rebind(null);
  expect([home.getName, home.facts, home.readings, home.formattedFamilyMembers]).toEqual(['Not shared', [], [], []]);
});

test.each([
  [{ birthDate: { day: 24, month: 12, year: 2000 } }, 25],
  [{ birthDate: { day: 23, month: 12, year: 2000 } }, 26],
  [{ birthYear: 1990 }, 36],
  [{}, undefined],
])('the age of %j', (record, age) => {
  expect(ageOf(record, new Date(2026, 11, 23))).toBe(age);
});

test.each([
  [{ bloodType: 'A', rhesusFactor: 1 }, 'A−'],
  [{ bloodType: 'AB', rhesusFactor: 0 }, 'AB+'],
  [{ bloodType: 'A', rhesusFactor: null }, 'A'],
  [{ bloodType: null, rhesusFactor: 1 }, ''],
] as const)('the blood type of %j', (record, text) => {
  expect(bloodTypeOf(record)).toBe(text);
});

test('readings stand in the units that the person sees', () => {
  const dateChanged = '2026-05-01';
  const record: PatientProfile = {
    weight: 152.1,
    weightUnit: 1,
    oldWeights: [
      { oldValue: null, dateChanged },
      { oldValue: 158, dateChanged },
    ],
    bloodPressure: { systolic: 128, diastolic: 81 },
  };
  expect(readingsOf(record)).toEqual([
    { key: 'bloodPressure', label: 'Blood Pressure', value: '128/81', unit: 'mmHg', trend: [128] },
    { key: 'weight', label: 'Weight', value: '69', unit: 'kg', trend: [71.67, 68.99] },
  ]);
});
