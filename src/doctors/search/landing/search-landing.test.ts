// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { completeConfiguration } from '../../../config';
import { nomenclature, texts } from '../../../localization';
import { fakeServices } from '../../../shell/fake-services';
import { RequestError } from '../../../shell/requests/request-error';
import { stored } from '../../../shell/storage/keys';
import { RawService } from '../../../toolkit';
import type { SpecialtyOption } from '../../model/directory-search';
import { featuredSpecialties } from './featured-specialties';
import { SearchLandingViewModel } from './search-landing-view-model';

/**
 * The name also serves as value and key. Without a `featureOrder`, the specialty has no fixed
 * position.
 */
const specialty = (text: string, featureOrder?: number, isFeatured = true): SpecialtyOption => ({
  text,
  value: text,
  key: text,
  isFeatured,
  featureOrder,
});

// The isolation state is read from storage when a view model is created, so values left by one
// test would change the next. "{0}" is where the clinic's name goes in the question.
beforeEach(() => {
  completeConfiguration();
  sessionStorage.clear();
  Object.assign(texts, { exitCurrentHospital: 'Leave {0}?', currentHospital: 'Clinic', bulgaria: 'Bulgaria' });
  nomenclature.locationCountry = [
    { key: 'bulgaria', value: 'bg', telephoneCode: '+359' },
    { key: 'unitedKingdom', value: 'gb', telephoneCode: '+44' },
  ];
});

/** Fake directory service, whose responses the test controls with `answer`. */
class FakeDirectory extends RawService<{ currentCountryChange: object }> {
  country = 'bg';
  /**
   * A mock, so that a test can let a single load fail and count the loads.
   */
  answer = vi.fn(async () => {});
  clearLocationData = vi.fn();
  loadLocationData = () => this.answer();
  getCurrentCountry = () => this.country;
  specialtiesOf = () => (this.hasDoctors ? [specialty('Neurology')] : []);
  /**
   * Only "bg" has doctors, and `specialtiesOf` follows this getter, so a change to "gb" must
   * visibly empty the screen.
   */
  get hasDoctors() {
    return this.country === 'bg';
  }
  setCurrentCountry(country: string) {
    this.country = country;
    this.trigger('currentCountryChange', {});
  }
}

function open(isNativeShell = false) {
  const directory = new FakeDirectory();
  const log: unknown[] = [];
  // `push` returns the new length, which is at least 1, so `showConfirm` logs the question and
  // always agrees. No module is found, so the optional calls for binding events and prefetching
  // the search are skipped. `getViewById` may mention `landing` before its declaration, because it
  // runs only once the patient leaves the clinic.
  const services = fakeServices({
    dialogs: { showConfirm: async (text) => Boolean(log.push(text)) },
    featureParts: { ready: async () => {} },
    moduleService: { getModuleByName: () => undefined } as object,
    navigation: { delayHandler: async () => {} },
    page: { isNativeShell },
    reports: { trackError: () => {}, trackEvent: (...event) => void log.push(event) },
    user: { customData: {} },
    verifiedDoctorService: directory as object,
    viewService: { getViewById: (id) => (id === '#tabstrip-search' ? { viewModel: landing } : undefined) as never },
  });
  const landing = new SearchLandingViewModel(services);
  landing.bind('findVerifiedDoctor', (filter) => void log.push(filter));
  return { directory, landing, log };
}

test('featured specialties come in their own order, then by name; others don’t', () => {
  const list = [
    specialty('Allergology', undefined, false),
    specialty('Cardiology'),
    specialty('Dermatology', 3),
    specialty('Neurology', 0),
    specialty('Urology', 1),
  ];
  // Positions 1 and 3 come first. A missing position and 0 both count as infinity; the difference
  // of two infinities is NaN, which is falsy, so the names decide and "Cardiology" precedes
  // "Neurology". "Allergology" isn't featured and drops out.
  expect(featuredSpecialties(list).map(({ text }) => text)).toEqual([
    'Urology',
    'Dermatology',
    'Cardiology',
    'Neurology',
  ]);
});

test('reads the directory when it is seen, once, and says so when that fails', async () => {
  const { directory, landing } = open();
  // Only the first load fails; later calls use the default answer, which succeeds.
  directory.answer.mockRejectedValueOnce(new RequestError('offline', 0));
  expect(landing.isWaiting).toBe(true);
  // Shown twice before the page is visible: the first call sets `loadingLocationData` before it
  // waits for anything, so the second finds a load under way and starts none.
  landing.onViewShown();
  landing.onViewShown();
  await Promise.resolve();
  expect(directory.answer).not.toHaveBeenCalled();
  // This event makes the page count as seen, which the waiting calls need before they load.
  dispatchEvent(new Event('bodyDisplay'));
  await vi.waitFor(() => expect(landing.loadingError).toBe(true));
  expect(landing.isWaiting).toBe(false);
  // A retry loads directly. Showing the view again wouldn't, because `loadingError` blocks the
  // automatic load.
  await landing.onRetry();
  landing.onViewShown();
  // The two loads are the failed one and the retry.
  expect(directory.answer).toHaveBeenCalledTimes(2);
  expect(landing).toMatchObject({
    loadingError: false,
    countryHasDoctors: true,
    selectedCountry: { text: 'Bulgaria', value: 'bg' },
    doctorSpecialties: [{ text: 'Neurology' }],
  });
});

test('follows the country, also when another screen changes it', async () => {
  const { directory, landing } = open();
  // Loading also subscribes to the directory's country events and fills `allCountries`, without
  // which no selected country could be found.
  await landing.loadLocationData();
  // Changes the directory directly, as another screen would, so the view model learns of it only
  // through the event.
  directory.setCurrentCountry('gb');
  expect(landing).toMatchObject({ countryHasDoctors: false, selectedCountry: { value: 'gb' }, doctorSpecialties: [] });
  landing.onCountryChange('bg');
  expect(landing).toMatchObject({ countryHasDoctors: true, selectedCountry: { value: 'bg' } });
  // Disposing must end the subscription. If the handler still ran, "gb" would set
  // `countryHasDoctors` to false.
  landing.dispose();
  directory.setCurrentCountry('gb');
  expect(landing.countryHasDoctors).toBe(true);
});

test('opens the search with the specialty, and reports which one', async () => {
  const { landing, log } = open();
  await landing.onFindDoctorBySpecialty(7);
  await landing.onFindDoctor();
  // For each search the filter is triggered before the event is reported. A search without a
  // specialty passes an empty filter.
  expect(log).toEqual([
    { doctorSpecialty: 7 },
    ['findDoctor', 'Open', 'searchSpecialty - 7'],
    {},
    ['findDoctor', 'Open', 'searchAll'],
  ]);
});

test('who leaves their clinic has the whole directory again', async () => {
  stored.vemo.write({ id: 'u1', dates: {} });
  stored.customIsIsolated.write('true');
  stored.customGroupCode.write('linden');
  stored.customIsolationName.write('en: Linden Clinic');
  // Isolated mode alone isn't enough: the way out is offered only in the native shell. Both view
  // models are created after the writes, because the constructor reads the stored state.
  expect(open().landing.shouldShowRemoveIsolation()).toBe(false);
  const { directory, landing, log } = open(true);
  expect(landing.shouldShowRemoveIsolation()).toBe(true);
  await landing.removeIsolation();
  expect(log).toEqual(['Leave Linden Clinic?']);
  // With the stored name removed, the name falls back to `texts.currentHospital`, here "Clinic".
  expect(landing).toMatchObject({ isIsolatedMode: false, isolationName: 'Clinic' });
  expect(sessionStorage).toHaveLength(0);
  expect(directory.clearLocationData).toHaveBeenCalled();
  // Leaving doesn't wait for the reload that it starts, so the data may arrive after
  // `removeIsolation` has resolved.
  await vi.waitFor(() => expect(landing.dataLoaded).toBe(true));
});
