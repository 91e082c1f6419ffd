/*
 * Types names into the view model under a fake clock, with a completion service whose requests
 * stay open until the test answers them. This way the tests control both the wait before a request
 * and the order of the answers. They cover replaced, failed and repeated searches, and which text
 * reaches the profile form.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { texts } from '../../../localization';
import { fakeServices } from '../../../shell/fake-services';
import { RequestError } from '../../../shell/requests/request-error';
import { AddAllergyViewModel } from './add-allergy-view-model';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

type Answer = { items: (items: object[]) => void; none: (error?: unknown) => void };

/**
 * Each request is added to `searches` with its two callbacks, so a test answers the first one
 * through `searches[0]`. `chosen` collects what the form would receive.
 */
function open() {
  const searches: (Answer & { value: string })[] = [];
  const chosen: string[] = [];
  const services = fakeServices({
    autoCompleteService: {
      // Ends the latest request through `none` without an error, just as a request without matches
      // ends.
      abort: () => searches.at(-1)?.none(),
      getSearchOptions: (value) => ({ value }),
      performRequest: async ({ value }, _entity, items, none) =>
        void searches.push({ value, items: items as never, none }),
    },
    navigation: { navigate() {} },
  });
  const search = new AddAllergyViewModel(services, { addAllergy: (name) => void chosen.push(name) });
  // `text` is the whole content of the field, not an addition to it. Afterwards the clock moves by
  // the full wait, so a due request has been made when this returns.
  const type = (text: string) => {
    search.onNameChange(text);
    vi.advanceTimersByTime(300);
  };
  return { chosen, search, searches, services, type };
}

test('the third letter asks, 300 ms after the last one', () => {
  const { search, searches, type } = open();
  type('pe');
  expect([search.shouldShowListView, searches.length]).toEqual([false, 0]);
  search.onNameChange('pen');
  // One millisecond before the request for 'pen' is due, the next letter starts the wait again, so
  // only 'peni' is asked for.
  vi.advanceTimersByTime(299);
  type('peni');
  expect(searches.map(({ value }) => value)).toEqual(['peni']);
  // Suggestions with missing or empty `names` yield no item, so one of three remains.
  searches[0]!.items([{ names: ['Penicillin', 'Penicillin G'] }, {}, { names: [] }]);
  expect(search.items).toEqual([{ name: 'Penicillin / Penicillin G' }]);
});

test('a search that gave way says nothing while the next one runs', () => {
  const { search, searches, type } = open();
  type('pen');
  type('penx');
  expect([search.isLoadingSuggestions, search.isNoMatchingResult]).toEqual([true, false]);
  searches[1]!.none();
  expect([search.isLoadingSuggestions, search.isNoMatchingResult]).toEqual([false, true]);
});

test('a search that fails says so, not that nothing matches, and is made again', () => {
  Object.assign(texts, { serverErrorMessage: 'busy' });
  const { search, searches, services, type } = open();
  type('pen');
  searches[0]!.none(RequestError.of({ status: 502 }));
  expect([search.isNoMatchingResult, search.problem]).toEqual([true, 'busy']);
  // The first event repeats the failed search, which creates `searches[1]`. The second comes after
  // a success and must not ask again, so the count stays 2.
  services.appState.trigger('running', {});
  searches[1]!.items([{ names: ['Penicillin'] }]);
  services.appState.trigger('running', {});
  expect([search.items.length, search.problem, searches.length]).toEqual([1, '', 2]);
});

test('an allergy is taken as it was typed, and blanks are none', () => {
  const { chosen, search, type } = open();
  type('  ');
  search.addCurrentName();
  type('Red dye ');
  search.addCurrentName();
  // Trimming only decides whether there is a name at all: the two blanks are dropped, while 'Red
  // dye ' keeps its last blank.
  expect(chosen).toEqual(['Red dye ']);
});
