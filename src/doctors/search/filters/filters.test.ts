// @vitest-environment happy-dom
import { beforeEach, expect, test } from 'vitest';
import { texts } from '../../../localization';
import { fakeServices } from '../../../shell/fake-services';
import type { DoctorSearchFilter, FilterLists } from '../model/search-filter';
import { DoctorFilterViewModel } from './doctor-filter-view-model';
import { SpecialtyFilterViewModel } from './specialty-filter-view-model';

/**
 * The array index becomes the value, so "Cardiology" has the falsy value 0 and "Surgery (hand)"
 * has 1. The brackets and dots in the names would matter if the search text were read as a regular
 * expression.
 */
const specialties = ['Cardiology', 'Surgery (hand)', 'E.N.T.'].map((text, value) => ({ text, value, key: '' }));

beforeEach(() => {
  sessionStorage.clear();
  texts.allSpecialties = 'All';
});

// The text is matched as a plain, lower-cased substring: "(" occurs only in "Surgery (hand)" and
// "." only in "E.N.T.", while ".*" occurs nowhere. The empty text is part of each name, so all 3
// stay.
test.each([
  ['', 3],
  ['CARDIO', 1],
  ['(', 1],
  ['.', 1],
  ['.*', 0],
])('typing "%s" leaves %i specialties', (searchText, count) => {
  const picker = new SpecialtyFilterViewModel({}, specialties);
  picker.searchText = searchText;
  expect(picker.specialtiesList).toHaveLength(count);
});

test('the chosen specialty is marked, whatever its type, and can be cleared', () => {
  // "all" equals no option's value, so nothing is marked and there is nothing to clear.
  expect(new SpecialtyFilterViewModel({ doctorSpecialty: 'all' }, specialties).showClear).toBe(false);
  // The string "0" must match the number 0, because both sides are compared as strings.
  const picker = new SpecialtyFilterViewModel({ doctorSpecialty: '0' }, specialties);
  expect(picker.specialtiesList.map(({ selected }) => selected)).toEqual([true, false, false]);
  const chosen: unknown[] = [];
  picker.bind('done', ({ filter }) => chosen.push(filter.doctorSpecialty));
  picker.onClear();
  // `showClear` is still true, because the marks are set in the constructor and clearing only
  // triggers `done` with "all".
  expect([picker.showClear, ...chosen]).toEqual([true, 'all']);
});

const lists: FilterLists = {
  allCountries: [],
  allLanguages: [],
  allCities: [{ text: 'All', value: 'all' }],
  allSpecialties: specialties,
  hasLocationData: true,
  voucherOptions: [
    { text: 'With', value: 'policy' },
    { text: 'Without', value: '' },
  ],
};

/**
 * Events and navigation go into one log, so the tests can also check their order.
 */
function open(filter: DoctorSearchFilter) {
  const log: unknown[] = [];
  const services = fakeServices({ navigation: { goBack: (count) => void log.push(`back ${count}`) } });
  const screen = new DoctorFilterViewModel(services, filter, lists);
  screen.bind('countryChange', (country) => void log.push(country));
  screen.bind('done', (result) => void log.push(result.filter));
  return { log, screen };
}

test('choices count when they are applied, and only then', () => {
  const before: DoctorSearchFilter = { currentCountry: 'bg', doctorSpecialty: 1, doctorCity: 's', doctorVoucher: '' };
  const { log, screen } = open(before);
  expect(screen.specialtyText).toBe('Surgery (hand)');
  screen.setCountry('gb');
  // The new lists no longer contain specialty 1, so the choice falls back to "All". The caller's
  // own filter object must keep "bg" until the choices are applied.
  screen.refresh({ ...lists, allSpecialties: [] });
  expect([screen.specialtyText, before.currentCountry]).toEqual(['All', 'bg']);
  screen.filterByVoucher = true;
  screen.filter.doctorVideoCalendar = true;
  screen.onApplyFilter();
  const all = { currentCountry: 'gb', doctorSpecialty: 'all', doctorCity: 'all' };
  // The country change is reported at once, but the filter only on applying, and before the screen
  // goes back. "policy" is the value of the option "With" in `lists`.
  expect(log).toEqual([
    { countryCode: 'gb' },
    { ...all, doctorVoucher: 'policy', doctorVideoCalendar: true },
    'back 1',
  ]);
});

test('clearing keeps the country', () => {
  const { log, screen } = open({ currentCountry: 'bg', doctorSpecialty: 1, doctorVoucher: 'policy', sort: 'rating' });
  expect(screen.filterByVoucher).toBe(true);
  screen.onClearFilter();
  const all = { doctorSpecialty: 'all', doctorCity: 'all', doctorLanguage: 'all' };
  // The log has no country event, since clearing leaves the country alone, and the earlier sort
  // order is gone from the result.
  expect(log).toEqual([{ currentCountry: 'bg', ...all, doctorVoucher: '' }, 'back 1']);
});
