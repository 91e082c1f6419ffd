/*
 * Plays a clinic's script against the real form, to show that the published names reach the form's
 * own fields. The script fills in values while the form is being constructed, and its check holds
 * back the first save. Once the phone number is there, the second save carries the script's values
 * in the shape of the record.
 */
import { expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { homeTable } from '../../localization/texts/tables';
import { fakeServices } from '../../shell/fake-services';
import type { PatientProfile } from '../model/patient-profile';
import { valueConverter } from '../rules/value-converter';
import { ProfileSpecificFields } from '../specific/profile-specific-fields';
import { WeightHeightService } from '../weight-height/weight-height-service';
import { publishFormNames } from './names-for-scripts';
import { ProfileEditViewModel } from './profile-edit-view-model';

// biome-ignore lint/suspicious/noExplicitAny: scripts have no types
type Form = any;

test('a clinic fills fields of the profile’s form and checks them before they are saved', async () => {
  Object.assign(texts, homeTable('en'), { _language: 'en' });
  const record: PatientProfile = { _id: 'p1', allergies: ['Nuts', 'Pollen'] };
  const save = vi.fn(async (_done: { updatedProfile: Partial<PatientProfile> | null }) => {});
  const specific = Object.assign(new ProfileSpecificFields(), {
    // Runs inside the constructor, after `opened` is set, so these values count as changes and are
    // saved. Setting `region` passes on only the id; the saved name is looked up in `regions`.
    initializeEditAfter(form: Form) {
      form.regions = [{ id: 'N', name: 'North' }];
      form.region = form.regions[0];
      form.city = 'Varna';
      form.onDeleteAllergy({ data: form.allergies[0] });
    },
    hasValidationError: async (form: Form) => !form.patientPhone.phoneNumber || form.region.name !== 'North',
  });
  const services = fakeServices({
    loadingTool: { guardSlowSave: (work) => work, tellSaved: () => {} },
    profileBindingService: { onEditProfileDone: (done) => save(done) },
    profileNames: { specific },
    profileService: { getDefaultCountryCode: () => '+359', readStoredProfile: async () => record },
    requests: { postJSON: (async () => ({})) as never },
    user: { getFeatureFlag: async () => undefined },
    viewService: { leave: vi.fn(), unsavedChangesOf: () => ({ discardChanges() {} }) as never },
    weightHeightService: new WeightHeightService(valueConverter),
  });
  // Has to come before the form is built. Without the accessors, the script's `regions` and `city`
  // would be plain properties that never reach `shared`.
  publishFormNames(services);
  const form: Form = new ProfileEditViewModel(services, record);
  await form.onDone();
  expect(save).not.toHaveBeenCalled();
  form.patientPhone.phoneNumber = '888';
  await form.onDone();
  // The phone code is the default "+359" without its plus sign, because the record had no phone.
  expect(save.mock.lastCall![0].updatedProfile).toMatchObject({
    allergies: ['Pollen'],
    coreSharedProfile: { city: 'Varna', region: { id: 'N', name: 'North' } },
    patientPhone: { code: '359', phoneNumber: '888' },
  });
});
