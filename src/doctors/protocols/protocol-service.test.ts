/*
 * Runs `ProtocolService` and the catalogue's view model on fake services and checks what reaches
 * the outside: messages shown, requests posted and the number of screens left. Each test builds
 * fakes of its own, so the two constants below are all that the tests share. What the fakes return
 * decides the path, for example an empty list together with a flag or text that says whether it
 * could be read.
 */
import { expect, test, vi } from 'vitest';
import { computed } from 'vue';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import { RawService } from '../../toolkit';
import type { DoctorRecord } from '../model/doctor-record';
import { SelectProtocolViewModel } from './catalogue/select-protocol-view-model';
import type { ProtocolCatalogEntry } from './model/installed-protocol';
import { ProtocolService } from './protocol-service';

/**
 * Without `hasProviders`, `selectProtocolProvider` would go straight on to install this entry once
 * its checks have passed.
 */
const entry: ProtocolCatalogEntry = { _id: 'e1', key: 'back', name: 'Back' };
const provider = { doctorId: 'anna', isHospital: false } as DoctorRecord;

test.each([
  ['says that it is not there', false, [texts.appNotAdded]],
  ['says nothing wrong without a connection', true, []],
])('a link into an app that was removed %s', async (_, isOffline, said) => {
  const showMessage = vi.fn();
  const services = fakeServices({
    activeProfileService: { getId: () => 'sofie', isMainProfileActive: () => false },
    cacheService: {
      getInitialData: async () => [] as never,
      isObjectValidSafe: () => false,
      isUnread: () => isOffline,
      outdate() {},
    },
    dialogs: { showMessage },
    storageService: { getItem: () => null },
    user: { customData: { protocolsEnabled: true }, dates: {} },
  });
  const opening = new ProtocolService(services).navigateToProtocol(['diary']);
  if (isOffline) await expect(opening).rejects.toThrow(texts.offlineModeMessage);
  else expect(await opening).toBe(false);
  // `flat` joins the arguments of all calls, so an empty list means that no message was shown.
  // Offline, the rejected promise alone carries the text.
  expect(showMessage.mock.calls.flat()).toEqual(said);
});

test('an app that may be there already isn’t installed while the list of apps can’t be read', async () => {
  const [postJSON, showMessage] = [vi.fn(), vi.fn()];
  const services = fakeServices({
    activeProfileService: { getId: () => 'martha', isMainProfileActive: () => true },
    cacheService: {
      dateOfRead: () => null,
      getInitialData: async () => [] as never,
      // The empty list alone would look as if nothing were installed. This text is what makes
      // `selectProtocolProvider` stop, and it is shown unchanged.
      problemOf: () => 'refused',
    },
    dialogs: { showMessage },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    requests: { postJSON } as never,
    storageService: { getItem: () => null },
    user: { customData: { protocolsEnabled: true }, dates: {} },
  });
  await new ProtocolService(services).selectProtocolProvider(entry);
  expect([postJSON.mock.calls, showMessage.mock.calls]).toEqual([[], [['refused']]]);
});

test('the catalogue offers to open what has been installed elsewhere', () => {
  const profileService = new (class extends RawService<{ protocolsUpdated: object }> {})();
  const catalogue = new SelectProtocolViewModel(fakeServices({ profileService }), {} as ProtocolService, [entry], []);
  const isInstalled = computed(() => Boolean(catalogue.installedAs(entry)));
  // This first read also makes `computed` keep `false`. It becomes `true` below only if the event
  // changes reactive state that `installedAs` has read.
  expect(isInstalled.value).toBe(false);
  profileService.trigger('protocolsUpdated', { installedProtocols: [{ protocolKey: entry.key }] });
  expect(isInstalled.value).toBe(true);
});

// The number is the index of the first open view outside the catalogue, counted from the
// uppermost: `#protocol-info`, `#doctor-details` gives 1. In the last row `steps` replaces this
// count: without a provider, 2 - 1 = 1, whereas `#own-apps` on top would give 0.
test.each<[string, string[], DoctorRecord | undefined, number, steps?: number]>([
  ['the catalogue', ['#select-protocol'], undefined, 1],
  ['the catalogue, with a provider', ['#protocol-provider', '#select-protocol'], provider, 2],
  ['what the catalogue says of it', ['#protocol-info', '#select-protocol'], undefined, 2],
  ['the same, with a provider', ['#protocol-provider', '#protocol-info', '#select-protocol'], provider, 3],
  ['the page of a doctor', ['#protocol-info', '#doctor-details'], undefined, 1],
  ['a tab of an edition', [], undefined, 0],
  ['an edition’s screen that says how far', ['#own-apps'], undefined, 1, 1],
])('installing from %s leads back to where the search began', async (_, open, chosen, screens, steps) => {
  const leave = vi.fn();
  const postJSON = vi.fn(async () => ({ _id: 'p1', protocolKey: 'back' }));
  const services = fakeServices({
    activeProfileService: { getId: () => 'martha' },
    cacheService: { outdate() {} },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    requests: { postJSON } as never,
    user: { customData: {}, dates: {} },
    profileService: { updateProtocols: async () => {} },
    sectionService: { getOpenViews: () => [...open, '#tabstrip-profile'] },
    viewService: { getCurrentViewModel: () => ({}), leave },
  });
  await new ProtocolService(services).installProtocol({ ...entry, steps }, chosen);
  // An installation without a provider posts an empty object, not `undefined`.
  const provider = chosen ? { doctorId: 'anna', isHospital: false } : {};
  expect(postJSON).toHaveBeenCalledWith('installProtocol/back', provider, { person: 'martha' });
  expect(leave).toHaveBeenCalledWith({}, screens);
});
