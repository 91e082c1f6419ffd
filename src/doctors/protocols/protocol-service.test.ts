import { expect, test, vi } from 'vitest';
import { texts } from '../../localization';
import { fakeServices } from '../../shell/fake-services';
import type { DoctorRecord } from '../model/doctor-record';
import type { ProtocolCatalogEntry } from './model/installed-protocol';
import { ProtocolService } from './protocol-service';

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
  expect(showMessage.mock.calls.flat()).toEqual(said);
});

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
  const provider = chosen ? { doctorId: 'anna', isHospital: false } : {};
  expect(postJSON).toHaveBeenCalledWith('installProtocol/back', provider, { person: 'martha' });
  expect(leave).toHaveBeenCalledWith({}, screens);
});
