/*
 * Runs the real view model of the directory search against faked services and a faked clock. Each
 * request to the fake directory is recorded in `asked` and stays open until the test answers it or
 * makes it fail, so a test decides the order and the time of the replies. The index in `asked` is
 * the order of sending. Tests change the fields of the view model or call its handlers, and then
 * compare the recorded queries and the visible state. Time moves only when a test advances it,
 * which lets the tests check the exact limits of the delays.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { config } from '../../../config';
import { texts } from '../../../localization';
import { homeTable } from '../../../localization/texts/tables';
import { fakeServices } from '../../../shell/fake-services';
import { AppState } from '../../../shell/hooks/app-state';
import type { DirectoryDoctor } from '../../model/directory-doctor';
import type { DoctorSearchQuery, DoctorSearchReply } from '../../model/directory-search';
import type { DoctorRecord } from '../../model/doctor-record';
import type { DoctorFilterViewModel } from '../filters/doctor-filter-view-model';
import { FindDoctorViewModel } from './find-doctor-view-model';

/**
 * A request that the fake directory has received. `answer` and `fail` end it and resolve after the
 * view model has dealt with the reply, so a test that awaits them can check the result directly.
 */
interface Asked {
  query: DoctorSearchQuery;
  answer(names: string[], hasMore?: boolean): Promise<void>;
  fail(): Promise<void>;
}

/**
 * Advancing by 0 ms runs the waiting promise callbacks but leaves the clock where it is. The
 * delays of 200 ms for the indicator and 300 ms for typing therefore don't end by accident.
 */
const settle = async () => void (await vi.advanceTimersByTimeAsync(0));
/**
 * The empty list of `us` provides a country in which the view model finds no location data.
 */
const cities = { bg: ['sofia', 'varna'], gb: ['leeds'], us: [] } as Record<string, string[]>;

beforeEach(() => {
  vi.useFakeTimers();
  // Fills the shared `texts` object in place. This must happen before `open`, because the view
  // model copies texts into its options and its tabs when it is constructed.
  Object.assign(texts, homeTable('en'), { _language: 'en' });
});
afterEach(() => {
  vi.useRealTimers();
  config.isWhiteLabel = false;
});

/**
 * Creates the view model but loads nothing, so that a test can choose its own arguments for `load`
 * or make it fail. `country` and `names` are returned as functions because the country and the
 * list are replaced during a test.
 */
function open({ voucher = false, profile = {}, flag = undefined as object | undefined, asksLocation = false } = {}) {
  const asked: Asked[] = [];
  const shown: unknown[] = [];
  const views: object[] = [];
  let country = 'bg';
  const loadLocationData = vi.fn(async () => {});
  const appState = new AppState();
  const services = fakeServices({
    app: { showLoading: () => {}, hideLoading: () => {} },
    appState,
    dialogs: { showMessage: async (message) => void shown.push(message) },
    doctorService: { createDoctorShare: ({ name }: DirectoryDoctor) => ({ name }) as DoctorRecord },
    moduleService: { getModuleByName: () => undefined },
    navigation: { goBack: () => {} },
    profileService: { profile: async () => profile as never },
    reports: { trackEvent: () => {}, trackError: () => {} },
    site: { apiRoot: 'https://service.example/' } as never,
    user: { getFeatureFlag: async () => flag },
    verifiedDoctorService: {
      loadLocationData,
      // The default value is evaluated at each call, so a call without a country follows the
      // latest `setCurrentCountry`.
      getAvailableCities: (of = country) => cities[of]!.map((value) => ({ text: value, value })),
      getAvailableSpecialties: () => [{ text: 'Cardiology', value: 3, key: 'cardiology' }],
      getCurrentCountry: () => country,
      setCurrentCountry: (code) => {
        country = code;
      },
      search: (query) =>
        new Promise((resolve) => {
          // A failure resolves the promise with an `error` and no `result`; it doesn't reject it.
          const reply = (result?: DoctorSearchReply, error?: string) => {
            resolve({ result, error });
            return settle();
          };
          asked.push({
            // Copies the query, because the caller may change the object later.
            query: structuredClone(query),
            answer: (names, hasMore = false) =>
              reply({ items: names.map((name) => ({ doctorData: { doctorId: name, name } })), hasMore }),
            fail: () => reply(undefined, 'no line'),
          });
        }),
    },
    viewService: { navigateToView: ((_view: object, model: object) => views.push(model)) as never },
    voucherService: { GetValidVoucher: () => (voucher ? ({ voucherPolicy: 'care' } as never) : undefined) },
  });
  const vm = new FindDoctorViewModel(services, asksLocation);
  const names = () => vm.doctor_list.map(({ name }) => name);
  return { appState, asked, country: () => country, loadLocationData, names, shown, views, vm };
}

/**
 * Brings the search to the state after its first results: two doctors with more to come, and no
 * clinics. The clinics are requested only after the doctors are answered, so `asked[1]` doesn't
 * exist before that. Requests of the test itself begin at `asked[2]`.
 */
async function openLoaded(options?: Parameters<typeof open>[0]) {
  const search = open(options);
  await search.vm.load();
  await settle();
  await search.asked[0]!.answer(['Anna', 'Boris'], true);
  await search.asked[1]!.answer([]);
  return search;
}

test('the doctors are asked for first, then the clinics, and each choice counts at once', async () => {
  const { asked, vm } = await openLoaded({ voucher: true, profile: { patientType: 'insured' } });
  const common = { location: 'bg', patientType: 'insured' };
  expect(asked.map(({ query }) => query)).toEqual([
    { ...common, voucher: 'care', sort: 'newest', doctorType: 'doctor' },
    { ...common, doctorType: 'hospital' },
  ]);
  vm.doctorSpecialty = vm.allSpecialties[0];
  vm.doctorVoucher = vm.voucherOptions[1];
  vm.onVideoFilterClick();
  // Nothing is awaited since the choices were made, so this also proves that the request is sent
  // synchronously. The second voucher option leaves no `voucher` in the query.
  expect(asked.at(-1)!.query).toEqual({
    ...common,
    specialty: 3,
    doctorVideoCalendar: true,
    sort: 'newest',
    doctorType: 'doctor',
  });
});

test('a name is searched for after a pause, among doctors and clinics alike', async () => {
  const { asked, vm } = await openLoaded();
  vm.onChangeTab({ index: 1 });
  for (const text of ['a', 'an', ' ann']) {
    vm.searchText = text;
    // 250 ms is shorter than the pause of 300 ms, so each text restarts the timer. After the last
    // one, 50 ms are still left.
    await vi.advanceTimersByTimeAsync(250);
  }
  expect(asked.length).toBe(2);
  await vi.advanceTimersByTimeAsync(50);
  // The name is sent without its leading space, and there is no `doctorType`, because a name may
  // belong to a doctor or a clinic.
  expect(asked[2]!.query).toEqual({ location: 'bg', name: 'ann', sort: 'newest' });
  expect([vm.singleSearch, vm.doctorsTabVisible]).toEqual([true, true]);
  vm.clearSearchText();
  await vi.advanceTimersByTimeAsync(300);
  // The search by name showed the first tab without changing `selectedTab`, which is still 1. That
  // is why the tab for clinics returns.
  expect([vm.singleSearch, vm.byHospitalTabVisible]).toEqual([false, true]);
});

test('a name keeps its one list when another place or order is chosen', async () => {
  const { asked, vm } = await openLoaded();
  vm.onChangeTab({ index: 1 });
  vm.searchText = 'ann';
  await vi.advanceTimersByTimeAsync(300);
  // A new order searches for both kinds and reads the profile first, so the request exists only
  // after `settle`. The search by name, `asked[2]`, stays unanswered; the new pair is `asked[3]`
  // and `asked[4]`.
  vm.searchOrder = vm.doctorSearchOrders[1];
  await settle();
  await asked[3]!.answer(['Anna']);
  await asked[4]!.answer([]);
  expect([vm.singleSearch, vm.doctorsTabVisible, vm.byHospitalTabVisible]).toEqual([true, true, false]);
});

test('an old answer never takes the place of a newer one, and nobody waits for it', async () => {
  const { asked, names, vm } = open();
  await vm.load();
  await settle();
  // A specialty starts a search for doctors only. The single request for clinics comes from the
  // search that `load` started, which continues once its own request for doctors has been
  // replaced.
  vm.doctorSpecialty = vm.allSpecialties[0];
  await asked[1]!.answer(['New']);
  await asked[0]!.answer(['Old']);
  expect(names()).toEqual(['New']);
  // The replaced search doesn't request the clinics any more, so there is only one such request.
  expect(asked.map(({ query }) => query.doctorType)).toEqual(['doctor', 'doctor', 'hospital']);
});

test('the next page begins after the last item, and a failed one is asked for again', async () => {
  const { asked, names, shown, vm } = await openLoaded();
  vm.onLoadMoreDoctors();
  const { lastItem, ...rest } = asked[2]!.query;
  expect([lastItem, rest]).toEqual([{ doctorData: { doctorId: 'Boris', name: 'Boris' } }, asked[0]!.query]);
  await asked[2]!.fail();
  // A failure changes neither the list nor the tab's own `hasMore`, so the button for more results
  // appears again and can repeat the page.
  expect([names(), vm.doctor_problem, vm.doctor_loadMoreVisible]).toEqual([['Anna', 'Boris'], 'no line', true]);
  vm.onLoadMoreDoctors();
  expect(asked[3]!.query).toEqual(asked[2]!.query);
  await asked[3]!.answer(['Clara'], true);
  expect([names(), vm.doctor_problem]).toEqual([['Anna', 'Boris', 'Clara'], '']);
  vm.onLoadMoreDoctors();
  // An empty further page leaves the list alone and shows the message, because the patient is
  // looking at the tab for doctors.
  await asked[4]!.answer([]);
  expect([names().length, shown]).toEqual([3, ['No more specialists']]);
});

test('a failed search says so once, and begins its new list when the connection is back', async () => {
  const { appState, asked, names, shown, vm } = await openLoaded();
  vm.onVideoFilterClick();
  await asked[2]!.fail();
  expect([names(), vm.doctor_problem, shown]).toEqual([['Anna', 'Boris'], 'no line', []]);
  // Only the tab with a problem repeats its request, so the number of requests rises from 3 to 4.
  // The failed request was for a first page, so its answer replaces Anna and Boris instead of
  // following them.
  appState.trigger('running', {});
  expect(asked).toHaveLength(4);
  await asked[3]!.answer(['Dora']);
  expect([names(), vm.doctor_problem]).toEqual([['Dora'], '']);
});

test('the loader is for slow answers', async () => {
  const { asked, vm } = await openLoaded();
  vm.onVideoFilterClick();
  await vi.advanceTimersByTimeAsync(199);
  expect(vm.doctor_searchLoaderVisible).toBe(false);
  await vi.advanceTimersByTimeAsync(1);
  // The old list is hidden as soon as the search starts, and the indicator follows at 200 ms. Even
  // an empty answer reverses both.
  expect([vm.doctor_searchLoaderVisible, vm.doctor_listVisible]).toEqual([true, false]);
  await asked[2]!.answer([]);
  expect([vm.doctor_searchLoaderVisible, vm.doctor_listVisible]).toEqual([false, true]);
});

test('another country has its own places; what a caller has fixed stays', async () => {
  const { asked, country, vm } = open();
  await vm.load({ doctorCity: 'varna', doctorLanguage: 'de', sort: 'rating' }, { protocol: 'heart' });
  await settle();
  expect(asked[0]!.query).toMatchObject({ protocol: 'heart', city: 'varna', language: 'de', sort: 'rating' });
  // The change runs `load` without arguments. City and order return to their first options, the
  // language stays, and `protocol` is kept because `load` falls back to the previous
  // `serverFilter`.
  vm.currentCountry = vm.allCountries.find(({ value }) => value === 'gb');
  await settle();
  expect(country()).toBe('gb');
  const doctorType = 'doctor';
  expect(asked[1]!.query).toEqual({ protocol: 'heart', location: 'gb', language: 'de', sort: 'newest', doctorType });
  vm.currentCountry = vm.allCountries.find(({ value }) => value === 'us');
  await settle();
  // Without location data `load` starts no search, so the number of requests stays at 2.
  expect([asked.length, vm.hasLocationData, vm.hideCountryChange]).toEqual([2, false, false]);
});

test('the filter screen gets what is chosen, and what it answers is searched for once', async () => {
  const { asked, views, vm } = await openLoaded();
  vm.searchOrder = vm.doctorSearchOrders[1];
  await settle();
  vm.onFilter();
  const screen = views[0] as DoctorFilterViewModel;
  expect(screen.filter).toMatchObject({ currentCountry: 'bg', doctorCity: 'all', sort: 'rating' });
  screen.filter.doctorCity = 'sofia';
  const before = asked.length;
  screen.onApplyFilter();
  await settle();
  // `toMatchObject` also compares the length of arrays, so a second request would fail here.
  // `load` fills in city and order while searching on change is switched off, and then searches
  // once.
  expect(asked.slice(before).map(({ query }) => query)).toMatchObject([{ city: 'sofia', sort: 'rating' }]);
});

test('a directory that can’t be read says so, and a retry asks for the same', async () => {
  const { asked, loadLocationData, vm } = open();
  // Only the first call rejects. `load` catches this itself, so awaiting it doesn't throw, and the
  // retry reaches the working function.
  loadLocationData.mockRejectedValueOnce('no line');
  await vm.load({ doctorSpecialty: '3' });
  expect([vm.loadingError, vm.dataLoaded]).toEqual([true, false]);
  vm.onRetry();
  await settle();
  expect(vm.loadingError).toBe(false);
  // The filter contained the string '3', but the query has the number 3, because the value comes
  // from the matching option.
  expect(asked[0]!.query.specialty).toBe(3);
});

test('where doctors are licensed by state nothing is searched before the patient has said theirs', async () => {
  const propertyTags = [
    { id: 1, tagValue: 'TX', name: 'Texas' },
    { id: 2, tagValue: 'CA', name: 'California' },
  ];
  // Creates a new response for each call, because a body can be read only once. The states are
  // deliberately not in alphabetical order, so that the check of `vm.states` shows the sorting.
  vi.stubGlobal('fetch', async () => new Response(JSON.stringify({ propertyTags })));
  const profile = { providerFilter: { tags: { Plan: ['gold'] } }, coreSharedProfile: { state: { id: 'TX' } } };
  const flag = { usStatesField: { enabled: true, parentTagName: 'States' } };
  const { asked, vm } = open({ asksLocation: true, flag, profile });
  await vm.load();
  expect([vm.confirmLocationPromptVisible, vm.selectedLocation, asked.length]).toEqual([true, 'TX', 0]);
  expect(vm.states.map(({ text }) => text)).toEqual(['California', 'Texas']);
  vm.onConfirmLocation();
  await settle();
  // The chosen state is added to the tags of the profile, and `Plan` remains. The second `load`
  // doesn't ask again, because `patientLocation` is now set.
  expect(asked[0]!.query.providerFilter).toEqual({ tags: { Plan: ['gold'], States: ['TX'] } });
  vi.unstubAllGlobals();
});
