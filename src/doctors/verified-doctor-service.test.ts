// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { completeConfiguration, config } from '../config';
import { nomenclature, texts } from '../localization';
import { fakeServices } from '../shell/fake-services';
import { RequestError } from '../shell/requests/request-error';
import { FakeStorage } from '../shell/storage/fake-storage';
import { stored } from '../shell/storage/keys';
import type { PatientLocationData } from './model/directory-search';
import { VerifiedDoctorService } from './verified-doctor-service';

// Lets the service go on to the current profile at once, without waiting for a page that these
// tests never fill.
vi.mock('../shell/helpers/later', () => ({ isPageFilled: Promise.resolve() }));

/**
 * The data has edge cases on purpose: a code stored as a string, the code 99 that has no name in
 * `nomenclature`, cities out of order, and a country without data.
 */
const directory = (countryCode: string): PatientLocationData => ({
  countryCode,
  locationItems: [
    {
      countryCode: 'bg',
      data: {
        specialties: ['7', 3, 99],
        cities: [
          { name: 'en: Varna', code: 'v' },
          { name: 'en: Sofia, bg: София', code: 's' },
        ],
      },
    },
    { countryCode: 'gb' },
  ],
});

// These objects are shared by all tests, so a fixed country or a clinic's session from one test
// would otherwise reach the next.
beforeEach(() => {
  completeConfiguration();
  config.fixedCountryCode = '';
  sessionStorage.clear();
  Object.assign(texts, { _language: 'en', timeoutMessage: 'Please try again' });
  nomenclature.specialty = [
    { value: 3, text: 'Neurology', key: 'NEURO', customData: { isFeatured: true, featureOrder: 1 } },
    { value: 7, text: 'Cardiology' },
  ];
});

const filtered = { providerFilter: { specialties: [3, 7] } };

/** Makes the service. `kept` is the profile in the device's cache, and `profile` the one that the server has. */
function open(
  storage = new FakeStorage(),
  { kept = filtered as object | null, profile = filtered as object, ready = Promise.resolve() } = {},
) {
  // Makes a new object for each request, because `setCurrentCountry` writes into the directory
  // that it was given.
  const getJSON = vi.fn(async (_path: string): Promise<unknown> => directory('bg'));
  const postJSON = vi.fn(async (_path: string, _body: unknown): Promise<unknown> => ({ items: [], hasMore: false }));
  const services = fakeServices({
    cacheService: { getFromCache: async () => kept as never },
    featureParts: { ready: async () => {} },
    profileService: { profile: async () => profile },
    reports: { trackError: vi.fn() },
    requests: { getJSON, postJSON } as object,
    storageService: storage,
    user: { customData: { calendarCountry: 'us' } },
    userStart: { ready },
  });
  const service = new VerifiedDoctorService(services);
  return { getJSON, postJSON, service, storage, user: services.user };
}

test('the directory is read once; its specialties and cities come by name', async () => {
  const { getJSON, service, user } = open();
  // Nothing is read or stored yet, so the country comes from `calendarCountry`.
  expect(service.getCurrentCountry()).toBe('us');
  // The two simultaneous calls share one promise, and the third call finds the directory already
  // there.
  await Promise.all([service.loadLocationData(), service.loadLocationData()]);
  await service.loadLocationData();
  expect(getJSON.mock.calls).toEqual([['verifiedDoctorsData?providerFilterSpecialties=3%2C7']]);
  // '7' matches the value 7 because codes are compared as strings, and 99 is dropped. The order is
  // by name, not the server's.
  expect(service.getAvailableSpecialties()).toEqual([
    { text: 'Cardiology', value: 7, key: '' },
    { text: 'Neurology', value: 3, key: 'neuro', isFeatured: true, featureOrder: 1 },
  ]);
  expect(service.getAvailableCities('bg').map(({ text }) => text)).toEqual(['Sofia', 'Varna']);
  expect(service.getAvailableCities('gb')).toEqual([]);
  expect(user.patientLocation).toBe('bg');
});

test('a first visit doesn’t wait for the profile, which narrows the directory later', async () => {
  const { getJSON, service } = open(undefined, { kept: null });
  const read = vi.fn();
  service.bind('currentCountryInit', read);
  await service.loadLocationData();
  // Without a cached profile there are no specialties, and without a stored directory there is no
  // country, so no parameter is left.
  expect(getJSON.mock.calls[0]).toEqual(['verifiedDoctorsData?']);
  // The first event comes from the quick read, the second from the read with the current profile's
  // specialties.
  await vi.waitFor(() => expect(read).toHaveBeenCalledTimes(2));
  // The country comes from the first answer, which was stored before the second request.
  expect(getJSON).toHaveBeenLastCalledWith('verifiedDoctorsData?providerFilterSpecialties=3%2C7&countryCode=bg');
});

test('a first visit asks before it knows whose storage it is, and stores nothing until then', async () => {
  let begin = () => {};
  // The promise stays open until the test calls `begin`, as if the user were still unknown.
  const ready = new Promise<void>((resolve) => {
    begin = resolve;
  });
  const { getJSON, service, storage } = open(undefined, { kept: null, ready });
  const loading = service.loadLocationData();
  await vi.waitFor(() => expect(getJSON).toHaveBeenCalled());
  // The answer may have arrived by now, but it is neither stored nor visible before `ready`
  // resolves.
  expect([storage.getItem('verifiedDoctorsData'), service.locationData]).toEqual([null, undefined]);
  begin();
  await loading;
  expect(storage.getItem('verifiedDoctorsData')).toContain('bg');
});

test('without the server the directory of last time stands in; without that the user can try again', async () => {
  const first = open();
  first.getJSON.mockRejectedValueOnce(new RequestError('offline', 0));
  // Nothing is stored yet that could replace the answer, so the user gets the message.
  await expect(first.service.loadLocationData()).rejects.toThrow('Please try again');
  // Works because a failed read clears `promise`. If it were kept, each later call would get the
  // same rejection.
  await first.service.loadLocationData();
  // A new service on the same storage behaves like the next start of the app.
  const next = open(first.storage);
  next.getJSON.mockRejectedValueOnce(new RequestError('offline', 0));
  await next.service.loadLocationData();
  expect(next.getJSON).toHaveBeenCalledWith(expect.stringContaining('countryCode=bg'));
  expect(next.service.getAvailableCities()).toHaveLength(2);
});

test('a directory that comes after the patient has left its clinic is not taken', async () => {
  const { getJSON, service } = open();
  let answer!: (data: unknown) => void;
  // Holds back only the first answer. The second request gets the usual directory for 'bg'.
  getJSON.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  stored.vemo.write({ id: 'u1', dates: {} });
  stored.customIsIsolated.write('true');
  stored.customDoctorId.write('anna');
  const loading = service.loadLocationData();
  // The path is built only after the cached profile was read, so the test must wait for the
  // request before it leaves the clinic.
  await vi.waitFor(() => expect(getJSON).toHaveBeenCalledWith(expect.stringMatching(/&doctorId=anna$/)));
  sessionStorage.clear();
  // Counts as a clearing, by which the running load later sees that its answer is outdated.
  service.clearLocationData();
  answer(directory('gb'));
  // The first promise resolves only after the directory was read again, so its caller gets the
  // current one, 'bg', and not 'gb'.
  await loading;
  expect(service.getCurrentCountry()).toBe('bg');
  expect(getJSON).toHaveBeenCalledTimes(2);
});

test('another country is announced, kept and sent; an edition for one country stays there', async () => {
  const { postJSON, service, storage } = open();
  const changed = vi.fn();
  service.events.bind('currentCountryChange', changed);
  // Has no effect, because no directory was read yet.
  service.setCurrentCountry('gb');
  expect(changed).not.toHaveBeenCalled();
  await service.loadLocationData();
  config.fixedCountryCode = 'us';
  service.setCurrentCountry('gb');
  // Only the call after the directory was read counts.
  expect(changed).toHaveBeenCalledTimes(1);
  expect(postJSON).toHaveBeenCalledWith('savePatientLocation', { countryCode: 'gb' });
  // The fixed country wins when reading, although 'gb' was stored.
  expect(service.getCurrentCountry()).toBe('us');
  config.fixedCountryCode = '';
  // The new service hasn't loaded anything, so 'gb' comes from the storage.
  expect(open(storage).service.getCurrentCountry()).toBe('gb');
});

test('a search never rejects, and in a clinic of its own it stays there', async () => {
  const { postJSON, service } = open();
  stored.vemo.write({ id: 'u1', dates: {} });
  stored.customIsIsolated.write('true');
  expect(await service.search({ name: 'Lind', groupCode: 'other' })).toEqual({ result: { items: [], hasMore: false } });
  // The clinic's values replace those of the query. No group or doctor is stored here, so 'other'
  // becomes an empty string.
  expect(postJSON).toHaveBeenCalledWith('searchDoctors', { name: 'Lind', groupCode: '', doctorId: '' });
  const failure = new RequestError('offline', 0);
  // Prepares two searches: one whose request fails, and one whose answer is empty, which is
  // reported with the message for the user.
  postJSON.mockRejectedValueOnce(failure).mockResolvedValueOnce(null);
  expect(await service.search({})).toEqual({ error: failure });
  expect(await service.search({})).toEqual({ error: 'Please try again' });
});
