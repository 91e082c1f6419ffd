/*
 * Checks how the profile form is opened and saved, and what happens to the name in the site's
 * menu. `open` builds the services around one profile, opens its form and only then changes the
 * active person. The tests then save through the binding service and look at the recorded calls.
 * The fakes share the list `calls`, so the order of saving and synchronising can be compared.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { config } from '../config';
import { featuresConfig } from '../config/features-config';
import { texts } from '../localization';
import { homeTable } from '../localization/texts/tables';
import { fakeServices } from '../shell/fake-services';
import { RequestError } from '../shell/requests/request-error';
import { ProfileEditViewModel } from './edit/profile-edit-view-model';
import type { PatientProfile } from './model/patient-profile';
import { ProfileBindingService } from './profile-binding-service';
import { valueConverter } from './rules/value-converter';
import { ProfileSpecificFields } from './specific/profile-specific-fields';
import { WeightHeightService } from './weight-height/weight-height-service';

const updateName = vi.fn();

beforeEach(() => {
  Object.assign(texts, homeTable('en'), { _language: 'en' });
  // The features are copied, so that a change in one test can't reach the next one.
  Object.assign(config, { featuresConfig: structuredClone(featuresConfig), isWhiteLabel: false });
  // The menu of the site is a global object, so its fake has to be removed after each test.
  vi.stubGlobal('customMenuModule', { updateName });
  updateName.mockClear();
});
afterEach(() => vi.unstubAllGlobals());

const martha: PatientProfile = { _id: 'a', userId: '1', firstName: 'Martha', lastName: 'Jensen' };
/**
 * `parentId` is what makes her a family member rather than the account holder.
 */
const sofie: PatientProfile = { _id: 'b', userId: '2', parentId: '1', firstName: 'Sofie', lastName: 'Jensen' };

/**
 * `activeId` is the person who becomes active after the form has been opened. By default nobody
 * else does.
 */
async function open(profile: PatientProfile, activeId = profile.userId!) {
  let active = profile.userId!;
  const calls: string[] = [];
  // Notes the person of the record that is passed, not the active one, so a save for the wrong
  // person would show.
  const updateProfileEntity = vi.fn(
    async (_fields: object, { userId }: PatientProfile) => void calls.push(`save as ${userId}`),
  );
  const updateProfileObject = vi.fn();
  const showMessage = vi.fn();
  const navigateToView = vi.fn();
  const services = fakeServices({
    activeProfileService: {
      getId: () => active,
      setId: (id) => {
        active = id;
      },
    },
    dialogs: { showMessage },
    loadingTool: { guardSlowSave: (work) => work },
    moduleService: { bind: (() => {}) as never },
    profileNames: { editViewModel: ProfileEditViewModel, specific: new ProfileSpecificFields() },
    profileService: {
      bind: () => () => {},
      current: profile,
      getDefaultCountryCode: () => '+1',
      profile: async () => profile,
      updateProfileEntity: updateProfileEntity as never,
      updateProfileObject,
    },
    requests: {
      postJSON: (async (url: string) => {
        calls.push(url);
        return { profile: { familyMembers: [{ _id: '2', firstName: 'Sophie' }] } };
      }) as never,
    },
    user: { id: '1', getFeatureFlag: async () => undefined },
    viewService: { navigateToView },
    weightHeightService: new WeightHeightService(valueConverter),
  });
  const binding = new ProfileBindingService(services);
  // Has to run before the switch below, because the form belongs to the profile that is read here.
  await binding.onEditProfile();
  active = activeId;
  return { binding, calls, navigateToView, showMessage, updateProfileEntity, updateProfileObject };
}

test('the menu of the site has both names at once, and the old ones again when the save fails', async () => {
  const { binding, updateProfileEntity } = await open(martha);
  // Refuses only the next save.
  updateProfileEntity.mockRejectedValueOnce(new RequestError('offline', 0));
  await expect(binding.onEditProfileDone({ updatedProfile: { firstName: 'Marta' } })).rejects.toThrow();
  // The update has no last name, so "Jensen" comes from the profile. After the failure both names
  // come from the unchanged profile.
  expect(updateName.mock.calls).toEqual([
    ['Marta', 'Jensen'],
    ['Martha', 'Jensen'],
  ]);
});

test("a member's new name goes to the family and not to the menu", async () => {
  const { binding, calls, updateProfileObject } = await open(sofie);
  await binding.onEditProfileDone({ updatedProfile: { firstName: 'Sophie' } });
  // The list of the family is synchronised after the record is saved, since the service has to
  // know the new name by then.
  expect(calls).toEqual(['save as 2', 'syncFamilyMembers']);
  expect(updateProfileObject).toHaveBeenCalledWith({ ...sofie, familyMembers: [{ _id: '2', firstName: 'Sophie' }] });
  expect(updateName).not.toHaveBeenCalled();
});

test('a form saves its own person, also when another one has become active meanwhile', async () => {
  // The form is Martha's, whose id is 1, while person 2 is active when it is saved.
  const { binding, calls } = await open(martha, '2');
  await binding.onEditProfileDone({ updatedProfile: { firstName: 'Marta' } });
  expect(calls).toEqual(['save as 1']);
});

test('without any record of the person there is nothing to edit', async () => {
  // This profile has no `_id`, so the message is shown and no view is opened.
  const { navigateToView, showMessage } = await open({ bloodPressure: {}, userId: '1' });
  expect([navigateToView.mock.calls.length, showMessage.mock.calls]).toEqual([0, [[texts.offlineModeMessage]]]);
});
