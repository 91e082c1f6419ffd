/*
 * Tests how the vitals module moves between views and where it sends people to edit weight or
 * height. `open` builds the module on fake services and returns the spies and the recorded state
 * that the tests look at.
 */
import { expect, test, vi } from 'vitest';
import type { FamilyMember, PatientProfile } from '../../profile';
import { fakeServices } from '../../shell/fake-services';
import { VitalsModule } from './vitals-module';

function open(record: PatientProfile = {}) {
  const onEditProfile = vi.fn(async () => {});
  const showAddEditFamilyMember = vi.fn();
  // Returned for whatever module name is asked for, so the tests can read `innerModule` from it.
  const profile = { innerModule: null as string | null };
  const charge: string[] = [];
  const services = fakeServices({
    familyService: { showAddEditFamilyMember },
    moduleService: {
      getModuleByName: (() => profile) as never,
      // Records each module put in charge. The last entry is the one in charge now.
      setCurrentModule: (name) => void charge.push(name),
    },
    navigation: { goBackToFirstAndWait: async () => {} },
    profileBindingService: { onEditProfile },
    profileService: { profile: async () => record },
    user: { isShare: false },
    viewService: { navigateToView: vi.fn() },
  });
  return { charge, module: new VitalsModule(services), onEditProfile, profile, showAddEditFamilyMember };
}

test('the vitals are in charge until the last of their views is left', () => {
  const { charge, module, profile } = open();
  module.openList();
  module.openDetails('weight');
  expect([charge.at(-1), profile.innerModule]).toEqual(['vitals', 'vitals']);
  // Leaving the details leads back to the list, which belongs to the vitals too, so nothing may
  // change yet.
  module.onNavigateBack({ oldView: '#vital-details', newView: '#tabstrip-profile-vitals' });
  expect(charge.at(-1)).toBe('vitals');
  module.onNavigateBack({ oldView: '#tabstrip-profile-vitals', newView: '#tabstrip-profile' });
  expect([charge.at(-1), profile.innerModule]).toEqual(['profile', null]);
});

test.each([
  ['weight', 'onWeightTapped'],
  ['height', 'onHeightTapped'],
] as const)('the row "%s" leads where an edition has put its own "%s"', (name, handler) => {
  const { module } = open();
  const own = vi.fn();
  // Replaces the handler after construction, so `openRow` has to look it up on the module when it
  // is called.
  Object.assign(module, { [handler]: own });
  module.openRow(name);
  expect(own).toHaveBeenCalledOnce();
});

// `onGoToEditProfile` leads to the weight if that is missing, otherwise to the height.
// `onHeightTapped` leads to the height even without a weight.
test.each<[PatientProfile, 'onHeightTapped' | 'onGoToEditProfile', string]>([
  [{ weight: 150 }, 'onGoToEditProfile', 'profile-edit-height'],
  [{}, 'onGoToEditProfile', 'profile-edit-weight'],
  [{}, 'onHeightTapped', 'profile-edit-height'],
])('for %j "%s" opens the profile at "%s"', async (record, method, focusElementId) => {
  const { module, onEditProfile } = open(record);
  await module[method]();
  expect(onEditProfile).toHaveBeenCalledWith({ focusElementId });
});

test('a member of the family is edited as what they are to the patient', async () => {
  // The weight differs from the one in the open record on purpose: the test expects the
  // relationship from this entry but the weight, 137, from the open record.
  const ingrid = { _id: 'ingrid', relationship: 11, weight: 130 } as FamilyMember;
  const { module, showAddEditFamilyMember } = open({
    _id: 'ingrid',
    userId: 'ingrid',
    parentId: 'martha',
    weight: 137,
    familyMembers: [ingrid],
  });
  await module.onHeightTapped();
  expect(showAddEditFamilyMember).toHaveBeenCalledWith(
    expect.objectContaining({ relationship: 11, weight: 137 }),
    undefined,
    'profile-edit-height',
  );
});
