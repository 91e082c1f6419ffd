/*
 * Tests the leaflet look-up and the interaction check against fake services. `open` builds a fresh
 * set of services around the storage of the current test, so a second call acts like a later
 * session that finds what the first one stored. The requests sent and the views opened are
 * collected in arrays, which the tests compare with what they expect.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { fakeServices } from '../../../shell/fake-services';
import { RequestError } from '../../../shell/requests/request-error';
import { FakeStorage } from '../../../shell/storage/fake-storage';
import { StorageService } from '../../../shell/storage/storage-service';
import type { TreatmentItem } from '../../model/treatment';
import { MedicineInfoService } from './medicine-info-service';
import type { MedicineInfoViewModel } from './medicine-info-view-model';
import { MedicineInteractionService } from './medicine-interaction-service';
import type { MedicineInteractionsViewModel } from './medicine-interactions-view-model';

/**
 * Read at each request, so a test can lose and regain the connection without opening new services.
 */
let isOffline: boolean;
let storage: FakeStorage;

function open(version = '/leaflets/1') {
  const asked: string[] = [];
  // Notes the request before it can fail, so failed requests count too. For a POST the body is
  // noted in place of the path.
  const answer = async (address: string) => {
    asked.push(address);
    if (isOffline) throw new RequestError('offline', 0);
    return [{ name: 'Ramipril', info: [{ setId: 'old' }, { setId: 'new' }] }] as never;
  };
  /** view models of the views that were opened */
  const shown: object[] = [];
  const services = fakeServices({
    dialogs: { checkForOffline: () => isOffline },
    page: { storage },
    requests: { getJSON: answer, postJSON: (_, body) => answer(JSON.stringify(body)) },
    user: { id: 'u1', isShare: false, medicineHtmlsBasePath: version },
    viewService: { navigateToView: ((_: object, target: object) => shown.push(target)) as never },
  });
  // Added afterwards, because the storage service itself is built from these services.
  services.storageService = new StorageService(services);
  const module = { selectTreatmentName: vi.fn() };
  return { asked, infos: new MedicineInfoService(services, module as never), module, services, shown };
}

beforeEach(() => {
  isOffline = false;
  storage = new FakeStorage();
  vi.stubGlobal('localStorage', storage);
});

test('a name is looked up once, until the service has new leaflets', async () => {
  const first = open();
  // The second round must be answered from storage: only one request for this name is expected
  // below.
  for (let time = 0; time < 2; time++) await first.infos.getMatchingTreatments('Ramipril 5 mg');
  await first.infos.getMatchingTreatments('Zinc/C');
  expect(first.asked).toEqual(['treatments/Ramipril%205%20mg', 'treatments/Zinc%2FC']);
  // A new base path makes the stored answers outdated. "Zinc/C" is asked again, and the entry for
  // "Ramipril 5 mg" is gone although nobody asked for that name.
  const later = open('/leaflets/2');
  expect(await later.infos.getMatchingTreatments('Zinc/C')).toHaveLength(1);
  expect(later.asked).toHaveLength(1);
  expect(storage.getItem('medicine_Ramipril%205%20mg')).toBeNull();
});

test('what fails is asked again, and names in other letters are not asked at all', async () => {
  const { asked, infos } = open();
  isOffline = true;
  expect(await infos.getMatchingTreatments('Ramipril')).toEqual([]);
  isOffline = false;
  expect(await infos.getMatchingTreatments('Ramipril')).toHaveLength(1);
  expect(await infos.getMatchingTreatments('Рамиприл')).toEqual([]);
  // One request failed and one succeeded. The failure wasn't stored as an empty result, and the
  // Cyrillic name added no request.
  expect(asked).toHaveLength(2);
});

test('the latest leaflet opens; its name can be chosen only from a list that allows it', () => {
  const { infos, module, shown } = open();
  // The last leaflet counts as the latest, so the address must contain "new".
  const medicine = { name: 'Ramipril', info: [{ setId: 'old' }, { setId: 'new' }] };
  infos.showInfo(medicine);
  infos.showInfo(medicine, true);
  const [alone, fromList] = shown as MedicineInfoViewModel[];
  expect(alone).toMatchObject({ url: '/leaflets/1/new/index.html', selectTreatment: undefined });
  fromList!.selectTreatment!();
  expect(module.selectTreatmentName).toHaveBeenCalledWith('Ramipril');
});

// Each row has the names, the number of requests and a part of the requirement. A leading "-"
// marks an ended item, so the second row has only one active name.
test.each([
  [['A', 'B'], 1, ''],
  [['A', '-B'], 0, 'You should have at least two treatments'],
])('interactions between %j', async (names, requests, requirement) => {
  const { asked, services, shown } = open();
  const items = names.map((name) => ({ name: name.replace('-', ''), isActive: !name.startsWith('-') }));
  new MedicineInteractionService(services).check(items as TreatmentItem[]);
  // The fake view service only stores the function it gets, so the test calls it to load the
  // model.
  const screen = await (shown[0] as () => Promise<MedicineInteractionsViewModel>)();
  expect(asked).toHaveLength(requests);
  expect(screen.requirement).toContain(requirement);
  // The fake reply has one entry, so one request means one interaction, and no request means none.
  expect(screen.hasNoInteractions).toBe(!requests);
});
