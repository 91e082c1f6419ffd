// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { createApp, nextTick } from 'vue';
import { fakeServices } from '../../shell/fake-services';
import { ActiveProfileService } from '../../shell/storage/active-profile-service';
import { servicesKey } from '../../shell/use-services';
import ProfileIndicator from './ProfileIndicator.vue';

const emil = { _id: 'emil' };

// The second column is what the device remembers from an earlier visit. With nothing remembered,
// room is kept even for somebody who turns out to have no family.
test.each([
  ['somebody alone on their first visit', null, [], true],
  ['a family on its first visit', null, [emil], true],
  ['somebody alone', 'false', [], false],
  ['a family', 'true', [emil], true],
])('above the records of %s there is room for a name from the start, and a name in it, or neither', async (...row) => {
  const [, known, familyMembers, hasRoom] = row;
  localStorage.clear();
  // The key begins with the user's id. It has to be stored before the service is created, so that
  // the service can find it.
  if (known) localStorage.setItem('norahasFamilyMembers', known);
  const customData = { featureFlags: { enableFamilyAccounts: true } };
  const user = { id: 'nora', isShare: false, customData, getFeatureFlag: async () => true } as never;
  const activeProfileService = new ActiveProfileService({ user });
  // Reading the profile reports whether there is a family, which must not change the room already
  // given.
  const profile = async () => activeProfileService.setHasFamilyMembers(familyMembers.length > 0);
  const profileService = { current: { firstName: 'Nora', familyMembers }, profile, bind: () => () => {} } as never;
  const services = { activeProfileService, featureParts: { ready: async () => {} }, profileService, user };
  const page = createApp(ProfileIndicator).provide(servicesKey, fakeServices(services as never));
  const root = document.createElement('div');
  page.mount(root);
  // Checked right after mounting, before any promise has settled.
  expect(root.querySelector('p') !== null).toBe(hasRoom);
  // The timer lets pending promises settle, and `nextTick` then lets Vue update the page.
  await new Promise((resolve) => setTimeout(resolve));
  await nextTick();
  // "N" is Nora's initial, so the room must be filled.
  expect([root.querySelector('p') !== null, root.textContent!.includes('N')]).toEqual([hasRoom, hasRoom]);
  page.unmount();
});
