import { expect, test, vi } from 'vitest';
import { fakeServices } from '../../shell/fake-services';
import type { DoctorRecord } from '../model/doctor-record';
import type { ProtocolCatalogEntry } from './model/installed-protocol';
import { ProtocolService } from './protocol-service';

vi.mock('./views', () => ({ showProtocolView: {}, protocolPagesView: {} }));

const entry: ProtocolCatalogEntry = { _id: 'e1', key: 'back', name: 'Back' };
const provider = { doctorId: 'anna', isHospital: false } as DoctorRecord;

test.each<[string, ProtocolCatalogEntry, DoctorRecord | undefined, number]>([
  ['what the catalogue says of it', entry, undefined, 2],
  ['the same, with a provider', entry, provider, 3],
  ['the catalogue', { ...entry, steps: 1 }, undefined, 1],
  ['the catalogue, with a provider', { ...entry, steps: 1 }, provider, 2],
])('installing from %s leads back to where the search began', async (_, wanted, chosen, screens) => {
  const leave = vi.fn();
  const postJSON = vi.fn(async () => ({ _id: 'p1', protocolKey: 'back' }));
  const services = fakeServices({
    activeProfileService: { getId: () => 'martha' },
    navigation: { guardSlowPromise: async (work) => void (await work) },
    requests: { postJSON } as never,
    user: { customData: {}, dates: {} },
    profileService: { updateProtocols: async () => {} },
    viewService: { getCurrentViewModel: () => ({}), leave },
  });
  await new ProtocolService(services).installProtocol(wanted, chosen);
  expect(postJSON).toHaveBeenCalledWith('installProtocol/back', chosen ? { doctorId: 'anna', isHospital: false } : {});
  expect(leave).toHaveBeenCalledWith({}, screens);
});
